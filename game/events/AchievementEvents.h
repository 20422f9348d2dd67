#pragma once

#include "game/events/GameEvent.h"

namespace KT::Common::Events {

/// The player claims a tier of an achievement. Tutorials can't wait for it: it isn't a game event.
struct AchievementClaimEvent : Quarrow::ScriptEvents::EventObject {
  int AchievementId = 0;
  std::string AchievementName;
  /// Counted from 1.
  int AchievementTier = 0;
};

}  // namespace KT::Common::Events
