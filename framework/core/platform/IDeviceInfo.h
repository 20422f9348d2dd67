#pragma once

#include <boost/describe.hpp>
#include <cstdint>
#include <string>

#include "engine/core/math/Vector.h"

namespace Quarrow::Hardware {

enum class INetworkInfoStatus : int {
  NotReachable = 0,
  ReachableViaWiFi = 1,
  ReachableViaWWAN = 2,
  Unknown = 3
};
BOOST_DESCRIBE_ENUM(INetworkInfoStatus, NotReachable, ReachableViaWiFi, ReachableViaWWAN, Unknown)

/// Counts of bytes.
struct IMemoryInfo {
  virtual ~IMemoryInfo() = default;
  virtual std::uint64_t GetTotalMemory() const = 0;
  virtual std::uint64_t GetFreeMemory() const = 0;
  virtual std::uint64_t GetUsedMemory() const = 0;
  virtual std::uint64_t GetActiveMemory() const = 0;
  std::string ToString() const;
};

/// Counts of bytes.
struct IStorageInfo {
  virtual ~IStorageInfo() = default;
  virtual std::uint64_t GetTotalStorage() const = 0;
  virtual std::uint64_t GetFreeStorage() const = 0;
  virtual std::uint64_t GetUsedStorage() const = 0;
  std::string ToString() const;
};

struct IAppInfo {
  virtual ~IAppInfo() = default;
  /// What the app's identifier begins with; on Android the package name.
  virtual std::string GetSeedId() const = 0;
  virtual std::string GetId() const = 0;
  virtual std::string GetVersion() const = 0;
  /// The version that players see.
  virtual std::string GetShortVersion() const = 0;
  // Codes of the app's language and country.
  virtual std::string GetLanguage() const = 0;
  virtual std::string GetCountry() const = 0;
  std::string ToString() const;
};

struct INetworkInfo {
  virtual ~INetworkInfo() = default;
  virtual INetworkInfoStatus GetConnectivity() const = 0;
  /// An address; empty without a proxy.
  virtual std::string GetProxy() const = 0;
  virtual std::string GetIpAddress() const = 0;
  std::string ToString() const;
};

/// What the client runs on. Its parts may be absent.
struct IDeviceInfo {
  virtual ~IDeviceInfo() = default;
  /// Maker and model, for people.
  virtual std::string GetString() const = 0;
  /// Names the device, and stays the same.
  virtual std::string GetUid() const = 0;
  virtual const IMemoryInfo* GetMemoryInfo() const = 0;
  virtual const IStorageInfo* GetStorageInfo() const = 0;
  virtual const IAppInfo* GetAppInfo() const = 0;
  virtual const INetworkInfo* GetNetworkInfo() const = 0;
  /// "android"
  virtual std::string GetPlatform() const = 0;
  virtual std::string GetPlatformVersion() const = 0;
  virtual std::string GetArchitecture() const = 0;
  virtual std::string GetModel() const = 0;
  /// The name of the system's language, in English.
  virtual std::string GetLanguage() const = 0;
  virtual std::string GetAdvertisingId() const = 0;
  virtual bool IsAdvertisingIdEnabled() const = 0;
  virtual int GetMaxTextureSize() const = 0;
  virtual Engine::Vector2 GetScreenSize() const = 0;
  virtual float GetScreenDpi() const = 0;
  virtual int GetCpuCores() const = 0;
  /// In MHz.
  virtual int GetCpuFreq() const = 0;
  virtual std::string GetCpuModel() const = 0;
  virtual std::string GetCpuArchitecture() const = 0;
  virtual std::string GetOpenglVendor() const = 0;
  virtual std::string GetOpenglRenderer() const = 0;
  virtual std::string GetOpenglExtensions() const = 0;
  virtual int GetOpenglShadingVersion() const = 0;
  virtual std::string GetOpenglVersion() const = 0;
  /// In MB.
  virtual int GetOpenglMemorySize() const = 0;
  std::string GetIDFA() const { return GetAdvertisingId(); }
  std::string ToString() const;
};

/// A line for each fact, "label: value", and no line feed at the end. Each interface's `ToString` gives this.
namespace InfoToStringExtension {
std::string ToString(const IMemoryInfo& info);
std::string ToString(const IStorageInfo& info);
std::string ToString(const IAppInfo& info);
std::string ToString(const INetworkInfo& info);
std::string ToString(const IDeviceInfo& info);
}  // namespace InfoToStringExtension

}  // namespace Quarrow::Hardware
