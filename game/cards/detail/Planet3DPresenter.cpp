#include "game/cards/detail/Planet3DPresenter.h"

#include "engine/animation/Animator.h"
#include "engine/particles/ParticleSystem.h"
#include "engine/scene/Layers.h"
#include "engine/tween/Tween.h"
#include "framework/core/math/RandomUtils.h"
#include "game/battle/sim/DeterministicBattleDataHelper.h"
#include "game/map/cameras/CameraOrbit.h"
#include "game/services/KTPerformanceSettingsManager.h"
#include "game/services/ServiceLocator.h"
#include "game/services/audio/AudioManager.h"
#include "game/ui/effects/ObjRotator.h"
#include "game/ui/effects/ParticleUtils.h"
#include "game/ui/helpers/Extensions.h"
#include "game/ui/helpers/FrameTime.h"

namespace KT::BuildMap::UI::Feed::Presenters {
namespace {

using Animation = CreatureController::Animation;
namespace RandomUtils = Quarrow::Utils::RandomUtils;

// In seconds.
constexpr float kScaleUpSecs = 0.7f;
constexpr float kScaleDownSecs = 0.2f;
constexpr float kFirstBreak = 5;
constexpr float kCrossFadeDelay = 2;
constexpr float kCrossFadeTime = 0.2f;
constexpr float kBlendTime = 1;
/// Degrees a second that the ground turns at a walking speed of 1.
constexpr float kSpeedFactor = 5;
constexpr char kBreaks[] = "breaks";

const char* GetDummyName(TypeCard type) {
  if (type == TypeCard::DragonCard) return "FeedDummy";
  if (type == TypeCard::TowerDefenseCard) return "ENV_SceneDefences_Dummy";
  return type == TypeCard::SpellCard ? "ENV_SceneSpells_Dummy" : nullptr;
}

Vector3 GetPlaceInFormation(std::size_t index, std::size_t count) {
  const auto points = ::Game::DeterministicBattle::DeterministicBattleDataHelper::GetPositionListBySpiral(
      static_cast<int>(count));
  return {static_cast<float>(Fix64::Floor(points[index].x)), 0,
          static_cast<float>(Fix64::Floor(points[index].y))};
}

Planet3DPresenter::Units GetObjects(const Planet3DPresenter::Dragons& dragons) {
  Planet3DPresenter::Units objects;
  for (const auto& dragon : dragons) {
    if (dragon) objects.emplace_back(dragon->GetObject());
  }
  return objects;
}

bool IsInTheMiddleOfAClip(const CreatureController* dragon) {
  const Engine::Animator* animator = dragon ? dragon->GetMyAnimator() : nullptr;
  return animator && (animator->GetState().Share < 1 || animator->IsInTransition());
}

}  // namespace

int Planet3DPresenter::GetFeedLayer() {
  return Engine::Layers::Find("Feed");
}

void Planet3DPresenter::ConfigPlanet(TypeCard type, bool activeDirectly, std::string particleName) {
  if (const char* name = GetDummyName(type)) _feedDummy = GetObject()->FindBelow(name);
  _particleName = std::move(particleName);
  ParticleUtils::DownloadParticle(_particleName);
  ActiveFeedView(activeDirectly);
  SceneObject* ground = _feedDummy ? _feedDummy->FindBelow("Ground") : nullptr;
  if (!ground) return;
  _ground = ground->GetOrAdd<Obj_rotator>();
  _ground->SetAxis(Vector3::Forward());
  _ground->SetSpeed(0);
}

void Planet3DPresenter::ActiveFeedView(bool active) {
  SetActiveIfThere(_feedDummy, active);
}

void Planet3DPresenter::ScaleAll(const Units& objects, const Vector3& scale, float seconds,
                                 Callback<void()> done) {
  if (objects.empty()) return done();
  const Engine::TweenTiming timing{.Seconds = seconds, .Ease = Engine::Ease::InOutSine};
  for (const auto& object : objects) {
    if (!object) continue;
    Tween::StopAll(*object.Get());
    Tween::Scale(*object.Get(), scale, timing);
  }
  Tween::Value(*this, 0, 1, {}, {.Seconds = seconds, .Completed = std::move(done)});
}

// ---- dragons ----

void Planet3DPresenter::SetDragon(Dragons dragonControllerList) {
  _dragonControllerList = std::move(dragonControllerList);
  for (std::size_t i = 0; i < _dragonControllerList.size(); i++) {
    const auto& dragon = _dragonControllerList[i];
    if (!dragon) continue;
    dragon->GetObject()->SetLayerBelow(GetObject()->GetLayer());
    dragon->GetTransform().SetLocalScale({});
    dragon->GetTransform().SetLocalPosition(GetPlaceInFormation(i, _dragonControllerList.size()));
  }
}

void Planet3DPresenter::ShowDragon(bool playAnimations, Callback<void()> finishedAction) {
  if (playAnimations) CrossFadeAll(Animation::Idle2, 0.1f);
  const auto finish = [this, finishedAction] {
    const auto eats = [](const auto& dragon) { return dragon && dragon->IsPlayingAnimation(Animation::Eat); };
    if (std::ranges::none_of(_dragonControllerList, eats)) finishedAction();
  };
  ScaleAll(GetObjects(_dragonControllerList), Vector3::One(), kScaleUpSecs, {this, finish});
}

void Planet3DPresenter::HideDragon(Callback<void()> finishedAction) {
  const Dragons leaving = std::exchange(_dragonControllerList, {});
  for (const auto& dragon : leaving) {
    if (dragon) dragon->ClearAssetLoadCallback();
  }
  StopRandomAnimations();
  const auto finish = [leaving, finishedAction] {
    for (const auto& dragon : leaving) {
      if (dragon) dragon->ForceDestroyCreature();
    }
    finishedAction();
  };
  ScaleAll(GetObjects(leaving), {}, kScaleDownSecs, {this, finish});
}

void Planet3DPresenter::SetPositionLevelUp(CreatureController& creatureController) const {
  creatureController.GetTransform().SetLocalPosition(GetPlaceInFormation(0, 1));
}

void Planet3DPresenter::EnableUnits(bool enabled) const {
  for (const auto& dragon : _dragonControllerList) {
    if (!dragon) continue;
    SetActiveIfThere(dragon->GetDragonGameObject(), enabled);
    enabled ? dragon->ShowShadow() : dragon->HideShadow();
  }
}

void Planet3DPresenter::ResetBone(Cameras::CameraOrbitSmoothFeed& cameraOrbit,
                                  CreatureController& newDragon) {
  if (newDragon.IsLoading()) return;
  SceneObject* bone = newDragon.GetTransHead() ? newDragon.GetTransHead() : newDragon.GetTransHips();
  cameraOrbit.TargetHips = bone ? bone : newDragon.GetDragonGameObject();
}

// ---- their breaks ----

void Planet3DPresenter::PlayRandomAnimations() {
  if (_dragonControllerList.empty()) return;
  StopDragons();
  Run(TakeBreaks(), kBreaks);
}

void Planet3DPresenter::StopRandomAnimations() {
  ChangeSpeed(0);
  StopDragons();
}

void Planet3DPresenter::StopDragons() {
  StopRoutines(kBreaks);
  for (const auto& dragon : _dragonControllerList) {
    if (dragon) dragon->SetSpeed(0);
  }
}

void Planet3DPresenter::ChangeSpeed(float speed) {
  if (_ground) _ground->SetSpeed(-kSpeedFactor * speed);
}

void Planet3DPresenter::CrossFadeAll(Animation animation, float seconds) const {
  for (const auto& dragon : _dragonControllerList) {
    if (dragon) dragon->CrossFade(animation, seconds);
  }
}

CreatureController* Planet3DPresenter::GetFirstDragon() const {
  return _dragonControllerList.empty() ? nullptr : _dragonControllerList.front().Get();
}

Routine Planet3DPresenter::TakeBreaks() {
  for (Seconds pause{kFirstBreak};;) {
    co_yield pause;
    const Ref first(GetFirstDragon());
    if (!first) co_return;
    if (!first->GetMyAnimator()) continue;
    while (IsInTheMiddleOfAClip(first.Get())) co_yield NextFrame{};
    if (!first) co_return;

    const bool walks = KT::Utils::MathUtils::PickIndex(2) == 0;
    pause = Seconds{RandomUtils::Range(3.f, 5.f)};
    if (!walks) {
      CrossFadeAll(Animation::Idle2, kCrossFadeTime);
      pause = Seconds{first->GetCurrentAnimationLength() + 0.5f};
      ChangeSpeed(0);
    }
    auto blend = BlendSpeed(walks ? 1.f : 0.f);
    co_yield blend;
    co_yield pause;
    if (walks) {
      auto again = BlendSpeed(1);
      co_yield again;
    }
    co_yield Seconds{kCrossFadeDelay};
    CrossFadeAll(Animation::Idle, kCrossFadeTime);
    if (first) ChangeSpeed(first->GetSpeed());
  }
}

Routine Planet3DPresenter::BlendSpeed(float target) {
  for (float elapsed = 0; elapsed < kBlendTime; elapsed += GetFrameTime()) {
    for (const auto& dragon : _dragonControllerList) {
      if (dragon) dragon->SetSpeed(Engine::Lerp(dragon->GetSpeed(), target, elapsed / kBlendTime));
    }
    if (const CreatureController* first = GetFirstDragon()) ChangeSpeed(first->GetSpeed());
    co_yield EndOfFrame{};
  }
}

// ---- spells and towers ----

void Planet3DPresenter::ShowUnit(Units unitList) {
  if (unitList.empty()) return;
  _unitObjectList = std::move(unitList);
  for (const auto& unit : _unitObjectList) unit->SetLayerBelow(GetObject()->GetLayer());
}

void Planet3DPresenter::ShowUnitWithAnimation(Units unitList, const Vector3& scale) {
  ShowUnit(unitList);
  for (const auto& unit : unitList) unit->GetTransform().SetLocalScale({});
  ScaleAll(unitList, scale, kScaleUpSecs, {});
}

void Planet3DPresenter::HideUnit(Callback<void()> finishedAction) {
  for (const auto& unit : std::exchange(_unitObjectList, {})) Engine::Destroy(unit);
  finishedAction();
}

void Planet3DPresenter::HideUnitWithAnimation(Callback<void()> finishedAction) {
  const Units leaving = std::exchange(_unitObjectList, {});
  const auto finish = [this, leaving, finishedAction] {
    ChangeSpeed(0);
    for (const auto& unit : leaving) Engine::Destroy(unit);
    finishedAction();
  };
  ScaleAll(leaving, {}, kScaleDownSecs, {this, finish});
}

// ---- effects ----

void Planet3DPresenter::LevelUpAnimation(const SceneObject* place) const {
  const auto performance = ServiceLocator::GetPerformanceSettingsManager();
  if (!performance || !performance->GetSettings().ShowParticles) return;
  RaiseSound("EvolveDragon");
  SceneObject* effect = place ? ParticleUtils::LoadParticleBundle(_particleName) : nullptr;
  if (!effect) return;
  effect->GetTransform().SetPosition(place->GetTransform().GetPosition());
  effect->SetLayerBelow(GetFeedLayer());
  Engine::Destroy(effect, 1);
}

void Planet3DPresenter::GetParticles(const SceneObject& root) {
  const auto found = root.FindAllBelow<Engine::ParticleSystem>();
  _particles = {found.begin(), found.end()};
}

void Planet3DPresenter::SetParticlesEmissionState(bool doEmit) const {
  for (const auto& system : _particles) {
    if (system) system->SetIsEmitting(doEmit);
  }
}

}  // namespace KT::BuildMap::UI::Feed::Presenters
