#pragma once

#include "framework/backend/tracking/QuarrowEventTracker.h"
#include "framework/core/dependency/Installer.h"

namespace Quarrow::ServerEvents {

/// Binds the event tracker with its bridge to scripts.
class ServerEventsInstaller final : public Dependency::SubInstaller {
 public:
  struct SettingsData : EventTrackerSettings {
    /// A tracker that drops every event.
    bool UseEmpty = false;
    BOOST_DESCRIBE_CLASS(SettingsData, (EventTrackerSettings), (UseEmpty), (), ())
  };
  SettingsData Settings;

  void InstallBindings() override;

 private:
  Dependency::Provided<QuarrowEventTracker> CreateEventTracker();
  void SetupEventTracker(QuarrowEventTracker& tracker);
};

}  // namespace Quarrow::ServerEvents
