#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/resources/Resource.h"

namespace Engine {

/// A picture: rows of pixels from the top, each with a byte for red, green, blue and alpha.
class Texture : public Resource {
 public:
  /// Without pixels it is white.
  Texture(int width, int height, std::vector<std::uint8_t> pixels = {});
  /// Reads a PNG or JPEG file; throws a `FormatError` for anything else.
  static std::shared_ptr<Texture> Decode(std::string_view file);

  int GetWidth() const { return _width; }
  int GetHeight() const { return _height; }
  const std::vector<std::uint8_t>& GetPixels() const { return _pixels; }
  /// The texture is left without them.
  std::vector<std::uint8_t> TakePixels() { return std::move(_pixels); }

  /// The content of a PNG file.
  std::string EncodePng() const;
  std::shared_ptr<Texture> Resize(int width, int height) const;

 protected:
  struct Unfilled {};
  Texture(int width, int height, Unfilled);

 private:
  int _width;
  int _height;
  std::vector<std::uint8_t> _pixels;
};

enum class TextureFilter : int { Nearest, Smooth };

/// A picture that cameras and copies draw into. Its pixels stay where they are drawn, unless `ReadImage`
/// fetches them.
class RenderTexture final : public Texture {
 public:
  RenderTexture(int width, int height, int depthBits = 24, TextureFilter filter = TextureFilter::Smooth)
      : Texture(width, height, Unfilled()), _depthBits(depthBits), _filter(filter) {}

  int GetDepthBits() const { return _depthBits; }
  TextureFilter GetFilter() const { return _filter; }

 private:
  int _depthBits;
  TextureFilter _filter;
};

}  // namespace Engine
