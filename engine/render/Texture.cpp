#include "engine/render/Texture.h"

#include <SDL_image.h>

namespace Engine {
namespace {

const bool registered = [] {
  const ResourceReader read = [](const std::string&, std::string content) -> std::shared_ptr<Resource> {
    return Texture::Decode(content);
  };
  for (const char* extension : {".png", ".jpg", ".jpeg"}) RegisterResource(extension, read);
  return true;
}();

std::size_t CountBytes(int width, int height) {
  if (width < 1 || height < 1) throw ArgumentError("A texture has at least one pixel");
  return static_cast<std::size_t>(width) * static_cast<std::size_t>(height) * 4;
}

using Surface = std::unique_ptr<SDL_Surface, void (*)(SDL_Surface*)>;

Surface Own(SDL_Surface* surface) {
  if (!surface) throw FormatError(std::string("This is no picture: ") + SDL_GetError());
  return {surface, SDL_FreeSurface};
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
  SDL_RWops* stream = SDL_RWFromConstMem(file.data(), static_cast<int>(file.size()));
  const Surface decoded = Own(IMG_Load_RW(stream, 1));
  const Surface picture = Own(SDL_ConvertSurfaceFormat(decoded.get(), SDL_PIXELFORMAT_RGBA32, 0));
  std::vector<std::uint8_t> pixels(CountBytes(picture->w, picture->h));
  const auto row = static_cast<std::size_t>(picture->w) * 4;
  for (int y = 0; y < picture->h; y++) {
    const auto* from = static_cast<const std::uint8_t*>(picture->pixels) + y * picture->pitch;
    std::copy_n(from, row, pixels.data() + static_cast<std::size_t>(y) * row);
  }
  return Make<Texture>(picture->w, picture->h, std::move(pixels));
}

}  // namespace Engine
