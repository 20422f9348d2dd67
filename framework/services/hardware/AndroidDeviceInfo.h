#pragma once

#include "framework/core/platform/AndroidContext.h"
#include "framework/services/hardware/EngineDeviceInfo.h"

/// Device facts as an Android phone tells them. What doesn't change is asked for once.
namespace Quarrow::Hardware {

/// A failure of the phone's side gives 0.
class AndroidMemoryInfo final : public IMemoryInfo {
 public:
  /// A fresh snapshot.
  static Base::AndroidContext::Handle GetMemoryInfo();

  std::uint64_t GetTotalMemory() const override;
  std::uint64_t GetFreeMemory() const override;
  std::uint64_t GetUsedMemory() const override;
  std::uint64_t GetActiveMemory() const override { return GetUsedMemory(); }
};

/// Of the data directory. A failure of the phone's side gives 0.
class AndroidStorageInfo final : public IStorageInfo {
 public:
  static const std::string& GetRootPath();
  static const std::string& GetDataPath();
  static Base::AndroidContext::Handle StatFs(const std::string& path);

  std::uint64_t GetTotalStorage() const override;
  std::uint64_t GetFreeStorage() const override;
  std::uint64_t GetUsedStorage() const override;
};

class AndroidNetworkInfo final : public EngineNetworkInfo {
 public:
  /// A search that fails is logged, gives nothing, and is repeated next time.
  std::string GetProxy() const override;

 private:
  Cached<std::string> _proxy;
};

class AndroidAppInfo final : public IAppInfo {
 public:
  /// Throws on any other platform.
  AndroidAppInfo();

  static const std::string& GetPackageName();
  static Base::AndroidContext::Handle GetPackageInfo();
  static Base::AndroidContext::Handle GetLocale();

  std::string GetSeedId() const override { return GetPackageName(); }
  std::string GetId() const override { return GetPackageName(); }
  std::string GetVersion() const override;
  std::string GetShortVersion() const override;
  std::string GetLanguage() const override;
  std::string GetCountry() const override;

 private:
  Cached<std::string> _version, _shortVersion, _language, _country;
};

class AndroidDeviceInfo : public BaseDeviceInfo {
 public:
  /// By the name of the constant that names it: "ACTIVITY_SERVICE".
  static Base::AndroidContext::Handle GetSystemService(std::string_view name);
  static Base::AndroidContext::Handle GetActivityManager() { return GetSystemService("ACTIVITY_SERVICE"); }

  std::string GetString() const override;
  std::string GetUid() const override;
  const IMemoryInfo* GetMemoryInfo() const override { return &_memoryInfo; }
  const IStorageInfo* GetStorageInfo() const override { return &_storageInfo; }
  const IAppInfo* GetAppInfo() const override { return &_appInfo; }
  const INetworkInfo* GetNetworkInfo() const override { return &_networkInfo; }
  std::string GetPlatform() const override { return "android"; }
  std::string GetPlatformVersion() const override;
  std::string GetArchitecture() const override;
  std::string GetAdvertisingId() const override;
  bool IsAdvertisingIdEnabled() const override;

 private:
  bool IsGooglePlayServicesAvailable() const;

  AndroidMemoryInfo _memoryInfo;
  AndroidStorageInfo _storageInfo;
  AndroidAppInfo _appInfo;
  AndroidNetworkInfo _networkInfo;
  Cached<std::string> _string, _uid, _platformVersion, _architecture, _advertisingId;
  Cached<bool> _isGooglePlayServicesAvailable, _advertisingIdEnabled;
};

/// The one that the client uses.
class QuarrowDeviceInfo final : public AndroidDeviceInfo {};

}  // namespace Quarrow::Hardware
