#include "game/map/buildings/BuildingUtils.h"

#include "game/model/GameData.h"
#include "game/model/buildings/BuildingModel.h"
#include "game/model/dragons/DragonModel.h"
#include "game/model/spells/SpellModel.h"
#include "game/model/towers/BattleTowerModel.h"
#include "game/player/UserData.h"
#include "game/player/cards/Vuzazozuzar.h"
#include "game/player/city/BuildingInstance.h"
#include "game/services/ServiceLocator.h"

namespace KT::BuildMap::TileMap::BuildingUtils {

const DragonModel* GetBuildingDragons(const BuildingInstance& building) {
  return ServiceLocator::GetGameData()->GetDragons().FindByBuildingId(building.Id);
}

const UnitBaseModel* GetBuildingUnit(const BuildingInstance& building) {
  const BuildingModel& model = *Engine::Require(building.ModelRef);
  if (model.IsSpell()) return ServiceLocator::GetGameData()->GetSpells().FindByBuildingId(building.Id);
  if (model.IsDefense())
    return ServiceLocator::GetGameData()->GetBattleTowers().FindByBuildingId(building.Id);
  return nullptr;
}

bool IsBuildingLocked(const BuildingInstance& building) {
  const UnitBaseModel* unit = GetBuildingUnit(building);
  return unit && !ServiceLocator::GetUserData()->GetVuzazozuzar().IsUnitOwned(*unit);
}

}  // namespace KT::BuildMap::TileMap::BuildingUtils
