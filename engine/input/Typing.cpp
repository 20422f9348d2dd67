#include "engine/input/Typing.h"

namespace Engine {
namespace {

/// The sign for a coloured picture, the joiner, the skin colours, and the letters that name a region's flag.
bool IsHidden(std::string_view character) {
  return character == "\uFE0F" || character == "\u200D" ||
         (character >= "\U0001F3FB" && character <= "\U0001F3FF") ||
         (character >= "\U000E0020" && character <= "\U000E007F");
}

std::size_t FindBegin(std::string_view text, std::size_t place) {
  if (place > 0) place--;
  while (place > 0 && (static_cast<unsigned char>(text[place]) & 0xC0) == 0x80) place--;
  return place;
}

}  // namespace

std::size_t StepBack(std::string_view text, std::size_t place) {
  std::size_t begin = FindBegin(text, place);
  while (begin > 0 && IsHidden(text.substr(begin, place - begin))) {
    place = begin;
    begin = FindBegin(text, place);
  }
  return begin;
}

}  // namespace Engine
