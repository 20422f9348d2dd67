#include "engine/window/Quads.h"

#include "engine/window/Gl.h"
#include "engine/window/Look.h"

namespace Engine {
namespace {

constexpr const char* kVertexSource = R"(
layout(location = 0) in vec3 position;
layout(location = 1) in vec2 texturePlace;
layout(location = 2) in vec4 cornerColor;
layout(location = 3) in vec2 shapePlace;
layout(location = 4) in float cornerFill;
uniform mat4 view;
uniform float height;
uniform int windowCount;
uniform mat4 windows[3];
uniform vec4 tint;
out vec2 place;
out vec2 shape;
out vec4 color;
flat out int fill;
out vec2 inWindow[3];
void main() {
  gl_Position = view * vec4(position, 1);
  fill = int(cornerFill + 0.5);
  if (fill == 3) {
    float pixel = (gl_Position.y / gl_Position.w * 0.5 + 0.5) * height;
    // Halves are frequent: all corners of a letter must go the same way.
    gl_Position.y = (floor(pixel + 0.513) / height * 2 - 1) * gl_Position.w;
  }
  place = texturePlace;
  shape = shapePlace;
  color = fill == 0 ? cornerColor * tint : cornerColor;
  color.rgb *= color.a;
  for (int i = 0; i < 3; i++)
    inWindow[i] = i < windowCount ? (windows[i] * vec4(position, 1)).xy : vec2(0);
}
)";

constexpr const char* kPixelSource = R"(
in vec2 place;
in vec2 shape;
in vec4 color;
flat in int fill;
in vec2 inWindow[3];
uniform sampler2D picture;
uniform sampler2D letters;
uniform sampler2D mask;
uniform int hasMask;
uniform int windowCount;
uniform vec2 sharpness[3];
uniform vec4 look;  // greyscale, brightness, frozen, additive
uniform vec4 part;
out vec4 result;
void main() {
  vec4 c = color;
  if (fill == 0) {
    // The detail goes by the less squeezed direction: the middle of a sliced sprite may be squeezed to
    // nothing, and must not blur into its neighbours in the atlas.
    vec2 at = place * part.zw + part.xy;
    vec2 texel = at * vec2(textureSize(picture, 0));
    vec2 across = dFdx(texel), up = dFdy(texel);
    float level = 0.5 * log2(max(1.0, min(dot(across, across), dot(up, up))));
    c *= textureLod(picture, at, max(0.0, level - 0.4));  // rather too sharp than too soft
    if (hasMask != 0) {
      vec4 seen = texture(mask, shape);
      c *= seen.a * seen.r;
    }
    c.rgb = mix(c.rgb, vec3(dot(c.rgb, vec3(0.3, 0.59, 0.11))), look.x) * look.y;
    c.rgb = mix(c.rgb, vec3(0.7, 0.9, 1.0) * c.a, look.z * 0.6);
    c.a *= 1 - look.w;
  } else if (fill != 2) {
    c *= textureLod(letters, place, 0).r;
  }
  for (int i = 0; i < windowCount; i++) {
    vec2 depth = (1 - abs(inWindow[i])) * sharpness[i];
    c *= clamp(min(depth.x, depth.y), 0, 1);
  }
  result = c;
}
)";

}  // namespace

std::uint32_t PackColor(const Color& color) {
  const auto byte = [](float part) {
    return static_cast<std::uint32_t>(std::lround(std::clamp(part, 0.f, 1.f) * 255));
  };
  return byte(color.R) | byte(color.G) << 8 | byte(color.B) << 16 | byte(color.A) << 24;
}

void QuadList::Close(const std::shared_ptr<Texture>& picture, const std::shared_ptr<Material>& through) {
  const std::size_t end = Corners.size() / 4;
  const std::size_t begin = Batches.empty() ? 0 : Batches.back().First + Batches.back().Count;
  if (begin == end) return;
  // Letters bring no picture of their own, so that they go along with any.
  const bool fits = !Batches.empty() && Batches.back().Through == through &&
                    (!picture || !Batches.back().Picture || Batches.back().Picture == picture);
  if (!fits) Batches.push_back({begin, 0, picture, through});
  if (picture) Batches.back().Picture = picture;
  Batches.back().Count = end - Batches.back().First;
}

QuadBuffer::~QuadBuffer() {
  if (!_layout) return;
  gl.DeleteVertexArrays(1, &_layout);
  gl.DeleteBuffers(1, &_corners);
}

