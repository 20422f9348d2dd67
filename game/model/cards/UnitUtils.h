#pragma once

#include <string>

#include "game/model/cards/UnitBaseModel.h"

namespace KT::Model::Game::Dragons {
struct DragonAbilitiesModel;
struct DragonModel;
}  // namespace KT::Model::Game::Dragons

/// What the card screens tell of a card, in the player's language.
namespace KT::Model::Game::User::UnitUtils {

using EUnitStatType = DragonStatPoints::EUnitStatType;

/// The value of a stat at a card level; 0 for a model that is no card.
Fix64 GetStat(EUnitStatType statType, const UnitBaseModel& model, int level);

/// The same as a text with its unit. Empty for a stat that the card doesn't show.
std::string GetStatStr(EUnitStatType statType, const UnitBaseModel& model, int level);
/// To the tenth that such a text shows.
Fix64 RoundSeconds(Fix64 seconds);
/// The text of a party's member.
std::string GetPartyStatStr(EUnitStatType statType, const Dragons::DragonModel& model, int unitNumber,
                            int level);

/// The caption of a stat, and that of a party's member with the member's name in it.
std::string GetBaseStatName(const Dragons::DragonAbilitiesModel& ability);
std::string GetPartyBaseStatName(const Dragons::DragonAbilitiesModel& ability, const UnitBaseModel& member);

std::string LocalizedFriendlyName(const UnitBaseModel& model);
std::string LocalizedDescription(const UnitBaseModel& model);
std::string LocalizedMaxLevel();
std::string GetRarityText(DragonTypes::Rarity rarity);
/// Where a locked card unlocks: an alliance tier for towers, a league for the others. Empty without that
/// league.
std::string LocalizedLockedIn(const GameData& gameData, const UnitBaseModel& model);

}  // namespace KT::Model::Game::User::UnitUtils
