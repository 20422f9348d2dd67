#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "game/model/base/BaseModel.h"
#include "game/model/base/EntityDictionary.h"

/// The small tables of the lane battle. Each search gives the first row that matches, or null.
namespace KT::Model::Game::ZIZCombat {

/// Which stats the screens show for one type of unit, by the names of `EUnitStatType`.
struct ZIZDetailViewModel : Base::BaseModel {
  std::string UnitType;
  std::vector<std::string> StatsShown;
  std::vector<std::string> TooltipStatsShown;
  std::vector<std::string> TooltipStatsShown2;
  std::vector<std::string> TooltipStatsShown3;
};

class ZIZDetailViewDictionary : public Model::Base::EntityDictionary<ZIZDetailViewModel> {
 public:
  const ZIZDetailViewModel* FindByType(std::string_view unitType) const;
};

/// The levels that cards of each rarity have when a mirror card of one level plays them.
struct ZIZCombatMirrorModel : Base::BaseModel {
  int MirrorLevel = 0;
  int CommonAmount = 0;
  int RareAmount = 0;
  int EpicAmount = 0;
  int LegendaryAmount = 0;
};

class ZIZCombatMirrorDictionary : public Model::Base::EntityDictionary<ZIZCombatMirrorModel> {
 public:
  const ZIZCombatMirrorModel* FindByMirrorLevel(int mirrorLevel) const;
};

struct ZIZDeckModel : Base::BaseModel {
  std::string DeckName;
  std::string SceneName;
};

class ZIZDeckDictionary : public Model::Base::EntityDictionary<ZIZDeckModel> {
 public:
  const ZIZDeckModel* FindByDeck(std::string_view deckName) const;
};

/// How well the computer opponent plays against players with a number of trophies, both ends included.
struct ZIZCombatAIModel : Base::BaseModel {
  int TrophiesMin = 0;
  int TrophiesMax = 0;
  int ComboFailChance = 0;
  int DefenseActivateFailChance = 0;
  int SpellMissChance = 0;
  int DelayDropSpellMin = 0;
  int DelayDropSpellMax = 0;
  int PoorResponseChance = 0;
  int DefenseDelayMin = 0;
  int DefenseDelayMax = 0;
  int ActionDelayMin = 0;
  int ActionDelayMax = 0;
  int TreeIterationSpeed = 0;
};

class ZIZCombatAIDictionary : public Model::Base::EntityDictionary<ZIZCombatAIModel> {
 public:
  const ZIZCombatAIModel* FindByNumTrophies(int trophies) const;
};

}  // namespace KT::Model::Game::ZIZCombat
