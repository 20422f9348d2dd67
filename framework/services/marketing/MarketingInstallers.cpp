/*
 * Wires the attribution manager and the AppsFlyer tracker into the container. The tracker is bound
 * under the general tracker interface, and the manager's setup collects whatever is bound there,
 * so neither installer has to know the other.
 */
#include "framework/services/marketing/MarketingInstallers.h"

#include "engine/platform/Platform.h"
#include "framework/attributes/storage/AttrStorages.h"
#include "framework/attributes/storage/StorageInstaller.h"
#include "framework/backend/login/ILoginData.h"
#include "framework/services/appevents/IAppEvents.h"
#include "framework/services/marketing/MarketingAttributionManager.h"

namespace Quarrow::Marketing {

ENGINE_REGISTER([] {
  Engine::Register<MarketingInstaller>("Quarrow.Marketing.MarketingInstaller");
  Engine::Register<AppsFlyerInstaller>("Quarrow.Marketing.AppsFlyerInstaller");
});

void MarketingInstaller::InstallBindings() {
  // Creation supplies only what the constructor needs; the second callback then receives the
  // finished manager and fills in its settings, trackers and login data.
  Rebind<IMarketingAttributionManager>(GetContainer())
      .ToMethod<IMarketingAttributionManager>({this, &MarketingInstaller::CreateMarketingAttributionManager},
                                              {this, &MarketingInstaller::SetupMarketingAttributionManager});
  Bind<IDisposable>(GetContainer()).ToLookup<IMarketingAttributionManager>();
}

Dependency::Provided<IMarketingAttributionManager> MarketingInstaller::CreateMarketingAttributionManager() {
  auto* appEvents = Resolve<AppEvents::IAppEvents>(GetContainer());
  // The manager keeps its mark of an earlier run here, so it asks for the storage with the
  // persistent tag. In one that did not outlast the process, each start would look like a new
  // install.
  auto* storage =
      Resolve<Attributes::IAttrStorage>(GetContainer(), Attributes::StorageInstaller::PersistentTag);
  return Engine::Make<QuarrowMarketingAttributionManager>(*Engine::Require(appEvents),
                                                          *Engine::Require(storage));
}

void MarketingInstaller::SetupMarketingAttributionManager(IMarketingAttributionManager& manager) {
  manager.DebugMode = Settings.DebugMode;
  for (IMarketingTracker* tracker : GetContainer().ResolveList<IMarketingTracker>())
    manager.AddTracker(*tracker);
  // May be null here; TrackInstall insists on it once there is a tracker to tell.
  manager.LoginData = Resolve<Login::ILoginData>(GetContainer());
}

static bool IsIos() {
  return Engine::GetPlatform() == Engine::Platform::Ios;
}

void AppsFlyerInstaller::InstallBindings() {
  // Every platform other than iOS follows the Android settings. With ActiveOnIOS true and
  // ActiveOnAndroid false, an iPhone gets the three bindings below and an Android phone gets none.
  if (!(IsIos() ? Settings.ActiveOnIOS : Settings.ActiveOnAndroid)) return;
  auto& container = GetContainer();
  Rebind<QuarrowAppsFlyer>(container).ToMethod({this, &AppsFlyerInstaller::CreateAppsFlyer});
  Bind<IMarketingTracker>(container).ToLookup<QuarrowAppsFlyer>();
  Bind<IDisposable>(container).ToLookup<QuarrowAppsFlyer>();
}

Dependency::Provided<QuarrowAppsFlyer> AppsFlyerInstaller::CreateAppsFlyer() {
  const auto tracker = Engine::Make<QuarrowAppsFlyer>();
  tracker->AppsFlyerKey = IsIos() ? Settings.IosAppsFlyerKey : Settings.AndroidAppsFlyerKey;
  tracker->AppID = IsIos() ? Settings.IosAppID : Settings.AndroidAppID;
  // Must run before the tracker is used: it creates the delegate without which TrackInstall does
  // not ask for conversion data.
  tracker->Init();
  return tracker;
}

}  // namespace Quarrow::Marketing
