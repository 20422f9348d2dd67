#include "game/map/sequences/UnlockLeagueManager.h"

#include "engine/scene/World.h"
#include "framework/map/camera/PanZoomRotationCameraController.h"
#include "game/events/Dispatch.h"
#include "game/events/ProgressEvents.h"
#include "game/events/ScreenEvents.h"
#include "game/events/ShopEvents.h"
#include "game/hud/MapCover.h"
#include "game/hud/MapHud.h"
#include "game/map/cameras/CameraMoves.h"
#include "game/map/scene/BuildMapController.h"
#include "game/map/scene/BuildmapCloudsController.h"
#include "game/map/scene/IslandController.h"
#include "game/map/sequences/MapStage.h"
#include "game/map/sequences/Steps.h"
#include "game/model/leagues/LeagueModel.h"
#include "game/player/UserData.h"
#include "game/popups/league/PopupLeagueUnlockedController.h"
#include "game/services/ServiceLocator.h"
#include "game/services/audio/AudioManager.h"
#include "game/ui/effects/ParticleUtils.h"
#include "game/ui/root/GUIController.h"

namespace KT::BuildMap::BuildmapAnimation::Animation {
namespace {

const Model::User::LeagueModel& GetLeague() {
  return *Engine::Require(ServiceLocator::GetUserData()->GetCurrentLeague());
}

BuildmapCloudsController& GetClouds() {
  return *Engine::Require(ServiceLocator::GetBuildMapController()->GetBuildmapCloudsController());
}

/// The origin for a league without one.
Vector3 FindIsland() {
  for (const IslandController* island : Engine::FindAll<IslandController>()) {
    if (island->GetLeagueId() == GetLeague().LeagueID) return island->GetTransform().GetPosition();
  }
  return {};
}

ENGINE_REGISTER([] {
  Engine::Register<UnlockLeagueManager>("KT.BuildMap.BuildmapAnimation.Animation.UnlockLeagueManager");
});

}  // namespace

void UnlockLeagueManager::Init(BuildmapAnimationController& controller) {
  SequenceBuilder::Init(controller);
  ParticleUtils::DownloadParticles(
      {_nameParticleFireworks, "PFX_UI_Sparks_01", "PFX_League_Legendary", "PFX_League_Legendary_02"});
}

void UnlockLeagueManager::PutUnitsInMap(const Cards& unitsCardDataNotFree) {
  using Self = UnlockLeagueManager;
  Raise(Events::LockBackButton());
  _isAnimationActivated = true;
  _view = nullptr;
  MapCover::SelectMapCamera(true);
  RememberView();
  const auto onPopup = [this](auto action) { return Steps::Do(WhileOpen(_view, action)); };
  AnimationSteps steps{
      Steps::Wait(_timeBeforeStart),
      Steps::ZoomTo(FindIsland(), _offsetCamera, _zoomCamera, _timeMovement),
      Steps::Do({this, &Self::RemoveClouds}),
      Steps::Wait(_timeBeforeAppearPopup),
      Steps::Do({this, [this, unitsCardDataNotFree] { OpenPopup(unitsCardDataNotFree); }}),
      Steps::Wait(_delayBeforeAppearTitleSummon),
      onPopup([this] { _view->ShowTitlePopup(true); }),
      Steps::Wait(_delayBeforeAppearSummonCards),
      onPopup([this] { ShowCards(); }),
      Steps::Wait(_delayBeforeAppearButton),
      onPopup([this] { Tween::Fade(_view->GetButtonPlaceUnit(), 1.f, {_timeAppearingButton}); }),
      Steps::Wait(_delayBeforeShowingArrowTutorial)};
  _controller->StartAnimation(std::move(steps), {this, &Self::Prepare}, {this, &Self::Finish});
}

void UnlockLeagueManager::Prepare() {
  RaiseSound("DragonDiscoveredAnimation");
  MapStage::Clear();
  GetClouds().EnableCloudByLeague(GetLeague().LeagueIndex);
}

void UnlockLeagueManager::RememberView() {
  const auto* camera = Cameras::GetMapCamera();
  if (!camera) return;
  _startPointCamera = camera->GetTransform().GetPosition();
  _startZoomCamera = camera->GetCamera()->GetFieldOfView();
}

/// The other islands are far from the player's castle, and nothing on the screen leads back.
void UnlockLeagueManager::FlyBack() {
  // The first league's island is the player's own, and the lessons go on there.
  if (!ServiceLocator::GetUserData()->IsMainTutorialCompleted()) return;
  auto* flight = Cameras::PanZoomRotationCameraTransition::Create(_startPointCamera, _startZoomCamera,
                                                                  _timeMovement, Cameras::GetMapCamera(),
                                                                  Cameras::EaseType::easeInOutQuad, {});
  if (flight) flight->StartTransition();
}

void UnlockLeagueManager::RemoveClouds() {
  MapStage::IgnoreInput();
  GetClouds().InitEffectUnlock(_timeRemovingClouds);
}

void UnlockLeagueManager::OpenPopup(const Cards& cards) {
  RaiseSound("NewLeagueJingle");
  ServiceLocator::GetMapHud()->HideXP(TypeTransition::CHANGE_LAYER_PANEL);
  const auto popup = Make<PopupLeagueUnlockedController>(cards);
  popup->SetNeedHideUnits(true);
  popup->ShowView();
  _view = popup->GetPopupLeagueUnlockedViewPresenter();
  _view->ShowTitlePopup(false);
  _view->CloseButtonPressed.Add({this, &UnlockLeagueManager::FlyBack});
  _view->PlaceTouch.Add({this, &UnlockLeagueManager::FlyBack});
  MapStage::AddEffect(_nameParticleFireworks, *_view->GetObject(), _delayDestroyParticleFireworks);
}

void UnlockLeagueManager::ShowCards() {
  _view->RepositionSummonDragon();
  Tween::Fade(_view->GetContainerTitleUnitsToUnlockAnimation(), 1.f, {_timeAppearingSummonCards});
  Tween::Fade(_view->GetContainerTableUnitsToUnlockAnimation(), 1.f, {_timeAppearingSummonCards});
}

void UnlockLeagueManager::Finish() {
  _isAnimationActivated = false;
  const auto player = ServiceLocator::GetUserData();
  if (player && player->IsMainTutorialCompleted()) Raise(Events::ShopCardResetEvent());
  Raise(Events::LeagueUnlockedEvent());
}

}  // namespace KT::BuildMap::BuildmapAnimation::Animation
