#include "framework/services/hardware/EngineDeviceInfo.h"

#include "engine/platform/Device.h"
#include "engine/platform/Platform.h"
#include "framework/core/TimeUtils.h"
#include "framework/core/text/DateText.h"

namespace Quarrow::Hardware {

using Engine::Device;

INetworkInfoStatus EngineNetworkInfo::GetConnectivity() const {
  switch (Device::Get().Network) {
    case Engine::Reachability::None:
      return INetworkInfoStatus::NotReachable;
    case Engine::Reachability::Carrier:
      return INetworkInfoStatus::ReachableViaWWAN;
    case Engine::Reachability::LocalNetwork:
      return INetworkInfoStatus::ReachableViaWiFi;
  }
  return INetworkInfoStatus::Unknown;
}

std::string EngineNetworkInfo::GetProxy() const {
  const std::string& proxy = Device::Get().Proxy;
  return proxy.empty() ? proxy : "http://" + proxy + '/';
}

std::string EngineNetworkInfo::GetIpAddress() const {
  const std::vector<std::string>& addresses = Device::Get().Addresses;
  return addresses.empty() ? std::string() : addresses.front();
}

std::string EngineAppInfo::GetVersion() const {
  if (!Version.empty()) return Version;
  return Utils::FormatDate(Utils::TimeUtils::GetNow() - Utils::TimeUtils::GetOffset(), "%y%m%d%H%M");
}

static std::string FindSystemLanguageCode() {
  static constexpr std::pair<std::string_view, const char*> kCodes[] = {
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
  for (const auto& [name, code] : kCodes) {
    if (name == Device::Get().LanguageName) return code;
  }
  return {};
}

std::string EngineAppInfo::GetLanguage() const {
  return Language.empty() ? _systemLanguage.Get(FindSystemLanguageCode) : Language;
}

std::string EngineDeviceInfo::GetPlatform() const {
  if (!Platform.empty()) return Platform;
  switch (Engine::GetPlatform()) {
    case Engine::Platform::TvOs:
      return "tvos";
    case Engine::Platform::Android:
      return "android";
    case Engine::Platform::Ios:
      return "ios";
    default:
      return "engine";
  }
}

std::string EngineDeviceInfo::GetPlatformVersion() const {
  return Device::Get().SystemVersion;
}

}  // namespace Quarrow::Hardware
