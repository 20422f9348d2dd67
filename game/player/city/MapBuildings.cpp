#include "game/player/city/MapBuildings.h"

#include "game/player/city/City.h"

namespace KT::Model::User::Buildings {

using Engine::Require;
using List = BuildingInstancesCollection::List;

List BuildingInstancesCollection::FindByType(BuildingType buildingType) {
  return FilterBy([=](const BuildingInstance& building) { return building.ModelRef->Type == buildingType; });
}

List BuildingInstancesCollection::FindByName(std::string_view buildingName) {
  return FilterBy([=](const BuildingInstance& building) { return building.ModelRef->Name == buildingName; });
}

List BuildingInstancesCollection::FindByModel(const BuildingModel* model) {
  return FilterBy([=](const BuildingInstance& building) { return building.ModelRef == model; });
}

List BuildingInstancesCollection::FindByResourceStored(Resource::Type resource) {
  return FilterBy([=](const BuildingInstance& building) {
    return building.ModelRef->CanStoreEconomicResource(resource);
  });
}

void MapBuildings::Add(const std::shared_ptr<BuildingInstance>& building) {
  Categorize(building);
  BuildingInstancesCollection::Add(building);
}

bool MapBuildings::Remove(const BuildingInstance* building) {
  const int index = IndexOf(building);
  if (index < 0) return false;
  // Keeps the building until it has left the last list.
  const std::shared_ptr<BuildingInstance> removed = Engine::At(GetInternalData(), index);
  RemoveAt(index);
  Habitats.Remove(removed.get());
  CityBuildings.Remove(removed.get());
  if (removed->ModelRef->IsHeadquarter()) Headquarter = nullptr;
  return true;
}

void MapBuildings::SetInternalData(Entities buildings) {
  std::erase(buildings, nullptr);
  BuildingInstancesCollection::SetInternalData(std::move(buildings));
  RecategorizeBuildings();
}

void MapBuildings::RecategorizeBuildings() {
  Headquarter = nullptr;
  Habitats.Clear();
  CityBuildings.Clear();
  for (const auto& building : GetInternalData()) Categorize(building);
}

void MapBuildings::Categorize(const std::shared_ptr<BuildingInstance>& building) {
  if (!building) return;
  if (Require(building->ModelRef)->IsHeadquarter()) Headquarter = building;
  if (building->ModelRef->IsHabitat()) Habitats.Add(building);
  CityBuildings.Add(building);
}

bool MapBuildings::HasEnoughMaxResourcesToUpgrade(const BuildingInstance& buildingInstance) const {
  const BuildingModel& next = *Require(Require(buildingInstance.ModelRef)->UpgradesTo);
  return _city.GetMaxCapacityForResource(next.GetGoldPriceType()) >= next.GetGoldPrice();
}

int MapBuildings::NumberBuildingsWithType(BuildingType buildingType) {
  return static_cast<int>(FindByType(buildingType).size());
}

int MapBuildings::NumberBuildingsWithName(std::string_view name) {
  return static_cast<int>(FindByName(name).size());
}

int MapBuildings::MaxLevelAllowed(const BuildingInstance& buildingInstance) const {
  int allowed = 1;
  for (const BuildingModel* level = buildingInstance.ModelRef;
       level && level->HQLevel <= GetHeadquarterLevel(); level = level->UpgradesTo) {
    allowed = level->HQLevel;
  }
  return allowed;
}

}  // namespace KT::Model::User::Buildings
