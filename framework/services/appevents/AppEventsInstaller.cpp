#include "framework/services/appevents/AppEventsInstaller.h"

#include "framework/services/appevents/QuarrowAppEvents.h"

namespace Quarrow::AppEvents {

static const Engine::Registration registration([] {
  Engine::Register<AppEventsInstaller>("Quarrow.AppEvents.AppEventsInstaller");
});

void AppEventsInstaller::InstallBindings() {
  auto& container = GetContainer();
  Rebind<IAppEvents>(container).ToMethod({this, &AppEventsInstaller::CreateAppEvents});
  Bind<IDisposable>(container).ToLookup<IAppEvents>();
}

Dependency::Provided<IAppEvents> AppEventsInstaller::CreateAppEvents() {
  return Engine::Make<QuarrowAppEvents>(Resolve<Engine::SceneObject>(GetContainer()));
}

}  // namespace Quarrow::AppEvents
