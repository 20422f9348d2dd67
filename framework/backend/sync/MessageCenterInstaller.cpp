#include "framework/backend/sync/MessageCenterInstaller.h"

#include "framework/backend/sync/MessageCenter.h"
#include "framework/services/appevents/IAppEvents.h"
#include "framework/sync/CommandReceiver.h"
#include "framework/sync/ICommandQueue.h"

namespace Quarrow::ServerMessaging {

using namespace Dependency::DependencyContainerExtensions;
using Engine::Require;

void MessageCenterInstaller::InstallBindings() {
  Bind<IMessageCenter>(GetContainer()).ToMethod({this, &MessageCenterInstaller::CreateMessageCenter});
  Bind<IDisposable>(GetContainer()).ToLookup<IMessageCenter>();
}

Dependency::Provided<IMessageCenter> MessageCenterInstaller::CreateMessageCenter() {
  if (Settings.UseEmpty) return Engine::Make<EmptyMessageCenter>();
  auto& container = GetContainer();
  return Engine::Make<MessageCenter>(*Require(Resolve<ServerSync::ICommandQueue>(container)),
                                     *Require(Resolve<ServerSync::CommandReceiver>(container)),
                                     *Require(Resolve<AppEvents::IAppEvents>(container)));
}

}  // namespace Quarrow::ServerMessaging
