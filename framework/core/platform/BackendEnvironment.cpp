/*
 * Decides which backend the client talks to and sets up the objects for that decision. The
 * installer binds a storage, which knows the selected and the default name, and a list of
 * environments, which looks those names up. An address from the settings resource comes before
 * both. Selection is tied to debug builds: in others the persistent storage neither reads nor
 * writes it.
 */
#include "framework/core/platform/BackendEnvironment.h"

#include "engine/platform/Platform.h"
#include "engine/resources/Assets.h"
#include "engine/resources/Preferences.h"
#include "framework/core/Log.h"

namespace Quarrow::Base {

ENGINE_REGISTER([] {
  Engine::Register<EnvironmentSettings>("Quarrow.Base.EnvironmentSettings");
  Engine::Register<BackendEnvironmentsInstaller>("Quarrow.Base.BackendEnvironmentsInstaller");
});

BackendEnvironment::BackendEnvironment(std::vector<Environment> environments,
                                       IBackendEnvironmentStorage& storage)
    : _environments(std::move(environments)), _storage(storage) {
  for (auto one = _environments.begin(); one != _environments.end(); ++one) {
    const auto isSame = [one](const Environment& other) { return other.Name == one->Name; };
    // Searches only the entries before this one, so each pair is compared once and an entry never
    // meets itself.
    if (std::any_of(_environments.begin(), one, isSame)) {
      throw Engine::DuplicateKeyError("Two backend environments are called " + one->Name);
    }
  }
}

std::string BackendEnvironment::GetUrl(const std::string& name) const {
  const std::optional<Environment> environment = GetEnvironment(name);
  return environment ? environment->Url : std::string();
}

Environment BackendEnvironment::GetEnvironment() const {
  const std::string& forced = EnvironmentSettings::GetInstance().GetEnvironmentUrl();
  // A forced address bypasses the list and always counts as Development, whatever the build.
  if (!forced.empty()) return {"Forced", forced, EnvironmentType::Development};
  // A name missing from the list is passed over: with "Old" selected but unknown and "Production"
  // as default, the result is Production. An empty name is never looked up.
  for (const std::string& name : {_storage.GetSelected(), _storage.GetDefault()}) {
    if (const auto environment = name.empty() ? std::nullopt : GetEnvironment(name)) return *environment;
  }
  // Without a match the address is empty, while the type is still Production, its default.
  return {};
}

std::optional<Environment> BackendEnvironment::GetEnvironment(const std::string& name) const {
  for (const Environment& environment : _environments) {
    if (environment.Name == name) return environment;
  }
  return std::nullopt;
}

std::string DefaultBackendEnvironmentStorage::GetDefault() const {
  return DebugUtils::IsDebugBuild() ? _default : _production;
}

std::string PersistentBackendEnvironmentStorage::GetSelected() const {
  // A selection stored earlier by a debug build on the same device thus has no effect in other
  // builds.
  if (!DebugUtils::IsDebugBuild()) return {};
  return Engine::Preferences::Get().GetText(SelectedBackendEnvPrefsKey);
}

void PersistentBackendEnvironmentStorage::SetSelected(const std::string& name) {
  if (!DebugUtils::IsDebugBuild()) return;
  Engine::Preferences& preferences = Engine::Preferences::Get();
  // An empty name means no choice, so the key is removed instead of storing an empty text.
  if (name.empty()) {
    preferences.Delete(SelectedBackendEnvPrefsKey);
  } else {
    preferences.SetText(SelectedBackendEnvPrefsKey, name);
  }
}

EnvironmentSettings& EnvironmentSettings::GetInstance() {
  // Loaded at the first call and shared from then on, so a later `SetEnvironmentUrl` acts on
  // everyone. Without the resource an object with an empty address takes its place, which forces
  // nothing.
  static const std::shared_ptr<EnvironmentSettings> instance = [] {
    auto loaded = Engine::Assets::Get().Load<EnvironmentSettings>(FileName);
    return loaded ? loaded : Engine::Make<EnvironmentSettings>();
  }();
  return *instance;
}

const std::string& BackendEnvironmentsInstaller::DefaultEnvironmentsData::GetCurrentProductionEnvironment()
    const {
  switch (Engine::GetPlatform()) {
    case Engine::Platform::Ios:
      return IosProductionEnvironment;
    case Engine::Platform::Android:
      return AndroidProductionEnvironment;
    default:
      return CommonProductionEnvironment;
  }
}

void BackendEnvironmentsInstaller::InstallBindings() {
  auto& container = GetContainer();
  using Installer = BackendEnvironmentsInstaller;
  // The kind of storage is fixed when this runs, while the names in `Defaults` are read when the
  // method is called. The bindings hold `this`, so the installer must still exist by then.
  Bind<IBackendEnvironmentStorage>(container).ToMethod(
      {this, Settings.PersistsSelection ? &Installer::CreateStorage<PersistentBackendEnvironmentStorage>
                                        : &Installer::CreateStorage<DefaultBackendEnvironmentStorage>});
  Bind<BackendEnvironment>(container).ToMethod({this, &Installer::CreateEnvironments});
  Bind<IBackendEnvironment>(container).ToLookup<BackendEnvironment>();
}

template <class Storage>
Dependency::Provided<IBackendEnvironmentStorage> BackendEnvironmentsInstaller::CreateStorage() {
  // Both arguments are strings, production first; swapped, they would still compile and exchange
  // the builds' environments.
  return std::make_shared<Storage>(Defaults.GetCurrentProductionEnvironment(), Defaults.DefaultEnvironment);
}

Dependency::Provided<BackendEnvironment> BackendEnvironmentsInstaller::CreateEnvironments() {
  auto* storage = Resolve<IBackendEnvironmentStorage>(GetContainer());
  std::vector<Environment> environments = Settings.Environments;
  // Only an empty list is filled in. A list of one's own must contain the names given in
  // `Defaults`, or the default finds no match.
  if (environments.empty()) {
    // `Host` is written without a scheme, as each environment puts its own in front.
    const std::string path = Settings.Host + "/api/v3";
    environments = {{DefaultDevelopmentName, "http://" + path, EnvironmentType::Development},
                    {DefaultProductionName, "https://" + path, EnvironmentType::Production}};
  }
  return std::make_shared<BackendEnvironment>(std::move(environments), *Engine::Require(storage));
}

}  // namespace Quarrow::Base