QuadPainter::QuadPainter(Textures& textures, Glyphs& glyphs)
    : _textures(textures), _glyphs(glyphs), _program(kVertexSource, kPixelSource) {
  gl.GenBuffers(1, &_indices);
  _program.Use();
  _program.Set("picture", 0);
  _program.Set("letters", 1);
  _program.Set("mask", 2);
}

QuadPainter::~QuadPainter() {
  gl.DeleteBuffers(1, &_indices);
}

void QuadPainter::Upload(QuadBuffer& buffer, const std::vector<QuadCorner>& corners) {
  if (!buffer._layout) {
    gl.GenVertexArrays(1, &buffer._layout);
    gl.GenBuffers(1, &buffer._corners);
    gl.BindVertexArray(buffer._layout);
    gl.BindBuffer(GL_ARRAY_BUFFER, buffer._corners);
    gl.BindBuffer(GL_ELEMENT_ARRAY_BUFFER, _indices);
    const auto add = [](GLuint place, GLint parts, GLenum type, std::size_t offset) {
      gl.EnableVertexAttribArray(place);
      gl.VertexAttribPointer(place, parts, type, type != GL_FLOAT, sizeof(QuadCorner),
                             reinterpret_cast<const void*>(offset));
    };
    add(0, 3, GL_FLOAT, offsetof(QuadCorner, Position));
    add(1, 2, GL_FLOAT, offsetof(QuadCorner, Texture));
    add(2, 4, GL_UNSIGNED_BYTE, offsetof(QuadCorner, Color));
    add(3, 2, GL_UNSIGNED_SHORT, offsetof(QuadCorner, Shape));
    add(4, 1, GL_FLOAT, offsetof(QuadCorner, Fill));
  }
  gl.BindVertexArray(buffer._layout);
  gl.BindBuffer(GL_ARRAY_BUFFER, buffer._corners);
  gl.BufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(corners.size() * sizeof(QuadCorner)), corners.data(),
                GL_STREAM_DRAW);
  const std::size_t quads = corners.size() / 4;
  if (quads <= _indexedQuads) return;
  _indexedQuads = std::max<std::size_t>(quads, _indexedQuads * 2);
  std::vector<std::uint32_t> indices;
  indices.reserve(_indexedQuads * 6);
  for (std::uint32_t first = 0; indices.size() < _indexedQuads * 6; first += 4)
    indices.insert(indices.end(), {first, first + 1, first + 2, first, first + 2, first + 3});
  gl.BufferData(GL_ELEMENT_ARRAY_BUFFER, static_cast<GLsizeiptr>(indices.size() * sizeof(std::uint32_t)),
                indices.data(), GL_STATIC_DRAW);
}

void QuadPainter::Begin(const Matrix& view, int height) {
  _program.Use();
  _program.Set("view", view);
  _program.Set("height", static_cast<float>(height));
  SetWindows({});
}

void QuadPainter::SetWindows(std::span<const QuadWindow> windows) {
  static constexpr std::array kNames{"windows[0]", "windows[1]", "windows[2]"};
  static constexpr std::array kSharpness{"sharpness[0]", "sharpness[1]", "sharpness[2]"};
  const std::size_t count = std::min(windows.size(), kMostWindows);
  _program.Set("windowCount", static_cast<int>(count));
  for (std::size_t i = 0; i < count; i++) {
    _program.Set(kNames[i], windows[i].ToWindow);
    _program.Set(kSharpness[i], 2, &windows[i].Sharpness.X);
  }
}

void QuadPainter::Draw(const QuadBuffer& buffer, std::span<const QuadBatch> batches) {
  // Letters may have been painted since the last call.
  _textures.Bind(1, _glyphs.GetTexture());
  gl.BindVertexArray(buffer._layout);
  for (const QuadBatch& batch : batches) {
    const Look look = Look::Of(batch.Through.get());
    const std::array values{look.Greyscale, look.Brightness, look.Frozen, look.Additive ? 1.f : 0.f};
    const std::array part{look.Offset.X, look.Offset.Y, look.Scale.X, look.Scale.Y};
    _program.Set("look", 4, values.data());
    _program.Set("part", 4, part.data());
    _program.Set("tint", 4, &look.Tint.R);
    _program.Set("hasMask", look.Mask ? 1 : 0);
    if (look.Mask) _textures.Bind(2, look.Mask);
    _textures.Bind(0, batch.Picture ? batch.Picture : look.Picture);
    DrawTriangles(batch.First * 6, batch.Count * 6);
  }
}

}  // namespace Engine
