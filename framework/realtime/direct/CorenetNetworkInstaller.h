#pragma once

#include "framework/core/dependency/Installer.h"
#include "framework/realtime/direct/CorenetNetwork.h"

namespace Quarrow::Network {

struct CorenetNetworkConfig {
  std::string ServerAddress = CorenetNetworkClient::DefaultServerAddr;
  int ServerPort = CorenetNetworkServer::DefaultPort;
};

/// Binds the transport over a direct connection as the internal client and server, in place of any other.
class CorenetNetworkInstaller final : public Dependency::SubInstaller {
 public:
  struct SettingsData {
    CorenetNetworkConfig Config;
  };
  SettingsData Settings;

  void InstallBindings() override;

 private:
  template <class Transport, class Interface>
  void BindTransport(Dependency::Provided<Transport> (CorenetNetworkInstaller::*create)());
  Dependency::Provided<CorenetNetworkServer> CreateServer();
  Dependency::Provided<CorenetNetworkClient> CreateClient();
};

}  // namespace Quarrow::Network
