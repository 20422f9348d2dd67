#include "game/battle/units/dragons/MovementBehaviours.h"

#include "game/battle/sim/MapController.h"

namespace Game::DeterministicBattle::Controller {

namespace {

/// After a charge hit, the attack clocks aren't restarted for so long.
constexpr int kResetChargeTime = 100;
/// From the end of a charge to the end of its protection.
constexpr int kCooldownTimeToRemoveInvincible = 200;

}  // namespace

// ---- bull ----

BullBehaviourController::BullBehaviourController(BattleDragonController* dragon, std::string_view name,
                                                 Fix64 damageMultiplier, Fix64 chargeSpeedMultiplier,
                                                 int chargeTimer, int repetitions)
    : DragonBehaviourController(dragon, name),
      _chargeTimer(chargeTimer),
      _damageMultiplier(damageMultiplier),
      _repetitions(repetitions < 0 ? std::numeric_limits<int>::max() : repetitions),
      _timeToCharge(chargeTimer),
      _timeToResetCharge(kResetChargeTime),
      _movementSpeed(GetModel()->GetSpeed() * chargeSpeedMultiplier) {}

void BullBehaviourController::Update(int deltaMillis) {
  const DragonState state = GetDragon()->GetState();
  if (GetDragon()->IsStunOrFrozen() || state == DragonState::Idle || state == DragonState::PushBack) return;
  if (_resetCharge) {
    _timeToResetCharge -= deltaMillis;
    if (_timeToResetCharge < 1) {
      _timeToResetCharge = kResetChargeTime;
      RemoveProperty(BehaviourProperty::ResetAttack);
      _resetCharge = false;
    }
  }
  if (state != DragonState::Moving || !_loading) return;
  _timeToCharge -= deltaMillis;
  if (_timeToCharge >= 1) return;
  _charging = true;
  _loading = false;
  GetModel()->SetSpeed(_movementSpeed);
  OnChargeStarts();
  AddProperty(BehaviourProperty::DoDamage);
}

void BullBehaviourController::DragonStateWillChangeTo(DragonState newState) {
  if (newState == DragonState::Attacking) {
    StartFight();
  } else if (newState == DragonState::Moving) {
    StartMoving();
  } else if (newState == DragonState::Idle || newState == DragonState::PushBack) {
    CancelCharge();
  }
}

void BullBehaviourController::StartFight() {
  if (_charging) {
    ChargeEnemy();
    return;
  }
  _loading = false;
  GetDragon()->RestartAttackClocks();
  GetDragon()->AttackCicleStartEvent();
}

void BullBehaviourController::ChargeEnemy() {
  BattleDragonController& self = *GetDragon();
  BattleEntityController* target = self.GetAttackTarget();
  if (!target) return;
  _charging = false;
  _firstCharge = false;
  _resetCharge = true;
  GetMap().Strike(
      &self, target,
      {self.GetDamageOnTarget() * _damageMultiplier, GetModel()->GetInstanceID(), self.GetPosition()});
  OnChargeEnds();
  RemoveProperty(BehaviourProperty::DoDamage);
  GetModel()->SetSpeed(GetModel()->GetOriginalSpeed());
  self.ResetTargetOrMoving(true);
}

void BullBehaviourController::StartMoving() {
  BattleDragonController& self = *GetDragon();
  _charging = false;
  // The end of a slow, for one, makes it walk anew in the middle of a charge. Its blows have to count again.
  if (Overrides(BehaviourProperty::DoDamage)) {
    RemoveProperty(BehaviourProperty::DoDamage);
    GetModel()->SetSpeed(GetModel()->GetOriginalSpeed());
    OnChargeCancel();
  }
  self.SetMovementTarget(self.FindClosestEnemy(false, true));
  if (self.FindClosestEnemy(true, true)) return;
  --_repetitions;
  if (_repetitions <= 0 && !_firstCharge) return;
  _timeToCharge = _chargeTimer;
  _loading = true;
  AddProperty(BehaviourProperty::ResetAttack);
}

void BullBehaviourController::CancelCharge() {
  _resetCharge = false;
  _timeToResetCharge = kResetChargeTime;
  GetModel()->SetSpeed(GetModel()->GetOriginalSpeed());
  RemoveProperty(BehaviourProperty::ResetAttack);
  RemoveProperty(BehaviourProperty::DoDamage);
  OnChargeCancel();
}

// ---- charge without harm ----

InvulnerableChargeMovementBehaviourController::InvulnerableChargeMovementBehaviourController(
    BattleDragonController* dragon, std::string_view name, int speedMultiplier, int invulnerableTime,
    bool invulnerableUntilContact, bool isArmadillo)
    : DragonBehaviourController(dragon, name),
      _invulnerableUntilContact(invulnerableUntilContact),
      _invulnerableTime(invulnerableTime),
      _timeToRemoveInvincible(kCooldownTimeToRemoveInvincible),
      _isArmadillo(isArmadillo),
      _movementSpeed(GetModel()->GetSpeed() * speedMultiplier) {
  if (!_invulnerableUntilContact) AddProperty(BehaviourProperty::FindTarget);
  AddProperty(BehaviourProperty::IgnoreNeighbours);
}

void InvulnerableChargeMovementBehaviourController::DragonStateWillChangeTo(DragonState newState) {
  if (newState == DragonState::Moving && !_charging && !_triggered) {
    _triggered = true;
    _charging = true;
    _attackTriggered = false;
    AddProperty(BehaviourProperty::GetDamage);
    AddProperty(BehaviourProperty::Invulnerable);
    GetModel()->SetSpeed(_movementSpeed);
    OnChargeStarts();
  } else if (newState == DragonState::Attacking && !_attackTriggered) {
    _charging = false;
    _attackTriggered = true;
  }
}

void InvulnerableChargeMovementBehaviourController::OnHit(const HitInfo& /*info*/) {
  if (!_invulnerableUntilContact || !_attackTriggered || _charging) return;
  if (!_resetBehaviour) GiveSpeedBack();
  RemoveBehaviour();
  OnChargeEnds();
}

void InvulnerableChargeMovementBehaviourController::Update(int deltaMillis) {
  switch (GetDragon()->GetState()) {
    case DragonState::Attacking:
      if (!_resetBehaviour) GiveSpeedBack();
      UpdateEnd(deltaMillis, OnChargeEndsAndIdle);
      break;
    case DragonState::Dead:
      OnChargeEnds();
      break;
    case DragonState::MeleeWaitForStone:
    case DragonState::Idle:
    case DragonState::PushBack:
      if (_triggered) GetModel()->SetSpeed(GetModel()->GetOriginalSpeed());
      RemoveBehaviour();
      OnChargeEndsAndIdle();
      break;
    default:
      if (_resetBehaviour) {
        UpdateEnd(deltaMillis, OnChargeEnds);
      } else {
        UpdateCharge(deltaMillis);
      }
  }
}

void InvulnerableChargeMovementBehaviourController::UpdateCharge(int deltaMillis) {
  BattleDragonController& self = *GetDragon();
  BattleEntityController* goal = self.GetMovementTarget();
  if (!goal) {
    self.SetMovementTarget(self.FindEnemyCastle());
  } else if (goal->Is(EntityKind::AttackPoint) && !_invulnerableUntilContact) {
    if (ObstacleController* stone = FindStoneInTheWay()) StopAtStone(stone);
  }

  if (_invulnerableUntilContact) {
    if (_attackTriggered && !_charging) GiveSpeedBack();
    return;
  }
  if (_invulnerableTime < 1 || !_charging) return;
  Fix64Vector position = self.GetPosition();
  position.x = self.KeepOnBoard(position.x);
  const bool isAtEdge = position.x != self.GetPosition().x;
  GetModel()->SetPosition(position);
  _invulnerableTime -= deltaMillis;
  if (isAtEdge || _invulnerableTime < 1) GiveSpeedBack();
}

ObstacleController* InvulnerableChargeMovementBehaviourController::FindStoneInTheWay() const {
  const BattleDragonController& self = *GetDragon();
  if (GetModel()->GetMoves() == MovementMode::Air) return nullptr;
  Nearest<ObstacleController> nearest{.Distance =
                                          GetModel()->GetRange() + BattleLaneController::kQuarterTileSize};
  for (ObstacleController* obstacle : self.GetLane()->GetObstacles()) {
    if (obstacle->Is(EntityKind::Stone) && obstacle->CanBeAttacked() && obstacle->IsAlive() &&
        obstacle->CanBeAttackedBothTeams() && !self.IsBehindMe(*obstacle)) {
      nearest.Offer(obstacle, self.DistanceTo(*obstacle));
    }
  }
  return nearest.Entity;
}

void InvulnerableChargeMovementBehaviourController::StopAtStone(ObstacleController* stone) {
  BattleDragonController& self = *GetDragon();
  self.SetMovementTarget(nullptr);
  self.SetStoneTarget(stone);
  if (!self.IsSameTeam(*stone)) {
    self.SetState(DragonState::Attacking);
  } else if (GetModel()->ThrowsProjectile()) {
    self.SetState(DragonState::RangeShootThroughtStone);
  } else {
    self.SetState(DragonState::MeleeWaitForStone);
  }
}

void InvulnerableChargeMovementBehaviourController::GiveSpeedBack() {
  _resetBehaviour = true;
  GetModel()->SetSpeed(GetModel()->GetOriginalSpeed());
}

void InvulnerableChargeMovementBehaviourController::UpdateEnd(int deltaMillis, const Engine::Event<>& ended) {
  _timeToRemoveInvincible -= deltaMillis;
  if (_timeToRemoveInvincible > 0) return;
  RemoveBehaviour();
  ended();
}

void InvulnerableChargeMovementBehaviourController::RemoveBehaviour() {
  RemoveProperty(BehaviourProperty::Invulnerable);
  RemoveProperty(BehaviourProperty::IgnoreNeighbours);
  RemoveProperty(BehaviourProperty::GetDamage);
  RemoveProperty(BehaviourProperty::FindTarget);
  QueueRemoval();
  UnRegisterStateChanges();
}

// ---- out of line ----

LaneFreeBehaviourController::LaneFreeBehaviourController(BattleDragonController* dragon,
                                                         std::string_view name)
    : DragonBehaviourController(dragon, name) {
  GetModel()->SetTargetMultilane(true);
}

void LaneFreeBehaviourController::Update(int /*deltaMillis*/) {
  BattleLaneController& lane = *GetDragon()->GetLane();
  const Fix64 drift = GetDragon()->GetPosition().y - lane.GetOrigin().y;
  if (drift < -BattleLaneController::kHalfTileSize) {
    lane.MoveDragonToNeighbour(GetDragon(), -1);
  } else if (drift > BattleLaneController::kHalfTileSize) {
    lane.MoveDragonToNeighbour(GetDragon(), 1);
  }
}

IgnoreNeighboursBehaviourController::IgnoreNeighboursBehaviourController(BattleDragonController* dragon,
                                                                         std::string_view name)
    : DragonBehaviourController(dragon, name) {
  AddProperty(BehaviourProperty::IgnoreNeighbours);
}

}  // namespace Game::DeterministicBattle::Controller
