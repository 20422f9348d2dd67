#pragma once

#include <memory>

#include "engine/core/Watched.h"
#include "framework/core/platform/IDeviceInfo.h"

/// Device facts that are whatever their members are set to.
namespace Quarrow::Hardware {

struct EmptyMemoryInfo : IMemoryInfo, Engine::Watched {
  std::uint64_t TotalMemory = 0, FreeMemory = 0, UsedMemory = 0, ActiveMemory = 0;

  std::uint64_t GetTotalMemory() const override { return TotalMemory; }
  std::uint64_t GetFreeMemory() const override { return FreeMemory; }
  std::uint64_t GetUsedMemory() const override { return UsedMemory; }
  std::uint64_t GetActiveMemory() const override { return ActiveMemory; }
};

struct EmptyStorageInfo : IStorageInfo, Engine::Watched {
  std::uint64_t TotalStorage = 0, FreeStorage = 0, UsedStorage = 0;

  std::uint64_t GetTotalStorage() const override { return TotalStorage; }
  std::uint64_t GetFreeStorage() const override { return FreeStorage; }
  std::uint64_t GetUsedStorage() const override { return UsedStorage; }
};

struct EmptyAppInfo : IAppInfo, Engine::Watched {
  std::string SeedId, Id, Version, ShortVersion, Language, Country;

  std::string GetSeedId() const override { return SeedId; }
  std::string GetId() const override { return Id; }
  std::string GetVersion() const override { return Version; }
  std::string GetShortVersion() const override { return ShortVersion; }
  std::string GetLanguage() const override { return Language; }
  std::string GetCountry() const override { return Country; }
};

struct EmptyNetworkInfo : INetworkInfo, Engine::Watched {
  INetworkInfoStatus Connectivity = INetworkInfoStatus::Unknown;
  std::string Proxy, IpAddress;

  INetworkInfoStatus GetConnectivity() const override { return Connectivity; }
  std::string GetProxy() const override { return Proxy; }
  std::string GetIpAddress() const override { return IpAddress; }
};

struct EmptyDeviceInfo : IDeviceInfo, Engine::Watched {
  std::shared_ptr<EmptyMemoryInfo> MemoryInfo = std::make_shared<EmptyMemoryInfo>();
  std::shared_ptr<EmptyStorageInfo> StorageInfo = std::make_shared<EmptyStorageInfo>();
  std::shared_ptr<EmptyAppInfo> AppInfo = std::make_shared<EmptyAppInfo>();
  std::shared_ptr<EmptyNetworkInfo> NetworkInfo = std::make_shared<EmptyNetworkInfo>();
  std::string String, Uid, Platform, PlatformVersion, Architecture, Model, Language, AdvertisingId;
  bool AdvertisingIdEnabled = false;
  Engine::Vector2 ScreenSize;
  float ScreenDpi = 0;
  int MaxTextureSize = 0, CpuCores = 0, CpuFreq = 0, OpenglShadingVersion = 0, OpenglMemorySize = 0;
  std::string CpuModel, CpuArchitecture, OpenglVendor, OpenglRenderer, OpenglExtensions, OpenglVersion;

  std::string GetString() const override { return String; }
  std::string GetUid() const override { return Uid; }
  const IMemoryInfo* GetMemoryInfo() const override { return MemoryInfo.get(); }
  const IStorageInfo* GetStorageInfo() const override { return StorageInfo.get(); }
  const IAppInfo* GetAppInfo() const override { return AppInfo.get(); }
  const INetworkInfo* GetNetworkInfo() const override { return NetworkInfo.get(); }
  std::string GetPlatform() const override { return Platform; }
  std::string GetPlatformVersion() const override { return PlatformVersion; }
  std::string GetArchitecture() const override { return Architecture; }
  std::string GetModel() const override { return Model; }
  std::string GetLanguage() const override { return Language; }
  std::string GetAdvertisingId() const override { return AdvertisingId; }
  bool IsAdvertisingIdEnabled() const override { return AdvertisingIdEnabled; }
  int GetMaxTextureSize() const override { return MaxTextureSize; }
  Engine::Vector2 GetScreenSize() const override { return ScreenSize; }
  float GetScreenDpi() const override { return ScreenDpi; }
  int GetCpuCores() const override { return CpuCores; }
  int GetCpuFreq() const override { return CpuFreq; }
  std::string GetCpuModel() const override { return CpuModel; }
  std::string GetCpuArchitecture() const override { return CpuArchitecture; }
  std::string GetOpenglVendor() const override { return OpenglVendor; }
  std::string GetOpenglRenderer() const override { return OpenglRenderer; }
  std::string GetOpenglExtensions() const override { return OpenglExtensions; }
  int GetOpenglShadingVersion() const override { return OpenglShadingVersion; }
  std::string GetOpenglVersion() const override { return OpenglVersion; }
  int GetOpenglMemorySize() const override { return OpenglMemorySize; }
};

}  // namespace Quarrow::Hardware
