#pragma once

#include <cstdint>
#include <memory>
#include <string_view>
#include <vector>

#include "engine/resources/Resource.h"

namespace Engine {

/// A picture: rows of pixels from the top, each with a byte for red, green, blue and alpha.
class Texture final : public Resource {
 public:
  /// Without pixels it is white.
  Texture(int width, int height, std::vector<std::uint8_t> pixels = {});
  /// Reads a PNG or JPEG file; throws a `FormatError` for anything else.
  static std::shared_ptr<Texture> Decode(std::string_view file);

  int GetWidth() const { return _width; }
  int GetHeight() const { return _height; }
  const std::vector<std::uint8_t>& GetPixels() const { return _pixels; }

 private:
  int _width;
  int _height;
  std::vector<std::uint8_t> _pixels;
};

}  // namespace Engine
