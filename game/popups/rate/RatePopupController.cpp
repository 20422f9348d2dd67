/*
 * Lays a rating popup over the map and turns the player's answer into a result for the app rater
 * and an event for analytics. A derived popup opens through `ShowOverMap` and connects its buttons
 * to `RateUs`, `ContactSupport` or `Close`. Each opening has to be matched by `HideView`, which
 * gives back the back key and wakes the map cover.
 */
#include "game/popups/rate/RatePopupController.h"

#include "game/events/AppEvents.h"
#include "game/events/Dispatch.h"
#include "game/events/ScreenEvents.h"
#include "game/hud/MapCover.h"
#include "game/player/UserData.h"
#include "game/services/ServiceLocator.h"
#include "game/services/prompts/KTAppRater.h"
#include "game/services/utilities/CustomerSupport.h"
#include "game/utils/texts/Localize.h"

namespace KT::Common::UI::Popups::Controllers {

using Quarrow::Rating::RateRequestResult;

RatePopupController::RatePopupController(const std::string& templateName)
    : PopupViewController(kPopupsPath + templateName, Localize(Keys::HUD_OPTIONS_TITLE_KEY)) {}

void RatePopupController::ShowOverMap(Callback<void()> onBack) {
  _backAction.Take(std::move(onBack));
  PopupViewController::ShowView();
  MapCover::Rest();
}

// The guard keeps a second call from waking a cover that this popup no longer rests.
void RatePopupController::HideView() {
  if (!IsShown()) return;
  _backAction.Release();
  PopupViewController::HideView();
  MapCover::Wake();
}

void RatePopupController::Track(const char* action) const {
  Events::RateAppEvent event;
  event.Order = ServiceLocator::GetUserData()->RateAppCounter;
  event.Action = action;
  event.OpenPopup = _isManuallyOpened;
  Raise(event);
}

// Leaves the popup open, unlike the other two answers, so the caller has to hide it.
void RatePopupController::RateUs() {
  ServiceLocator::GetAppRater()->OnRequestResult(RateRequestResult::Accept);
  Raise(Events::HUDIconClickedEvent("option_rate"));
  Track("Rate");
}

void RatePopupController::ContactSupport() {
  ServiceLocator::GetAppRater()->OnRequestResult(RateRequestResult::Decline);
  Track("CS");
  HideView();
  CustomerSupport::ShowConversation();
}

void RatePopupController::Close() {
  Track("Close");
  HideView();
}

}  // namespace KT::Common::UI::Popups::Controllers
