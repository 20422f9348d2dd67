#include "game/ui/hud/MapCover.h"

#include "framework/map/camera/CameraManager.h"
#include "framework/map/camera/PanZoomRotationCameraController.h"
#include "framework/map/tilemap/MapTouchController.h"
#include "game/events/Dispatch.h"
#include "game/map/scene/BuildMapController.h"
#include "game/map/sequences/AnimationManager.h"
#include "game/services/ServiceLocator.h"
#include "game/ui/common/root/GUIController.h"
#include "game/ui/common/tooltips/TooltipRequests.h"
#include "game/ui/hud/CameraName.h"
#include "game/ui/hud/bottom/BottomPanelViewController.h"

namespace KT {

namespace Cameras = Quarrow::TileMap::Camera;

namespace {

/// Null after a restart has taken the interface away.
constexpr Service<GUIController> kGui;

Cameras::PanZoomRotationCameraController* FindPanZoomCamera() {
  const auto cameras = ServiceLocator::GetCameraManager();
  return cameras ? dynamic_cast<Cameras::PanZoomRotationCameraController*>(
                       cameras->GetCameraControllerByName(CameraName::CAMERA_PERSPECTIVE))
                 : nullptr;
}

}  // namespace

// ---- a screen, which hides the map ----

void MapCover::Cover(bool hidesXP) {
  _mainCamera = Cameras::CameraManager::GetCurrentCamera();
  SetCanShowTutorials(false);
  Clear(hidesXP);
}

void MapCover::SwitchCameraOff() const {
  if (_mainCamera) _mainCamera->SetIsEnabled(false);
}

void MapCover::RestoreCamera() const {
  if (!_mainCamera) return;
  if (auto* map = FindPanZoomCamera()) map->ResetZoom();
  _mainCamera->SetIsEnabled(true);
}

void MapCover::Uncover(bool canShowTutorials) {
  ReleaseInput();
  SetCanShowTutorials(canShowTutorials);
  ShowHUD();
}

void MapCover::CoverForLeagues() {
  SetCanShowTutorials(false);
  Clear();
  ServiceLocator::GetCameraManager()->SelectDisabledCameraByName(CameraName::CAMERA_PERSPECTIVE);
}

void MapCover::ReturnFromLeagues(bool showsHud) {
  if (auto* map = FindPanZoomCamera()) map->ResetZoom();
  SelectMapCamera(true);
  const bool isRevealing = Service<AnimationManager>()->IsRevealingOnTheMap();
  if (showsHud && !isRevealing) kGui->ShowHUD(true);
  kGui->IgnoreBuildmapInput(isRevealing);
}

void MapCover::CoverForRewards() {
  HideHUD();
  ServiceLocator::GetBuildMapController()->EnablePanZoomCamera(false);
}

void MapCover::ReturnFromRewards(bool recoversHud) {
  SelectMapCamera();
  if (recoversHud || kGui->CanShowTutorials()) Wake();
  ServiceLocator::GetBuildMapController()->EnablePanZoomCamera(true);
}

// ---- a popup, with the HUD in sight behind it ----

void MapCover::Rest() {
  kGui->ShowHUD(true);
  RestAsItIs();
}

void MapCover::RestAsItIs() {
  kGui->IgnoreBuildmapInput(true);
  kGui->HideXP(TypeTransition::CHANGE_LAYER_PANEL);
  if (const auto map = ServiceLocator::GetBuildMapController()) map->GetMapTouchController().Unselect();
}

void MapCover::Wake() {
  if (!kGui) return;
  ShowHUD();
  kGui->IgnoreBuildmapInput(false);
}

void MapCover::WakeUnlessCovered() {
  // The last view that closes gives the map its touches back.
  if (kGui->IsAnyViewOpen()) return kGui->IgnoreBuildmapInput(false);
  Wake();
  kGui->ShowXP(TypeTransition::CHANGE_LAYER_PANEL);
}

// ---- single parts ----

void MapCover::Clear(bool hidesXP) {
  HideHUD(hidesXP);
  kGui->IgnoreBuildmapInput(true);
}

void MapCover::HideHUD(bool hidesXP) {
  kGui->HideHUD(hidesXP);
  kGui->HideRightElements();
  kGui->HideBottomPanel();
}

void MapCover::ShowHUD() {
  kGui->ShowHUD(true);
  kGui->ShowRightElements();
}

void MapCover::ReleaseInput() {
  if (auto* camera = Cameras::CameraManager::GetEnabledCamera()) camera->Pause(false);
  kGui->IgnoreBuildmapInput(false);
}

void MapCover::SetCanShowTutorials(bool canShow) {
  if (auto* bar = kGui->GetBottomPanelController()) bar->SetCanShowTutorials(canShow);
}

void MapCover::SelectMapCamera(bool isForced) {
  if (const auto cameras = ServiceLocator::GetCameraManager())
    cameras->SelectEnabledCameraByName(CameraName::CAMERA_PERSPECTIVE, isForced);
}

void CloseTooltip() {
  Raise(TouchEvent());
}

}  // namespace KT
