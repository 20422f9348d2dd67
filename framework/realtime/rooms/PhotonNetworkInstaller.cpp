/*
 * Registers the room-based server and client as engine components and makes the internal network
 * interfaces resolve to them. The setup functions then give each component its configuration and
 * its bound delegates.
 */
#include "framework/realtime/rooms/PhotonNetworkInstaller.h"

#include "framework/core/dependency/EngineComponentBinding.h"
#include "framework/realtime/rooms/PhotonNetworkClient.h"
#include "framework/realtime/rooms/PhotonNetworkServer.h"
#include "framework/realtime/transport/NetworkInstallers.h"

namespace Quarrow::Network {

void PhotonNetworkInstaller::InstallBindings() {
  auto& container = GetContainer();
  // An earlier binding of the same type is removed first, so that the new one replaces it.
  container.Remove<PhotonNetworkServer>();
  Dependency::BindEngineComponent<PhotonNetworkServer>(container).WithSetup(
      {this, &PhotonNetworkInstaller::SetupServer});
  ReplaceBinding<INetworkServer>(container, kInternalTag).ToLookup<PhotonNetworkServer>();
  container.Remove<PhotonNetworkClient>();
  Dependency::BindEngineComponent<PhotonNetworkClient>(container).WithSetup(
      {this, &PhotonNetworkInstaller::SetupClient});
  ReplaceBinding<INetworkClient>(container, kInternalTag).ToLookup<PhotonNetworkClient>();
}

void PhotonNetworkInstaller::SetupServer(PhotonNetworkServer& server) {
  // Assigns a copy, so later changes to Settings don't reach a server that is already set up.
  server.Config = Settings.Config;
  AddBoundDelegates(GetContainer(), server);
}

void PhotonNetworkInstaller::SetupClient(PhotonNetworkClient& client) {
  client.Config = Settings.Config;
  // The client only stores the scheduler while it is unconnected; its pings begin in OnConnected.
  client.SetScheduler(Dependency::Resolve<Utils::IUpdateScheduler>(GetContainer()));
  AddBoundDelegates(GetContainer(), client);
}

}  // namespace Quarrow::Network
