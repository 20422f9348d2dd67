#include "engine/window/Program.h"

#include "engine/core/Errors.h"
#include "engine/window/Gl.h"

namespace Engine {
namespace {

/// OpenGL ES converts no number by itself, and wants to know how exactly it has to compute.
constexpr const char* kEmbeddedHead =
    "#version 300 es\nprecision highp float;\nprecision highp int;\nprecision highp sampler2D;\n";

GLuint Compile(GLenum kind, const std::string& source) {
  const GLuint shader = gl.CreateShader(kind);
  const std::string whole = (gl.IsEmbedded ? kEmbeddedHead : "#version 330 core\n") + source;
  const char* text = whole.c_str();
  gl.ShaderSource(shader, 1, &text, nullptr);
  gl.CompileShader(shader);
  GLint isFine = 0;
  gl.GetShaderiv(shader, GL_COMPILE_STATUS, &isFine);
  if (!isFine) {
    std::array<char, 2000> words{};
    gl.GetShaderInfoLog(shader, static_cast<GLsizei>(words.size()), nullptr, words.data());
    throw FormatError(std::string("A shader doesn't compile: ") + words.data());
  }
  return shader;
}

}  // namespace

std::string Define(std::string_view name, std::size_t value) {
  return "#define " + std::string(name) + ' ' + std::to_string(value) + '\n';
}

Program::Program(const std::string& vertexSource, const std::string& pixelSource) : _id(gl.CreateProgram()) {
  for (const GLuint shader :
       {Compile(GL_VERTEX_SHADER, vertexSource), Compile(GL_FRAGMENT_SHADER, pixelSource)}) {
    gl.AttachShader(_id, shader);
    gl.DeleteShader(shader);  // it goes with the program
  }
  gl.LinkProgram(_id);
  GLint isFine = 0;
  gl.GetProgramiv(_id, GL_LINK_STATUS, &isFine);
  if (!isFine) {
    std::array<char, 2000> words{};
    gl.GetProgramInfoLog(_id, static_cast<GLsizei>(words.size()), nullptr, words.data());
    throw FormatError(std::string("A shader doesn't link: ") + words.data());
  }
}

Program::~Program() {
  gl.DeleteProgram(_id);
}

void Program::Use() const {
  gl.UseProgram(_id);
}

int Program::Find(const char* name) {
  const auto [place, isNew] = _places.try_emplace(name, 0);
  if (isNew) place->second = gl.GetUniformLocation(_id, name);
  return place->second;
}

void Program::Set(const char* name, int value) {
  gl.Uniform1i(Find(name), value);
}

void Program::Set(const char* name, float value) {
  gl.Uniform1f(Find(name), value);
}

void Program::Set(const char* name, const Matrix& value) {
  gl.UniformMatrix4fv(Find(name), 1, GL_FALSE, value.Values.data());
}

void Program::Set(const char* name, int parts, const float* values, int count) {
  (parts == 2 ? gl.Uniform2fv : parts == 3 ? gl.Uniform3fv : gl.Uniform4fv)(Find(name), count, values);
}

}  // namespace Engine
