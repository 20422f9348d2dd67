#include "game/map/HomeMap.h"

#include "engine/render/Camera.h"
#include "engine/scene/World.h"
#include "framework/map/camera/CameraManager.h"
#include "framework/map/camera/PanZoomRotationCameraController.h"
#include "game/events/CardEvents.h"
#include "game/map/cameras/CameraName.h"
#include "game/map/cameras/CameraOrbit.h"
#include "game/map/scene/BuildMapController.h"
#include "game/map/sequences/DiscoverUnitManager.h"
#include "game/map/sequences/UnlockLeagueManager.h"
#include "game/model/player/UserData.h"
#include "game/model/player/city/City.h"
#include "game/services/ServiceLocator.h"
#include "game/ui/cards/widget/UnitCardViewPresenter.h"
#include "game/ui/common/root/GUIController.h"
#include "game/ui/hud/HUDBuildMapController.h"
#include "game/ui/hud/HudServices.h"
#include "game/ui/hud/bottom/BottomPanelViewController.h"
#include "game/ui/popups/base/PopupViewPresenter.h"
#include "game/ui/popups/resources/ResourcePopups.h"

namespace KT::HomeMap {
namespace {

using Quarrow::TileMap::Camera::PanZoomRotationCameraController;

constexpr char kStageCamera[] = "CAMERA_FEED";

GUIController& Gui() {
  return *ServiceLocator::GetGUIController();
}

template <class Builder>
Builder& GetSequence() {
  return Service<AnimationManager>()->GetBuilder<Builder>();
}

template <class Controller>
Controller& GetCamera(std::string_view name) {
  return *Engine::Require(
      dynamic_cast<Controller*>(Service<CameraManager>()->GetCameraControllerByName(name)));
}

}  // namespace

// ---- the map and its HUD ----

void HideForLeagues() {
  Gui().IgnoreBuildmapInput(true);
  Gui().HideHUD(true);
  Gui().HideBottomHUD();
  Gui().HideBottomPanel();
  Service<CameraManager>()->SelectDisabledCameraByName(CameraName::CAMERA_PERSPECTIVE);
}

void ReturnFromLeagues(bool showsHud) {
  GetCamera<PanZoomRotationCameraController>(CameraName::CAMERA_PERSPECTIVE).ResetZoom();
  Service<CameraManager>()->SelectEnabledCameraByName(CameraName::CAMERA_PERSPECTIVE, true);
  const bool isRevealing = Service<AnimationManager>()->IsRevealingOnTheMap();
  if (showsHud && !isRevealing) Gui().ShowHUD(true);
  Gui().IgnoreBuildmapInput(isRevealing);
}

bool IsFree() {
  const auto map = ServiceLocator::GetBuildMapController();
  const Service<AnimationManager> animations;
  // A map that still loads has no open view either, and new cards may be on their way to their homes.
  return map && map->IsMapStable() && !Gui().IsAnyViewOpen() &&
         !(animations && animations->IsAnyAnimationActivated());
}

bool IsPopupOpen() {
  return Engine::Find<PopupViewPresenter>() != nullptr;
}

void HideHudForRewards() {
  Gui().HideHUD(true);
  Gui().HideRightElements();
  Gui().HideBottomPanel();
  Service<BuildMap::BuildMapController>()->EnablePanZoomCamera(false);
}

void LookAtRewardStage() {
  Service<CameraManager>()->SelectEnabledCameraByName(kStageCamera);
  auto& camera = GetCamera<BuildMap::Cameras::CameraOrbitSmoothFeed>(kStageCamera);
  Vector3 offset = camera.GetTargetOffset();
  offset.X = 0.03f;
  camera.SetTargetOffset(offset);
  camera.TargetHips = nullptr;
  camera.RotateCamera(125);
  camera.IgnoreInput = true;
  camera.GetTransform().SetLocalPosition({0, 3.61f, -3.82f});
  camera.GetTransform().SetLocalEuler({15, 0, 0});
}

void ReturnFromRewards(bool recoversHud) {
  Service<CameraManager>()->SelectEnabledCameraByName(CameraName::CAMERA_PERSPECTIVE);
  if (recoversHud || Gui().CanShowTutorials()) {
    Gui().ShowHUD(true);
    Gui().ShowRightElements();
    Gui().ShowBottomHUD();
    Gui().IgnoreBuildmapInput(false);
  }
  Service<BuildMap::BuildMapController>()->EnablePanZoomCamera(true);
}

void ShowExperience(bool isShown) {
  isShown ? Gui().ShowXP(TypeTransition::ANIMATION_MOVE) : Gui().HideXP(TypeTransition::ANIMATION_MOVE);
}

void ShowExperienceAtOnce() {
  Gui().ShowXP(TypeTransition::DIRECT_MOVE);
}

void FlyHammers(const Vector3& origin, int hammers, int layer, float spread) {
  Gui().CollectParticlesFromUI(Model::Game::Resource::Type::HAMMER, origin, hammers, layer, spread);
}

// ---- sequences ----

void AnnounceLeague(bool isComing) {
  GetSequence<UnlockLeagueManager>().SetIsAnimationActivated(isComing);
}

void PutUnitsInMap(const std::vector<Card>& cards) {
  GetSequence<UnlockLeagueManager>().PutUnitsInMap(cards);
}

void AnnounceDiscoveredUnits() {
  GetSequence<DiscoverUnitManager>().SetIsAnimationActivated(true);
}

void ShowDiscoveredUnits(const std::vector<Card>& cards) {
  GetSequence<DiscoverUnitManager>().InitAnimationUnit(
      cards, ServiceLocator::GetUserData()->IsBattleTrainingFinished());
}

// ---- tutorials ----

bool IsAllianceTutorialRunning() {
  const Service<HUD::IHudTutorials> tutorials;
  return tutorials && tutorials->IsAllianceTutorialEnabled();
}

bool IsAllianceTutorialDue() {
  const Service<HUD::IHudTutorials> tutorials;
  return tutorials && tutorials->CanStartAlliancesTutorial();
}

void StartAllianceTutorial() {
  Service<HUD::IHudTutorials>()->TryToStartSomeAllianceTutorial();
}

// ---- other screens ----

void OpenLeagues() {
  Gui().GetBottomPanelController()->OpenLeagues();
}

void OpenLeaderboards() {
  Gui().GetHud()->GetScreens().Leaderboards->ShowView();
}

void OpenGemsShop(Common::Events::ShopOpenedEvent::OpenSource source, bool hideTabs) {
  if (const Service<HUD::IHudShop> shop; shop) shop->ShowGemsShop(source, {}, 0, hideTabs);
}

void ShowShortage(Model::Game::Resource::Type currency, int price, Callback<void()> accepted,
                  Callback<void()> closed) {
  const int present = ServiceLocator::GetUserData()->GetCity().GetCurrentCapacityForResource(currency);
  // Over the leagues' screen, which has stepped aside, the map shows without its HUD.
  Service<CameraManager>()->SelectEnabledCameraByName(CameraName::CAMERA_PERSPECTIVE, true);
  Service<Model::User::IShortagePrompts>()
      ->ShowOutOfResources({.Type = currency,
                            .Quantity = price - present,
                            .GemsCost = price,
                            .HandleMapHUD = Gui().CanShowTutorials(),
                            .ButtonPressed = std::move(accepted)})
      ->SetExitCallback(std::move(closed));
}

void OpenCardDetail(const Common::Events::CardSelected& selection, BaseViewController& opener) {
  Gui().GetHud()->OpenGenericDetailFromSomePlace(selection.UnitCardViewPresenter->GetUnitModel(), &opener,
                                                 OpenedDetailViewFrom::LEAGUES);
}

}  // namespace KT::HomeMap
