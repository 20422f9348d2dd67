#include "framework/realtime/direct/CorenetNetworkInstaller.h"

#include "framework/realtime/transport/NetworkInstallers.h"

namespace Quarrow::Network {

using Dependency::Provided;

template <class Transport, class Interface>
void CorenetNetworkInstaller::BindTransport(Provided<Transport> (CorenetNetworkInstaller::*create)()) {
  auto& container = GetContainer();
  ReplaceBinding<Transport>(container).template ToMethod<Transport>(
      {this, create}, {this, [this](Transport& transport) { AddBoundDelegates(GetContainer(), transport); }});
  Dependency::Bind<IDisposable>(container).ToLookup<Transport>();
  ReplaceBinding<Interface>(container, kInternalTag).template ToLookup<Transport>();
}

void CorenetNetworkInstaller::InstallBindings() {
  BindTransport<CorenetNetworkServer, INetworkServer>(&CorenetNetworkInstaller::CreateServer);
  BindTransport<CorenetNetworkClient, INetworkClient>(&CorenetNetworkInstaller::CreateClient);
}

Provided<CorenetNetworkServer> CorenetNetworkInstaller::CreateServer() {
  return Engine::Make<CorenetNetworkServer>(Dependency::Resolve<Utils::IUpdateScheduler>(GetContainer()),
                                            Settings.Config.ServerPort);
}

Provided<CorenetNetworkClient> CorenetNetworkInstaller::CreateClient() {
  return Engine::Make<CorenetNetworkClient>(Settings.Config.ServerAddress, Settings.Config.ServerPort);
}

}  // namespace Quarrow::Network
