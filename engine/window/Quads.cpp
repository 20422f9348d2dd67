#include "engine/window/Quads.h"

#include "engine/window/Gl.h"
#include "engine/window/Look.h"

namespace Engine {

std::uint32_t PackColor(const Color& color) {
  const auto byte = [](float part) {
    return static_cast<std::uint32_t>(std::lround(std::clamp(part, 0.f, 1.f) * 255));
  };
  return byte(color.R) | byte(color.G) << 8 | byte(color.B) << 16 | byte(color.A) << 24;
}

bool HasLetters(std::span<const QuadCorner> corners) {
  return std::ranges::any_of(
      corners, [](const QuadCorner& corner) { return corner.Fill != static_cast<float>(QuadFill::Picture); });
}

void QuadList::Close(const std::shared_ptr<Texture>& picture, const std::shared_ptr<Material>& through) {
  const std::size_t end = Corners.size() / 4;
  const std::size_t begin = Batches.empty() ? 0 : Batches.back().First + Batches.back().Count;
  if (begin == end) return;
  // Letters bring no picture of their own, so that they go along with any.
  const bool fits = !Batches.empty() && Batches.back().Through == through &&
                    (!picture || !Batches.back().Picture || Batches.back().Picture == picture);
  if (!fits) Batches.push_back({.First = begin, .Picture = picture, .Through = through, .HasSprites = true});
  if (picture) Batches.back().Picture = picture;
  Batches.back().HasLetters |= HasLetters(std::span(Corners).subspan(begin * 4));
  Batches.back().Count = end - Batches.back().First;
}

QuadBuffer::~QuadBuffer() {
  if (!_layout) return;
  gl.DeleteVertexArrays(1, &_layout);
  gl.DeleteBuffers(1, &_corners);
}

QuadPainter::QuadPainter(Textures& textures, Glyphs& glyphs) : _textures(textures), _glyphs(glyphs) {
  gl.GenBuffers(1, &_indices);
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
    DescribeAttribute(0, 3, GL_FLOAT, sizeof(QuadCorner), offsetof(QuadCorner, Position));
    DescribeAttribute(1, 2, GL_FLOAT, sizeof(QuadCorner), offsetof(QuadCorner, Texture));
    DescribeAttribute(2, 4, GL_UNSIGNED_BYTE, sizeof(QuadCorner), offsetof(QuadCorner, Color));
    DescribeAttribute(3, 2, GL_UNSIGNED_SHORT, sizeof(QuadCorner), offsetof(QuadCorner, Shape));
    DescribeAttribute(4, 1, GL_FLOAT, sizeof(QuadCorner), offsetof(QuadCorner, Fill));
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
  _view = view;
  _height = height;
  _windows.clear();
}

void QuadPainter::SetWindows(std::span<const QuadWindow> windows) {
  windows = windows.first(std::min(windows.size(), kMostWindows));
  _windows.assign(windows.begin(), windows.end());
}

void QuadPainter::Prepare(Program& program) const {
  static constexpr std::array kNames{"windows[0]", "windows[1]", "windows[2]"};
  static constexpr std::array kSharpness{"sharpness[0]", "sharpness[1]", "sharpness[2]"};
  program.Use();
  program.Set("view", _view);
  program.Set("height", static_cast<float>(_height));
  for (std::size_t i = 0; i < _windows.size(); i++) {
    program.Set(kNames[i], _windows[i].ToWindow);
    program.Set(kSharpness[i], 2, &_windows[i].Sharpness.X);
  }
}

void QuadPainter::Draw(const QuadBuffer& buffer, std::span<const QuadBatch> batches) {
  // Letters may have been painted since the last call.
  _textures.Bind(1, _glyphs.GetTexture());
  gl.BindVertexArray(buffer._layout);
  const Program* inUse = nullptr;
  for (const QuadBatch& batch : batches) {
    const Look look = Look::Of(batch.Through.get());
    const QuadFeatures features{.Sprites = batch.HasSprites,
                                .Letters = batch.HasLetters,
                                .Mask = look.Mask != nullptr,
                                .Recolouring = look.Greyscale != 0 || look.Frozen != 0,
                                .Windows = _windows.size()};
    std::unique_ptr<Program>& program = _programs[features];
    if (!program) program = MakeQuadProgram(features);
    if (std::exchange(inUse, program.get()) != program.get()) Prepare(*program);
    const std::array values{look.Greyscale, look.Brightness, look.Frozen, look.Additive ? 1.f : 0.f};
    const std::array part{look.Offset.X, look.Offset.Y, look.Scale.X, look.Scale.Y};
    program->Set("look", 4, values.data());
    program->Set("part", 4, part.data());
    program->Set("tint", 4, &look.Tint.R);
    if (look.Mask) _textures.Bind(2, look.Mask);
    _textures.Bind(0, batch.Picture ? batch.Picture : look.Picture);
    DrawTriangles(batch.First * 6, batch.Count * 6);
  }
}

}  // namespace Engine
