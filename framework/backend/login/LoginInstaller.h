#pragma once

#include <cstdint>
#include <string>

#include "framework/core/dependency/Installer.h"
#include "framework/core/dependency/Instance.h"

namespace Quarrow::Login {

class QuarrowLogin;

/// Binds `ILogin` and `ILoginData`, which are one object. It logs in at the selected backend environment,
/// and takes every `ILink` that is bound.
class LoginInstaller final : public Dependency::SubInstaller {
 public:
  struct SettingsData {
    /// A login that talks to nobody.
    bool UseEmpty = false;
    /// In seconds.
    float Timeout = 120;
    float ActivityTimeout = 15;
    bool AutoupdateFriends = true;
    std::uint32_t AutoupdateFriendsPhotoSize = 0;
    std::uint32_t MaxSecurityTokenErrorRetries = 5;
    std::uint32_t MaxConnectivityErrorRetries = 0;
    bool EnableLinkConfirmRetries = false;
    std::uint32_t UserMappingsBlock = 50;
    /// Counts only with a privilege token.
    std::uint64_t ImpersonatedUserId = 0;
    std::string PrivilegeToken;
    BOOST_DESCRIBE_CLASS(SettingsData, (),
                         (UseEmpty, Timeout, ActivityTimeout, AutoupdateFriends, AutoupdateFriendsPhotoSize,
                          MaxSecurityTokenErrorRetries, MaxConnectivityErrorRetries, EnableLinkConfirmRetries,
                          UserMappingsBlock, ImpersonatedUserId, PrivilegeToken),
                         (), ())
  };
  SettingsData Settings;

  void InstallBindings() override;

 private:
  Dependency::Provided<QuarrowLogin> CreateLogin();
  void SetupLogin(QuarrowLogin& login);
};

}  // namespace Quarrow::Login
