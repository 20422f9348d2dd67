#include "game/cards/levelup/LevelUpManager.h"

#include "engine/render/Renderer.h"
#include "engine/scene/Layers.h"
#include "engine/ui/UIRoot.h"
#include "engine/ui/layout/Viewport.h"
#include "game/cards/detail/VuzazozuzarDragonDetailViewController.h"
#include "game/events/MapEvents.h"
#include "game/hud/HudServices.h"
#include "game/hud/MapHud.h"
#include "game/hud/particles/ResourceParticles.h"
#include "game/map/sequences/Steps.h"
#include "game/model/GameData.h"
#include "game/model/levels/XPModel.h"
#include "game/player/UserData.h"
#include "game/services/ServiceLocator.h"
#include "game/services/audio/AudioManager.h"
#include "game/ui/effects/ParticleUtils.h"
#include "game/ui/helpers/Rest.h"
#include "game/ui/root/GUIController.h"
#include "game/ui/root/UICamerasController.h"
#include "game/utils/texts/Localize.h"

namespace KT::BuildMap::UI::Vuzazozuzar::LevelUp {
namespace {

using BuildmapAnimation::AnimationStep;
using BuildmapAnimation::Animation::AnimationMoveUI;
using BuildmapAnimation::Animation::AnimationSingleAction;
using BuildmapAnimation::Animation::AnimationUpdateLabel;
namespace Steps = BuildmapAnimation::Animation::Steps;

ENGINE_REGISTER([] {
  Engine::Register<LevelUpManager>("KT.Buildmap.UI.Vuzazozuzar.LevelUp.LevelUpManager");
});

constexpr char kScreenPath[] = "BuildMap/GUI/LevelUpCard";
constexpr int kExperienceParticles = 10;
constexpr float kWideScreen = 16 / 9.f;
/// A crowd is seen from so much further away.
constexpr float kCrowdFactor = 4 / 3.f;
/// How far above a dragon's middle the camera aims, as a share of its distance.
constexpr float kTitleShare = 0.05f;

int GetFrontLayer() {
  return Engine::Layers::Find("UI 2D Front");
}

/// The action is given the step, and ends it when its work is done. Without its screen it doesn't begin.
std::shared_ptr<AnimationStep> DoUntilFinished(Watched& screen, std::function<void(AnimationStep&)> action) {
  const auto step = Make<AnimationSingleAction>();
  step->NextEvent = AnimationStep::TypeNextEvent::FINISH_EXTERNAL_EVENT;
  step->CallbackPrepare = {&screen, [action, &own = *step] { action(own); }};
  return step;
}

void SlideIn(Label& title, float rise, float seconds, float delay) {
  auto& slide = *Engine::Require(title.Get<Engine::TweenPosition>());
  slide.SetFrom(slide.GetTo() - Vector3::Up() * rise);
  title.GetObject()->SetIsActive(true);
  for (Engine::TweenPlayer* tween : title.GetObject()->GetAll<Engine::TweenPlayer>()) {
    tween->SetDuration(seconds);
    tween->SetDelay(delay);
    tween->PlayForward();
  }
}

}  // namespace

void LevelUpManager::Init(BuildmapAnimation::BuildmapAnimationController& controller) {
  SequenceBuilder::Init(controller);
  _savedExperience.Reset(&_pendingExperience);
  ParticleUtils::DownloadParticles({_nameParticleBar, _nameParticleMovement, _particleResultDragon,
                                    _particleResultDefenses, _particleResultSpells});
}

// ---- the way in ----

void LevelUpManager::StartAnimationLevelUp(int cardsForNextLevel, VuzazozuzarDragonDetailViewPresenter& view,
                                           BaseViewController& controller, Planet3DPresenter& planet3D,
                                           Cameras::CameraOrbitSmoothFeed& cameraOrbit) {
  Raise(Events::LockBackButton());
  _isAnimationActivated = true;
  _tap = Tap::Nothing;
  _cardsForNextLevel = cardsForNextLevel;
  _detailView = &view;
  _detailController = &controller;
  _planet3D = &planet3D;
  _cameraOrbit = &cameraOrbit;
  _unitCardData = view.GetUnitCardData();
  _pendingExperience.Amount += ServiceLocator::GetGameData()->GetXPModel().GetXPRewardForCards(
      _unitCardData->Level, _unitCardData->UnitModel->Rarity);
  planet3D.StopRandomAnimations();
  cameraOrbit.IgnoreInput = true;

  SceneObject& screen = *Engine::AddChild(*view.GetObject()->GetParent(), Views::LoadTemplate(kScreenPath));
  screen.SetLayerBelow(GetFrontLayer());
  _screen = &Views::GetPresenter<Screen>(screen);
  _screen->SetStats(view.GetStats(), _stats, view.GetUnitName(),
                    Localize(Keys::LEVEL_UP_NUMBER_LEVEL_KEY, _unitCardData->Level));
  _screen->HideScreen();
  _screen->Tapped.Add({this, &LevelUpManager::OnTapped});
  _screen->Fade(_timeFade, {this, &LevelUpManager::InitAfterFade}, {this, &LevelUpManager::OnFadeCleared});
  ServiceLocator::GetMapHud()->HideXP(TypeTransition::DIRECT_MOVE);
  ServiceLocator::GetMapHud()->StopXPAnimation();
}

void LevelUpManager::InitAfterFade() {
  _cameraOrbit->Get<Engine::Viewport>()->SetIsEnabled(false);
  _cameraOrbit->GetCamera()->SetViewport({0, 0, 1, 1});
  _detailView->GetObject()->SetIsActive(false);
  _screen->ShowScreenDragon(_cardsForNextLevel, _unitCardData->IsDefenseCard());
  FrameFigure();
  RaiseSound("LvlUpFX");
  _controller->StartAnimation(BuildSteps(), {}, {this, &LevelUpManager::FinishAnimation});
}

void LevelUpManager::FrameFigure() {
  _previousTarget = _cameraOrbit->Target.Get();
  if (_unitCardData->IsDefenseCard()) {
    Engine::Transform& camera = _cameraOrbit->GetTransform();
    camera.SetPosition(camera.GetPosition() + Vector3::Up() * _offsetCameraDefenses);
    _cameraOrbit->RotateCamera(VuzazozuzarDragonDetailViewController::kTowerYaw);
  }
  if (_planet3D->GetUnitObjects().empty()) return;
  // The dragons face the player again, however they were turned.
  _cameraOrbit->ResetCameraPosition(_previousTarget.Get(), false);
  _cameraOrbit->MoveToStablePosition();
  if (_dragonView) _previousView = ChangeView(*_dragonView);
  const CreatureController& first = *_planet3D->GetUnitObjects().front().Get();
  _cameraOrbit->ResetCameraPosition(first.GetObject(), true);
  const float scale = first.GetScaleMultiplier();
  const bool isCrowd = _planet3D->GetUnitObjects().size() > 3;
  const float distance = _dragonDistance * std::max(isCrowd ? kCrowdFactor : 1.f,
                                                    kWideScreen / _cameraOrbit->GetCamera()->GetAspect());
  _cameraOrbit->AddOffsetToCamera(_cameraOrbit->Usual.MaxDistance + distance +
                                  (scale > 1 ? scale * _offsetCamera : 0));

  // The titles lie above a dragon's face. The first row of a group stands low enough as it is.
  const Engine::Renderer* skin = first.GetSkinMesh();
  _cameraOrbit->SearchForBHips();
  if (_planet3D->GetUnitObjects().size() > 1 || !skin || !_cameraOrbit->TargetHips) return;
  const float hips = _cameraOrbit->TargetHips->GetTransform().GetPosition().Y;
  _cameraOrbit->TargetHipsOffset =
      Vector3::Up() * (skin->GetBounds().GetCenter().Y - hips - kTitleShare * _cameraOrbit->GetDistance());
}

auto LevelUpManager::ChangeView(const StageView& view) const -> StageView {
  Engine::Transform& eye = _cameraOrbit->GetTransform();
  Engine::Camera& camera = *_cameraOrbit->GetCamera();
  Engine::Transform& ground = _planet3D->GetObject()->GetParent()->GetTransform();
  const StageView previous{eye.GetPosition(), eye.GetRotation(), camera.GetFieldOfView(),
                           ground.GetRotation()};
  eye.SetPosition(view.Position);
  eye.SetRotation(view.Rotation);
  camera.SetFieldOfView(view.FieldOfView);
  ground.SetRotation(view.Ground);
  return previous;
}

void LevelUpManager::OnFadeCleared() {
  _screen->Background->Finished.Add({this, [this] {
                                       if (_tap == Tap::Nothing && _controller->IsAnimationActived())
                                         _tap = Tap::Skips;
                                     }});
  _screen->Background->PlayForward();
}

// ---- the steps ----

BuildmapAnimation::AnimationSteps LevelUpManager::BuildSteps() {
  // A restart closes the screen, and the steps go on until the map closes.
  Screen& screen = *_screen;
  const auto count = Steps::Awaited<AnimationUpdateLabel>();
  count->TextLabel = _screen->LabelProgressBar;
  count->TextValue = "{0}/{1}";
  count->StartValue = count->MaxValue = static_cast<float>(_cardsForNextLevel);
  count->MaxTime = 0.9f * _timeDecreaseBar;
  count->CallbackPrepare = {&screen, [this] { ShrinkBar(); }};

  const auto flight = Steps::Awaited<AnimationMoveUI>();
  flight->CallbackPrepare = {&screen, [this, &step = *flight] { LaunchParticle(step); }};

  const auto showStats = [this](AnimationStep& step) {
    _screen->EnableTweens({&step, &AnimationStep::FinishAnimationAfterCallback});
  };
  return {Steps::Wait(_waitStart),
          DoUntilFinished(screen, [this](AnimationStep& step) { ShowBar(step); }),
          count,
          flight,
          Steps::DoAndWait({&screen, [this] { ShowTitles(); }}, _timeAppearBar),
          DoUntilFinished(screen, showStats)};
}

void LevelUpManager::ShowBar(AnimationStep& step) {
  Engine::TweenPosition& slide = *_screen->BarContainer.Get();
  slide.GetObject()->SetIsActive(true);
  slide.SetDuration(_timeAppearBar);
  slide.Finished.Add({&step, &AnimationStep::FinishAnimationAfterCallback});
  slide.PlayForward();
}

void LevelUpManager::ShrinkBar() {
  Engine::TweenScale& shrink = *_screen->Bar.Get();
  const Ref sparks(AddParticle(_nameParticleBar, *_screen->DummyParticleBar.Get(), 1));
  shrink.SetDuration(_timeDecreaseBar);
  shrink.Finished.Add({this, [sparks] { Engine::Destroy(sparks); }});
  shrink.PlayForward();
}

void LevelUpManager::LaunchParticle(AnimationMoveUI& step) {
  SceneObject* particle =
      AddParticle(_nameParticleMovement, *_screen->BarContainer->GetObject()->GetParent(), 1);
  if (!particle) return;
  const Vector3 start = _screen->DummyStartParticle->GetTransform().GetPosition();
  const Vector3 aim = GetAimInInterface();
  particle->GetTransform().SetPosition(start);
  step.Target = particle;
  step.TimeTransition = _timeMovementParticleTrail;
  step.AddParabolicLateralMovement(start, {aim.X, aim.Y, start.Z}, _timeMovementParticleTrail, _lateralCurve);
  Engine::Destroy(particle, _timeMovementParticleTrail * (1 + _factorTimeDisappear));
  _cardFlash.Play(*_screen->Flash.Get(), *_screen->BackgroundCards.Get());
}

Vector3 LevelUpManager::GetAimInInterface() const {
  const SceneObject* aim = _planet3D->GetDummyPosition();
  if (!_planet3D->GetUnitObjects().empty()) {
    CreatureController& last = *_planet3D->GetUnitObjects().back().Get();
    aim = last.GetTransHips()   ? last.GetTransHips()
          : last.GetTransHead() ? last.GetTransHead()
                                : last.GetObject();
  }
  const Vector3 seen = _cameraOrbit->GetCamera()->WorldToView(
      (aim ? aim : _planet3D->GetObject())->GetTransform().GetPosition());
  return UICamerasController::GetInstance()
      ->GetCamera(UICamerasController::EUICameraType::UI_2D_FRONT)
      ->ViewToWorld(seen);
}

void LevelUpManager::ShowTitles() {
  RaiseSound("LvlUpJingle");
  if (const auto& dragons = _planet3D->GetUnitObjects(); !dragons.empty()) {
    AddParticle(_particleResultDragon, *dragons.front()->GetObject(), dragons.front()->GetScaleMultiplier());
  } else if (SceneObject* dummy = _planet3D->GetDummyPosition()) {
    AddParticle(_unitCardData->IsDefenseCard() ? _particleResultDefenses : _particleResultSpells, *dummy, 1);
  }
  SlideIn(*_screen->LevelUpLabel.Get(), _offsetTitles, _timeMovementFirstTitle, 0);
  SlideIn(*_screen->LevelDragon.Get(), _offsetTitles, _timeMovementSecondTitle, _delayAppearSecondTitle);
  HideBar();
  PlayOnDragons(CreatureController::Animation::LevelUp);
}

void LevelUpManager::FinishAnimation() {
  // The end of the map's scene ends the sequence too.
  if (!_screen) return;
  _tap = Tap::Closes;
  _screen->ShowTapToContinue();
  Raise(Events::LevelUPAnimationEnded());
}

/// Empty, it would look as if the player had no copies left for the next level.
void LevelUpManager::HideBar() {
  const Engine::TweenPosition& slide = *_screen->BarContainer.Get();
  Tween::MoveLocal(*slide.GetObject(), slide.GetFrom(),
                   {.Seconds = _timeAppearBar, .Delay = _cardFlash.PulseTime, .Ease = Engine::Ease::InCubic});
}

SceneObject* LevelUpManager::AddParticle(const std::string& name, SceneObject& parent, float scale) {
  SceneObject* particle =
      ParticleUtils::LoadParticleBundle(name, parent, Vector3::One() * scale, {}, parent.GetLayer());
  _particles.emplace_back(particle);
  return particle;
}

void LevelUpManager::DestroyParticles() {
  for (const auto& particle : std::exchange(_particles, {})) Engine::Destroy(particle);
}

void LevelUpManager::PlayOnDragons(CreatureController::Animation animation) const {
  for (const auto& dragon : _planet3D->GetUnitObjects()) dragon->Play(animation);
}

// ---- the way out ----

void LevelUpManager::OnTapped() {
  const Tap tap = std::exchange(_tap, Tap::Nothing);
  if (tap == Tap::Nothing) return;
  if (tap == Tap::Skips) return Skip();
  _screen->Fade(_timeFade, {this, &LevelUpManager::FinishAfterFade}, {this, &LevelUpManager::DestroyScene});
}

void LevelUpManager::Skip() {
  PlayOnDragons(CreatureController::Animation::Idle);
  _controller->Skip();
  DestroyParticles();
  _screen->SkipAnimation();
}

void LevelUpManager::FinishAfterFade() {
  _detailView->GetObject()->SetIsActive(true);
  _detailView->DoLevelUp();
  _cameraOrbit->IgnoreInput = _unitCardData->IsSpellCard();
  if (_unitCardData->IsDefenseCard()) {
    Engine::Transform& camera = _cameraOrbit->GetTransform();
    camera.SetPosition(camera.GetPosition() - Vector3::Up() * _offsetCameraDefenses);
  }
  if (const auto usual = std::exchange(_previousView, {})) ChangeView(*usual);
  if (_unitCardData->IsDragonCard()) {
    _cameraOrbit->TargetHipsOffset = {};
    _cameraOrbit->ResetCameraPosition(_previousTarget.Get(), false);
  }
  _cameraOrbit->Get<Engine::Viewport>()->SetIsEnabled(true);
  _planet3D->PlayRandomAnimations();
  _isAnimationActivated = false;
  _screen->HideScreen();
  _screen->Background->GetObject()->SetIsActive(false);
  Raise(Events::UnlockBackButton());
  PayExperience();
}

void LevelUpManager::PayExperience() {
  Model::User::UserData& player = *ServiceLocator::GetUserData();
  MapHud& hud = *ServiceLocator::GetMapHud();
  const int experience = std::exchange(_pendingExperience.Amount, 0);
  if (player.AddExp(experience, {"Evolve", std::to_string(_unitCardData->UnitModel->Id)}, true)) {
    // The next level of the card may earn no more experience.
    _detailView->ShowButtons();
    // The lesson about alliances begins on the map.
    if (!player.IsAllianceTutorialCompleted() && hud.CanShowTutorials() && HUD::AreAlliancesUnlocked())
      _detailController->HideView();
    return;
  }
  hud.ShowXP(TypeTransition::DIRECT_MOVE);
  if (player.GetUsefulExperience(experience) == 0) return;
  const SceneObject& button = *_detailView->GetTryToUpgradeButton();
  const Vector3 origin = button.GetTransform().GetPosition();
  ResourceParticles::CollectParticlesFromUI(Model::Game::Resource::Type::XP, origin, kExperienceParticles,
                                            GetFrontLayer());
  ParticleUtils::SpawnCollectParticlesFromUI(*_detailView->GetContainerAllStates().GetObject(), origin,
                                             experience, button.GetLayer(), Color::White());
}

void LevelUpManager::DestroyScene() {
  DestroyParticles();
  Engine::Destroy(_screen->GetObject());
  Rest::Repeat();
  _unitCardData = nullptr;
  Raise(Events::LevelUPEnded());
}

}  // namespace KT::BuildMap::UI::Vuzazozuzar::LevelUp
