#include "game/map/sequences/LevelUpCastleManager.h"

#include "engine/scene/World.h"
#include "engine/ui/controls/Button.h"
#include "game/events/AllianceGiftEvents.h"
#include "game/events/Dispatch.h"
#include "game/events/ProgressEvents.h"
#include "game/events/ScreenEvents.h"
#include "game/hud/HudServices.h"
#include "game/hud/MapHud.h"
#include "game/map/scene/BuildMapController.h"
#include "game/map/sequences/MapStage.h"
#include "game/map/sequences/Steps.h"
#include "game/model/GameData.h"
#include "game/model/levels/XPModel.h"
#include "game/player/UserData.h"
#include "game/popups/levels/LevelPopups.h"
#include "game/popups/levels/PopupUpgradeCastleViewPresenter.h"
#include "game/services/ServiceLocator.h"
#include "game/services/audio/AudioManager.h"
#include "game/ui/effects/ParticleUtils.h"
#include "game/ui/root/GUIController.h"

namespace KT::BuildMap::BuildmapAnimation::Animation {
namespace {

using Engine::Between;
using Engine::Ease;

constexpr float kDelayTimeOpenPopup = 0.5f;
constexpr float kLevelUpSeconds = 5;
constexpr float kPunchFactorLabel = 0.2f;
constexpr float kTimePunchLabel = 0.5f;
/// How large the old level's number gets before it turns into the new one.
constexpr float kSwelling = 1.5f;

ENGINE_REGISTER([] {
  Engine::Register<LevelUpCastleManager>("KT.BuildMap.BuildmapAnimation.Animation.LevelUpCastleManager");
});

/// A new card in it leads to a sequence that would cut this one off.
bool IsChestOpen() {
  const Service<HUD::IHudChests> chests;
  return chests && chests->IsChestOpen();
}

}  // namespace

void LevelUpCastleManager::Init(BuildmapAnimationController& controller) {
  SequenceBuilder::Init(controller);
  Listen<Events::LevelUpEvent>({this, [this](const auto&) { LevelUpCastle(); }});
  ParticleUtils::DownloadParticles({_particlesFireworks, _particleChangeLevel, _particleCastle});
}

void LevelUpCastleManager::LevelUpCastle() {
  if (_isAnimationActivated) return Raise(Events::LockBackButton());
  if (!std::exchange(_isWaiting, true)) Run(StartWhenFree());
}

Routine LevelUpCastleManager::StartWhenFree() {
  while (Get<AnimationManager>()->IsAnyAnimationActivated() || IsChestOpen()) co_yield NextFrame();
  _isWaiting = false;
  _isAnimationActivated = true;
  Raise(Events::LockBackButton());
  const auto& levels = ServiceLocator::GetGameData()->GetXPModel().XPLevels;
  Raise(Model::Game::AllianceGiftsEvents::AllianceGift_CastleUpgrade{
      levels.GetLevelByExperience(ServiceLocator::GetUserData()->GetTotalExperience())});

  MapHud& hud = *ServiceLocator::GetMapHud();
  hud.HideXP(TypeTransition::DIRECT_MOVE);
  hud.StopXPAnimation();
  _isBuildmapLocked = ServiceLocator::GetBuildMapController()->IsInputDisabled();
  OpenPopup();
  _controller->StartAnimation(BuildSteps(), {}, {this, [this] { _isAnimationActivated = false; }});
}

AnimationSteps LevelUpCastleManager::BuildSteps() {
  const auto onPopup = [this](auto action) { return Steps::Do(WhileOpen(_view, action)); };
  const auto count = Steps::Awaited<AnimationUpdateLabel>();
  count->CallbackPrepare = WhileOpen(_view, [this, &step = *count] { PrepareHealthCount(step); });
  return {
      Steps::Wait(kDelayTimeOpenPopup),  onPopup([this] { LaunchFireworks(); }),
      Steps::Wait(_timeFireworks),       onPopup([this] { _view->Run(ShowElements()); }),
      Steps::Wait(GetTimeOfElements()),  count,
      onPopup([this] { ShowButton(); }),
  };
}

void LevelUpCastleManager::OpenPopup() {
  const auto popup = Make<PopupUpgradeCastleController>(_isBuildmapLocked);
  popup->ShowView();
  _view = &popup->GetViewPresenter();
  _view->HideElements();
}

void LevelUpCastleManager::LaunchFireworks() {
  MapStage::AddEffect(_particlesFireworks, *_view->GetObject(), kLevelUpSeconds);
  RaiseSound("UserLvlUp");
}

Routine LevelUpCastleManager::ShowElements() {
  const auto parts = _view->GetParts();
  SceneObject& group = *parts.LevelUpGroup->GetObject();
  SceneObject& number = *parts.LevelLabel->GetObject();

  group.SetIsActive(true);
  auto link =
      Tween::Fade(*parts.LevelUpGroup, Between(0.f, 1.f), {_timeAppearingLevel, _timeBeforeAppearLevel});
  co_yield link;

  link = Tween::Scale(number, Vector3::One() * kSwelling, {_timeScaling, 0, Ease::InBack});
  MapStage::AddEffect(_particleChangeLevel, number, kLevelUpSeconds);
  co_yield link;

  _view->UpdateLevelCastle();
  const Engine::TweenTiming aside{_timeMovementLevelGroup, _delayBetweenMovement, Ease::InOutCubic};
  Tween::Scale(number, Vector3::One(), {_delayBetweenMovement, 0, Ease::OutBack});
  Tween::Scale(group, parts.LevelRest->GetTransform().GetLocalScale(), aside);
  link = Tween::MoveLocal(group, parts.LevelRest->GetTransform().GetLocalPosition(), aside);
  co_yield link;

  parts.DummyParent->SetIsActive(true);
  link = Tween::Scale(*parts.DummyParent, Between(Vector3(), Vector3::One()),
                      {_timeAppearingCastle, _delayAppearingCastle, Ease::OutBack});
  co_yield link;

  parts.HealthGroup->GetObject()->SetIsActive(true);
  Tween::Fade(*parts.HealthGroup, Between(0.f, 1.f), {_timeAppearingAlphaCastleHealth});
}

float LevelUpCastleManager::GetTimeOfElements() const {
  return _timeBeforeAppearLevel + _timeAppearingLevel + _timeScaling + _delayBetweenMovement +
         _timeMovementLevelGroup + _delayAppearingCastle + _timeAppearingCastle +
         _timeAppearingAlphaCastleHealth;
}

void LevelUpCastleManager::PrepareHealthCount(AnimationUpdateLabel& count) {
  const auto& parts = _view->GetParts();
  const int increase = _view->GetIncreaseHealth();
  MapStage::AddEffect(_particleCastle, *parts.DummyParent->GetParent(), kLevelUpSeconds);
  parts.IncreaseCastle->GetObject()->SetIsActive(increase > 0);
  count.TextLabel = parts.HealthCastle;
  count.StartValue = static_cast<float>(_view->GetPreviousHealth());
  count.EndValue = static_cast<float>(_view->GetPreviousHealth() + increase);
  count.MaxTime = increase > 0 ? _timeIncreasingHealth : 0;
}

void LevelUpCastleManager::ShowButton() {
  const auto& parts = _view->GetParts();
  if (_view->GetIncreaseHealth() > 0)
    Tween::PunchScale(*parts.HealthCastle->GetObject(), Vector3::One() * kPunchFactorLabel,
                      {kTimePunchLabel});
  SceneObject& object = *parts.CloseButton->GetObject();
  object.SetIsActive(true);
  Button* button = Engine::Require(object.Get<Button>());
  button->SetIsEnabled(false);
  const Callback<void()> enable{button, [button] { button->SetIsEnabled(true); }};
  Tween::Scale(object, Between(Vector3(), Vector3::One()),
               {.Seconds = _timeAppearingButton, .Ease = Ease::OutBack, .Completed = enable});
  Tween::Fade(*parts.CloseButton, Between(0.f, 1.f), {_timeAppearingButton});
}

}  // namespace KT::BuildMap::BuildmapAnimation::Animation
