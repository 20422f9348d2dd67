#pragma once

#include "framework/core/dependency/Installer.h"
#include "framework/services/locale/Languages.h"
#include "framework/services/locale/LocalizationManager.h"

namespace Quarrow::Locale {

class LocalizeAttributeConfiguration;
class UILocalizationUpdater;

/// Binds the localization manager and its table. The manager has the device's language loaded as soon as it
/// is resolved.
class LocaleInstaller final : public Dependency::ServiceInstaller, public Dependency::IInitializable {
 public:
  enum class LocalizationEnvironment : int { Development = 0, Localization = 1, Production = 2 };
  BOOST_DESCRIBE_NESTED_ENUM(LocalizationEnvironment, Development, Localization, Production)

  struct LocalizationSettings {
    /// The translation server, as a link from the backend's address: "/" is the backend's own host.
    std::string ServerUrl;
    LocalizationEnvironment Environment = LocalizationEnvironment::Production;
    std::string ProjectId = LocalizationManager::LocationData::DefaultProjectId;
    std::string SecretKeyDev, SecretKeyLoc, SecretKeyProd;
    std::string BundleDir = LocalizationManager::DefaultBundleDir;
    LocalizationManager::CsvMode CsvMode = LocalizationManager::CsvMode::WriteCsv;
    /// List only those that have a table: with any other, labels show their keys.
    std::vector<std::string> SupportedLanguages = Languages::DefaultSupportedLanguages();
    float Timeout = LocalizationManager::DefaultTimeout;
  };
  struct SettingsData {
    /// Whether marked members of the framework's screens are localized.
    bool EnableViewLocalization = true;
    LocalizationSettings Localization;
  };
  SettingsData Settings;

  void InstallBindings() override;
  void Initialize() override;

 private:
  Dependency::Provided<LocalizeAttributeConfiguration> CreateAttributeConfiguration();
  Dependency::Provided<UILocalizationUpdater> CreateViewLocalizer();
  Dependency::Provided<LocalizationManager> CreateManager();
  void SetupManager(LocalizationManager& manager);
  LocalizationManager::LocationData GetLocation(const std::string& backendUrl) const;
  void OnLocalizationLoaded(const std::string& csv);

  Engine::Ref<LocalizationManager> _manager;

  BOOST_DESCRIBE_CLASS(LocaleInstaller, (ServiceInstaller), (Settings), (), ())
};
BOOST_DESCRIBE_STRUCT(LocaleInstaller::LocalizationSettings, (),
                      (ServerUrl, Environment, ProjectId, SecretKeyDev, SecretKeyLoc, SecretKeyProd,
                       BundleDir, CsvMode, SupportedLanguages, Timeout))
BOOST_DESCRIBE_STRUCT(LocaleInstaller::SettingsData, (), (EnableViewLocalization, Localization))

}  // namespace Quarrow::Locale
