#pragma once

#include "framework/core/dependency/Installer.h"

namespace Quarrow::Marketing {

class IMarketingAttributionManager;
class QuarrowAppsFlyer;

/// Binds the attribution manager, with every tracker that is bound.
class MarketingInstaller final : public Dependency::ServiceInstaller {
 public:
  struct SettingsData {
    bool DebugMode = false;
  };
  SettingsData Settings;

  void InstallBindings() override;

 private:
  Dependency::Provided<IMarketingAttributionManager> CreateMarketingAttributionManager();
  void SetupMarketingAttributionManager(IMarketingAttributionManager& manager);

  BOOST_DESCRIBE_CLASS(MarketingInstaller, (ServiceInstaller), (Settings), (), ())
};
BOOST_DESCRIBE_STRUCT(MarketingInstaller::SettingsData, (), (DebugMode))

/// Binds the tracker over the attribution SDK, where the settings make it active on this platform.
class AppsFlyerInstaller final : public Dependency::ServiceInstaller {
 public:
  struct SettingsData {
    bool ActiveOnIOS = false;
    std::string IosAppsFlyerKey, IosAppID;
    bool ActiveOnAndroid = false;
    std::string AndroidAppsFlyerKey, AndroidAppID;
  };
  SettingsData Settings;

  void InstallBindings() override;

 private:
  Dependency::Provided<QuarrowAppsFlyer> CreateAppsFlyer();

  BOOST_DESCRIBE_CLASS(AppsFlyerInstaller, (ServiceInstaller), (Settings), (), ())
};
BOOST_DESCRIBE_STRUCT(AppsFlyerInstaller::SettingsData, (),
                      (ActiveOnIOS, IosAppsFlyerKey, IosAppID, ActiveOnAndroid, AndroidAppsFlyerKey,
                       AndroidAppID))

}  // namespace Quarrow::Marketing
