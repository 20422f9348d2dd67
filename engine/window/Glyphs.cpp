#include "engine/window/Glyphs.h"

#include <ft2build.h>

#include FT_FREETYPE_H
#include FT_GLYPH_H
#include FT_STROKER_H

#include "engine/core/Errors.h"
#include "engine/ui/text/Font.h"
#include "engine/window/Gl.h"

namespace Engine {
namespace {

constexpr int kGap = 1;  // keeps neighbours from showing at the edges

}  // namespace

Glyphs::Glyphs() : _pixels(static_cast<std::size_t>(kSize) * kSize) {
  if (FT_Init_FreeType(&_library) != 0) throw FormatError("The library that paints letters doesn't start");
}

Glyphs::~Glyphs() {
  FT_Done_FreeType(_library);  // with all faces
  if (_texture) gl.DeleteTextures(1, &_texture);
}

const Glyphs::Image& Glyphs::Find(const FontFace& face, std::uint32_t index, int pixels, float outline) {
  const Key key{&face, index, pixels, static_cast<int>(std::lround(outline * 64))};
  const auto present = _images.find(key);
  if (present != _images.end()) return present->second;
  const Image painted = Paint(face, index, pixels, outline);
  return _images[key] = painted;  // painting may have emptied the list
}

Rect Glyphs::Reserve(int width, int height) {
  if (_x + width + kGap > kSize) {
    _x = 0;
    _y += _rowHeight + kGap;
    _rowHeight = 0;
  }
  if (_y + height > kSize) {
    _images.clear();
    std::fill(_pixels.begin(), _pixels.end(), std::uint8_t{0});
    _x = _y = _rowHeight = 0;
    _changedFrom = 0;
    _changedTo = kSize;
    _version++;
  }
  const Rect place{static_cast<float>(_x), static_cast<float>(_y), static_cast<float>(width),
                   static_cast<float>(height)};
  _x += width + kGap;
  _rowHeight = std::max(_rowHeight, height);
  return place;
}

Glyphs::Image Glyphs::Paint(const FontFace& face, std::uint32_t index, int pixels, float outline) {
  const auto [found, isNew] = _faces.try_emplace(&face, nullptr);
  if (isNew && FT_New_Face(_library, face.GetFile().c_str(), 0, &found->second) != 0) found->second = nullptr;
  FT_Face font = found->second;
  const long size = std::lround(static_cast<float>(pixels) * face.GetScale() * 64);
  if (!font || FT_Set_Char_Size(font, 0, size, 0, 0) != 0) return {};
  // Hinted upwards only: letters keep their widths, and their feet and heads are sharp.
  if (FT_Load_Glyph(font, index, FT_LOAD_TARGET_LIGHT | FT_LOAD_NO_BITMAP) != 0) return {};
  // Some typefaces have a dot in their zero, which looks like an eye. It comes after the two edges of the
  // ring.
  FT_Outline& shape = font->glyph->outline;
  if (shape.n_contours == 3 && index == FT_Get_Char_Index(font, U'0')) {
    shape.n_points = shape.contours[1] + 1;
    shape.n_contours = 2;
  }
  FT_Glyph glyph = nullptr;
  if (FT_Get_Glyph(font->glyph, &glyph) != 0) return {};
  if (outline > 0) {
    FT_Stroker stroker = nullptr;
    FT_Stroker_New(_library, &stroker);
    FT_Stroker_Set(stroker, std::lround(outline * 64), FT_STROKER_LINECAP_ROUND, FT_STROKER_LINEJOIN_ROUND,
                   0);
    FT_Glyph_StrokeBorder(&glyph, stroker, 0, 1);
    FT_Stroker_Done(stroker);
  }
  Image image;
  if (FT_Glyph_To_Bitmap(&glyph, FT_RENDER_MODE_NORMAL, nullptr, 1) == 0) {
    const auto* painted = reinterpret_cast<FT_BitmapGlyph>(glyph);
    const FT_Bitmap& bitmap = painted->bitmap;
    const int width = static_cast<int>(bitmap.width), height = static_cast<int>(bitmap.rows);
    if (width > 0 && height > 0 && width < kSize && height < kSize) {
      const Rect place = Reserve(width, height);
      for (int y = 0; y < height; y++) {
        const auto row = static_cast<std::size_t>(place.Y) + static_cast<std::size_t>(y);
        std::copy_n(bitmap.buffer + y * bitmap.pitch, width,
                    _pixels.data() + row * kSize + static_cast<std::size_t>(place.X));
      }
      image.Part = {place.X / kSize, place.Y / kSize, place.Width / kSize, place.Height / kSize};
      image.Area = {static_cast<float>(painted->left), static_cast<float>(painted->top - height),
                    static_cast<float>(width), static_cast<float>(height)};
      _changedFrom = std::min(_changedFrom, static_cast<int>(place.Y));
      _changedTo = std::max(_changedTo, static_cast<int>(place.Y) + height);
    }
  }
  FT_Done_Glyph(glyph);
  return image;
}

unsigned Glyphs::GetTexture() {
  if (_changedTo <= _changedFrom) return _texture;
  gl.ActiveTexture(kWorkUnit);
  gl.PixelStorei(GL_UNPACK_ALIGNMENT, 1);
  if (!_texture) {
    gl.GenTextures(1, &_texture);
    gl.BindTexture(GL_TEXTURE_2D, _texture);
    gl.TexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
    gl.TexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
    gl.TexImage2D(GL_TEXTURE_2D, 0, GL_R8, kSize, kSize, 0, GL_RED, GL_UNSIGNED_BYTE, nullptr);
  }
  gl.BindTexture(GL_TEXTURE_2D, _texture);
  gl.TexSubImage2D(GL_TEXTURE_2D, 0, 0, _changedFrom, kSize, _changedTo - _changedFrom, GL_RED,
                   GL_UNSIGNED_BYTE, _pixels.data() + static_cast<std::size_t>(_changedFrom) * kSize);
  _changedFrom = kSize;
  _changedTo = 0;
  return _texture;
}

}  // namespace Engine
