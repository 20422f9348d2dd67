#pragma once

#include "game/model/combat/ZIZBehaviorSetModel.h"
#include "game/persistence/gamedata/RowFormat.h"

/// Dragons and towers share the model of their behaviours, but their rows have different columns, and some of
/// the same name are read differently.
namespace KT::Model::Persistence::Parsers::GameDataParsers {

extern const RowFormat<Game::ZIZCombat::ZIZBehaviorSetModel> kDragonBehaviorFormat;
extern const RowFormat<Game::ZIZCombat::ZIZBehaviorSetModel> kTowerBehaviorFormat;

}  // namespace KT::Model::Persistence::Parsers::GameDataParsers
