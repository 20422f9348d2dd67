/*
 * Takes the home map out of play while a screen covers it, and gives it back afterwards. Cover
 * comes first, since it notes the camera that SwitchCameraOff and RestoreCamera work on; before
 * it, both do nothing. The static methods go through the service locator and need no earlier
 * Cover.
 */
#include "game/ui/common/root/MapCover.h"

#include "framework/map/camera/CameraManager.h"
#include "framework/map/camera/PanZoomRotationCameraController.h"
#include "game/map/cameras/CameraName.h"
#include "game/services/Dispatch.h"
#include "game/services/ServiceLocator.h"
#include "game/ui/common/root/GUIController.h"
#include "game/ui/common/tooltips/TooltipRequests.h"
#include "game/ui/hud/bottom/BottomPanelViewController.h"

namespace KT {

namespace Cameras = Quarrow::TileMap::Camera;

void MapCover::Cover(bool showXP) {
  _mainCamera = Cameras::CameraManager::GetCurrentCamera();
  SetCanShowTutorials(false);
  GUIController& gui = *ServiceLocator::GetGUIController();
  gui.HideHUD(showXP);
  gui.HideRightElements();
  gui.HideBottomPanel();
  gui.IgnoreBuildmapInput(true);
}

void MapCover::SwitchCameraOff() const {
  if (_mainCamera) _mainCamera->SetIsEnabled(false);
}

// The zoom is set back before the camera is enabled, so its first picture already has it. A
// controller of another type just gets no zoom reset.
void MapCover::RestoreCamera() const {
  const auto cameras = ServiceLocator::GetCameraManager();
  if (_mainCamera && cameras) {
    if (auto* map = dynamic_cast<Cameras::PanZoomRotationCameraController*>(
            cameras->GetCameraControllerByName(CameraName::CAMERA_PERSPECTIVE)))
      map->ResetZoom();
    _mainCamera->SetIsEnabled(true);
  }
}

void MapCover::SelectMapCamera() {
  if (const auto cameras = ServiceLocator::GetCameraManager())
    cameras->SelectEnabledCameraByName(CameraName::CAMERA_PERSPECTIVE);
}

// The pause is lifted from whichever camera is enabled at this moment, so any change of camera has
// to come first.
void MapCover::ReleaseInput() {
  if (auto* camera = Cameras::CameraManager::GetEnabledCamera()) camera->Pause(false);
  ServiceLocator::GetGUIController()->IgnoreBuildmapInput(false);
}

void MapCover::ShowHUD() {
  ServiceLocator::GetGUIController()->ShowHUD(true);
  ServiceLocator::GetGUIController()->ShowRightElements();
}

// Without a bottom panel the wish is dropped, and a panel made later doesn't learn of it.
void MapCover::SetCanShowTutorials(bool canShow) {
  if (auto* bar = ServiceLocator::GetGUIController()->GetBottomPanelController())
    bar->SetCanShowTutorials(canShow);
}

// Leaves the camera alone: after SwitchCameraOff, RestoreCamera has to be called as well.
void MapCover::Uncover(bool canShowTutorials) {
  ReleaseInput();
  SetCanShowTutorials(canShowTutorials);
  ShowHUD();
}

// Stands in for a finger, so everything that listens for touches hears it, not just tooltips.
void CloseTooltip() {
  Raise(TouchEvent());
}

}  // namespace KT
