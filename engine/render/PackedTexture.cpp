#include "engine/render/PackedTexture.h"

#include <SDL_thread.h>

#include "engine/core/Console.h"
#include "engine/core/Workers.h"

namespace Engine {
namespace {

constexpr int kLargestSide = 1 << 13;
/// A PNG file begins with this and its size.
constexpr std::string_view kBegin("\x89PNG\r\n\x1a\n\0\0\0\rIHDR", 16);

/// Four bytes, the highest first.
unsigned ReadNumber(std::string_view file, std::size_t place) {
  unsigned number = 0;
  for (const char byte : file.substr(place, 4)) number = number << 8 | static_cast<unsigned char>(byte);
  return number;
}

/// What SDL keeps for each thread, its last error for one, it would otherwise never free.
struct SdlThread {
  ~SdlThread() { SDL_TLSCleanup(); }
};

PackedTexture::Pixels Multiply(PackedTexture::Pixels pixels) {
  for (std::size_t i = 0; i + 3 < pixels.size(); i += 4) {
    for (std::size_t part = i; part < i + 3; part++)
      pixels[part] = static_cast<std::uint8_t>((pixels[part] * pixels[i + 3] + 127) / 255);
  }
  return pixels;
}

PackedTexture::Pixels UnpackInThread(const std::string& file) {
  const SdlThread thread;
  return Multiply(Texture::Decode(file)->TakePixels());
}

}  // namespace

std::shared_ptr<PackedTexture> PackedTexture::Open(std::string&& file) {
  if (!file.starts_with(kBegin) || file.size() < kBegin.size() + 8) return nullptr;
  const unsigned width = ReadNumber(file, kBegin.size()), height = ReadNumber(file, kBegin.size() + 4);
  if (std::min(width, height) < 1 || std::max(width, height) > kLargestSide) return nullptr;
  return Make<PackedTexture>(static_cast<int>(width), static_cast<int>(height), std::move(file));
}

PackedTexture::PackedTexture(int width, int height, std::string file)
    : Texture(width, height, Unfilled()),
      _file(std::make_shared<const std::string>(std::move(file))),
      _pixels(Workers::Compute([file = _file] { return UnpackInThread(*file); })) {}

PackedTexture::Pixels PackedTexture::Read(const Texture& texture) {
  const auto* packed = dynamic_cast<const PackedTexture*>(&texture);
  return packed ? packed->Unpack() : texture.GetPixels();
}

PackedTexture::Pixels PackedTexture::ReadMultiplied(const Texture& texture) {
  const auto* packed = dynamic_cast<const PackedTexture*>(&texture);
  return packed ? packed->UnpackMultiplied() : Multiply(texture.GetPixels());
}

PackedTexture::Pixels PackedTexture::Unpack() const {
  return Complete([this] { return Decode(*_file)->TakePixels(); });
}

PackedTexture::Pixels PackedTexture::UnpackMultiplied() const {
  return Complete(
      [this] { return _pixels.valid() ? _pixels.get() : Multiply(Decode(*_file)->TakePixels()); });
}

template <class Decoder>
PackedTexture::Pixels PackedTexture::Complete(const Decoder& decode) const {
  Pixels pixels;
  Guarded("Decoding a picture", [&] { pixels = decode(); });
  pixels.resize(static_cast<std::size_t>(GetWidth()) * static_cast<std::size_t>(GetHeight()) * 4, 255);
  return pixels;
}

}  // namespace Engine
