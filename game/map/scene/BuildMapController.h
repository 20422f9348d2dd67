#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/scene/SceneObject.h"
#include "game/hud/HudServices.h"
#include "game/map/Forward.h"
#include "game/services/scenes/ISceneController.h"
#include "game/utils/Service.h"

namespace KT {
struct IMapCameras;
}
namespace KT::Common::Events {
struct DiscoverUnitEvent;
struct SelectBuildingActionEvent;
}  // namespace KT::Common::Events
namespace KT::BuildMap::Services {
class BuildMapStatesController;
}

namespace KT::BuildMap {

class BuildmapCloudsController;

/// Runs the scene of the home map: it sets up the interface, the clouds and the states that build the city
/// and play the intro. While it is there, it is the registry's map, and provides the scene's camera manager
/// too.
class BuildMapController final : public Component,
                                 public KT::Common::Services::ISceneController,
                                 public HUD::IHudMap {
 public:
  enum class EBuildmapIntroMode : int { Normal, NoIntro, IslandZoomIn, IslandZoomOut };
  /// `Normal` from each start-up until the first map has decided on its intro.
  static inline EBuildmapIntroMode BuildmapIntroMode = EBuildmapIntroMode::Normal;

  BuildMapController();
  ~BuildMapController() override;

  std::string GetSceneName() const override { return KT::Common::Services::SceneNames::kBuildmap; }
  /// A second call only renews the interface and the clouds.
  void InitScene(Callback<void()> onCompletion) override;
  void CleanScene(Callback<void()> onCompletion) override;

  /// The map is loaded, and its intro is over.
  bool IsMapStable() const;
  MapTouchController& GetMapTouchController() const { return *_mapTouchController; }
  void Unselect() override;
  /// Something over the map keeps touches from it.
  bool IsInputDisabled() const;
  // Both are null until the scene has been started.
  Services::BuildMapStatesController* GetBuildMapStatesController() const { return _statesController.Get(); }
  BuildmapCloudsController* GetBuildmapCloudsController() const { return _clouds.get(); }

  /// Null until the city has been built.
  BuildingController* GetHeadquarterController() const { return _headquarterController.Get(); }
  void SetHeadquarterController(BuildingController* castle);

  // ---- for tutorials ----

  void EnablePanZoomCamera(bool panEnabled) override;
  /// Leaves only the building with this id to be touched.
  void DisableBuildingsId(int buildingId);
  /// Takes that back, and the arrows off the buildings to place.
  void EnableBuildings();
  std::vector<Ref<BuildingController>> BuildingsToPlace;

  // ---- for cards that are discovered ----

  /// Its first dragon and the further figures, as far as they have a model or a placeholder.
  static std::vector<CreatureController*> GetDragonsInHabitat(const BuildingController& habitat);
  static int DragonsInHabitatNotCountingDragonId(const DragonInstance& dragon,
                                                 const BuildingController& habitat);
  void SpawnDragonOnHabitat(int buildingId, std::shared_ptr<DragonInstance> dragon);
  /// The habitat of the last call of that.
  int GetBuildMapIdDragonPlace() const { return _buildMapIdDragonPlace; }

  void OnWake() override;
  void OnDisable() override;
  void OnDestroy() override;

 private:
  void InitInterface();
  void InitDependencies();
  void AddEvents();
  void StartIntroAnimation();
  Routine LoadWeather();
  static void OnSelectBuilding(const KT::Common::Events::SelectBuildingActionEvent& event);
  void OnDiscoverNewUnit(const KT::Common::Events::DiscoverUnitEvent& event);
  void IgnoreInput(bool isIgnored);

  Ref<MapTouchController> _mapTouchController;
  Ref<CameraManager> _cameraManager;
  Ref<Services::BuildMapStatesController> _statesController;
  std::shared_ptr<BuildmapCloudsController> _clouds;
  Ref<BuildingController> _headquarterController;
  std::vector<Ref<BuildingController>> _buildingsDisabled;
  int _buildMapIdDragonPlace = 0;
  /// Guards the listeners to the game's events.
  std::unique_ptr<Watched> _listening;

  Provided<BuildMapController> _providedMap;
  Provided<HUD::IHudMap> _forTheHud;
  Provided<CameraManager> _providedCameraManager;
  Owned<IMapCameras> _cameras;
};

}  // namespace KT::BuildMap
