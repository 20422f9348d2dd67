#include "framework/realtime/connection/ConnectionInstaller.h"

#include "framework/backend/login/ILoginData.h"
#include "framework/core/platform/IDeviceInfo.h"
#include "framework/realtime/connection/ConnectionManager.h"
#include "framework/realtime/websocket/WebSocket.h"
#include "framework/realtime/websocket/WebSocketClient.h"
#include "framework/realtime/websocket/WebSocketSharpClient.h"
#include "framework/services/appevents/IAppEvents.h"
#include "framework/services/locale/Localization.h"
#include "framework/social/members/IPlayerData.h"

namespace Quarrow::Connection {

using namespace Dependency;
using Network::IWebSocketClient;

ENGINE_REGISTER([] { Engine::Register<ConnectionInstaller>("Quarrow.Connection.ConnectionInstaller"); });

template <class Client>
void ConnectionInstaller::BindWebSocket() {
  auto& container = GetContainer();
  const auto create = [this]() -> Provided<Client> {
    return Engine::Make<Client>(Settings.Endpoints, Settings.Protocols,
                                Resolve<Utils::IUpdateScheduler>(GetContainer()));
  };
  Rebind<Client>(container).template ToMethod<Client>({this, create},
                                                      {this, &ConnectionInstaller::SetupWebSocket});
  Rebind<IWebSocketClient>(container, ConnectionManagerTag).ToLookup<Client>();
  Bind<IDisposable>(container).ToLookup<Client>();
}

void ConnectionInstaller::InstallBindings() {
  if (Settings.UseNativeWebsocketIfSupported && WebSockets::WebSocket::IsSupported()) {
    BindWebSocket<WebSockets::WebSocketClient>();
  } else {
    BindWebSocket<WebSockets::WebSocketSharpClient>();
  }
  auto& container = GetContainer();
  Bind<ConnectionManager>(container).ToMethod<ConnectionManager>(
      {this, &ConnectionInstaller::CreateConnectionManager},
      {this, &ConnectionInstaller::SetupConnectionManager});
  Bind<IDisposable>(container).ToLookup<ConnectionManager>();
}

void ConnectionInstaller::SetupWebSocket(IWebSocketClient& client) {
  const auto* device = Resolve<Hardware::IDeviceInfo>(GetContainer());
  const Hardware::INetworkInfo* network = device ? device->GetNetworkInfo() : nullptr;
  if (network && !network->GetProxy().empty()) client.SetProxy(network->GetProxy());
}

Provided<ConnectionManager> ConnectionInstaller::CreateConnectionManager() {
  auto* socket = Resolve<IWebSocketClient>(GetContainer(), ConnectionManagerTag);
  return Engine::Make<ConnectionManager>(*Engine::Require(socket), Settings.Config);
}

void ConnectionInstaller::SetupConnectionManager(ConnectionManager& manager) {
  auto& container = GetContainer();
  manager.SetAppEvents(Resolve<AppEvents::IAppEvents>(container));
  manager.SetScheduler(Resolve<Utils::IUpdateScheduler>(container));
  manager.SetLoginData(Resolve<Login::ILoginData>(container));
  manager.SetPlayerData(Resolve<Social::IPlayerData>(container));
  manager.SetDeviceInfo(Resolve<Hardware::IDeviceInfo>(container));
  manager.SetLocalization(Resolve<Locale::Localization>(container));
}

}  // namespace Quarrow::Connection
