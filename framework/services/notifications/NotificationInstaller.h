/*
 * Declares the installer that provides the notification services and, being an initializable too,
 * can request the push token at start.
 */
#pragma once

#include "framework/core/dependency/Installer.h"

namespace Quarrow::Notifications {

class INotificationServices;

class NotificationInstaller final : public Dependency::SubInstaller, public Dependency::IInitializable {
 public:
  struct SettingsData {
    /// Whether the client registers for pushed notifications as it starts.
    bool AutoRegisterForRemote = true;
  };
  SettingsData Settings;

  void InstallBindings() override;
  void Initialize() override;

 private:
  // The container must hold a coroutine runner, as the services throw when given a null one.
  Dependency::Provided<INotificationServices> CreateServices();
};
// A field missing from this list is invisible to Boost.Describe.
BOOST_DESCRIBE_STRUCT(NotificationInstaller::SettingsData, (), (AutoRegisterForRemote))

}  // namespace Quarrow::Notifications
