#include "game/battle/view/dragons/DragonMotion.h"

#include "engine/animation/Animator.h"
#include "game/battle/sim/BattleModels.h"

namespace Game::DeterministicBattle::View {
namespace {

const Engine::AnimationName kSpeed("speed"), kPace("pace"), kIdle("Idle"), kWalk("Walk"), kAttack("Attack"),
    kSpawn("Spawn"), kCharge("Charge"), kDie("Die");

constexpr float kWalkSpeed = 1;
constexpr float kRunSpeed = 3;
constexpr float kIdleFade = 0.1f;
constexpr float kLateFade = 0.5f;
constexpr int kHeadsLayer = 1;

void FadeToIdle(Engine::Animator& animator, float seconds) {
  const Engine::StateInfo state = animator.IsInTransition() ? animator.GetNextState() : animator.GetState();
  if (state.Name != "Idle") animator.CrossFade(kIdle, seconds);
}

/// How fast a figure walks if its feet don't slide, in its own units; 0 for one without feet.
float GetWalkingSpeed(const Engine::Animator& animator) {
  // It turns towards the viewer, so that its steps go by 35° beside the lane.
  static constexpr float kAlongLane = 0.82f;
  static constexpr char kCarryingLeg[] = "LegBackRight";
  const Engine::SceneObject* leg = animator.GetObject()->FindBelow(kCarryingLeg);
  const auto walk = animator.FindClip(kWalk);
  if (!leg || !walk) return 0;
  const Engine::Vector3 hip = animator.GetObject()->GetTransform().ToLocal(leg->GetTransform().GetPosition());
  const auto getFoot = [&hip](float degrees) {
    return Engine::Quaternion::FromEuler({degrees, 0, 0}) * Engine::Vector3(0, -hip.Y, 0);
  };
  for (const Engine::Track& track : walk->GetTracks()) {
    if (track.Path != kCarryingLeg || track.Moves != Engine::TrackKind::Rotation) continue;
    const auto [least, most] = std::ranges::minmax(track.Keys, {}, &Engine::TrackKey::X);
    return kAlongLane * 2 * (getFoot(most.X) - getFoot(least.X)).GetLength() / walk->GetLength();
  }
  return 0;
}

}  // namespace

float GetPace(int slowFactor, int rageFactor) {
  if (slowFactor >= Model::kStunFactor) return 0;
  return std::max(1 + static_cast<float>(rageFactor - slowFactor) / 100, 0.f);
}

void DragonMotion::SetAnimator(Engine::Animator* animator) {
  // The last one goes back to the pool.
  if (_animator) {
    _animator->SetSpeed(1);
    SetGait(0, false);
    _animator->SetBool(kCharge, false);
  }
  _animator = animator;
}

void DragonMotion::SetWalkingSpeed(float speed) {
  const float natural = _animator ? GetWalkingSpeed(*_animator) : 0;
  if (natural > 0) _animator->SetFloat(kPace, speed / natural);
}

void DragonMotion::SetGait(float gait) {
  _gait = gait;
  _animator->SetFloat(kSpeed, _isStuck ? 0 : gait);
}

void DragonMotion::SetGait(float gait, bool isSpawning) {
  SetGait(gait);
  _animator->SetBool(kAttack, false);
  _animator->SetBool(kSpawn, isSpawning);
}

bool DragonMotion::Obeys() {
  _isLoopDue = false;
  return _animator && !_isHeld;
}

void DragonMotion::PlayIdle() {
  if (!Obeys()) return;
  FadeToIdle(*_animator, kIdleFade);
  SetGait(0, false);
  _animator->SetBool(kCharge, false);
}

void DragonMotion::PlayWalk() {
  if (Obeys()) SetGait(kWalkSpeed, false);
}

void DragonMotion::PlayRun() {
  if (Obeys()) SetGait(kRunSpeed, false);
}

void DragonMotion::PlaySpawn() {
  if (!Obeys()) return;
  _animator->Play(kWalk);
  SetGait(0, true);
}

void DragonMotion::PlayCharge() {
  if (!Obeys()) return;
  SetGait(0);
  _animator->SetTrigger(kCharge);
  _animator->SetBool(kAttack, false);
}

void DragonMotion::PlayChargeLoop() {
  if (Obeys()) _animator->SetBool(kCharge, true);
}

void DragonMotion::PlayAttack(bool isLate) {
  if (!Obeys()) return;
  SetGait(0);
  isLate ? FadeToIdle(*_animator, kLateFade) : _animator->Play(kAttack);
}

void DragonMotion::PlayAttackLoop() {
  if (!Obeys()) {
    _isLoopDue = _isHeld;
    return;
  }
  SetGait(0);
  _animator->SetBool(kAttack, true);
  _animator->SetBool(kCharge, false);
}

void DragonMotion::PlayAttackHead(bool isLate, int index) {
  if (!Obeys()) return;
  if (isLate) {
    _animator->CrossFade("IdleHead_" + std::to_string(index), kLateFade, kHeadsLayer);
  } else {
    _animator->Play("AttackHead_" + std::to_string(index), kHeadsLayer);
  }
}

Engine::Routine DragonMotion::PlayDie(int time) {
  if (!_animator) co_return;
  _isDying = true;
  _animator->Play(kDie);
  co_yield Engine::NextFrame{};
  if (_animator && time > 0)
    _animator->SetSpeed(_animator->GetState().Length * 1000 / static_cast<float>(time));
}

void DragonMotion::PlayDieForcingSpeed(bool isHigh) {
  if (!_animator) return;
  _isDying = true;
  _animator->Play(isHigh ? "DieHigh" : "DieLow");
}

void DragonMotion::SetIsStuck(bool isStuck) {
  if (std::exchange(_isStuck, isStuck) != isStuck && _animator) SetGait(_gait);
}

void DragonMotion::SetPace(int slowFactor, int rageFactor) {
  if (_animator && !_isDying) _animator->SetSpeed(GetPace(slowFactor, rageFactor));
}

void DragonMotion::SetIsHeld(bool isHeld) {
  // One that was held already may have another figure by now, which doesn't walk yet.
  _isHeld = false;
  if (isHeld) PlayWalk();
  _isHeld = isHeld;
  if (!isHeld && _isLoopDue) PlayAttackLoop();
}

}  // namespace Game::DeterministicBattle::View
