#include "game/hud/MapCover.h"

#include "framework/map/camera/CameraManager.h"
#include "framework/map/camera/PanZoomRotationCameraController.h"
#include "game/hud/CameraName.h"
#include "game/hud/HudServices.h"
#include "game/hud/MapHud.h"
#include "game/hud/bottom/BottomPanelViewController.h"
#include "game/hud/bottom/BottomPanelViewPresenter.h"
#include "game/services/ServiceLocator.h"
#include "game/ui/root/GUIController.h"

namespace KT {

namespace Cameras = Quarrow::TileMap::Camera;

namespace {

// Null after a restart has taken the interface away.
constexpr Service<GUIController> kGui;
constexpr Service<MapHud> kHud;

Cameras::PanZoomRotationCameraController* FindPanZoomCamera() {
  const auto cameras = ServiceLocator::GetCameraManager();
  return cameras ? dynamic_cast<Cameras::PanZoomRotationCameraController*>(
                       cameras->GetCameraControllerByName(CameraName::CAMERA_PERSPECTIVE))
                 : nullptr;
}

void UnselectBuilding() {
  if (const Service<HUD::IHudMap> map; map) map->Unselect();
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
  // After a battle, a quick tap may have selected one just before they come up.
  UnselectBuilding();
  Clear();
  ServiceLocator::GetCameraManager()->SelectDisabledCameraByName(CameraName::CAMERA_PERSPECTIVE);
}

void MapCover::ReturnFromLeagues(bool showsHud) {
  if (auto* map = FindPanZoomCamera()) map->ResetZoom();
  SelectMapCamera(true);
  const bool isRevealing = Service<HUD::IMapSequences>()->IsRevealingOnTheMap();
  if (showsHud && !isRevealing) kHud->ShowHUD(true);
  kGui->IgnoreBuildmapInput(isRevealing);
}

void MapCover::CoverForRewards() {
  // The stage is there at once. Buttons that a screen has covered would flash on it while they fade.
  auto* bar = kHud->GetBottomPanelController();
  if (auto* view = bar ? bar->GetViewPresenter() : nullptr) view->HideWithoutTransition();
  HideHUD();
  Service<HUD::IHudMap>()->EnablePanZoomCamera(false);
}

void MapCover::ReturnFromRewards(bool recoversHud) {
  SelectMapCamera();
  if (recoversHud || kHud->CanShowTutorials()) Wake();
  Service<HUD::IHudMap>()->EnablePanZoomCamera(true);
}

// ---- a popup, with the HUD in sight behind it ----

void MapCover::Rest() {
  kHud->ShowHUD(true);
  RestAsItIs();
}

void MapCover::RestAsItIs() {
  kGui->IgnoreBuildmapInput(true);
  kHud->HideXP(TypeTransition::CHANGE_LAYER_PANEL);
  UnselectBuilding();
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
  kHud->ShowXP(TypeTransition::CHANGE_LAYER_PANEL);
}

// ---- single parts ----

void MapCover::Clear(bool hidesXP) {
  HideHUD(hidesXP);
  kGui->IgnoreBuildmapInput(true);
}

void MapCover::HideHUD(bool hidesXP) {
  kHud->HideHUD(hidesXP);
  kHud->HideRightElements();
  kHud->HideBottomPanel();
}

void MapCover::ShowHUD() {
  kHud->ShowHUD(true);
  kHud->ShowRightElements();
}

void MapCover::ReleaseInput() {
  if (auto* camera = Cameras::CameraManager::GetEnabledCamera()) camera->Pause(false);
  kGui->IgnoreBuildmapInput(false);
}

void MapCover::SetCanShowTutorials(bool canShow) {
  if (auto* bar = kHud->GetBottomPanelController()) bar->SetCanShowTutorials(canShow);
}

void MapCover::SelectMapCamera(bool isForced) {
  if (const auto cameras = ServiceLocator::GetCameraManager())
    cameras->SelectEnabledCameraByName(CameraName::CAMERA_PERSPECTIVE, isForced);
}

}  // namespace KT
