#include "engine/render/Texture.h"

#include <SDL_image.h>

#include <boost/endian/conversion.hpp>

#include "engine/render/PackedTexture.h"

namespace Engine {
namespace {

/// Of a picture with 8192 x 8192 pixels, and a little more.
constexpr std::size_t kMostBytes = (std::size_t{1} << 28) + 4096;

const bool registered = [] {
  // The library makes room for all pixels that a file claims to have. In a few bytes, that can be billions.
  SDL_SetMemoryFunctions([](std::size_t size) { return size > kMostBytes ? nullptr : std::malloc(size); },
                         std::calloc, std::realloc, std::free);
  // The library prepares itself at first use without a lock, and several threads decode pictures.
  IMG_Init(IMG_INIT_PNG | IMG_INIT_JPG);
  RegisterStandIn([]() -> std::shared_ptr<Resource> { return Make<Texture>(1, 1); });
  const ResourceReader read = [](const std::string&, std::string content) -> std::shared_ptr<Resource> {
    if (auto packed = PackedTexture::Open(std::move(content))) return packed;
    return Texture::Decode(content);  // NOLINT(bugprone-use-after-move): it is left as it was.
  };
  for (const char* extension : {".png", ".jpg", ".jpeg"}) RegisterResource(extension, read);
  return true;
}();

std::size_t CountBytes(int width, int height) {
  if (width < 1 || height < 1) throw ArgumentError("A texture has at least one pixel");
  return static_cast<std::size_t>(width) * static_cast<std::size_t>(height) * 4;
}

using Bitmap = std::unique_ptr<SDL_Surface, void (*)(SDL_Surface*)>;

Bitmap Own(SDL_Surface* surface) {
  if (!surface) throw FormatError(std::string("This is no picture: ") + SDL_GetError());
  return {surface, SDL_FreeSurface};
}

/// A PNG file with nothing but its picture: texts and colour profiles of a few megabytes can stand for
/// gigabytes. It always has an end, behind which the library would go through the last chunk again and again.
std::string KeepPicture(std::string_view png) {
  constexpr std::size_t kSignature = 8, kFrame = 12;
  std::string kept(png.substr(0, kSignature));
  for (std::size_t place = kSignature, size = 0; place + kFrame <= png.size(); place += size) {
    size = kFrame + boost::endian::load_big_u32(reinterpret_cast<const unsigned char*>(&png[place]));
    const std::string_view chunk = png.substr(place, size), name = chunk.substr(4, 4);
    const bool isNeeded = name == "IHDR" || name == "PLTE" || name == "tRNS" || name == "IDAT";
    if (isNeeded && chunk.size() == size) kept += chunk;
  }
  return kept.append("\0\0\0\0IEND\xae\x42\x60\x82", kFrame);
}

/// The pixels stay where they are.
Bitmap Wrap(int width, int height, const std::uint8_t* pixels) {
  if (!pixels) throw NotSupportedError("The pixels of this texture are elsewhere");
  return Own(SDL_CreateRGBSurfaceWithFormatFrom(const_cast<std::uint8_t*>(pixels), width, height, 32,
                                                width * 4, SDL_PIXELFORMAT_RGBA32));
}

}  // namespace

Texture::Texture(int width, int height, std::vector<std::uint8_t> pixels)
    : _width(width), _height(height), _pixels(std::move(pixels)) {
  const std::size_t bytes = CountBytes(width, height);
  if (_pixels.empty()) _pixels.assign(bytes, 255);
  if (_pixels.size() != bytes) throw ArgumentError("The pixels don't fit the size of the texture");
}

Texture::Texture(int width, int height, Unfilled) : _width(width), _height(height) {
  CountBytes(width, height);
}

std::shared_ptr<Texture> Texture::Decode(std::string_view file) {
  // The library's decoders of other formats crash over damaged files.
  const bool isJpeg = file.starts_with("\xff\xd8");
  const std::string png = isJpeg ? std::string() : KeepPicture(file);
  if (!isJpeg) file = png;
  const std::unique_ptr<SDL_RWops, int (*)(SDL_RWops*)> stream(
      SDL_RWFromConstMem(file.data(), static_cast<int>(file.size())), SDL_RWclose);
  Bitmap picture = Own((isJpeg ? IMG_LoadJPG_RW : IMG_LoadPNG_RW)(stream.get()));
  if (picture->format->format != SDL_PIXELFORMAT_RGBA32)
    picture = Own(SDL_ConvertSurfaceFormat(picture.get(), SDL_PIXELFORMAT_RGBA32, 0));
  std::vector<std::uint8_t> pixels;
  pixels.reserve(CountBytes(picture->w, picture->h));
  for (int y = 0; y < picture->h; y++) {
    const auto* row = static_cast<const std::uint8_t*>(picture->pixels) + y * picture->pitch;
    pixels.insert(pixels.end(), row, row + picture->w * 4);
  }
  return Make<Texture>(picture->w, picture->h, std::move(pixels));
}

std::string Texture::EncodePng() const {
  std::vector<std::uint8_t> pixels = PackedTexture::Read(*this);
  const Bitmap surface = Wrap(_width, _height, pixels.data());
  // Compressed, noise still takes a little more than its own size.
  std::string file(pixels.size() + pixels.size() / 8 + 4096, '\0');
  SDL_RWops* stream = SDL_RWFromMem(file.data(), static_cast<int>(file.size()));
  const bool isWritten = IMG_SavePNG_RW(surface.get(), stream, 0) == 0;
  file.resize(static_cast<std::size_t>(std::max<Sint64>(0, SDL_RWtell(stream))));
  SDL_RWclose(stream);
  if (!isWritten) throw InvalidOperationError(std::string("The picture can't be written: ") + SDL_GetError());
  return file;
}

std::shared_ptr<Texture> Texture::Resize(int width, int height) const {
  std::vector<std::uint8_t> pixels(CountBytes(width, height));
  std::vector<std::uint8_t> present = PackedTexture::Read(*this);
  const Bitmap from = Wrap(_width, _height, present.data());
  const Bitmap to = Wrap(width, height, pixels.data());
  if (SDL_SoftStretchLinear(from.get(), nullptr, to.get(), nullptr) != 0)
    throw InvalidOperationError(std::string("The picture can't be resized: ") + SDL_GetError());
  return Make<Texture>(width, height, std::move(pixels));
}

}  // namespace Engine
