#pragma once

#include "game/model/GlobalsModel.h"
#include "game/model/base/OrderedMap.h"
#include "game/model/combat/CombatTables.h"
#include "game/model/combat/ZIZBehaviorSetModel.h"
#include "game/model/combat/ZIZConstantsModel.h"
#include "game/model/dragons/DragonAbilitiesModel.h"
#include "game/model/dragons/DragonProgressionDictionary.h"

namespace KT::Model::Game::ZIZCombat {

/// Everything that tunes the battle on four lanes, besides the cards.
struct ZIZCombatModel : Base::BaseModel {
  ZIZConstantsModel ZIZConstants;
  Common::Services::GlobalsModel ZIZGlobals;
  /// The cards of fixed decks, by the decks' names.
  Model::Base::OrderedMap<std::string, std::vector<std::string>> ForcedDecks;
  /// How dragons behave. Those of towers stand with the towers.
  ZIZBehaviorSetDictionary ZIZBehaviorSet;
  ZIZDetailViewDictionary ZIZDetailView;
  ZIZCombatMirrorDictionary ZIZMirror;
  ZIZDeckDictionary ZIZDecks;
  /// The computer opponent.
  ZIZCombatAIDictionary PVZAI;
  std::vector<Dragons::DragonAbilitiesModel> ZIZDetailStatsIcons;
  /// How cards grow with their level.
  Dragons::DragonProgressionDictionary ProgressionStats;
};

using ZIZCombatModelDictionary = Model::Base::EntityDictionary<ZIZCombatModel>;

}  // namespace KT::Model::Game::ZIZCombat
