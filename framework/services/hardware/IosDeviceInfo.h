#pragma once

#include "framework/services/hardware/BaseDeviceInfo.h"

/// Device facts as the plugin on an iPhone tells them. Without the plugin, asking for one throws.
namespace Quarrow::Hardware {

/// Calls the plugin's function "QWEngineHardwareGet" + `fact`.
namespace IosHardwareBridge {
std::string GetText(std::string_view fact);
std::uint64_t GetBytes(std::string_view fact);
bool GetFlag(std::string_view fact);
}  // namespace IosHardwareBridge

class IosMemoryInfo final : public IMemoryInfo {
 public:
  std::uint64_t GetTotalMemory() const override { return IosHardwareBridge::GetBytes("TotalMemory"); }
  std::uint64_t GetFreeMemory() const override { return IosHardwareBridge::GetBytes("FreeMemory"); }
  std::uint64_t GetUsedMemory() const override { return IosHardwareBridge::GetBytes("UsedMemory"); }
  std::uint64_t GetActiveMemory() const override { return IosHardwareBridge::GetBytes("ActiveMemory"); }
};

class IosStorageInfo final : public IStorageInfo {
 public:
  std::uint64_t GetTotalStorage() const override { return IosHardwareBridge::GetBytes("TotalStorage"); }
  std::uint64_t GetFreeStorage() const override { return IosHardwareBridge::GetBytes("FreeStorage"); }
  std::uint64_t GetUsedStorage() const override { return IosHardwareBridge::GetBytes("UsedStorage"); }
};

class IosNetworkInfo final : public INetworkInfo {
 public:
  /// The plugin answers with the name of a status.
  INetworkInfoStatus GetConnectivity() const override;
  /// Any failure gives none.
  std::string GetProxy() const override;
  std::string GetIpAddress() const override { return IosHardwareBridge::GetText("NetworkIpAddress"); }
};

class IosAppInfo final : public IAppInfo {
 public:
  std::string GetSeedId() const override;
  std::string GetId() const override { return IosHardwareBridge::GetText("AppId"); }
  std::string GetVersion() const override { return IosHardwareBridge::GetText("AppVersion"); }
  std::string GetShortVersion() const override { return IosHardwareBridge::GetText("AppShortVersion"); }
  std::string GetLanguage() const override { return IosHardwareBridge::GetText("AppLanguage"); }
  std::string GetCountry() const override { return IosHardwareBridge::GetText("AppCountry"); }
};

class IosDeviceInfo : public BaseDeviceInfo {
 public:
  static constexpr const char* UidKeychainItemId = "QWDeviceID";
  static constexpr const char* UidKeychainAccessGroup = "es.quarrow";

  std::string GetString() const override { return IosHardwareBridge::GetText("DeviceString"); }
  /// Made when it is first asked for, and kept in the keychain.
  std::string GetUid() const override;
  const IMemoryInfo* GetMemoryInfo() const override { return &_memoryInfo; }
  const IStorageInfo* GetStorageInfo() const override { return &_storageInfo; }
  const IAppInfo* GetAppInfo() const override { return &_appInfo; }
  const INetworkInfo* GetNetworkInfo() const override { return &_networkInfo; }
  std::string GetPlatform() const override { return "ios"; }
  std::string GetPlatformVersion() const override {
    return IosHardwareBridge::GetText("DevicePlatformVersion");
  }
  std::string GetArchitecture() const override { return IosHardwareBridge::GetText("DeviceArchitecture"); }
  std::string GetAdvertisingId() const override { return IosHardwareBridge::GetText("DeviceAdvertisingId"); }
  bool IsAdvertisingIdEnabled() const override {
    return IosHardwareBridge::GetFlag("DeviceAdvertisingIdEnabled");
  }
  /// The system doesn't tell it, so it is looked up by the model: -1 for an unknown one.
  int GetCpuFreq() const override;

 private:
  IosMemoryInfo _memoryInfo;
  IosStorageInfo _storageInfo;
  IosAppInfo _appInfo;
  IosNetworkInfo _networkInfo;
  Cached<std::string> _uid;
};

}  // namespace Quarrow::Hardware
