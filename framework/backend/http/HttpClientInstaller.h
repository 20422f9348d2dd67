#pragma once

#include <string>

#include "framework/core/dependency/Installer.h"
#include "framework/core/dependency/Instance.h"

namespace Quarrow::Hardware {
struct IDeviceInfo;
}

namespace Quarrow::Network {

class CurlHttpClient;
class CurlHttpStreamClient;
class HttpRequest;
class WebRequestHttpClient;

/// The proxy through which a developer watches the traffic.
namespace EditorProxy {

inline constexpr const char* ProxyFilePath = "../.proxy";
/// The client that players get has none.
inline std::string GetProxy() {
  return {};
}

}  // namespace EditorProxy

/// Binds the clients that reach the network. Services ask for the untagged `IHttpClient`, which is the
/// measuring one of `QualityStatsInstaller` around the one bound here.
///
/// A client hears its answers one at a time, so a slow one holds up the next. Analytics, crash reports and
/// newer texts therefore go through a client of their own, behind which no player waits.
class HttpClientInstaller final : public Dependency::ServiceInstaller, public Dependency::IInitializable {
 public:
  static constexpr const char* InternalTag = "internal";
  static constexpr const char* UnawaitedTag = "unawaited";
  static constexpr const char* InternalUnawaitedTag = "internal unawaited";

  struct SettingsData {
    /// The transport's configuration.
    std::string Config = "basegame";
    /// Whether streams go by that configuration too.
    bool EnableHttpStreamPinning = false;
    BOOST_DESCRIBE_CLASS(SettingsData, (), (Config, EnableHttpStreamPinning), (), ())
  };
  SettingsData Settings;

  void InstallBindings() override;
  void Initialize() override;

  Dependency::Provided<CurlHttpClient> CreateCurlHttpClient();
  Dependency::Provided<CurlHttpStreamClient> CreateStreamClient();
  Dependency::Provided<WebRequestHttpClient> CreateWebRequestHttpClient();

 private:
  void OnRequestSetup(HttpRequest& request);

  std::string _httpProxy;
  Engine::Ref<Hardware::IDeviceInfo> _deviceInfo;

  BOOST_DESCRIBE_CLASS(HttpClientInstaller, (ServiceInstaller), (Settings), (), ())
};

}  // namespace Quarrow::Network
