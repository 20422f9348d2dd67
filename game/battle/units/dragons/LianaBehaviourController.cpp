#include "game/battle/units/dragons/LianaBehaviourController.h"

#include "game/battle/sim/MapController.h"
#include "game/battle/units/dragons/SpecialHitBehaviours.h"
#include "game/model/battle/DeterministicBattleUtils.h"

namespace Game::DeterministicBattle::Controller {

namespace {

/// Whether a pull ends at this distance from its destination.
bool IsCloseEnough(Fix64 distance) {
  return int(distance) <= DeterministicBattleUtils::kTileRegions;
}

}  // namespace

LianaBehaviourController::LianaBehaviourController(BattleDragonController* dragon, std::string_view name,
                                                   const LianaValues& values)
    : DragonBehaviourController(dragon, name),
      _values(values),
      _movementSpeed(Fix64(values.Range) / values.MovementTime * 1000),
      _repetitions(values.Repetitions < 0 ? std::numeric_limits<int>::max()
                                          : std::max(values.Repetitions, 1)) {
  dragon->OnDoDamage.Add(this, &LianaBehaviourController::OnDoDamage);
}

void LianaBehaviourController::Update(int deltaMillis) {
  if (GetDragon()->IsStunOrFrozen()) return;
  if (_untilStunEnds && (*_untilStunEnds -= deltaMillis) < 1) {
    _untilStunEnds.reset();
    LimitStunOfTarget(0);
  }
  if (_castleReached || GetDragon()->GetState() != DragonState::Moving) return;
  switch (_lianaState) {
    case LianaState::WALKING_OR_ATTACKING:
      Search(deltaMillis);
      break;
    case LianaState::CHARGING_UP:
      ChargeUp(deltaMillis);
      break;
    case LianaState::WAITING_PULLING:
      Pull(deltaMillis);
      break;
  }
}

// ---- the throw ----

void LianaBehaviourController::Search(int deltaMillis) {
  _accumulatedCooldownTime -= deltaMillis;
  if (_accumulatedCooldownTime > 0) return;
  ChooseTarget();
  if (!_target) return;
  GetModel()->SetSpeed(0);
  AddProperty(BehaviourProperty::Movement);
  AddProperty(BehaviourProperty::FindTarget);
  _accumulatedChargingUpTime = _values.ChargingUpTime;
  _lianaState = LianaState::CHARGING_UP;
  OnStartChargesUp();
}

void LianaBehaviourController::ChooseTarget() {
  BattleEntityController* next = GetClosestTarget();
  if (_heldTarget && next != _heldTarget) LimitStunOfTarget(0);
  _target = next;
}

bool LianaBehaviourController::IsInReach(int distance) const {
  return distance > GetModel()->GetRange() && distance <= _values.Range;
}

BattleEntityController* LianaBehaviourController::GetClosestTarget() const {
  const BattleDragonController& self = *GetDragon();
  const auto isBlocked = [&](BattleLaneController& lane) {
    return GetMap().IsThereAnyStoneInFrontOfMe(self, lane, _values.Range);
  };
  Nearest<BattleEntityController> nearest;
  for (BattleLaneController* lane : GetMap().GetLanesAround(*self.GetLane(), _values.AdjacentLanes)) {
    if (isBlocked(*lane)) continue;
    for (BattleDragonController* dragon : lane->GetDragons()) {
      const int distance = self.DistanceToXY(*dragon);
      if (IsInReach(distance) && dragon->IsAlive() && !self.IsSameTeam(*dragon) &&
          GetModel()->CanTarget(*dragon->GetModel()) && !self.IsBehindMe(*dragon)) {
        nearest.Offer(dragon, distance);
      }
    }
  }
  if (nearest.Entity || isBlocked(*self.GetLane())) return nearest.Entity;
  TeamAttackPointController* castle = self.FindEnemyCastle();
  return castle && castle->IsAlive() && IsInReach(self.DistanceToXY(*castle)) ? castle : nullptr;
}

void LianaBehaviourController::ChargeUp(int deltaMillis) {
  // Some leap to another lane.
  if (!_target || !_target->IsAlive() || !GetDragon()->IsInLanesAround(*_target, _values.AdjacentLanes))
    ChooseTarget();
  if (!_target) {
    ResetBehaviour(true);
    return;
  }
  _accumulatedChargingUpTime -= deltaMillis;
  if (_accumulatedChargingUpTime > 0) return;
  GetModel()->SetSpeed(_movementSpeed);
  StartThrow();
  _lianaState = LianaState::WAITING_PULLING;
}

void LianaBehaviourController::StartThrow() {
  AddProperty(BehaviourProperty::GetDamage);
  AddProperty(BehaviourProperty::Invulnerable);
  GetDragon()->SetMovementTarget(_target);
  GetDragon()->SetAttackTarget(_target);
  // Where the two bodies touch.
  const int apart = _target->GetModel()->GetRadius() + GetModel()->GetRadius();
  _destinyPosition = _target->GetPosition();
  _destinyPosition.x += GetDragon()->GetTeamModel()->IsLeftsidePlayer() ? -apart : apart;
  if (auto* dragon = As<BattleDragonController>(_target)) {
    Attach<StunBehaviourController>(dragon, GetBehaviourName(), StunBehaviourController::kEndless, false);
    _heldTarget = dragon;
  }
  OnStartThrow();
}

// ---- the flight ----

bool LianaBehaviourController::UpdateMovement(int deltaMillis) {
  const Fix64 deltaSeconds = Fix64(deltaMillis) / 1000;
  const Fix64 way = Fix64Vector::Distance(_destinyPosition, GetModel()->GetPosition());
  FlyTowards(*GetModel(), _destinyPosition, _movementSpeed, deltaSeconds);
  // A dragon that flew too far past would turn back and forth for ever.
  if (!IsCloseEnough(_movementSpeed * deltaSeconds - way)) GetModel()->SetPosition(_destinyPosition);
  return way <= _movementSpeed * deltaSeconds;
}

void LianaBehaviourController::Pull(int deltaMillis) {
  const bool hasArrived = UpdateMovement(deltaMillis);
  if (EndPull(hasArrived)) _accumulatedCooldownTime = _values.CooldownTime;
}

bool LianaBehaviourController::EndPull(bool hasArrived) {
  BattleDragonController& self = *GetDragon();
  if (!_target || !_target->IsAlive()) {
    const Fix64 way = Fix64Vector::Distance(_destinyPosition, self.GetPosition());
    if (!IsCloseEnough(way)) return false;
    ResetBehaviour(true);
    return true;
  }
  const bool isBlocked = GetMap().IsThereAnyStoneInFrontOfMe(self, *_target->GetLane(), _values.Range);
  if (!isBlocked && self.DistanceTo(*_target) < GetModel()->GetRange()) {
    _blow = Blow::AfterPull;
    ResetBehaviour(false);
    return true;
  }
  // At its destination the dragon may find that its target was pushed away.
  if (!isBlocked && !hasArrived) return false;
  ResetBehaviour(true);
  LimitStunOfTarget(0);
  _target = nullptr;
  self.SetAttackTarget(nullptr);
  return true;
}

void LianaBehaviourController::ResetBehaviour(bool moving) {
  GetModel()->SetSpeed(GetModel()->GetOriginalSpeed());
  RemoveProperty(BehaviourProperty::Movement);
  RemoveProperty(BehaviourProperty::FindTarget);
  RemoveProperty(BehaviourProperty::GetDamage);
  RemoveProperty(BehaviourProperty::Invulnerable);
  if (!GetModel()->FindBehaviour<StunBehaviourController>()) {
    GetDragon()->SetState(moving ? DragonState::Moving : DragonState::Attacking);
    if (moving) OnRemoveThrowing();
  }
  _lianaState = LianaState::WALKING_OR_ATTACKING;
}

// ---- the fight ----

void LianaBehaviourController::DragonStateWillChangeTo(DragonState newState) {
  if (newState == DragonState::Attacking) {
    StartFight();
  } else if (newState == DragonState::Dead || newState == DragonState::Idle ||
             newState == DragonState::PushBack) {
    if (_blow == Blow::AfterPull) _blow = Blow::Ordinary;
    OnRemoveThrowing();
    LimitStunOfTarget(0);
    ResetBehaviour(true);
    GetDragon()->SetAttackTarget(nullptr);
  }
}

void LianaBehaviourController::StartFight() {
  if (const BattleEntityController* target = GetDragon()->GetAttackTarget())
    _castleReached = target->Is(EntityKind::AttackPoint);
  if (_blow == Blow::AfterPull) {
    GetMap().Announce(Attach<FirstHitMultiplierBehaviourController>(GetDragon(), "FirstHit",
                                                                    Fix64(_values.FirstHitMultiplier)));
    --_repetitions;
    if (_repetitions <= 0) QueueRemoval();
  }
  GetModel()->SetSpeed(GetModel()->GetOriginalSpeed());
  RemoveProperty(BehaviourProperty::Movement);
  RemoveProperty(BehaviourProperty::FindTarget);
  _blow = Blow::First;
  OnEndThrow();
}

void LianaBehaviourController::OnDoDamage() {
  if (_blow != Blow::First) return;
  _blow = Blow::Ordinary;
  if (_repetitions > 0) {
    _untilStunEnds = _values.StunCooldownTime;
  } else {
    // That was the last pull. The behaviour has left its dragon and counts no more: the stun must do it.
    LimitStunOfTarget(_values.StunCooldownTime);
    GetDragon()->OnDoDamage.Remove(this, &LianaBehaviourController::OnDoDamage);
  }
}

void LianaBehaviourController::LimitStunOfTarget(int time) {
  _heldTarget = nullptr;
  auto* dragon = As<BattleDragonController>(_target);
  if (!dragon) return;
  BattleDragonModel& model = *dragon->GetModel();
  if (auto* stun = model.FindBehaviour<StunBehaviourController>()) stun->SetTimeRemaining(time);
  // The vine's own may not be active yet, or stand behind those of others that caught it in the same step.
  for (const auto* behaviours : {&model.GetBehaviours(), &std::as_const(model.GetBehavioursToAdd())}) {
    for (BaseBehaviorController* behaviour : *behaviours) {
      auto* stun = dynamic_cast<StunBehaviourController*>(behaviour);
      if (stun && stun->GetTimeRemaining() == StunBehaviourController::kEndless) stun->SetTimeRemaining(time);
    }
  }
}

}  // namespace Game::DeterministicBattle::Controller
