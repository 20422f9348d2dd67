#pragma once

#include "framework/core/dependency/Installer.h"

namespace Quarrow::Social {

/// Android has no Game Center: this binds the empty one and no account link, whatever the settings say.
class GameCenterInstaller final : public Dependency::ServiceInstaller {
 public:
  struct SettingsData {
    bool UseEmpty = false;
    bool LoginLink = true;
    BOOST_DESCRIBE_CLASS(SettingsData, (), (UseEmpty, LoginLink), (), ())
  };
  SettingsData Settings;

  void InstallBindings() override;

  BOOST_DESCRIBE_CLASS(GameCenterInstaller, (ServiceInstaller), (Settings), (), ())
};

}  // namespace Quarrow::Social
