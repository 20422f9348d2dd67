#pragma once

#include <algorithm>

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

namespace KT::Common::Services::Social {

/// A tier of an achievement, as the platform's game service is told of it.
struct SocialAchievement {
  /// Whole, and at most 100.
  int GetPercent() const {
    if (TotalSteps <= 0) return CurrentSteps > 0 ? 100 : 0;
    return static_cast<int>(std::clamp<std::int64_t>(CurrentSteps, 0, TotalSteps) * 100 / TotalSteps);
  }

  /// The platform's name for it, if it has one.
  std::string Id;
  std::int64_t CurrentSteps = 0;
  std::int64_t TotalSteps = 0;
};

/// The player has got on with an achievement. There is one for each of its tiers, reached or not.
struct SocialAchivementUpdatedEvent : KT::Common::Events::GameEvent {
  SocialAchievement Achievement;
};

}  // namespace KT::Common::Services::Social
