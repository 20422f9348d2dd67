#pragma once

#include "game/map/Forward.h"
#include "game/tutorials/manager/TutorialStepController.h"

namespace KT::BuildMap::Cameras {
class PanZoomRotationCameraFollow;
}
namespace KT::Common::GUI {
class CinematicMode;
}

// The steps that play in the 3D scene.
namespace KT::Common::Tutorials {

/// Does nothing away from the home map.
void PauseMapCameras(bool arePaused);

/// Points at a building, which is then the only thing that can be touched.
class TutorialStepSelectBuildingController final : public TutorialStepController {
 public:
  TutorialStepSelectBuildingController(TutorialStepSelectBuilding& step, EventDispatcher& dispatcher)
      : TutorialStepController(step, dispatcher), _step(step) {}

  void UpdateAvailability() override;
  void Apply() override;
  void Unapply() override;

 private:
  const TutorialStepSelectBuilding& _step;
  Ref<BuildMap::TileMap::BuildingController> _building;
  Ref<TutorialArrowView> _arrow;
  /// Guards the listener to the building.
  std::unique_ptr<Watched> _listening;
};

/// Flies the camera to a building, or follows one between the bands of a cut scene.
class TutorialStepCameraTransitionController final : public TutorialStepController {
 public:
  TutorialStepCameraTransitionController(TutorialStepCameraTransition& step, TutorialViewController& overlay,
                                         EventDispatcher& dispatcher)
      : TutorialStepController(step, dispatcher), _step(step), _overlay(overlay) {}

  void UpdateAvailability() override;
  void Apply() override;
  void Unapply() override;

 private:
  void Follow();

  const TutorialStepCameraTransition& _step;
  TutorialViewController& _overlay;
  Ref<BuildMap::TileMap::BuildingController> _building;
  Ref<BuildMap::Cameras::PanZoomRotationCameraFollow> _follow;
  Ref<GUI::CinematicMode> _cinematicMode;
};

/// Points at any object of the scene, by its name.
class TutorialStepQuestElementArrowController final : public TutorialStepController {
 public:
  TutorialStepQuestElementArrowController(TutorialStepQuestElementArrow& step, EventDispatcher& dispatcher)
      : TutorialStepController(step, dispatcher), _step(step) {}

  void UpdateAvailability() override;
  void Apply() override;
  void Unapply() override;

 private:
  const TutorialStepQuestElementArrow& _step;
  Ref<SceneObject> _pointed;
  Ref<TutorialArrowView> _arrow;
};

}  // namespace KT::Common::Tutorials
