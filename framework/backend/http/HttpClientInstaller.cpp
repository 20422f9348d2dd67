#include "framework/backend/http/HttpClientInstaller.h"

#include "framework/backend/http/curl/CurlHttpClient.h"
#include "framework/backend/http/curl/CurlHttpStreamClient.h"
#include "framework/backend/http/web/WebRequestHttpClient.h"
#include "framework/core/dependency/DependencyContainer.h"
#include "framework/core/platform/IDeviceInfo.h"
#include "framework/services/appevents/IAppEvents.h"

namespace Quarrow::Network {

using namespace Dependency;
using AppEvents::IAppEvents;

ENGINE_REGISTER([] { Engine::Register<HttpClientInstaller>("Quarrow.Network.HttpClientInstaller"); });

namespace {

Utils::ICoroutineRunner& GetRunner(DependencyContainer& container) {
  return *Engine::Require(Resolve<Utils::ICoroutineRunner>(container));
}

}  // namespace

void HttpClientInstaller::InstallBindings() {
  auto& container = GetContainer();
  Bind<IInitializable>(container).ToInstance(this);

  const auto bindClient = [&](const char* tag, const std::optional<std::string>& ownTag) {
    Rebind<CurlHttpClient>(container, ownTag).ToMethod({this, &HttpClientInstaller::CreateCurlHttpClient});
    Rebind<IHttpClient>(container, tag).ToLookup<CurlHttpClient>(ownTag);
    Bind<IDisposable>(container).ToLookup<IHttpClient>(tag);
  };
  bindClient(InternalTag, {});
  bindClient(InternalUnawaitedTag, InternalUnawaitedTag);

  Bind<CurlHttpStreamClient>(container).ToMethod({this, &HttpClientInstaller::CreateStreamClient});
  Rebind<IHttpStreamClient>(container).ToLookup<CurlHttpStreamClient>();
  Bind<IDisposable>(container).ToLookup<IHttpStreamClient>();
}

void HttpClientInstaller::Initialize() {
  _httpProxy = EditorProxy::GetProxy();
  _deviceInfo = Resolve<Hardware::IDeviceInfo>(GetContainer());
}

Provided<CurlHttpClient> HttpClientInstaller::CreateCurlHttpClient() {
  auto client = Engine::Make<CurlHttpClient>(GetRunner(GetContainer()));
  client->SetAppEvents(Resolve<IAppEvents>(GetContainer()));
  client->RequestSetup.Add({this, &HttpClientInstaller::OnRequestSetup});
  client->SetConfig(Settings.Config);
  return client;
}

Provided<CurlHttpStreamClient> HttpClientInstaller::CreateStreamClient() {
  auto client =
      Engine::Make<CurlHttpStreamClient>(GetRunner(GetContainer()), Resolve<IAppEvents>(GetContainer()));
  client->RequestSetup.Add({this, &HttpClientInstaller::OnRequestSetup});
  if (Settings.EnableHttpStreamPinning) client->SetConfig(Settings.Config);
  return client;
}

Provided<WebRequestHttpClient> HttpClientInstaller::CreateWebRequestHttpClient() {
  auto client = Engine::Make<WebRequestHttpClient>(GetRunner(GetContainer()));
  client->RequestSetup.Add({this, &HttpClientInstaller::OnRequestSetup});
  return client;
}

void HttpClientInstaller::OnRequestSetup(HttpRequest& request) {
  if (request.GetProxy().empty()) request.SetProxy(_httpProxy);
  const Hardware::INetworkInfo* network = _deviceInfo ? _deviceInfo->GetNetworkInfo() : nullptr;
  if (request.GetProxy().empty() && network) request.SetProxy(network->GetProxy());
}

}  // namespace Quarrow::Network
