#pragma once

#include "game/battle/driver/Forward.h"
#include "game/model/battle/PlayerInfo.h"
#include "game/player/cards/BattleTowerInstance.h"
#include "game/player/cards/DragonInstance.h"
#include "game/player/cards/SpellInstance.h"

namespace KT::Common::Services {
class GlobalsModel;
}

namespace KT {

using Model::Game::BattleTowers::BattleTowerModel;
using Model::Game::Dragons::DragonModel;
using Model::Game::Spells::SpellModel;
using Model::Game::User::UnitBaseModel;

/// Cards in the three forms that a battle knows: as the configuration's models, as instances with a level,
/// and as the records that the simulation and the other player get.
namespace BattleCards {

using ::Game::DeterministicBattle::Info::Card;
using ::Game::DeterministicBattle::Info::Defense;

/// The id of an instance that nobody owns and nobody looks up.
inline constexpr int kCopyId = -2;

const Common::Services::GlobalsModel& GetCombatGlobals();

// Null for another kind, and for null.
inline const DragonModel* AsDragon(const UnitBaseModel* model) {
  return dynamic_cast<const DragonModel*>(model);
}
inline const SpellModel* AsSpell(const UnitBaseModel* model) {
  return dynamic_cast<const SpellModel*>(model);
}

// A dragon, else a spell, else null.
const UnitBaseModel* FindModel(int id);
const UnitBaseModel* FindModel(std::string_view type);
/// The player's own copy of a dragon or a spell, or null.
Model::User::UnitBaseInstance* FindOwned(const UnitBaseModel* model);
const BattleTowerModel* FindTower(std::string_view towerId);

/// A dragon or a spell, as its model is; null without one.
UnitCard Make(const UnitBaseModel* model, int level, int id = kCopyId);
TowerCards::value_type MakeTower(const BattleTowerModel& model, int level, int id = kCopyId);
// Records without a model are left out.
UnitCards FromRecords(const std::vector<Card>& cards);
TowerCards FromRecords(const std::vector<Defense>& defenses);

/// One more for a card that is played through the mirror.
inline int GetCost(const UnitBaseModel& model, bool isMirror) {
  return model.ManaCost + (isMirror ? 1 : 0);
}
inline int GetCost(const UnitCard& card) {
  return GetCost(*card->BaseModelRef, card->MirrorAsDragon != nullptr);
}

/// The level that tournaments give to a card.
int GetTournamentLevel(const UnitBaseModel& model);

}  // namespace BattleCards
}  // namespace KT
