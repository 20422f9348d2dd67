/*
 * Carries timed effects on a tower as behaviours that count down in Update and queue their own
 * removal when the time is up. Slow, stun and rage work through factors in the tower's model,
 * which the tower reads when it steps its clocks. A slow or a stun overwrites its factor, while a
 * rage adds a share and later takes the same share back. Poison hits the team it was given.
 */
#include "game/battle/units/towers/DefenseEffects.h"

#include "game/battle/sim/MapController.h"
#include "game/battle/units/towers/DefenseController.h"

namespace Game::DeterministicBattle::Controller {

namespace {

// Both must go together: the tower's search returns early while it has a living target, so with
// the target kept it would not start attacking again.
void StopAttack(DefenseController& defense) {
  defense.SetTarget(nullptr);
  defense.SetIsAttacking(false);
}

void RestartClocks(DefenseController& defense) {
  defense.SetMillisSinceLastAttack(0);
  defense.SetMillisSinceLastAttackStarted(0);
}

}  // namespace

// ---- slow ----

SlowAttackDefenseBehaviourController::SlowAttackDefenseBehaviourController(DefenseController* defense,
                                                                           std::string_view name,
                                                                           int slowTime, int slowFactor)
    : DefenseBehaviourController(defense, name), _timeRemaining(slowTime), _slowFactor(slowFactor) {}

void SlowAttackDefenseBehaviourController::OnAttach() {
  if (_slowFactor >= kStunFactor) {
    StopAttack(*GetDefense());
    RestartClocks(*GetDefense());
  }
  if (GetModel()->GetAttackSpeedSlowFactor() > _slowFactor) {
    QueueRemoval();
    return;
  }
  GetModel()->SetAttackSpeedSlowFactor(_slowFactor);
  for (BaseBehaviorController* behaviour : GetModel()->GetBehaviours()) {
    auto* running = dynamic_cast<SlowAttackDefenseBehaviourController*>(behaviour);
    // The time test also passes over this behaviour itself, whose time equals its own. If a
    // running slow has 500 ms left and this one brings 2000, the running one goes on for 2000 and
    // this one leaves. One that is already leaving must not take over the time, since it would
    // vanish with it.
    if (!running || running->_timeRemaining >= _timeRemaining || GetModel()->IsLeaving(running)) continue;
    running->_timeRemaining = _timeRemaining;
    QueueRemoval();
    return;
  }
  GetMap().Announce(this);
}

void SlowAttackDefenseBehaviourController::Update(int deltaMillis) {
  _timeRemaining -= deltaMillis;
  if (_timeRemaining > 0) return;
  GetModel()->SetAttackSpeedSlowFactor(0);
  QueueRemoval();
}

void SlowDefenses(const TeamController& team, std::string_view name, int slowTime, int slowFactor) {
  for (DefenseController* defense : team.GetDefenses()) {
    if (defense) Attach<SlowAttackDefenseBehaviourController>(defense, name, slowTime, slowFactor);
  }
}

// ---- stun ----

StunDefenseBehaviourController::StunDefenseBehaviourController(DefenseController* defense,
                                                               std::string_view name, int exitTime)
    : DefenseBehaviourController(defense, name), _timeRemaining(exitTime) {}

void StunDefenseBehaviourController::OnAttach() {
  StopAttack(*GetDefense());
  RestartClocks(*GetDefense());
  GetModel()->SetAttackSpeedSlowFactor(kStunFactor);
  for (BaseBehaviorController* behaviour : GetModel()->GetBehaviours()) {
    auto* running = dynamic_cast<StunDefenseBehaviourController*>(behaviour);
    if (!running || GetModel()->IsLeaving(running)) continue;
    // The times are not compared as they are for a slow: a stun with 3000 ms left is cut to 1000
    // by a new one of 1000.
    running->_timeRemaining = _timeRemaining;
    QueueRemoval();
  }
}

void StunDefenseBehaviourController::Update(int deltaMillis) {
  // Repeated in each step because a slow that ends meanwhile clears the shared factor. A shooting
  // tower may then pick a target, but loses it here before it gets to fire.
  StopAttack(*GetDefense());
  _timeRemaining -= deltaMillis;
  if (_timeRemaining > 0) return;
  RestartClocks(*GetDefense());
  GetModel()->SetAttackSpeedSlowFactor(0);
  QueueRemoval();
}

// ---- rage ----

RageAttackDefenseBehaviourController::RageAttackDefenseBehaviourController(DefenseController* defense,
                                                                           std::string_view name,
                                                                           int rageFactor, int exitTime)
    : DefenseBehaviourController(defense, name), _timeRemaining(exitTime), _rageFactor(rageFactor) {
  // Added on construction, not on attachment, so a rage that is made must also be attached, or
  // nothing takes it back. Rages of 30 and 20 make 50, and 20 stay when the first ends.
  GetModel()->SetAttackSpeedRageFactor(GetModel()->GetAttackSpeedRageFactor() + rageFactor);
}

void RageAttackDefenseBehaviourController::Update(int deltaMillis) {
  _timeRemaining -= deltaMillis;
  if (_timeRemaining > 0) return;
  GetModel()->SetAttackSpeedRageFactor(GetModel()->GetAttackSpeedRageFactor() - _rageFactor);
  QueueRemoval();
}

// ---- poison ----

PoisonDefenseBehaviourController::PoisonDefenseBehaviourController(DefenseController* defense,
                                                                   std::string_view name,
                                                                   TeamController* team,
                                                                   int timeBetweenDamage, int duration,
                                                                   Fix64 damage)
    : DefenseBehaviourController(defense, name),
      _team(team),
      _timeRemaining(duration),
      _timeBetweenDamage(timeBetweenDamage),
      _currentTimeToDamage(timeBetweenDamage),
      _damage(damage) {}

void PoisonDefenseBehaviourController::Update(int deltaMillis) {
  _timeRemaining -= deltaMillis;
  // The end is tested before the hit, so a hit due in the last step is not dealt: a duration of
  // 1000 with hits 500 apart wounds once, at 500.
  if (_timeRemaining <= 0) {
    QueueRemoval();
    return;
  }
  _currentTimeToDamage -= deltaMillis;
  if (_currentTimeToDamage > 0) return;
  _currentTimeToDamage = _timeBetweenDamage;
  _team->Hit({_damage, -1, Fix64Vector::zero});
}

}  // namespace Game::DeterministicBattle::Controller
