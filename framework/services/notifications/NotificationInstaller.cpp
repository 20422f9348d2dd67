/*
 * Binds the notification services to their Android implementation, and starts the push
 * registration on initialization if the settings ask for it.
 */
#include "framework/services/notifications/NotificationInstaller.h"

#include "framework/services/notifications/AndroidNotificationServices.h"

namespace Quarrow::Notifications {

void NotificationInstaller::InstallBindings() {
  Bind<Dependency::IInitializable>(GetContainer()).ToInstance(this);
  Rebind<INotificationServices>(GetContainer()).ToMethod({this, &NotificationInstaller::CreateServices});
}

Dependency::Provided<INotificationServices> NotificationInstaller::CreateServices() {
  return Engine::Make<AndroidNotificationServices>(Resolve<Utils::ICoroutineRunner>(GetContainer()));
}

void NotificationInstaller::Initialize() {
  auto* services = Resolve<INotificationServices>(GetContainer());
  // The services are looked up either way, but their absence is an error only when registration is
  // wanted.
  if (Settings.AutoRegisterForRemote) Engine::Require(services)->RequestPermissions();
}

}  // namespace Quarrow::Notifications
