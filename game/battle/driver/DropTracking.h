#pragma once

#include "game/battle/driver/BattleCards.h"

/// Tells analytics and the tutorials what was played.
namespace KT::DropTracking {

/// The player has sent a card.
void CountDeploy(int cardId);

// The battle has taken a card or a tower, the computer's or the player's.
void TrackCard(const BattleController& battle, const UnitBaseModel& card, int level, int cost, bool isAI);
void TrackDefense(const BattleController& battle, const BattleTowerModel& tower, bool isAI);

}  // namespace KT::DropTracking
