#include "game/map/HomeMap.h"

#include "framework/map/camera/CameraManager.h"
#include "game/events/CardEvents.h"
#include "game/hud/HUDBuildMapController.h"
#include "game/hud/HudServices.h"
#include "game/hud/MapCover.h"
#include "game/hud/MapHud.h"
#include "game/hud/bottom/BottomPanelViewController.h"
#include "game/hud/particles/ResourceParticles.h"
#include "game/map/cameras/CameraOrbit.h"
#include "game/map/scene/BuildMapController.h"
#include "game/map/sequences/DiscoverUnitManager.h"
#include "game/map/sequences/UnlockLeagueManager.h"
#include "game/player/UserData.h"
#include "game/player/city/City.h"
#include "game/popups/resources/ResourcePopups.h"
#include "game/services/ServiceLocator.h"
#include "game/ui/cards/UnitCardViewPresenter.h"
#include "game/ui/popups/PopupViewController.h"
#include "game/ui/root/GUIController.h"

namespace KT::HomeMap {
namespace {

constexpr char kStageCamera[] = "CAMERA_FEED";

template <class Builder>
Builder& GetSequence() {
  return Service<AnimationManager>()->GetBuilder<Builder>();
}

}  // namespace

// ---- the map and its HUD ----

bool IsFree() {
  const auto map = ServiceLocator::GetBuildMapController();
  const Service<GUIController> gui;
  const Service<AnimationManager> animations;
  // A map that still loads has no open view either, and new cards may be on their way to their homes. While
  // the game restarts, the old map stands there without an interface.
  return map && map->IsMapStable() && gui && !gui->IsAnyViewOpen() &&
         !(animations && animations->IsAnyAnimationActivated());
}

bool IsPopupOpen() {
  return ServiceLocator::GetGUIController()->IsOpen<PopupViewController>();
}

void LookAtRewardStage() {
  const Service<CameraManager> cameras;
  cameras->SelectEnabledCameraByName(kStageCamera);
  auto& camera = *Engine::Require(dynamic_cast<BuildMap::Cameras::CameraOrbitSmoothFeed*>(
      cameras->GetCameraControllerByName(kStageCamera)));
  Vector3 offset = camera.GetTargetOffset();
  offset.X = 0.03f;
  camera.SetTargetOffset(offset);
  camera.TargetHips = nullptr;
  camera.RotateCamera(125);
  camera.IgnoreInput = true;
  camera.GetTransform().SetLocalPosition({0, 3.61f, -3.82f});
  camera.GetTransform().SetLocalEuler({15, 0, 0});
}

void ShowExperienceAtOnce() {
  ServiceLocator::GetMapHud()->ShowXP(TypeTransition::DIRECT_MOVE);
}

void FlyHammers(const Vector3& origin, int hammers, int layer, float spread) {
  ResourceParticles::CollectParticlesFromUI(Model::Game::Resource::Type::HAMMER, origin, hammers, layer,
                                            spread);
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
  ServiceLocator::GetMapHud()->GetBottomPanelController()->OpenLeagues();
}

void OpenLeaderboards() {
  ServiceLocator::GetMapHud()->GetHud()->GetScreens().Leaderboards->ShowView();
}

void OpenGemsShop(Common::Events::ShopOpenedEvent::OpenSource source, bool hideTabs) {
  if (const Service<HUD::IHudShop> shop; shop) shop->ShowGemsShop(source, {}, 0, hideTabs);
}

void ShowShortage(Model::Game::Resource::Type currency, int price, Callback<void()> accepted,
                  Callback<void()> closed) {
  const int present = ServiceLocator::GetUserData()->GetCity().GetCurrentCapacityForResource(currency);
  // Over the leagues' screen, which has stepped aside, the map shows without its HUD.
  MapCover::SelectMapCamera(true);
  Service<Model::User::IShortagePrompts>()
      ->ShowOutOfResources({.Type = currency,
                            .Quantity = price - present,
                            .GemsCost = price,
                            .HandleMapHUD = ServiceLocator::GetMapHud()->CanShowTutorials(),
                            .ButtonPressed = std::move(accepted)})
      ->SetExitCallback(std::move(closed));
}

void OpenCardDetail(const Common::Events::CardSelected& selection, DetailOpener& opener) {
  ServiceLocator::GetMapHud()->GetHud()->OpenGenericDetailFromSomePlace(
      selection.UnitCardViewPresenter->GetUnitModel(), &opener, OpenedDetailViewFrom::LEAGUES);
}

}  // namespace KT::HomeMap
