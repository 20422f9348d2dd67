#include "framework/services/locale/Languages.h"

#include "engine/platform/Device.h"
#include "framework/services/locale/Localization.h"

namespace Quarrow::Locale::Languages {

using Table = std::map<std::string_view, const char*>;

const std::vector<std::string>& DefaultSupportedLanguages() {
  static const std::vector<std::string> languages{"en", "es", "de", "fr", "tr", "it", "pt",      "ru",
                                                  "ja", "ko", "br", "gl", "eu", "ca", "zh-Hans", "zh-Hant"};
  return languages;
}

std::string FixLanguage(const std::string& language) {
  static const Table kIds{{"ca", "es"},
                          {"eu", "es"},
                          {"gl", "es"},
                          {"pt", "br"},
                          {"zh-Hant", TraditionalChineseServerIdentifier},
                          {"zh-TW", TraditionalChineseServerIdentifier},
                          {"zh", TraditionalChineseServerIdentifier},
                          {"zh-HK", TraditionalChineseServerIdentifier},
                          {"zh-Hans", SimplifiedChineseServerIdentifier},
                          {"zh-CN", SimplifiedChineseServerIdentifier},
                          {"zh-SG", SimplifiedChineseServerIdentifier},
                          {"zh-MY", SimplifiedChineseServerIdentifier}};
  const auto found = kIds.find(language);
  return found == kIds.end() ? language : found->second;
}

std::string GetCultureInfo(const std::string& language) {
  static const Table kCultures{{"en", "en-US"},      {"fr", "fr-FR"}, {"tr", "tr-TR"},      {"it", "it-IT"},
                               {"ja", "ja-JP"},      {"ko", "ko-KR"}, {"ru", "ru-RU"},      {"es", "es-ES"},
                               {"ca", "es-ES"},      {"gl", "es-ES"}, {"eu", "es-ES"},      {"de", "de-DE"},
                               {"pt", "pt-PT"},      {"br", "pt-BR"}, {"zh-Hans", "zh-CN"}, {"zh", "zh-CN"},
                               {"zh-Hant", "zh-CN"}, {"tw", "zh-CN"}};
  if (const auto found = kCultures.find(language); found != kCultures.end()) return found->second;
  const Engine::Device& device = Engine::Device::Get();
  return device.Country.empty() ? device.Language : device.Language + '-' + device.Country;
}

std::string GetCode(const std::string& id) {
  const auto found = std::ranges::find(DefaultSupportedLanguages(), id, FixLanguage);
  return found == DefaultSupportedLanguages().end() ? id : *found;
}

std::string Choose(const std::string& language, const std::vector<std::string>& supported) {
  for (const std::string& candidate : {language, language.substr(0, language.rfind('-'))}) {
    const std::string fixed = FixLanguage(candidate);
    if (std::ranges::count(supported, candidate) > 0 || std::ranges::count(supported, fixed) > 0)
      return fixed;
  }
  return Localization::EnglishIdentifier;
}

}  // namespace Quarrow::Locale::Languages
