#include "framework/map/tilemap/BuildingBehaviours.h"

#include <algorithm>

#include "framework/map/tilemap/Building.h"
#include "framework/map/tilemap/MapTouchController.h"

namespace Quarrow::TileMap::BuildingBehaviours {
namespace {

BuildingBehaviourCollection& CollectionOf(const Building& building) {
  return Engine::Require(building.GetMapTouchController())->GetBuildingBehaviours();
}

}  // namespace

Building* BaseBuildingBehaviour::GetBuildingRef() const {
  return Get<Building>();
}

void BaseBuildingBehaviour::Init() {
  auto& events = Engine::Require(GetBuildingRef())->GetEventDispatcher();
  AddListener<BuildingCreatedEvent>(events, {this, &BaseBuildingBehaviour::OnBuildingCreatedEvent});
  AddListener<BuildingDeletedEvent>(events, {this, &BaseBuildingBehaviour::OnBuildingDeletedEvent});
}

void BaseBuildingBehaviour::OnBuildingCreatedEvent(const BuildingCreatedEvent& e) {
  if (e.buildingId == GetBuildingRef()->GetId()) CollectionOf(*GetBuildingRef()).AddBehaviour(this);
}

void BaseBuildingBehaviour::OnBuildingDeletedEvent(const BuildingDeletedEvent& e) {
  if (e.buildingId == GetBuildingRef()->GetId()) CollectionOf(*GetBuildingRef()).RemoveBehaviour(this);
}

void BuildingBehaviourCollection::AddBehaviour(BaseBuildingBehaviour* behaviour) {
  if (!behaviour) return;
  List& list = _byClass[typeid(*behaviour)];
  if (std::ranges::count(list, Engine::Ref(behaviour)) == 0) list.emplace_back(behaviour);
}

void BuildingBehaviourCollection::RemoveBehaviour(BaseBuildingBehaviour* behaviour) {
  if (behaviour) std::erase(_byClass[typeid(*behaviour)], Engine::Ref(behaviour));
}

}  // namespace Quarrow::TileMap::BuildingBehaviours
