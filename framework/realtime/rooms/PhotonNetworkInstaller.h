#pragma once

#include "framework/core/dependency/Installer.h"
#include "framework/realtime/rooms/PhotonNetworkConfig.h"

namespace Quarrow::Network {

class PhotonNetworkClient;
class PhotonNetworkServer;

/// Binds the transport through a room as the internal client and server, in place of any other.
class PhotonNetworkInstaller final : public Dependency::SubInstaller {
 public:
  struct SettingsData {
    PhotonNetworkConfig Config;
  };
  SettingsData Settings;

  void InstallBindings() override;

 private:
  void SetupServer(PhotonNetworkServer& server);
  void SetupClient(PhotonNetworkClient& client);
};

}  // namespace Quarrow::Network
