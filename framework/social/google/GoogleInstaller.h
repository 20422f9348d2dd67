#pragma once

#include "framework/core/dependency/Installer.h"

namespace Quarrow::Login {
class GooglePlayLink;
}

namespace Quarrow::Social {

class EngineGoogle;

/// Binds Android's game service and the player's account there.
class GoogleInstaller final : public Dependency::ServiceInstaller, public Dependency::IInitializable {
 public:
  struct SettingsData {
    /// Binds `EmptyGoogle`, and no account: all players would share it.
    bool UseEmpty = false;
    bool LoginLink = true;
    /// Whether the login of the game may show the service's dialog.
    bool LoginWithUi = true;
    /// Where achievements are reset, with a slash at its end.
    std::string ManagementUrl;
  };
  SettingsData Settings;

  void InstallBindings() override;
  /// Gives the service the event tracker.
  void Initialize() override;

 private:
  Dependency::Provided<EngineGoogle> CreateGoogle();
  Dependency::Provided<Login::GooglePlayLink> CreateLoginLink();

  BOOST_DESCRIBE_CLASS(GoogleInstaller, (ServiceInstaller), (Settings), (), ())
};
BOOST_DESCRIBE_STRUCT(GoogleInstaller::SettingsData, (), (UseEmpty, LoginLink, LoginWithUi, ManagementUrl))

}  // namespace Quarrow::Social
