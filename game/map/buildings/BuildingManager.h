#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "game/assets/DownloadableGameEntity.h"
#include "game/map/Forward.h"
#include "game/model/buildings/BuildingType.h"
#include "game/player/city/CityServices.h"
#include "game/utils/Service.h"

namespace KT::BuildMap::Services {

/// Puts the buildings of the city that is shown on the map, and owns their controllers. It outlasts the
/// scene.
class BuildingManager final : public Watched, public Model::User::IMapBuildingFinder {
 public:
  using Buildings = std::vector<std::shared_ptr<BuildingController>>;

  /// Once for each map.
  void LoadBuildings();
  BuildingController& LoadMapBuilding(std::shared_ptr<BuildingInstance> building, bool raiseResourceEvents);
  /// Tears all controllers down.
  void Uninitialize();
  /// The controller is torn down, and lives until the next frame.
  void RemoveMapBuilding(BuildingController& building);
  /// Raises the building's level, and gives it a new controller and view, into which its dragons move.
  BuildingController& UpgradeMapBuilding(BuildingController& building);

  /// Into the dragon's own habitat, unless another building is given. False where it has none.
  bool PlaceDragonInBuilding(CreatureController& dragon, BuildingController* building = nullptr) const;

  const Buildings& GetMapBuildings() const { return _mapBuildings; }
  // The first that fits, or null. The id is that of the instance, and the name that of its model.
  BuildingController* GetMapBuildingById(int id) const;
  BuildingController* GetMapBuildingByName(std::string_view name) const;
  std::vector<BuildingController*> GetBuildingControllersByType(
      Model::Game::Buildings::BuildingType type) const;
  Model::User::IMapBuilding* FindMapBuilding(int id) const override;
  ResourceManagement::DownloadableGameEntities GetDownloadableGameEntities() const;

  /// The bundle that shows the building as it is now: that of a card which the player lacks is a locked one.
  static std::string GetBuildingAssetName(const BuildingInstance& building);
  static std::string GetBuildingAssetThumbnailName(const BuildingInstance& building) {
    return GetBuildingAssetName(building) + "_thumb";
  }
  static std::string GetBuildingAssetTooltipName(const BuildingInstance& building) {
    return GetBuildingAssetName(building) + "_tooltip";
  }
  /// The corner of its footprint.
  static Vector3 GetBuildingPosition(const BuildingInstance& building);

 private:
  Buildings _mapBuildings;
  Provided<Model::User::IMapBuildingFinder> _finder{this};
};

}  // namespace KT::BuildMap::Services
