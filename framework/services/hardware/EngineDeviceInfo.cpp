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
  return Utils::FormatDate(Utils::TimeUtils::GetDeviceNow(), "%y%m%d%H%M");
}

std::string EngineAppInfo::GetLanguage() const {
  const auto findCode = [] { return Engine::FindLanguageCode(Device::Get().LanguageName); };
  return Language.empty() ? _systemLanguage.Get(findCode) : Language;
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
