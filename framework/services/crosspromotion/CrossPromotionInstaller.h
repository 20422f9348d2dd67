#pragma once

#include "framework/core/dependency/Installer.h"

namespace Quarrow::CrossPromotion {

class CrossPromotionManager;

/// Binds no manager, but connects any that the container resolves to analytics and to the app's events.
class CrossPromotionInstaller final : public Dependency::SubInstaller {
 public:
  struct SettingsData {};
  SettingsData Settings;

  void InstallBindings() override;

 private:
  void SetupManager(CrossPromotionManager* manager);
};
BOOST_DESCRIBE_STRUCT(CrossPromotionInstaller::SettingsData, (), ())

}  // namespace Quarrow::CrossPromotion
