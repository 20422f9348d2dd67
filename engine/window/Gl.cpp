#include "engine/window/Gl.h"

#include "engine/core/Errors.h"

namespace Engine {
namespace {

template <class F>
struct Silent;
template <class R, class... A>
struct Silent<R(APIENTRYP)(A...)> {
  static R APIENTRY Call(A...) { return R(); }
};

constexpr std::size_t kIndicesInBatch = 60000;

int drawCalls = 0;
std::size_t indicesInBatch = 0;

}  // namespace

GlFunctions gl;

GlFunctions GlFunctions::Load(void* (*find)(const char* name)) {
  GlFunctions loaded;
  const auto load = [find](const char* name) {
    void* function = find(name);
    if (!function) throw FormatError(std::string("The graphics driver has no ") + name);
    return function;
  };
#define F(name, type) loaded.name = reinterpret_cast<PFNGL##type##PROC>(load("gl" #name));
  ENGINE_GL_FUNCTIONS(F)
#undef F
  const std::string_view renderer = reinterpret_cast<const char*>(loaded.GetString(GL_RENDERER));
  loaded.IsSoftware = renderer.starts_with("llvmpipe") || renderer.starts_with("softpipe");
  const std::string_view version = reinterpret_cast<const char*>(loaded.GetString(GL_VERSION));
  loaded.IsEmbedded = version.starts_with("OpenGL ES");
  return loaded;
}

GlFunctions GlFunctions::MakeSilent() {
  GlFunctions silent;
#define F(name, type) silent.name = Silent<PFNGL##type##PROC>::Call;
  ENGINE_GL_FUNCTIONS(F)
#undef F
  return silent;
}

void AvoidGraphicsCard() {
  // Mesa reads it whenever it connects to a display.
  setenv("LIBGL_ALWAYS_SOFTWARE", "1", 1);
}

void DescribeAttribute(GLuint place, GLint parts, GLenum type, GLsizei stride, std::size_t offset) {
  gl.EnableVertexAttribArray(place);
  gl.VertexAttribPointer(place, parts, type, type != GL_FLOAT, stride, reinterpret_cast<const void*>(offset));
}

void DrawTriangles(std::size_t firstIndex, std::size_t indexCount) {
  drawCalls++;
  const void* offset = reinterpret_cast<const void*>(firstIndex * sizeof(std::uint32_t));
  gl.DrawElements(GL_TRIANGLES, static_cast<GLsizei>(indexCount), GL_UNSIGNED_INT, offset);
  // A software renderer fills pixels on its other threads only once it is handed a batch. Handing them over
  // as they grow lets it do so while this thread places the next vertices. A phone's graphics chip, which
  // keeps a part of the picture at a time, would write all of it to memory and read it back.
  if (!gl.IsSoftware) return;
  indicesInBatch += indexCount;
  if (indicesInBatch < kIndicesInBatch) return;
  indicesInBatch = 0;
  gl.Flush();
}

int CountDrawCalls() {
  return drawCalls;
}

}  // namespace Engine
