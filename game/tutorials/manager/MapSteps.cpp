#include "game/tutorials/manager/MapSteps.h"

#include "engine/scene/World.h"
#include "framework/map/camera/CameraManager.h"
#include "framework/map/tilemap/BuildingEvents.h"
#include "framework/map/tilemap/MapTouchController.h"
#include "game/hud/HUDBuildMapController.h"
#include "game/hud/MapHud.h"
#include "game/map/buildings/BuildingController.h"
#include "game/map/buildings/BuildingManager.h"
#include "game/map/buildings/BuildingPresenter.h"
#include "game/map/cameras/CameraMoves.h"
#include "game/map/scene/BuildMapController.h"
#include "game/services/ServiceLocator.h"
#include "game/tutorials/view/TutorialArrowView.h"
#include "game/tutorials/view/TutorialViewController.h"
#include "game/ui/root/GUIController.h"
#include "game/ui/transitions/CinematicMode.h"
#include "game/ui/views/Views.h"

namespace KT::Common::Tutorials {
namespace {

namespace Cameras = BuildMap::Cameras;
using BuildMap::TileMap::BuildingController;
using Quarrow::TileMap::BuildingSelectedEvent;

/// The bands of a cut scene take this long to go.
constexpr double kCinematicSeconds = 2;

/// Null away from the home map.
BuildingController* FindBuilding(bool isById, int id, const std::string& name) {
  const auto buildings = ServiceLocator::GetBuildingManager();
  if (!buildings || !ServiceLocator::GetBuildMapController()) return nullptr;
  if (isById) return buildings->GetMapBuildingById(id);
  return name.empty() ? nullptr : buildings->GetMapBuildingByName(name);
}

void Remove(Ref<TutorialArrowView>& arrow) {
  if (arrow) arrow->RemoveAnimated();
  arrow = nullptr;
}

}  // namespace

void PauseMapCameras(bool arePaused) {
  if (const auto cameras = ServiceLocator::GetCameraManager()) cameras->PauseAllCameras(arePaused);
}

// ---- selecting a building ----

void TutorialStepSelectBuildingController::UpdateAvailability() {
  _building = FindBuilding(_step.BuildingId >= 1, _step.BuildingId, _step.BuildingName);
  SetIsAvailable(_building && !ServiceLocator::GetGUIController()->IsUIBlocking3dView() &&
                 ServiceLocator::GetBuildMapController()->IsMapStable() &&
                 _building->MatchesWithData(_step.Data.get()));
}

void TutorialStepSelectBuildingController::Apply() {
  if (!IsAvailable() || !_building) return;
  _listening = std::make_unique<Watched>();
  Quarrow::ScriptEvents::AddListener<BuildingSelectedEvent>(
      _building->GetBuildingComponent()->GetEventDispatcher(),
      {_listening.get(), [this](const BuildingSelectedEvent& event) {
         if (event.selected) SetStepCompleted();
       }});
  ServiceLocator::GetBuildMapController()->DisableBuildingsId(_building->GetId());
  PauseMapCameras(true);
  if (auto* hud = ServiceLocator::GetMapHud()->GetHud()) hud->DisableHUDButtons();
  _isApplied = true;

  if (!_step.ShowArrow) return;
  const auto& view = *_building->GetBuildingPresenter();
  _arrow = &TutorialArrowView::CreateOver(*view.GetObject(), _step.Offset + view.GetCenterPosition(),
                                          _step.Rotation);
}

void TutorialStepSelectBuildingController::Unapply() {
  if (!std::exchange(_isApplied, false)) return;
  _listening.reset();
  Remove(_arrow);
  if (const auto map = ServiceLocator::GetBuildMapController()) map->EnableBuildings();
  if (auto* hud = ServiceLocator::GetMapHud()->GetHud()) hud->EnableHUDButtons();
  PauseMapCameras(false);
}

// ---- moving the camera ----

void TutorialStepCameraTransitionController::UpdateAvailability() {
  _building = FindBuilding(_step.BuildingId != 0, _step.BuildingId, _step.BuildingName);
  SetIsAvailable(static_cast<bool>(_building));
}

void TutorialStepCameraTransitionController::Apply() {
  if (!IsAvailable() || !_building) return;
  auto& touches = ServiceLocator::GetBuildMapController()->GetMapTouchController();
  touches.ClearSelection();
  touches.ForceIdleState();
  // A flight that can't be made ends within its call, so it comes last.
  _overlay.ApplyBlockPanel();
  _isApplied = true;

  if (_step.IsFollowCamera) return Follow();
  const Callback<void()> complete(this, &TutorialStepController::SetStepCompleted);
  Cameras::PanZoomToBuilding(_building.Get(), _step.Blocking ? complete : Callback<void()>(),
                             _step.CameraZoom);
  if (!_step.Blocking) complete();
}

void TutorialStepCameraTransitionController::Follow() {
  _follow = Cameras::FollowGO(_building->GetBuildingPresenter()->GetObject(), _step.CameraZoom, _step.Offset);
  if (_follow) _follow->StartFollowing();
  ServiceLocator::GetMapHud()->HideHUD(true);
  _cinematicMode = &Views::GetPresenter<GUI::CinematicMode>(Views::Create("BuildMap/GUI/CinematicMode"));
  _cinematicMode->Show();
}

void TutorialStepCameraTransitionController::Unapply() {
  _isApplied = false;
  if (_follow) _follow->StopFollowing();
  Engine::Destroy(_follow);
  _overlay.DestroyRemaining();
  if (_cinematicMode) {
    _cinematicMode->Hide();
    Engine::Destroy(_cinematicMode->GetObject(), kCinematicSeconds);
    _cinematicMode = nullptr;
  }
  ServiceLocator::GetMapHud()->ShowHUD(true);
}

// ---- pointing at an object ----

void TutorialStepQuestElementArrowController::UpdateAvailability() {
  _pointed = Engine::FindObject(_step.ElementName);
  SetIsAvailable(static_cast<bool>(_pointed));
}

void TutorialStepQuestElementArrowController::Apply() {
  if (!IsAvailable() || !_pointed) return;
  _isApplied = true;
  if (_step.ShowArrow) _arrow = &TutorialArrowView::CreateOver(*_pointed, _step.Offset, 0);
}

void TutorialStepQuestElementArrowController::Unapply() {
  Remove(_arrow);
  _isApplied = false;
}

}  // namespace KT::Common::Tutorials
