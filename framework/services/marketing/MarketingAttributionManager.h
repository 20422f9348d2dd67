#pragma once

#include "engine/core/Ref.h"
#include "framework/services/marketing/MarketingTrackers.h"
#include "framework/tracking/IEventTracker.h"

namespace Quarrow::AppEvents {
class IAppEvents;
}
namespace Quarrow::Attributes {
class IAttrStorage;
}
namespace Quarrow::Login {
class ILoginData;
}

namespace Quarrow::Marketing {

/// Tells its trackers who the player is and whether the app is newly installed: once in a process, when the
/// game has first loaded.
class IMarketingAttributionManager : public virtual IDisposable {
 public:
  virtual void AddTracker(IMarketingTracker& tracker) = 0;
  virtual void OnGameLoaded() = 0;
  virtual void TrackInstall() = 0;
  virtual void OnTrackerReceivedData(const TrackerAttributionData& data) = 0;

  const Login::ILoginData* LoginData = nullptr;
  /// With both, what the trackers learn goes to analytics.
  bool DebugMode = false;
  ServerEvents::TrackEventDelegate TrackEvent;
};

class QuarrowMarketingAttributionManager final : public IMarketingAttributionManager, public Engine::Watched {
 public:
  QuarrowMarketingAttributionManager(AppEvents::IAppEvents& appEvents, Attributes::IAttrStorage& storage);

  void AddTracker(IMarketingTracker& tracker) override;
  void OnGameLoaded() override;
  void TrackInstall() override;
  void OnTrackerReceivedData(const TrackerAttributionData& data) override;
  void Dispose() override;

 private:
  void StopWaitingForGame();

  std::vector<Engine::Ref<IMarketingTracker>> _trackers;
  Engine::Ref<AppEvents::IAppEvents> _appEvents;
  bool _appPreviouslyInstalled = false;
};

}  // namespace Quarrow::Marketing
