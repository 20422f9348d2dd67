#pragma once

#include "framework/core/math/Fix64.h"
#include "game/events/BattleEvents.h"

namespace Game::ZIZ::AI {

/// A dragon's view has shown a hit. The computer opponent judges the lanes by these.
struct DragonReceivedDamageEvent {
  int LaneID = 0;
  KT::Fix64 Amount;
  /// Of the dragon that was hit.
  KT::Common::Events::ETeamType TeamType = KT::Common::Events::ETeamType::NEUTRAL;
};

}  // namespace Game::ZIZ::AI
