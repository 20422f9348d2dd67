#pragma once

#include "framework/sync/ServerSyncInstaller.h"
#include "framework/sync/messages/MessageCenterInstaller.h"
#include "framework/tracking/ServerEventsInstaller.h"

namespace Quarrow::Service {

/// Installs all the services that talk to the backend, each with its part of the settings. One that was
/// installed before keeps its own.
class BackendServicesInstaller final : public Dependency::ServiceInstaller {
 public:
  struct SettingsData {
    ServerSync::ServerSyncInstaller::SettingsData Sync;
    ServerEvents::ServerEventsInstaller::SettingsData Events;
    ServerMessaging::MessageCenterInstaller::SettingsData MessageCenter;
    BOOST_DESCRIBE_CLASS(SettingsData, (), (Sync, Events, MessageCenter), (), ())
  };
  SettingsData Settings;

  void InstallBindings() override;

  BOOST_DESCRIBE_CLASS(BackendServicesInstaller, (ServiceInstaller), (Settings), (), ())
};

}  // namespace Quarrow::Service
