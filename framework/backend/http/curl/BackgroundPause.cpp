#include "framework/backend/http/curl/BackgroundPause.h"

#include "framework/services/appevents/IAppEvents.h"

namespace Quarrow::Network {

void BackgroundPause::Follow(AppEvents::IAppEvents* appEvents) {
  if (_appEvents) {
    _appEvents->GetWillGoBackground().Remove(_onLeave);
    _appEvents->GetWasOnBackground().Remove(_onReturn);
  }
  _appEvents = appEvents;
  if (!appEvents) return;
  appEvents->GetWillGoBackground().Add(WillGoBackgroundEventPriority, _onLeave);
  appEvents->GetWasOnBackground().Add(0, _onReturn);
}

}  // namespace Quarrow::Network
