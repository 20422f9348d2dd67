#pragma once

#include <future>
#include <string>

#include "engine/render/Texture.h"

namespace Engine {

/// A picture from a PNG file, which can be used at once: another thread unpacks it meanwhile. Its pixels are
/// wanted once, by whoever draws it, so `GetPixels` has none.
class PackedTexture final : public Texture {
 public:
  using Pixels = std::vector<std::uint8_t>;

  /// Null when the file is no PNG file, and it is left as it was.
  static std::shared_ptr<PackedTexture> Open(std::string&& file);

  PackedTexture(int width, int height, std::string file);

  /// Of any texture, packed or not.
  static Pixels Read(const Texture& texture);

  /// Waits for the pixels if need be, and keeps none. Those of a damaged file are white.
  Pixels Unpack() const;

 private:
  std::shared_ptr<const std::string> _file;
  /// Valid until the first time.
  mutable std::future<Pixels> _pixels;
};

}  // namespace Engine
