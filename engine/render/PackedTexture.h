#pragma once

#include <future>
#include <string>

#include "engine/render/Texture.h"

namespace Engine {

/// A picture from a PNG file, which can be used at once: another thread makes it ready to be drawn meanwhile.
/// Its pixels are wanted once, by whoever draws it, so `GetPixels` has none.
class PackedTexture final : public Texture {
 public:
  using Pixels = std::vector<std::uint8_t>;

  /// Null when the file is no PNG file, and it is left as it was.
  static std::shared_ptr<PackedTexture> Open(std::string&& file);

  PackedTexture(int width, int height, std::string file);

  /// Of any texture, packed or not.
  static Pixels Read(const Texture& texture);
  /// With colours that are multiplied with their alpha, as they are drawn.
  static Pixels ReadMultiplied(const Texture& texture);

  /// Keeps none. Those of a damaged file are white.
  Pixels Unpack() const;
  /// Waits for the other thread if need be.
  Pixels UnpackMultiplied() const;

 private:
  template <class Decoder>
  Pixels Complete(const Decoder& decode) const;

  std::shared_ptr<const std::string> _file;
  /// Multiplied with their alpha. Valid until the first time.
  mutable std::future<Pixels> _pixels;
};

}  // namespace Engine
