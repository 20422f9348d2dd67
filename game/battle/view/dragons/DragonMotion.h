#pragma once

#include "engine/core/Ref.h"
#include "engine/core/Routine.h"

namespace Engine {
class Animator;
}

namespace Game::DeterministicBattle::View {

/// What a dragon in a battle can be told to do, in the words of its state machine. Until it has an animator,
/// nothing happens.
class DragonMotion final : public Engine::Watched {
 public:
  Engine::Animator* GetAnimator() const { return _animator.Get(); }
  void SetAnimator(Engine::Animator* animator);

  /// Lets it take as many steps as its legs need for this speed, in units of the figure.
  void SetWalkingSpeed(float speed);

  void PlayIdle();
  void PlayWalk();
  void PlayRun();
  void PlaySpawn();
  void PlayCharge();
  void PlayChargeLoop();
  /// An attack that has begun too long ago to be shown eases into standing instead.
  void PlayAttack(bool isLate);
  void PlayAttackLoop();
  /// The same for one head of a hydra.
  void PlayAttackHead(bool isLate, int index);
  /// Dies within so many milliseconds. Run this on the dragon's view.
  Engine::Routine PlayDie(int time);
  void PlayDieForcingSpeed(bool isHigh);

  /// Whether it was last told to walk or run.
  bool IsMoving() const { return _gait > 0; }
  /// While its unit stays where it is, the dragon stands, also if it was told to walk or run.
  void SetIsStuck(bool isStuck);
  /// Plays at the pace of these factors, unless the dragon is dying.
  void SetPace(int slowFactor, int rageFactor);
  /// While it is held, the dragon walks or stands as its unit does, and does nothing else but die. It begins
  /// an attack loop afterwards, if that was the last that it was told.
  void SetIsHeld(bool isHeld);

 private:
  /// Whether it does at once what it is told. A loop that was due is forgotten.
  bool Obeys();
  void SetGait(float gait);
  void SetGait(float gait, bool isSpawning);

  Engine::Ref<Engine::Animator> _animator;
  float _gait = 0;
  bool _isStuck = false;
  bool _isDying = false;
  bool _isHeld = false;
  bool _isLoopDue = false;
};

/// What slows and speeds in per cent leave of the usual pace, as a share.
float GetPace(int slowFactor, int rageFactor);

/// Whether an attack cycle is too far on to be shown from its start.
inline bool IsLate(int millisSinceStart, int attackSpeed) {
  return static_cast<float>(millisSinceStart) / static_cast<float>(attackSpeed) > 0.2f;
}

}  // namespace Game::DeterministicBattle::View
