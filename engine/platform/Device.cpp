#include "engine/platform/Device.h"

#include <unistd.h>

#include <random>
#include <thread>

#include "engine/core/Files.h"

namespace Engine {
namespace {

constexpr std::pair<std::string_view, const char*> kLanguages[] = {
    {"Afrikaans", "af"},  {"Arabic", "ar"},     {"Basque", "eu"},    {"Belarusian", "be"},
    {"Bulgarian", "bg"},  {"Catalan", "ca"},    {"Chinese", "zh"},   {"Czech", "cs"},
    {"Danish", "da"},     {"Dutch", "nl"},      {"English", "en"},   {"Estonian", "et"},
    {"Faroese", "fo"},    {"Finnish", "fi"},    {"French", "fr"},    {"German", "de"},
    {"Greek", "el"},      {"Hebrew", "he"},     {"Hungarian", "hu"}, {"Icelandic", "is"},
    {"Indonesian", "id"}, {"Italian", "it"},    {"Japanese", "ja"},  {"Korean", "ko"},
    {"Latvian", "lv"},    {"Lithuanian", "lt"}, {"Norwegian", "no"}, {"Polish", "pl"},
    {"Portuguese", "pt"}, {"Romanian", "ro"},   {"Russian", "ru"},   {"SerboCroatian", "sr"},
    {"Slovak", "sk"},     {"Slovenian", "sl"},  {"Spanish", "es"},   {"Swedish", "sv"},
    {"Thai", "th"},       {"Turkish", "tr"},    {"Ukrainian", "uk"}, {"Vietnamese", "vi"}};

/// Preferences may be deleted by the client; the phone would still know itself.
std::string GetLastingId() {
  const std::filesystem::path file = Folders::Get().Persistent / "device-id";
  std::string id = ReadFile(file).value_or("");
  if (id.size() == 16) return id;
  std::random_device random;
  id.clear();
  while (id.size() < 16) id += "0123456789abcdef"[random() % 16];
  WriteFile(file, id, Access::OwnerOnly);
  return id;
}

}  // namespace

std::string FindLanguageCode(std::string_view name) {
  const auto* found = std::ranges::find(kLanguages, name, &std::pair<std::string_view, const char*>::first);
  return found == std::end(kLanguages) ? "" : found->second;
}

Device& Device::Get() {
  static Device device;
  return device;
}

Device::Device() : Id(GetLastingId()), ProcessorCount(static_cast<int>(std::thread::hardware_concurrency())) {
  const std::int64_t page = sysconf(_SC_PAGESIZE);
  TotalMemory = page * sysconf(_SC_PHYS_PAGES);
  FreeMemory = page * sysconf(_SC_AVPHYS_PAGES);
  std::error_code failed;
  const std::filesystem::space_info space = std::filesystem::space(Folders::Get().Persistent, failed);
  TotalStorage = failed ? 0 : static_cast<std::int64_t>(space.capacity);
  FreeStorage = failed ? 0 : static_cast<std::int64_t>(space.available);
}

void Device::SetLocale(std::string_view locale) {
  const std::string_view language = locale.substr(0, locale.find_first_of("_.@"));
  const auto isSmall = [](char letter) { return letter >= 'a' && letter <= 'z'; };
  if (language.size() < 2 || language.size() > 3 || !std::ranges::all_of(language, isSmall)) return;
  Language = language;
  const auto* known =
      std::ranges::find(kLanguages, Language, &std::pair<std::string_view, const char*>::second);
  LanguageName = known == std::end(kLanguages) ? "Unknown" : known->first;
  // A script may stand before the country, as in "zh_Hans_CN".
  locale = locale.substr(0, locale.find_first_of(".@"));
  Country = locale == language ? "" : locale.substr(locale.rfind('_') + 1);
  // Which letters Chinese has depends on the country.
  if (Language == "zh" && Country.empty()) Country = "CN";
}

}  // namespace Engine
