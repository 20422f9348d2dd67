#pragma once

#include "framework/core/dependency/Installer.h"
#include "framework/realtime/connection/ConnectionManagerConfig.h"

namespace Quarrow::Network {
class IWebSocketClient;
}

namespace Quarrow::Connection {

class ConnectionManager;

/// Binds the `ConnectionManager` and its WebSocket.
class ConnectionInstaller final : public Dependency::ServiceInstaller {
 public:
  static constexpr const char* ConnectionManagerTag = "connection_manager";
  /// That of `./serve`, until a login names the backend's own.
  static constexpr const char* DefaultEndpoint = "ws://localhost:7340/wamp";
  static constexpr const char* DefaultWAMPProtocol = "wamp.2.json";

  struct SettingsData {
    std::vector<std::string> Endpoints{DefaultEndpoint};
    std::vector<std::string> Protocols{DefaultWAMPProtocol};
    /// Otherwise the socket runs on a thread.
    bool UseNativeWebsocketIfSupported = true;
    ConnectionManagerConfig Config;
  };
  SettingsData Settings;

  void InstallBindings() override;

 private:
  template <class Client>
  void BindWebSocket();
  void SetupWebSocket(Network::IWebSocketClient& client);
  Dependency::Provided<ConnectionManager> CreateConnectionManager();
  void SetupConnectionManager(ConnectionManager& manager);

  BOOST_DESCRIBE_CLASS(ConnectionInstaller, (ServiceInstaller), (Settings), (), ())
};
BOOST_DESCRIBE_STRUCT(ConnectionInstaller::SettingsData, (),
                      (Endpoints, Protocols, UseNativeWebsocketIfSupported, Config))

}  // namespace Quarrow::Connection
