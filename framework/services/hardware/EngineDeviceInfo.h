#pragma once

#include "framework/services/hardware/BaseDeviceInfo.h"
#include "framework/services/hardware/EmptyDeviceInfo.h"

/// Device facts for a platform of which only the engine knows anything.
namespace Quarrow::Hardware {

class EngineNetworkInfo : public INetworkInfo {
 public:
  INetworkInfoStatus GetConnectivity() const override;
  std::string GetProxy() const override;
  std::string GetIpAddress() const override;
};

/// Gives what its members are set to.
struct EngineAppInfo final : IAppInfo {
  std::string SeedId, Id, Version, ShortVersion, Language, Country;

  std::string GetSeedId() const override { return SeedId; }
  std::string GetId() const override { return Id; }
  /// Unless one is set, the present minute: "2403091405".
  std::string GetVersion() const override;
  std::string GetShortVersion() const override { return ShortVersion; }
  /// Unless one is set, the code of the system's language; empty for a language without one.
  std::string GetLanguage() const override;
  std::string GetCountry() const override { return Country; }

 private:
  Cached<std::string> _systemLanguage;
};

struct EngineDeviceInfo : BaseDeviceInfo {
  std::shared_ptr<IMemoryInfo> MemoryInfo = std::make_shared<EmptyMemoryInfo>();
  std::shared_ptr<IStorageInfo> StorageInfo = std::make_shared<EmptyStorageInfo>();
  std::shared_ptr<IAppInfo> AppInfo = std::make_shared<EngineAppInfo>();
  std::shared_ptr<INetworkInfo> NetworkInfo = std::make_shared<EngineNetworkInfo>();
  std::string Platform, AdvertisingId, CpuArchitecture;
  bool AdvertisingIdEnabled = false;

  std::string GetString() const override { return GetModel(); }
  std::string GetUid() const override { return "0"; }
  const IMemoryInfo* GetMemoryInfo() const override { return MemoryInfo.get(); }
  const IStorageInfo* GetStorageInfo() const override { return StorageInfo.get(); }
  const IAppInfo* GetAppInfo() const override { return AppInfo.get(); }
  const INetworkInfo* GetNetworkInfo() const override { return NetworkInfo.get(); }
  /// Unless one is set, that which the engine runs on.
  std::string GetPlatform() const override;
  std::string GetPlatformVersion() const override;
  std::string GetArchitecture() const override { return {}; }
  std::string GetAdvertisingId() const override { return AdvertisingId; }
  bool IsAdvertisingIdEnabled() const override { return AdvertisingIdEnabled; }
  std::string GetCpuArchitecture() const override { return CpuArchitecture; }
};

}  // namespace Quarrow::Hardware
