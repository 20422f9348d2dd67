#pragma once

#include "framework/core/dependency/Installer.h"

namespace Quarrow::Login {
class FacebookLink;
}

namespace Quarrow::Social {

/// Binds the social network and the player's account there.
class FacebookInstaller final : public Dependency::ServiceInstaller {
 public:
  struct SettingsData {
    /// Binds `EmptyFacebook`, and no account: all players would share it.
    bool UseEmpty = false;
    bool LoginLink = true;
    /// Whether the login of the game may show the network's dialog.
    bool LoginWithUi = false;
  };
  SettingsData Settings;

  void InstallBindings() override;

 private:
  Dependency::Provided<Login::FacebookLink> CreateLoginLink();

  BOOST_DESCRIBE_CLASS(FacebookInstaller, (ServiceInstaller), (Settings), (), ())
};
BOOST_DESCRIBE_STRUCT(FacebookInstaller::SettingsData, (), (UseEmpty, LoginLink, LoginWithUi))

}  // namespace Quarrow::Social
