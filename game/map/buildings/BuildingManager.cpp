#include "game/map/buildings/BuildingManager.h"

#include <algorithm>
#include <boost/describe/enum_to_string.hpp>

#include "engine/scene/Park.h"
#include "framework/core/Log.h"
#include "framework/map/tilemap/MapTouchController.h"
#include "game/creatures/CreatureController.h"
#include "game/events/AllianceGiftEvents.h"
#include "game/events/Dispatch.h"
#include "game/events/MapEvents.h"
#include "game/map/buildings/BuildingController.h"
#include "game/map/buildings/BuildingPresenter.h"
#include "game/map/buildings/BuildingUtils.h"
#include "game/map/scene/BuildMapController.h"
#include "game/model/buildings/BuildingModel.h"
#include "game/model/dragons/DragonModel.h"
#include "game/player/UserData.h"
#include "game/player/cards/DragonInstance.h"
#include "game/player/city/BuildingInstance.h"
#include "game/player/city/City.h"
#include "game/player/city/MapBuildings.h"
#include "game/player/city/Stats.h"
#include "game/services/ServiceLocator.h"

namespace KT::BuildMap::Services {
namespace {

namespace BuildingUtils = TileMap::BuildingUtils;

MapTouchController& GetTouchController() {
  return ServiceLocator::GetBuildMapController()->GetMapTouchController();
}

void AnnounceUpgrade(const BuildingModel& model) {
  if (model.IsHabitat())
    Raise(Model::Game::AllianceGiftsEvents::AllianceGift_HabitatUpgrade{
        {.Name = model.Name, .Level = model.Level}});
  Events::BuildingUpgradeEvent event;
  event.BuildingId = model.Id;
  event.BuildingName = model.Name;
  event.BuildingType = boost::describe::enum_to_string(model.Type, "");
  event.BuildingLevel = model.Level;
  Raise(event);
}

}  // namespace

// ---- on and off the map ----

void BuildingManager::LoadBuildings() {
  Uninitialize();
  for (const auto& building : ServiceLocator::GetUserData()->GetCity().GetBuildings().GetInternalData())
    LoadMapBuilding(building, false);
}

BuildingController& BuildingManager::LoadMapBuilding(std::shared_ptr<BuildingInstance> building,
                                                     bool raiseResourceEvents) {
  UserData& player = *ServiceLocator::GetUserData();
  MapTouchController& map = GetTouchController();
  // The interface has a group of the same name.
  SceneObject& parent = *Engine::Require(map.GetObject()->FindChild("Buildings"));
  BuildingController& controller = *_mapBuildings.emplace_back(
      BuildingController::CreateFromBuildingInstance(std::move(building), parent, player));
  map.AddBuildingToMap(*controller.GetBuildingComponent());
  if (raiseResourceEvents && controller.GetModel().CanStoreEconomicResource(Resource::Type::GOLD))
    player.GetCity().SendResourcesEvent(Resource::Type::GOLD, {});
  return controller;
}

void BuildingManager::Uninitialize() {
  while (!_mapBuildings.empty()) RemoveMapBuilding(*_mapBuildings.back());
}

void BuildingManager::RemoveMapBuilding(BuildingController& building) {
  const auto listed = std::ranges::find(_mapBuildings, &building, &Buildings::value_type::get);
  if (listed == _mapBuildings.end()) return;
  Engine::Park(*listed);
  _mapBuildings.erase(listed);
  building.TearDown();
}

BuildingController& BuildingManager::UpgradeMapBuilding(BuildingController& building) {
  if (building.IsSelected()) GetTouchController().Unselect();
  const auto dragons = building.ReleaseDragons();
  Engine::Require(building.GetBuildingPresenter())->GetObject()->SetIsActive(false);
  const auto place =
      std::ranges::find(_mapBuildings, &building, &Buildings::value_type::get) - _mapBuildings.begin();
  RemoveMapBuilding(building);

  BuildingInstance& instance = building.GetBuildingInstance();
  instance.UpgradeToNextLevel();
  BuildingController& next = LoadMapBuilding(instance.shared_from_this(), true);
  // Several may have one name, of which the first is meant.
  std::rotate(_mapBuildings.begin() + place, _mapBuildings.end() - 1, _mapBuildings.end());
  next.TakeDragons(dragons);
  next.GetBuildingPresenter()->PlayActivationFXAfterLoad();
  ServiceLocator::GetUserData()->GetCity().GetStats().BuildingsUpgraded++;
  AnnounceUpgrade(next.GetModel());
  return next;
}

bool BuildingManager::PlaceDragonInBuilding(CreatureController& dragon, BuildingController* building) const {
  const int buildingId = dragon.GetDragon()->BaseModelRef->BuildingId;
  if (!building) building = GetMapBuildingById(buildingId);
  if (buildingId < 1 || !building) return false;
  building->AddDragon(dragon);
  return true;
}

// ---- finding ----

BuildingController* BuildingManager::GetMapBuildingById(int id) const {
  const auto found = std::ranges::find(_mapBuildings, id, &BuildingController::GetId);
  return found == _mapBuildings.end() ? nullptr : found->get();
}

Model::User::IMapBuilding* BuildingManager::FindMapBuilding(int id) const {
  return GetMapBuildingById(id);
}

BuildingController* BuildingManager::GetMapBuildingByName(std::string_view name) const {
  for (const auto& building : _mapBuildings) {
    if (building->GetModel().Name == name) return building.get();
  }
  return nullptr;
}

std::vector<BuildingController*> BuildingManager::GetBuildingControllersByType(
    Model::Game::Buildings::BuildingType type) const {
  std::vector<BuildingController*> found;
  for (const auto& building : _mapBuildings) {
    if (building->GetModel().Type == type) found.push_back(building.get());
  }
  return found;
}

ResourceManagement::DownloadableGameEntities BuildingManager::GetDownloadableGameEntities() const {
  ResourceManagement::DownloadableGameEntities entities;
  for (const auto& building : _mapBuildings) entities.push_back(building.get());
  return entities;
}

// ---- what the configuration says; of a habitat, its dragon says it ----

std::string BuildingManager::GetBuildingAssetName(const BuildingInstance& building) {
  const BuildingModel* model = building.ModelRef;
  if (!model) return {};
  if (!model->IsHabitat())
    return BuildingUtils::IsBuildingLocked(building) ? model->AssetNameLocked : model->GetAssetName();

  const DragonModel* dragon = BuildingUtils::GetBuildingDragons(building);
  if (!dragon) {
    LOG_I("Unit not found " + std::to_string(building.Id));
    return model->AssetNameLocked.empty() ? model->GetAssetName() : model->AssetNameLocked;
  }
  const BuildingController* habitat = ServiceLocator::GetBuildingManager()->GetMapBuildingById(building.Id);
  return habitat && !habitat->HasNoDragons() ? dragon->AssetName : dragon->AssetNameHabitatLocked;
}

Vector3 BuildingManager::GetBuildingPosition(const BuildingInstance& building) {
  const auto of = [](const auto& model) {
    return Vector3(model.PositionX, model.PositionY, model.PositionZ);
  };
  const BuildingModel& model = *Engine::Require(building.ModelRef);
  const DragonModel* dragon = model.IsHabitat() ? BuildingUtils::GetBuildingDragons(building) : nullptr;
  return dragon ? of(*dragon) : of(model);
}

}  // namespace KT::BuildMap::Services
