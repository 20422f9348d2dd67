#pragma once

#include <GL/glcorearb.h>

#include <cstddef>

namespace Engine {

// clang-format off
#define ENGINE_GL_FUNCTIONS(F)                                                                              \
  F(ActiveTexture, ACTIVETEXTURE) F(AttachShader, ATTACHSHADER) F(BindBuffer, BINDBUFFER)                   \
  F(BindFramebuffer, BINDFRAMEBUFFER) F(BindRenderbuffer, BINDRENDERBUFFER) F(BindTexture, BINDTEXTURE)     \
  F(BindVertexArray, BINDVERTEXARRAY) F(BlendFunc, BLENDFUNC) F(BlitFramebuffer, BLITFRAMEBUFFER)           \
  F(BufferData, BUFFERDATA) F(CheckFramebufferStatus, CHECKFRAMEBUFFERSTATUS) F(Clear, CLEAR)               \
  F(ClearColor, CLEARCOLOR) F(ColorMask, COLORMASK) F(CompileShader, COMPILESHADER)                         \
  F(CreateProgram, CREATEPROGRAM) F(DepthFunc, DEPTHFUNC)                                                   \
  F(CreateShader, CREATESHADER) F(CullFace, CULLFACE) F(DeleteBuffers, DELETEBUFFERS)                       \
  F(DeleteFramebuffers, DELETEFRAMEBUFFERS) F(DeleteProgram, DELETEPROGRAM)                                 \
  F(DeleteRenderbuffers, DELETERENDERBUFFERS) F(DeleteShader, DELETESHADER)                                 \
  F(DeleteTextures, DELETETEXTURES) F(DeleteVertexArrays, DELETEVERTEXARRAYS) F(DepthMask, DEPTHMASK)       \
  F(Disable, DISABLE) F(DrawElements, DRAWELEMENTS)                   F(Enable, ENABLE)                     \
  F(EnableVertexAttribArray, ENABLEVERTEXATTRIBARRAY) F(Finish, FINISH) F(Flush, FLUSH)                     \
  F(FramebufferRenderbuffer, FRAMEBUFFERRENDERBUFFER) F(FramebufferTexture2D, FRAMEBUFFERTEXTURE2D)         \
  F(FrontFace, FRONTFACE) F(GenBuffers, GENBUFFERS) F(GenFramebuffers, GENFRAMEBUFFERS)                     \
  F(GenRenderbuffers, GENRENDERBUFFERS) F(GenTextures, GENTEXTURES) F(GenVertexArrays, GENVERTEXARRAYS)     \
  F(GenerateMipmap, GENERATEMIPMAP) F(GetError, GETERROR) F(GetProgramInfoLog, GETPROGRAMINFOLOG)           \
  F(GetProgramiv, GETPROGRAMIV) F(GetShaderInfoLog, GETSHADERINFOLOG) F(GetShaderiv, GETSHADERIV)           \
  F(GetString, GETSTRING) F(GetUniformLocation, GETUNIFORMLOCATION) F(LinkProgram, LINKPROGRAM)             \
  F(PixelStorei, PIXELSTOREI) F(ReadPixels, READPIXELS)                                                     \
  F(RenderbufferStorageMultisample, RENDERBUFFERSTORAGEMULTISAMPLE) F(Scissor, SCISSOR)                     \
  F(ShaderSource, SHADERSOURCE) F(TexImage2D, TEXIMAGE2D)                                                   \
  F(TexParameteri, TEXPARAMETERI) F(TexSubImage2D, TEXSUBIMAGE2D) F(Uniform1f, UNIFORM1F)                   \
  F(Uniform1i, UNIFORM1I) F(Uniform2fv, UNIFORM2FV) F(Uniform3fv, UNIFORM3FV) F(Uniform4fv, UNIFORM4FV)     \
  F(UniformMatrix4fv, UNIFORMMATRIX4FV) F(UseProgram, USEPROGRAM)                                           \
  F(VertexAttribPointer, VERTEXATTRIBPOINTER)                                                               \
  F(Viewport, VIEWPORT)
// clang-format on

/// The functions of OpenGL 3.3 that the client draws with, all of which OpenGL ES 3.0 has as well. Only
/// sources of this room include them.
struct GlFunctions {
#define F(name, type) PFNGL##type##PROC name = nullptr;
  ENGINE_GL_FUNCTIONS(F)
#undef F
  /// Whether the processor draws, without a graphics card.
  bool IsSoftware = false;
  /// Whether this is OpenGL ES.
  bool IsEmbedded = false;

  /// Finds all of them for the context that is current. Throws where one is missing.
  static GlFunctions Load(void* (*find)(const char* name));
  /// Functions that do nothing: what a frame costs with them is the client's own.
  static GlFunctions MakeSilent();
};

/// Those of the present context.
extern GlFunctions gl;

/// Lets the processor draw on the displays that are opened from now on. The graphics of laptops from before
/// 2011 have OpenGL 2 only.
void AvoidGraphicsCard();

/// The texture unit for changing textures; the lower ones hold what is drawn with.
inline constexpr GLenum kWorkUnit = GL_TEXTURE7;

/// Tells the bound vertex array where one attribute lies in the bound buffer. Integers arrive as 0 to 1.
void DescribeAttribute(GLuint place, GLint parts, GLenum type, GLsizei stride, std::size_t offset);

/// Draws indexed triangles of the bound vertex array; indices have 32 bits.
void DrawTriangles(std::size_t firstIndex, std::size_t indexCount);
/// So often since the program began.
int CountDrawCalls();

}  // namespace Engine
