#include "framework/services/locale/LocaleInstaller.h"

#include "engine/net/Download.h"
#include "engine/ui/text/Font.h"
#include "engine/ui/text/Localize.h"
#include "framework/backend/http/HttpClientInstaller.h"
#include "framework/backend/http/IHttpClient.h"
#include "framework/core/platform/IDeviceInfo.h"
#include "framework/gui/control/GUIControlBridge.h"
#include "framework/services/appevents/IAppEvents.h"
#include "framework/services/locale/LocalizeAttribute.h"
#include "framework/services/locale/UILocalizationUpdater.h"

namespace Quarrow::Locale {

ENGINE_REGISTER([] { Engine::Register<LocaleInstaller>("Quarrow.Locale.LocaleInstaller"); });

void LocaleInstaller::InstallBindings() {
  auto& container = GetContainer();
  Bind<Dependency::IInitializable>(container).ToInstance(this);
  Bind<Localization>(container).ToGetter<ILocalizationManager>(
      [](ILocalizationManager& manager) { return &manager.GetLocalization(); });
  Rebind<LocalizeAttributeConfiguration>(container).ToMethod(
      {this, &LocaleInstaller::CreateAttributeConfiguration});
  Rebind<UILocalizationUpdater>(container).ToMethod({this, &LocaleInstaller::CreateViewLocalizer});
  Bind<IDisposable>(container).ToLookup<UILocalizationUpdater>();
  if (Settings.EnableViewLocalization) {
    // It raises the events that the view localizer goes by.
    using ScriptEvents::GUIControlBridge;
    ScriptEvents::BindBridge<GUIControlBridge>(
        container, [] { return Dependency::Provided<GUIControlBridge>(Engine::Make<GUIControlBridge>()); });
  }
  Rebind<ILocalizationManager>(container).ToMethod<LocalizationManager>(
      {this, &LocaleInstaller::CreateManager}, {this, &LocaleInstaller::SetupManager});
  Bind<IDisposable>(container).ToLookup<ILocalizationManager>();
}

void LocaleInstaller::Initialize() {
  if (Settings.EnableViewLocalization) Resolve<UILocalizationUpdater>(GetContainer());
}

Dependency::Provided<UILocalizationUpdater> LocaleInstaller::CreateViewLocalizer() {
  auto* configuration = Resolve<LocalizeAttributeConfiguration>(GetContainer());
  auto* dispatcher = Resolve<ScriptEvents::IEventDispatcher>(GetContainer());
  return Engine::Make<UILocalizationUpdater>(*Engine::Require(configuration), *Engine::Require(dispatcher));
}

Dependency::Provided<LocalizeAttributeConfiguration> LocaleInstaller::CreateAttributeConfiguration() {
  std::vector<LocalizeAttributeConfiguration::Observer> prototypes;
  for (const ILocalizeObserver* observer : GetContainer().ResolveList<ILocalizeObserver>())
    prototypes.push_back(observer->Clone());
  return std::make_shared<LocalizeAttributeConfiguration>(
      *Engine::Require(Resolve<Localization>(GetContainer())), std::move(prototypes));
}

Dependency::Provided<LocalizationManager> LocaleInstaller::CreateManager() {
  const LocalizationManager::CsvLoadedDelegate receiver{this, &LocaleInstaller::OnLocalizationLoaded};
  const auto manager = Engine::Make<LocalizationManager>(Settings.Localization.CsvMode, receiver);
  _manager = manager.get();
  return manager;
}

void LocaleInstaller::SetupManager(LocalizationManager& manager) {
  auto& container = GetContainer();
  manager.HttpClient = Resolve<Network::IHttpClient>(container, Network::HttpClientInstaller::UnawaitedTag);
  manager.AppInfo = Resolve<Hardware::IAppInfo>(container);
  manager.Scheduler = Resolve<Utils::IUpdateScheduler>(container);
  manager.SetAppEvents(Resolve<AppEvents::IAppEvents>(container));
  const Base::Environment backend =
      Engine::Require(Resolve<Base::IBackendEnvironment>(container))->GetEnvironment();
  manager.EnvironmentType = backend.Type;
  manager.Location = GetLocation(backend.Url);
  manager.Timeout = Settings.Localization.Timeout;
  manager.BundleDir = Settings.Localization.BundleDir;
  manager.SetSupportedLanguages(Settings.Localization.SupportedLanguages);
  if (auto* tracker = Resolve<ServerEvents::IEventTracker>(container))
    manager.TrackEvent = {tracker, &ServerEvents::IEventTracker::TrackSystemEvent};
  manager.UpdateDefaultLanguage();
}

LocalizationManager::LocationData LocaleInstaller::GetLocation(const std::string& backendUrl) const {
  const LocalizationSettings& settings = Settings.Localization;
  const std::pair<const char*, std::string> environments[] = {
      {"dev", settings.SecretKeyDev}, {"loc", settings.SecretKeyLoc}, {"prod", settings.SecretKeyProd}};
  const auto& [id, key] = Engine::At(environments, settings.Environment);
  const bool isLink = settings.ServerUrl.starts_with('/');
  return {.ServerUrl = isLink ? Engine::ResolveUrl(backendUrl, settings.ServerUrl) : settings.ServerUrl,
          .ProjectId = settings.ProjectId,
          .SecretKeyDev = settings.SecretKeyDev,
          .SecretKeyProd = settings.SecretKeyProd,
          .EnvironmentId = id,
          .SecretKey = key};
}

void LocaleInstaller::OnLocalizationLoaded(const std::string& csv) {
  Engine::Font::SetLanguage(Languages::GetCode(_manager->GetCurrentLanguage()));
  Engine::TextTable::Load(csv);
  Engine::TextTable::SetLanguage(_manager->GetCurrentLanguage());
}

}  // namespace Quarrow::Locale
