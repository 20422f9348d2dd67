#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <tuple>
#include <vector>

#include "engine/core/math/Vector.h"

struct FT_FaceRec_;
struct FT_LibraryRec_;

namespace Engine {

class FontFace;

/// Pictures of letters, painted when a text first needs them and kept side by side in one texture.
class Glyphs {
 public:
  static constexpr int kSize = 2048;  // of the texture, both ways

  struct Image {
    /// In shares of the texture, from its top left.
    Rect Part;
    /// In pixels around the place where the letter stands, upwards; without a size nothing is to be seen.
    Rect Area;
  };

  Glyphs();
  ~Glyphs();
  Glyphs(const Glyphs&) = delete;
  Glyphs& operator=(const Glyphs&) = delete;

  /// A letter of so many pixels; with an outline, only the line around it, which lies behind the letter.
  const Image& Find(const FontFace& face, std::uint32_t index, int pixels, float outline = 0);
  /// Another number when the texture was full and began anew: images found before are no longer in it.
  int GetVersion() const { return _version; }
  /// The texture on the graphics device, with all that was painted so far.
  unsigned GetTexture();

 private:
  using Key = std::tuple<const FontFace*, std::uint32_t, int, int>;

  Image Paint(const FontFace& face, std::uint32_t index, int pixels, float outline);
  Rect Reserve(int width, int height);

  FT_LibraryRec_* _library = nullptr;
  std::map<const FontFace*, FT_FaceRec_*> _faces;
  std::map<Key, Image> _images;
  std::vector<std::uint8_t> _pixels;
  unsigned _texture = 0;
  // The rows that the device hasn't got yet: all of them at first.
  int _changedFrom = 0;
  int _changedTo = kSize;
  int _version = 0;
  // Letters stand in rows, one behind the other.
  int _x = 0;
  int _y = 0;
  int _rowHeight = 0;
};

}  // namespace Engine
