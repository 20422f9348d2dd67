// How a creature moves, and where its bones are.

#include "engine/animation/Animator.h"
#include "engine/tween/Tween.h"
#include "game/creatures/CreatureController.h"
#include "game/events/AudioEvents.h"
#include "game/events/Dispatch.h"

namespace KT::Battle::Creatures {
namespace {

constexpr char kSpeed[] = "speed";
constexpr std::string_view kSoundEvent = "PlaySound_";
constexpr float kGrowthOfALevel = 0.025f;
constexpr float kGrowthTime = 0.35f;
constexpr float kFeedFadeTime = 0.1f;

}  // namespace

void CreatureController::Play(Animation animation) {
  _lastAnimation = animation;
  if (_animator) _animator->Play(Engine::GetEnumName(animation));
}

void CreatureController::CrossFade(Animation animation, float time) {
  _lastAnimation = animation;
  if (_animator) _animator->CrossFade(Engine::GetEnumName(animation), time);
}

bool CreatureController::IsPlayingAnimation(Animation animation) const {
  return _animator && _animator->GetState().Name == Engine::GetEnumName(animation);
}

float CreatureController::GetCurrentAnimationLength() const {
  return _animator ? _animator->GetState().Length : 0;
}

float CreatureController::GetNextAnimationLength() const {
  return _animator ? _animator->GetNextState().Length : 0;
}

float CreatureController::GetSpeed() const {
  return _animator ? _animator->GetFloat(kSpeed) : _speed;
}

void CreatureController::SetSpeed(float speed) {
  if (std::exchange(_speed, speed) != speed && _animator) _animator->SetFloat(kSpeed, speed);
}

void CreatureController::Fire(const char* trigger) {
  if (_animator) _animator->SetTrigger(trigger);
}

void CreatureController::SetAnimatorCullingMode(AnimatorCullingMode mode) {
  _cullingMode = mode;
  if (_animator) _animator->SetRestsUnseen(mode == AnimatorCullingMode::CullCompletely);
}

void CreatureController::ApplyCurrentAnimatorState() {
  if (!_animator) return;
  _animator->SetFloat(kSpeed, _speed);
  if (_cullingMode) SetAnimatorCullingMode(*_cullingMode);
  if (_lastAnimation) Play(*_lastAnimation);
}

void CreatureController::NotifyOnAnimationChanged(Callback<void()> callback) {
  RunApart(WaitForAnimationChange(std::move(callback)));
}

Routine CreatureController::WaitForAnimationChange(Callback<void()> callback) {
  const int state = _animator ? _animator->GetState().Id : 0;
  while (_animator && _animator->GetState().Id == state) co_yield NextFrame{};
  callback();
}

void CreatureController::OnAnimationEvent(SceneObject* /*sender*/, const std::string& name) {
  if (name.starts_with(kSoundEvent))
    Raise(Common::Services::AudioSoundEvent(name.substr(kSoundEvent.size())));
}

void CreatureController::Feed(bool isLevelUp) {
  if (!_animator) return;
  if (isLevelUp) {
    _scaleLevelUp += kGrowthOfALevel;
    Tween::Scale(*GetObject(), Vector3::One() * _scaleLevelUp,
                 {.Seconds = kGrowthTime,
                  .Ease = Engine::Ease::InOutBack,
                  .Completed = {this, [this] { CrossFade(Animation::LevelUp, kFeedFadeTime); }}});
  } else if (!IsPlayingAnimation(Animation::LevelUp) && !IsPlayingAnimation(Animation::Idle2)) {
    CrossFade(Animation::Eat, kFeedFadeTime);
  }
}

SceneObject* CreatureController::FindPart(Ref<SceneObject>& cached, const std::string& part) {
  if (IsLoading()) return GetObject();
  if (!cached) cached = SearchBone("B" + part);
  if (!cached) cached = SearchBone("D" + part);
  return cached.Get();
}

Vector3 CreatureController::GetHeadPosition() {
  if (const SceneObject* head = GetTransHead()) return head->GetTransform().GetPosition();
  return _dragonGameObject ? _dragonGameObject->GetTransform().GetPosition() : Vector3();
}

}  // namespace KT::Battle::Creatures
