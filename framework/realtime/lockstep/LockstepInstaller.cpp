#include "framework/realtime/lockstep/LockstepInstaller.h"

using namespace Quarrow::Lockstep;
using Quarrow::Dependency::Bind;
using Quarrow::Dependency::Rebind;
using Quarrow::Dependency::Resolve;
using Quarrow::Matchmaking::IMatchmakingServer;
using Quarrow::Utils::IUpdateScheduler;

ENGINE_REGISTER([] { Engine::Register<LockstepInstaller>("LockstepInstaller"); });

namespace {

template <class T>
std::shared_ptr<T> OrDefault(const std::shared_ptr<T>& setting) {
  return setting ? setting : std::make_shared<T>();
}

}  // namespace

void LockstepInstaller::InstallBindings() {
  auto& container = GetContainer();
  Rebind<LockstepConfig>(container).ToMethod({this, &LockstepInstaller::CreateConfig});
  Rebind<LockstepServerConfig>(container).ToMethod({this, &LockstepInstaller::CreateServerConfig});
  Rebind<LockstepClientConfig>(container).ToMethod({this, &LockstepInstaller::CreateClientConfig});
  Rebind<LockstepClient>(container).ToMethod({this, &LockstepInstaller::CreateClientController});
  Bind<Quarrow::IDisposable>(container).ToLookup<LockstepClient>();
  Rebind<LockstepCommandFactory>(container).ToMethod({this, &LockstepInstaller::CreateCommandFactory});
  Rebind<LockstepReplay>(container).ToMethod({this, &LockstepInstaller::CreateReplay});
  Rebind<LockstepNetworkClient>(container).ToMethod(
      {this, &LockstepInstaller::CreateClientNetworkController});
  Rebind<LockstepNetworkServer>(container).ToMethod(
      {this, &LockstepInstaller::CreateServerNetworkController});
}

LockstepInstaller::Provided<LockstepConfig> LockstepInstaller::CreateConfig() {
  return OrDefault(Settings.Config);
}

LockstepInstaller::Provided<LockstepServerConfig> LockstepInstaller::CreateServerConfig() {
  return OrDefault(Settings.ServerConfig);
}

LockstepInstaller::Provided<LockstepClientConfig> LockstepInstaller::CreateClientConfig() {
  return OrDefault(Settings.ClientConfig);
}

LockstepInstaller::Provided<LockstepClient> LockstepInstaller::CreateClientController() {
  auto client = Engine::Make<LockstepClient>(Resolve<IUpdateScheduler>(GetContainer()));
  client->SetConfig(Get<LockstepConfig>());
  client->SetClientConfig(Get<LockstepClientConfig>());
  return client;
}

LockstepInstaller::Provided<LockstepCommandFactory> LockstepInstaller::CreateCommandFactory() {
  return std::make_shared<LockstepCommandFactory>();
}

LockstepInstaller::Provided<LockstepReplay> LockstepInstaller::CreateReplay() {
  return Engine::Make<LockstepReplay>(Get<LockstepClient>(), Get<LockstepCommandFactory>());
}

LockstepInstaller::Provided<LockstepNetworkClient> LockstepInstaller::CreateClientNetworkController() {
  using Quarrow::ServerEvents::IEventTracker;
  auto client = Engine::Make<LockstepNetworkClient>(Get<Quarrow::Network::INetworkClient>(),
                                                    Get<LockstepClient>(), Get<LockstepCommandFactory>());
  client->SetSendTrack({&Get<IEventTracker>(), &IEventTracker::TrackSystemEvent});
  return client;
}

LockstepInstaller::Provided<LockstepNetworkServer> LockstepInstaller::CreateServerNetworkController() {
  auto server = Engine::Make<LockstepNetworkServer>(Get<Quarrow::Network::INetworkServer>(),
                                                    Resolve<IMatchmakingServer>(GetContainer()),
                                                    Resolve<IUpdateScheduler>(GetContainer()));
  server->SetConfig(Get<LockstepConfig>());
  server->SetServerConfig(Get<LockstepServerConfig>());
  if (Settings.RunLocalServerClient)
    server->RegisterLocalClient(Get<LockstepClient>(), Get<LockstepCommandFactory>());
  return server;
}
