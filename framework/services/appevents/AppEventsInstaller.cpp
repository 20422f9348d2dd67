/*
 * Binds the app's event service, its disposal and its script bridge into the container. IAppEvents
 * comes from CreateAppEvents, and the IDisposable binding looks that service up instead of naming
 * a class of its own.
 */
#include "framework/services/appevents/AppEventsInstaller.h"

#include "framework/services/appevents/AppEventsBridge.h"
#include "framework/services/appevents/QuarrowAppEvents.h"

namespace Quarrow::AppEvents {

ENGINE_REGISTER([] { Engine::Register<AppEventsInstaller>("Quarrow.AppEvents.AppEventsInstaller"); });

void AppEventsInstaller::InstallBindings() {
  auto& container = GetContainer();
  Rebind<IAppEvents>(container).ToMethod({this, &AppEventsInstaller::CreateAppEvents});
  Bind<IDisposable>(container).ToLookup<IAppEvents>();
  ScriptEvents::BindBridge<ScriptEvents::AppEventsBridge, IAppEvents>(container);
}

Dependency::Provided<IAppEvents> AppEventsInstaller::CreateAppEvents() {
  return Engine::Make<QuarrowAppEvents>(Resolve<Engine::SceneObject>(GetContainer()));
}

}  // namespace Quarrow::AppEvents
