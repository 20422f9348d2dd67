#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/scene/SceneObject.h"
#include "game/map/Forward.h"
#include "game/services/Service.h"
#include "game/services/scenes/ISceneController.h"

namespace KT {
struct IMapCameras;
}
namespace KT::BuildMap::Services {
class BuildMapStatesController;
}

namespace KT::BuildMap {

class BuildmapCloudsController;

/// Runs the scene of the home map: it sets up the interface, the clouds and the states that build the city
/// and play the intro. While it is there, it is the registry's map, and provides the scene's camera manager
/// too.
class BuildMapController final : public Component, public KT::Common::Services::ISceneController {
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
  // Both are null until the scene has been started.
  Services::BuildMapStatesController* GetBuildMapStatesController() const { return _statesController.Get(); }
  BuildmapCloudsController* GetBuildmapCloudsController() const { return _clouds.get(); }

  /// Whether fingers may drag the map.
  void EnablePanZoomCamera(bool panEnabled);

  void OnWake() override;
  void OnDisable() override;
  void OnDestroy() override;

 private:
  void InitInterface();
  void InitDependencies();
  void AddEvents();
  void StartIntroAnimation();
  Routine LoadWeather();
  void IgnoreInput(bool isIgnored);

  Ref<MapTouchController> _mapTouchController;
  Ref<CameraManager> _cameraManager;
  Ref<Services::BuildMapStatesController> _statesController;
  std::shared_ptr<BuildmapCloudsController> _clouds;
  /// Guards the listeners to the game's events.
  std::unique_ptr<Watched> _listening;

  Provided<BuildMapController> _providedMap;
  Provided<CameraManager> _providedCameraManager;
  Owned<IMapCameras> _cameras;
};

}  // namespace KT::BuildMap
