#pragma once

#include "framework/backend/login/LoginInstaller.h"
#include "framework/backend/quality/QualityStatsInstaller.h"
#include "framework/backend/sync/MessageCenterInstaller.h"
#include "framework/backend/sync/ServerSyncInstaller.h"
#include "framework/backend/tracking/ServerEventsInstaller.h"
#include "framework/services/crash/CrashInstaller.h"
#include "framework/services/crosspromotion/CrossPromotionInstaller.h"
#include "framework/services/notifications/NotificationInstaller.h"

namespace Quarrow::Service {

/// Installs all the services that talk to the backend, each with its part of the settings. One that was
/// installed before keeps its own.
class BackendServicesInstaller final : public Dependency::ServiceInstaller {
 public:
  struct SettingsData {
    ServerSync::ServerSyncInstaller::SettingsData Sync;
    Quarrow::Login::LoginInstaller::SettingsData Login;
    ServerEvents::ServerEventsInstaller::SettingsData Events;
    Quarrow::Notifications::NotificationInstaller::SettingsData Notifications;
    Crash::CrashInstaller::SettingsData Crashes;
    Quarrow::QualityStats::QualityStatsInstaller::SettingsData QualityStats;
    ServerMessaging::MessageCenterInstaller::SettingsData MessageCenter;
    Quarrow::CrossPromotion::CrossPromotionInstaller::SettingsData CrossPromotion;
    BOOST_DESCRIBE_CLASS(SettingsData, (),
                         (Sync, Login, Events, Notifications, Crashes, QualityStats, MessageCenter,
                          CrossPromotion),
                         (), ())
  };
  SettingsData Settings;

  void InstallBindings() override;

  BOOST_DESCRIBE_CLASS(BackendServicesInstaller, (ServiceInstaller), (Settings), (), ())
};

}  // namespace Quarrow::Service
