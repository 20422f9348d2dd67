#pragma once

#include "game/battle/sim/MapController.h"
#include "game/battle/units/spells/BattleSpellController.h"
#include "game/battle/units/towers/DefenseController.h"
#include "game/model/GameData.h"
#include "game/model/combat/ZIZConstantsModel.h"
#include "game/model/dragons/DragonModel.h"
#include "game/model/spells/SpellModel.h"
#include "game/model/towers/BattleTowerModel.h"

/// What the tables of abilities build from. A card's behaviour set names an entry of `DragonTable.cpp`,
/// `SpellTable.cpp` or `TowerTable.cpp`, which makes the classes that carry the ability out and hands them
/// the values of its row.
///
/// A behaviour that would divide by a value of its row is left out when that is 0.
namespace Game::DeterministicBattle::Controller {

using GameData = KT::Model::Game::GameData;
using ZIZConstantsModel = KT::Model::Game::ZIZCombat::ZIZConstantsModel;
using ZIZBehaviorSetModel = KT::Model::Game::ZIZCombat::ZIZBehaviorSetModel;

/// The id of the dragon card of that kind. Throws when there is none.
int FindDragonCard(const GameData& data, std::string_view creatureType);

struct DragonCard {
  BattleDragonController* Dragon;
  const ZIZBehaviorSetModel& Row;

  /// Gives the dragon a behaviour, after those it has, and shows it.
  template <class T, class... Arguments>
  void Add(Arguments&&... arguments) const {
    AddNamed<T>(Row.BehaviorSet, std::forward<Arguments>(arguments)...);
  }
  template <class T, class... Arguments>
  void AddNamed(std::string_view name, Arguments&&... arguments) const {
    Dragon->GetMap().Announce(Attach<T>(Dragon, name, std::forward<Arguments>(arguments)...));
  }

  /// A value of the row at the dragon's level.
  Fix64 Grow(Fix64 value) const;
  int FindDragonCard(std::string_view creatureType) const {
    return Controller::FindDragonCard(Dragon->GetMap().GetGameData(), creatureType);
  }
};

struct SpellCard {
  BattleSpellController* Spell;
  const KT::Model::Game::Spells::SpellBehaviorSetModel& Row;
  const KT::Model::Game::Spells::SpellLevelsModel& Level;
  const ZIZConstantsModel& Constants;

  template <class T, class... Arguments>
  void Add(Arguments&&... arguments) const {
    Spell->GetMap().Announce(Attach<T>(Spell, Row.BehaviorSet, std::forward<Arguments>(arguments)...));
  }

  /// The first value for a spell on a castle, the second for one on the board.
  template <class T>
  T Choose(T onCastle, T onBoard) const {
    return Spell->GetModel()->IsTargetingCastle() ? onCastle : onBoard;
  }
};

struct TowerCard {
  DefenseModel* Model;
  TeamController* Team;
  const KT::Model::Game::BattleTowers::BattleTowerModel& Tower;
  const ZIZBehaviorSetModel& Row;
  /// What the card's level adds, or null.
  const KT::Model::Game::BattleTowers::BattleTowerSpecialDefensesModel* Special;

  template <class T, class... Arguments>
  DefenseController* Make(Arguments&&... arguments) const {
    MapController& map = Team->GetMap();
    T* tower = map.Make<T>(Model, Team, std::forward<Arguments>(arguments)...);
    map.Announce(tower);
    return tower;
  }
};

// The three tables.
void AddAbilities(const DragonCard& card);
void AddEffect(const SpellCard& card);
DefenseController* MakeTower(const TowerCard& card);

// The behaviour sets that have an entry in them.
std::vector<std::string_view> GetDragonAbilities();
std::vector<std::string_view> GetSpellEffects();
std::vector<std::string_view> GetTowerKinds();

}  // namespace Game::DeterministicBattle::Controller
