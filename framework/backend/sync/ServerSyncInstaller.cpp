#include "framework/backend/sync/ServerSyncInstaller.h"

#include "framework/attributes/storage/StorageInstaller.h"
#include "framework/backend/errors/GameErrorHandlerExtensions.h"
#include "framework/backend/errors/IGameErrorHandler.h"
#include "framework/backend/http/IHttpClient.h"
#include "framework/backend/login/ILoginData.h"
#include "framework/backend/sync/ServerBridges.h"
#include "framework/services/appevents/IAppEvents.h"
#include "framework/sync/CommandReceiver.h"
#include "framework/sync/EmptyCommandQueue.h"

namespace Quarrow::ServerSync {

using namespace Dependency::DependencyContainerExtensions;
using Engine::Require;

void ServerSyncInstaller::InstallBindings() {
  auto& container = GetContainer();
  if (Settings.UseEmpty) {
    Bind<ICommandQueue>(container).ToSingle<EmptyCommandQueue>();
  } else {
    Rebind<ICommandQueue>(container).ToMethod<CommandQueue>({this, &ServerSyncInstaller::CreateCommandQueue},
                                                            {this, &ServerSyncInstaller::SetupCommandQueue});
    ScriptEvents::BindBridge<ScriptEvents::ServerSyncBridge, ICommandQueue>(container);
  }
  Bind<IDisposable>(container).ToLookup<ICommandQueue>();
  Rebind<CommandReceiver>(container).ToSingle();
}

Dependency::Provided<CommandQueue> ServerSyncInstaller::CreateCommandQueue() {
  auto& container = GetContainer();
  return Engine::Make<CommandQueue>(Resolve<Utils::IUpdateScheduler>(container),
                                    *Require(Resolve<Network::IHttpClient>(container)), Settings);
}

/// Apart from making the queue, since the tracker and the queue need each other.
void ServerSyncInstaller::SetupCommandQueue(CommandQueue& queue) {
  using ServerEvents::IEventTracker;
  auto& container = GetContainer();
  queue.SetAppEvents(Resolve<AppEvents::IAppEvents>(container));
  queue.SetTrackEvent({Require(Resolve<IEventTracker>(container)), &IEventTracker::TrackSystemEvent});
  queue.SetLoginData(Resolve<Login::ILoginData>(container));
  queue.SetCommandReceiver(Resolve<CommandReceiver>(container));
  queue.SetStorage(Resolve<Attributes::IAttrStorage>(container, Attributes::StorageInstaller::VolatileTag));
  GameLoading::GameErrorHandlerExtensions::Setup(Resolve<GameLoading::IGameErrorHandler>(container), queue);
}

}  // namespace Quarrow::ServerSync
