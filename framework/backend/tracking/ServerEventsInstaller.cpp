#include "framework/backend/tracking/ServerEventsInstaller.h"

#include "framework/backend/errors/GameErrorHandlerExtensions.h"
#include "framework/backend/errors/IGameErrorHandler.h"
#include "framework/backend/http/HttpClientInstaller.h"
#include "framework/backend/http/IHttpClient.h"
#include "framework/backend/login/ILoginData.h"
#include "framework/backend/sync/ServerBridges.h"
#include "framework/core/platform/IDeviceInfo.h"
#include "framework/services/appevents/IAppEvents.h"
#include "framework/services/crash/IBreadcrumbManager.h"
#include "framework/tracking/EmptyEventTracker.h"

namespace Quarrow::ServerEvents {

using namespace Dependency::DependencyContainerExtensions;

void ServerEventsInstaller::InstallBindings() {
  auto& container = GetContainer();
  if (Settings.UseEmpty) {
    Bind<IEventTracker>(container).ToSingle<EmptyEventTracker>();
  } else {
    Rebind<QuarrowEventTracker>(container).ToMethod({this, &ServerEventsInstaller::CreateEventTracker},
                                                    {this, &ServerEventsInstaller::SetupEventTracker});
    Rebind<IEventTracker>(container).ToLookup<QuarrowEventTracker>();
    ScriptEvents::BindBridge<ScriptEvents::ServerEventsBridge, IEventTracker>(container);
  }
  Bind<IDisposable>(container).ToLookup<IEventTracker>();
}

Dependency::Provided<QuarrowEventTracker> ServerEventsInstaller::CreateEventTracker() {
  return Engine::Make<QuarrowEventTracker>(Resolve<Utils::IUpdateScheduler>(GetContainer()),
                                           /*autoStart=*/false, Settings);
}

/// Apart from making the tracker, since the queue and the login need it too.
void ServerEventsInstaller::SetupEventTracker(QuarrowEventTracker& tracker) {
  auto& container = GetContainer();
  tracker.SetServices(
      {.HttpClient = Resolve<Network::IHttpClient>(container, Network::HttpClientInstaller::UnawaitedTag),
       .LoginData = Resolve<Login::ILoginData>(container),
       .DeviceInfo = Resolve<Hardware::IDeviceInfo>(container),
       .CommandQueue = Resolve<ServerSync::ICommandQueue>(container),
       .BreadcrumbManager = Resolve<Crash::IBreadcrumbManager>(container)});
  tracker.SetAppEvents(Resolve<AppEvents::IAppEvents>(container));
  if (auto* handler = Resolve<GameLoading::IGameErrorHandler>(container))
    GameLoading::GameErrorHandlerExtensions::Setup(handler, tracker);
}

}  // namespace Quarrow::ServerEvents
