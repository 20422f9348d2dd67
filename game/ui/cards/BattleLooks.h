#pragma once

#include <string>

#include "game/player/Forward.h"
#include "game/utils/EngineNames.h"

/// What several screens of a battle show in the same way.
namespace KT::BattleLooks {

inline constexpr Color kGrey{0.5f, 0.5f, 0.5f, 1};

/// Replaces the picture, also one that is still on its way. A spinner shows meanwhile.
void ShowThumbnail(Picture& picture, const std::string& name);
void SetIsGrey(Picture& picture, bool isGrey);

/// Until the training is over the player has no name, and is called "You".
std::string GetPlayerName();

/// Icons count from 1; any lower one stands for no alliance.
void ShowAllianceBadge(Picture& picture, int allianceIcon);
/// For an empty name, the text that says that there is no alliance.
std::string DescribeAlliance(const std::string& allianceName);

/// 0 where the configuration lacks it.
int GetCombatGlobal(const char* key);
/// How much faster mana comes near the end: "x2".
std::string DescribeManaRefill();

}  // namespace KT::BattleLooks
