#include "framework/map/tilemap/Building.h"

#include "framework/map/MapHost.h"
#include "framework/map/tilemap/MapTouchController.h"

namespace Quarrow::TileMap {
namespace {

ENGINE_REGISTER([] { Engine::Register<Building>("Quarrow.TileMap.Building"); });

}  // namespace

Services::MapTouchController* Services::BaseBuilding::GetMapTouchController() const {
  return GetObject()->FindAbove<MapTouchController>();
}

void Building::RaiseSelected(bool withNeighbours) {
  GetEventDispatcher().Raise(BuildingSelectedEvent{.buildingId = GetId(),
                                                   .selected = true,
                                                   .building = this,
                                                   .isInConstruction = _isInConstructionMode,
                                                   .adyacentsSelected = withNeighbours});
}

void Building::OnUnselected(bool avoidPanelEvents) {
  GetEventDispatcher().Raise(
      BuildingSelectedEvent{.buildingId = GetId(), .hidePanelEvents = avoidPanelEvents});
}

void BaseBuildingGUI::OnWake() {
  if (MapHost::Get().IsVisiting()) return;
  const auto listen = [this]<class E>(void (BaseBuildingGUI::*handler)(const E&)) {
    ScriptEvents::AddListener<E>(Engine::Require(GetBaseBuilding())->GetEventDispatcher(), {this, handler});
  };
  listen(&BaseBuildingGUI::OnBuildingSelected);
  listen(&BaseBuildingGUI::OnBuildingMove);
  listen(&BaseBuildingGUI::OnBuildingCreated);
  listen(&BaseBuildingGUI::OnBuildingDeleted);
  listen(&BaseBuildingGUI::OnBuildingPlaced);
  listen(&BaseBuildingGUI::OnBuildingResourceAdded);
  listen(&BaseBuildingGUI::OnBuildingWaitTimeToAction);
  listen(&BaseBuildingGUI::OnBuildingCancelConstructionAction);
  listen(&BaseBuildingGUI::OnBuildingConstructionTimeFinished);
}

}  // namespace Quarrow::TileMap
