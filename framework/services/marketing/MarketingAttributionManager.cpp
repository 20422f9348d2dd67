/*
 * Tells the marketing trackers who the player is and whether this is a new install, once the game
 * has loaded. The constructor settles the install question from a mark in the storage. Trackers
 * and login data have to be supplied before the load event, because OnGameLoaded goes through the
 * trackers held at that moment and then drops its own listener.
 */
#include "framework/services/marketing/MarketingAttributionManager.h"

#include "engine/core/Console.h"
#include "framework/attributes/AttrValue.h"
#include "framework/attributes/storage/AttrStorages.h"
#include "framework/backend/login/ILoginData.h"
#include "framework/services/appevents/IAppEvents.h"

namespace Quarrow::Marketing {

using Manager = QuarrowMarketingAttributionManager;

Manager::QuarrowMarketingAttributionManager(AppEvents::IAppEvents& appEvents,
                                            Attributes::IAttrStorage& storage)
    : _appEvents(&appEvents) {
  static constexpr const char* kInstalledKey = "vantor_app_previously_installed_for_marketing";
  appEvents.GetGameWasLoaded().Add(0, {this, &Manager::OnGameLoaded});
  Engine::Guarded("the mark of an earlier run", [&] {
    _appPreviouslyInstalled = storage.Has(kInstalledKey) && storage.Load(kInstalledKey)->AsValue()->ToBool();
  });
  // Written after the flag was read, so this run still counts as new and the next one finds the
  // mark. The other order would make a first run look like a later one.
  if (!_appPreviouslyInstalled) storage.Save(kInstalledKey, Attributes::AttrBool(true));
}

void Manager::AddTracker(IMarketingTracker& tracker) {
  tracker.OnDataReceived.Add({this, &Manager::OnTrackerReceivedData});
  _trackers.emplace_back(&tracker);
}

void Manager::OnGameLoaded() {
  TrackInstall();
  StopWaitingForGame();
}

void Manager::StopWaitingForGame() {
  if (_appEvents) _appEvents->GetGameWasLoaded().Remove(AppEvents::Action(this, &Manager::OnGameLoaded));
}

void Manager::TrackInstall() {
  for (const auto& tracker : _trackers) {
    // Login data is required inside the loop, so it may be missing while there are no trackers.
    tracker->SetUserID(std::to_string(Engine::Require(LoginData)->GetUserId()));
    tracker->TrackInstall(!_appPreviouslyInstalled);
  }
}

void Manager::OnTrackerReceivedData(const TrackerAttributionData& data) {
  if (DebugMode) TrackEvent("log.marketing", data.ToAttrDic(), {});
}

void Manager::Dispose() {
  for (const auto& tracker : _trackers) {
    if (tracker) tracker->OnDataReceived.Remove({this, &Manager::OnTrackerReceivedData});
  }
  StopWaitingForGame();
}

}  // namespace Quarrow::Marketing
