#include "game/battle/units/dragons/HinderingBehaviours.h"

#include "game/battle/sim/MapController.h"

namespace Game::DeterministicBattle::Controller {

namespace {

/// Sends a dragon back to what is in range, or on its way, once no stun holds it any more.
void Resume(BattleDragonController& dragon) {
  if (dragon.GetModel()->GetAttackSpeedSlowFactor() > kStunFactor) return;
  dragon.ForgetTargets();
  BattleEntityController* enemy = dragon.FindClosestEnemy(true, true);
  if (!enemy) {
    dragon.SetState(DragonState::Moving);
    return;
  }
  dragon.SetAttackTarget(enemy);
  if (dragon.GetState() != DragonState::Attacking) dragon.SetState(DragonState::Attacking);
}

void AddSlow(BattleDragonModel& model, int factor) {
  model.SetMovementSpeedSlowFactor(model.GetMovementSpeedSlowFactor() + factor);
  model.SetAttackSpeedSlowFactor(model.GetAttackSpeedSlowFactor() + factor);
}

/// The first active slow of a kind that ends before a new one would.
template <class T>
T* FindShorter(const BattleDragonModel& model, int slowTime) {
  for (BaseBehaviorController* behaviour : model.GetBehaviours()) {
    auto* running = dynamic_cast<T*>(behaviour);
    if (running && running->GetTimeRemaining() < slowTime && !model.IsLeaving(running)) return running;
  }
  return nullptr;
}

}  // namespace

void ReplaceSlows(BattleDragonModel& model, int factor) {
  for (const auto* behaviours : {&model.GetBehaviours(), &std::as_const(model.GetBehavioursToAdd())}) {
    for (BaseBehaviorController* behaviour : *behaviours) {
      if (auto* stun = dynamic_cast<StunBehaviourController*>(behaviour)) stun->SetSlowFactor(0);
      if (auto* slow = dynamic_cast<SlowAttackBehaviourController*>(behaviour)) slow->SetSlowFactor(0);
      if (auto* slow = dynamic_cast<SlowMovementBehaviourController*>(behaviour)) slow->SetSlowFactor(0);
    }
  }
  model.SetMovementSpeedSlowFactor(factor);
  model.SetAttackSpeedSlowFactor(factor);
}

// ---- stun ----

StunBehaviourController::StunBehaviourController(BattleDragonController* dragon, std::string_view name,
                                                 int stunTime, bool showEffect)
    : DragonBehaviourController(dragon, name), _showEffect(showEffect) {
  _timeRemaining = stunTime;
}

void StunBehaviourController::OnAttach() {
  if (GetDragon()->GetState() != DragonState::Attacking) GetDragon()->SetState(DragonState::Idle);
  AddProperty(BehaviourProperty::Movement);
  AddProperty(BehaviourProperty::Attack);
  GetDragon()->ForgetTargets();
  AddSlow(*GetModel(), _slowFactor);
  UpdateBehav(_timeRemaining, _showEffect);
}

void StunBehaviourController::UpdateBehav(int stunTime, bool showEffect) {
  if (auto* running = GetModel()->FindBehaviour<StunBehaviourController>()) {
    HandOver(*running, stunTime);
  } else if (showEffect) {
    GetMap().Announce(this);
  }
}

void StunBehaviourController::HandOver(StunBehaviourController& running, int stunTime) {
  running._timeRemaining = stunTime;
  QueueRemoval();
  // The running stun carries the one share.
  AddSlow(*GetModel(), -std::exchange(running._slowFactor, _slowFactor));
}

void StunBehaviourController::Update(int deltaMillis) {
  if (_timeRemaining == kEndless) return;
  _timeRemaining -= deltaMillis;
  if (_timeRemaining > 0) return;
  QueueRemoval();
  RemoveProperty(BehaviourProperty::Movement);
  RemoveProperty(BehaviourProperty::Attack);
  GetDragon()->ForgetTargets();
  AddSlow(*GetModel(), -_slowFactor);
  Resume(*GetDragon());
}

// ---- root ----

RootBehaviourController::RootBehaviourController(BattleDragonController* dragon, std::string_view name,
                                                 int rootTime)
    : DragonBehaviourController(dragon, name), _rootTimeRemaining(rootTime) {
  AddProperty(BehaviourProperty::Movement);
}

void RootBehaviourController::Update(int deltaMillis) {
  _rootTimeRemaining -= deltaMillis;
  if (_rootTimeRemaining < 1) QueueRemoval();
}

// ---- slow attack ----

SlowAttackBehaviourController::SlowAttackBehaviourController(BattleDragonController* dragon,
                                                             std::string_view name, int slowTime,
                                                             int slowFactor, int exitTime)
    : DragonBehaviourController(dragon, name), _requestedFactor(slowFactor), _exitTime(exitTime) {
  _timeRemaining = slowTime;
}

void SlowAttackBehaviourController::OnAttach() {
  if (_requestedFactor >= kStunFactor) GetDragon()->ForgetTargets();
  if (GetModel()->GetAttackSpeedSlowFactor() > _requestedFactor) {
    QueueRemoval();
    return;
  }
  _slowFactor = _requestedFactor;
  GetModel()->SetAttackSpeedSlowFactor(GetModel()->GetAttackSpeedSlowFactor() + _slowFactor);
  if (auto* running = FindShorter<SlowAttackBehaviourController>(*GetModel(), _timeRemaining)) {
    running->_timeRemaining = _timeRemaining;
    running->_slowFactor += _slowFactor;
    running->_exitTime = _exitTime;
    QueueRemoval();
  }
}

void SlowAttackBehaviourController::Update(int deltaMillis) {
  if (!_updateExitTime) {
    _timeRemaining -= deltaMillis;
    _updateExitTime = _timeRemaining < 1;
    return;
  }
  _exitTime -= deltaMillis;
  if (_exitTime >= 1) return;
  GetModel()->SetAttackSpeedSlowFactor(GetModel()->GetAttackSpeedSlowFactor() - _slowFactor);
  Resume(*GetDragon());
  QueueRemoval();
}

// ---- slow movement ----

SlowMovementBehaviourController::SlowMovementBehaviourController(BattleDragonController* dragon,
                                                                 std::string_view name, int slowTime,
                                                                 int slowFactor, bool showEffect)
    : DragonBehaviourController(dragon, name), _requestedFactor(slowFactor), _showEffect(showEffect) {
  _timeRemaining = slowTime;
}

void SlowMovementBehaviourController::OnAttach() {
  if (_requestedFactor >= kStunFactor) GetDragon()->ForgetTargets();
  if (GetModel()->GetMovementSpeedSlowFactor() > _requestedFactor) {
    QueueRemoval();
    return;
  }
  _slowFactor = _requestedFactor;
  GetModel()->SetMovementSpeedSlowFactor(GetModel()->GetMovementSpeedSlowFactor() + _slowFactor);
  if (auto* running = FindShorter<SlowMovementBehaviourController>(*GetModel(), _timeRemaining)) {
    running->_timeRemaining = _timeRemaining;
    running->_slowFactor += _slowFactor;
    QueueRemoval();
  } else if (_showEffect) {
    GetMap().Announce(this);
  }
}

void SlowMovementBehaviourController::Update(int deltaMillis) {
  _timeRemaining -= deltaMillis;
  if (_timeRemaining >= 1) return;
  GetModel()->SetMovementSpeedSlowFactor(GetModel()->GetMovementSpeedSlowFactor() - _slowFactor);
  QueueRemoval();
}

// ---- raised intake ----

ReceivedDamageMultiplierBehaviourController::ReceivedDamageMultiplierBehaviourController(
    BattleDragonController* dragon, std::string_view name, int time, int factor)
    : DragonBehaviourController(dragon, name), _factorTimeRemaining(time), _factor(factor) {
  AddProperty(BehaviourProperty::GetDamage);
}

void ReceivedDamageMultiplierBehaviourController::Update(int deltaMillis) {
  _factorTimeRemaining -= deltaMillis;
  if (_factorTimeRemaining <= 0) QueueRemoval();
}

void ReceivedDamageMultiplierBehaviourController::OnHit(const HitInfo& info) {
  GetModel()->Hit({info.Damage + info.Damage * _factor / 100, info.DamageDealerId, info.DamagePosition});
  if (!GetDragon()->IsAlive()) GetDragon()->SetState(DragonState::Dead);
}

}  // namespace Game::DeterministicBattle::Controller
