#include "framework/services/hardware/IosDeviceInfo.h"

#include "engine/core/Enums.h"
#include "engine/net/Uri.h"
#include "framework/core/math/RandomUtils.h"
#include "framework/core/platform/IosPlugin.h"
#include "framework/core/platform/KeychainItem.h"
#include "framework/core/text/StringUtils.h"

namespace Quarrow::Hardware {

static Engine::PlatformValue Ask(std::string_view fact) {
  return Base::IosPlugin::Call("QWEngineHardwareGet" + std::string(fact));
}

std::string IosHardwareBridge::GetText(std::string_view fact) {
  return Engine::AsText(Ask(fact));
}

std::uint64_t IosHardwareBridge::GetBytes(std::string_view fact) {
  return Engine::As<std::int64_t>(Ask(fact));
}

bool IosHardwareBridge::GetFlag(std::string_view fact) {
  return Engine::As<bool>(Ask(fact));
}

INetworkInfoStatus IosNetworkInfo::GetConnectivity() const {
  return Engine::FindEnum<INetworkInfoStatus>(IosHardwareBridge::GetText("NetworkConnectivity"), true)
      .value_or(INetworkInfoStatus::Unknown);
}

std::string IosNetworkInfo::GetProxy() const {
  try {
    return Engine::Uri("http://" + IosHardwareBridge::GetText("NetworkProxy")).ToString();
  } catch (const std::exception&) {
    return {};
  }
}

std::string IosAppInfo::GetSeedId() const {
  return IosKeychain::KeychainItem::GetSeedId();
}

std::string IosDeviceInfo::GetUid() const {
  return _uid.Get([] {
    IosKeychain::KeychainItem item(UidKeychainItemId, UidKeychainAccessGroup, {});
    std::string uid = item.GetValue().value_or("");
    if (uid.empty()) {
      uid = Utils::RandomUtils::GetUuid();
      item.SetValue(uid);
    }
    return uid;
  });
}

int IosDeviceInfo::GetCpuFreq() const {
  static constexpr std::pair<int, const char*> kModelsByMegahertz[] = {
      {412, "iPhone1,1 iPod1,1 iPhone1,2"},
      {520, "Watch1,1 Watch1,2"},
      {532, "iPod2,1"},
      {600, "iPhone2,1 iPod3,1"},
      {800, "iPhone3,1 iPhone3,2 iPhone3,3 iPod4,1 AppleTV2,1 iPhone4,1 iPod5,1"},
      {1000, "iPad1,1 iPad2,1 iPad2,2 iPad2,3 iPad3,1 iPad3,2 iPad3,3 iPad2,5 iPad2,6 iPad2,7 AppleTV3,1"},
      {1100, "iPod7,1"},
      {1300, "iPhone5,1 iPhone5,2 iPhone5,3 iPhone5,4 iPhone6,1 iPhone6,2 iPhone6,3"},
      {1300, "iPad4,4 iPad4,5 iPad4,6 iPad4,7 iPad4,8 iPad4,9"},
      {1400,
       "iPad3,4 iPad3,5 iPad3,6 iPad4,1 iPad4,2 iPad4,3 iPhone7,1 iPhone7,2 AppleTV5,3 iPad5,1 iPad5,2"},
      {1500, "iPad5,3 iPad5,4"},
      {1850, "iPhone8,1 iPhone8,2 iPhone8,4"},
      {2160, "iPad6,3 iPad6,4"},
      {2260, "iPad6,7 iPad6,8"},
      {2340, "iPhone9,1 iPhone9,2 iPhone9,3 iPhone9,4"}};
  for (const auto& [megahertz, models] : kModelsByMegahertz) {
    if (std::ranges::count(Utils::StringUtils::Split(models, ' '), GetModel()) > 0) return megahertz;
  }
  return -1;
}

}  // namespace Quarrow::Hardware
