#pragma once

#include "game/map/Forward.h"

/// Which card a building belongs to: the one whose `BuildingId` is the id of the instance, not of its model.
namespace KT::BuildMap::TileMap::BuildingUtils {

// Null where there is none.
const DragonModel* GetBuildingDragons(const BuildingInstance& building);
/// The spell of a building for spells, or the tower of one for defences.
const UnitBaseModel* GetBuildingUnit(const BuildingInstance& building);

/// It has a spell or a tower, which the player doesn't own.
bool IsBuildingLocked(const BuildingInstance& building);

}  // namespace KT::BuildMap::TileMap::BuildingUtils
