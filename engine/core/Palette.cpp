#include "engine/core/Palette.h"

#include <charconv>

#include "engine/core/Files.h"

namespace Engine::Palette {
namespace {

const Data& GetFile() {
  static const Data file =
      Data::Parse(ReadFile(Folders::Get().Assets / "palette.json").value_or("{}"), "palette.json");
  return file;
}

std::optional<float> ReadPercentage(std::string_view text) {
  int percent = 0;
  const char* end = text.data() + text.size();
  const auto [rest, error] = std::from_chars(text.data(), end, percent);
  if (error != std::errc() || std::string_view(rest, end) != "%" || percent < 0 || percent > 100) {
    return std::nullopt;
  }
  return static_cast<float>(percent) / 100;
}

}  // namespace

std::optional<Color> FindColor(std::string_view text) {
  const std::size_t blank = text.find(' ');
  const std::string_view name = text.substr(0, blank);
  const Data named = GetFile().Find("colors").Find(name);
  const std::optional<Color> color = named ? Color::Parse(named.AsText()) : Color::Parse(name);
  if (!color || blank == std::string_view::npos) return color;
  const std::optional<float> share = ReadPercentage(text.substr(blank + 1));
  if (!share) return std::nullopt;
  return color->WithAlpha(color->A * *share);
}

Color GetColor(std::string_view text) {
  const std::optional<Color> color = FindColor(text);
  if (!color) throw ArgumentError("The palette has no colour \"" + std::string(text) + "\"");
  return *color;
}

Data FindStyle(std::string_view name) {
  return GetFile().Find("styles").Find(name);
}

}  // namespace Engine::Palette
