#pragma once

#include "game/events/GameEvent.h"

namespace KT::Common::Events {

/// The player may have read the answers of customer support.
struct UpdateCustomerSupportBadgeEvent : GameEvent {};

/// How many achievements wait to be claimed. Tutorials can't wait for it: it isn't a game event.
struct UpdatePendentClaimsBadgeEvent : Quarrow::ScriptEvents::EventObject {
  int TotalPendentClaims = 0;
};

}  // namespace KT::Common::Events
