#include "framework/realtime/transport/NetworkInstallers.h"

#include "framework/realtime/transport/LocalNetwork.h"

namespace Quarrow::Network {

ENGINE_REGISTER([] { Engine::Register<NetworkStatsInstaller>("Quarrow.Network.NetworkStatsInstaller"); });

void AddBoundDelegates(Dependency::DependencyContainer& container, INetworkServer& server) {
  for (auto* delegate : container.ResolveList<INetworkServerDelegate>()) server.AddDelegate(delegate);
}

void AddBoundDelegates(Dependency::DependencyContainer& container, INetworkClient& client) {
  for (auto* delegate : container.ResolveList<INetworkClientDelegate>()) client.AddDelegate(delegate);
}

void LocalNetworkInstaller::InstallBindings() {
  auto& container = GetContainer();
  ReplaceBinding<LocalNetworkServer>(container).ToMethod<LocalNetworkServer>(
      {this, &LocalNetworkInstaller::CreateServer}, {this, &LocalNetworkInstaller::SetupServer});
  ReplaceBinding<INetworkServer>(container, kInternalTag).ToLookup<LocalNetworkServer>();
  ReplaceBinding<LocalNetworkClient>(container).ToMethod<LocalNetworkClient>(
      {this, &LocalNetworkInstaller::CreateClient}, {this, &LocalNetworkInstaller::SetupClient});
  ReplaceBinding<INetworkClient>(container, kInternalTag).ToLookup<LocalNetworkClient>();
}

Dependency::Provided<LocalNetworkServer> LocalNetworkInstaller::CreateServer() {
  return Engine::Make<LocalNetworkServer>();
}

void LocalNetworkInstaller::SetupServer(LocalNetworkServer& server) {
  AddBoundDelegates(GetContainer(), server);
}

Dependency::Provided<LocalNetworkClient> LocalNetworkInstaller::CreateClient() {
  return Engine::Make<LocalNetworkClient>(Dependency::Resolve<LocalNetworkServer>(GetContainer()));
}

void LocalNetworkInstaller::SetupClient(LocalNetworkClient& client) {
  AddBoundDelegates(GetContainer(), client);
}

void NetworkStatsInstaller::InstallBindings() {
  auto& container = GetContainer();
  if (Rebind) {
    Dependency::Bind<INetworkServer>(container).ToMethod({this, &NetworkStatsInstaller::CreateServer});
    Dependency::Bind<INetworkClient>(container).ToMethod({this, &NetworkStatsInstaller::CreateClient});
  } else {
    Dependency::Bind<INetworkServer>(container).ToLookup<INetworkServer>(kInternalTag);
  }
  // Behind the measured client, where there is one.
  Dependency::Bind<INetworkClient>(container).ToLookup<INetworkClient>(kInternalTag);
}

Dependency::Provided<INetworkServer> NetworkStatsInstaller::CreateServer() {
  auto* server = Dependency::Resolve<INetworkServer>(GetContainer(), kInternalTag);
  return Engine::Make<NetworkStatsServer>(*Engine::Require(server),
                                          Dependency::Resolve<Utils::IUpdateScheduler>(GetContainer()));
}

Dependency::Provided<INetworkClient> NetworkStatsInstaller::CreateClient() {
  auto* client = Dependency::Resolve<INetworkClient>(GetContainer(), kInternalTag);
  return Engine::Make<NetworkStatsClient>(*Engine::Require(client),
                                          Dependency::Resolve<Utils::IUpdateScheduler>(GetContainer()));
}

}  // namespace Quarrow::Network
