#include "game/battle/units/dragons/AttackLoopBehaviours.h"

#include "game/battle/sim/MapController.h"
#include "game/battle/units/Accumulator.h"
#include "game/battle/units/EnemiesInLane.h"

namespace Game::DeterministicBattle::Controller {

// ---- electrode ----

ElectrodeBehaviourController::ElectrodeBehaviourController(BattleDragonController* dragon,
                                                           std::string_view name, bool adjacentLanes)
    : DragonBehaviourController(dragon, name),
      _enemiesInRange(dragon->GetStorage().GetResource()),
      _adjacentLanes(adjacentLanes) {
  AddProperty(BehaviourProperty::ValidateTarget);
  dragon->OnDidDamage.Add(this, &ElectrodeBehaviourController::OnAttack);
}

bool ElectrodeBehaviourController::IsTargetValid(BattleEntityController* entity) const {
  return GetDragon()->CanReach(entity);
}

void ElectrodeBehaviourController::Update(int /*deltaMillis*/) {
  BattleDragonController& self = *GetDragon();
  if (ObstacleController* obstacle = self.FindObstacleInRange()) {
    self.SetAttackTarget(obstacle);
    self.SetState(DragonState::Attacking);
    return;
  }
  if (self.GetState() != DragonState::Moving) return;
  _enemiesInRange.clear();
  for (BattleLaneController* lane : GetMap().GetLanesAround(*self.GetLane(), _adjacentLanes)) {
    for (BattleDragonController* dragon : lane->GetDragons()) {
      // Before one that hides it would stand for ever, and never strike.
      if (dragon->IsAlive() && !self.IsSameTeam(*dragon) && GetModel()->CanTarget(*dragon->GetModel()) &&
          self.DistanceTo(*dragon) < GetModel()->GetRange() && dragon->IsTargetable()) {
        _enemiesInRange.push_back(dragon);
      }
    }
  }
  if (_enemiesInRange.empty()) return;
  DeterministicRandomController& random = GetMap().GetRandomController();
  const int index = random.GetInt(0, static_cast<int>(_enemiesInRange.size()));
  GetMap().GetGameEvents().Add("RANDOM - int requested for electrode: {0}, seed: {1}", index,
                               random.GetMatchSeed());
  self.SetAttackTarget(_enemiesInRange[static_cast<std::size_t>(index)]);
  self.SetState(DragonState::Attacking);
}

// ---- attacks without a pause ----

ContinuousAttackBehaviourController::ContinuousAttackBehaviourController(BattleDragonController* dragon,
                                                                         std::string_view name)
    : DragonBehaviourController(dragon, name) {
  AddProperty(BehaviourProperty::Attack);
}

// ---- flame ----

FlamethrowerBehaviourController::FlamethrowerBehaviourController(BattleDragonController* dragon,
                                                                 std::string_view name, int flameDistance)
    : ContinuousAttackBehaviourController(dragon, name), _flameDistance(flameDistance) {}

void FlamethrowerBehaviourController::DragonStateWillChangeTo(DragonState newState) {
  if (newState != DragonState::Attacking) return;
  _accumulatedDamage = 0;
  _isAttacking = false;
  _startToAttack = true;
}

void FlamethrowerBehaviourController::Update(int deltaMillis) {
  BattleDragonController& self = *GetDragon();
  if (GetMap().IsBattleEnded() || self.GetState() != DragonState::Attacking) return;
  if (self.IsStunOrFrozen()) {
    // Slows that add up to a stun leave it its target, and whoever has one looks for none while it walks.
    self.ForgetTargets();
    self.SetState(DragonState::Moving);
    return;
  }
  if (!self.IsCurrentTargetValid(0) && !FindTarget()) return;
  const int step = self.GetAttackStep(deltaMillis);
  if (_startToAttack) UpdateStart(step);
  if (!_isAttacking) return;
  const Fix64 damage = Accumulate(_accumulatedDamage, self.GetDamageOnTarget() * step / 1000);
  if (damage > 0) Burn(damage);
}

bool FlamethrowerBehaviourController::FindTarget() {
  BattleDragonController& self = *GetDragon();
  self.ForgetTargets();
  BattleEntityController* closest = self.FindClosestEnemy(true, true);
  if (closest && closest->Is(EntityKind::Stone) && self.IsSameTeam(*closest)) {
    self.SetStoneTarget(closest);
    self.SetState(DragonState::RangeShootThroughtStone);
    return false;
  }
  if (!closest || !closest->IsAlive() || self.DistanceToXY(*closest) > _flameDistance) {
    self.SetState(DragonState::Moving);
    return false;
  }
  self.SetAttackTarget(closest);
  self.SetMovementTarget(closest);
  return true;
}

void FlamethrowerBehaviourController::UpdateStart(int step) {
  BattleDragonController& self = *GetDragon();
  const int cycle = GetModel()->GetAttackSpeed();
  self.SetMillisSinceLastAttack(self.GetMillisSinceLastAttack() + step);
  if (self.GetMillisSinceLastAttack() >= cycle) {
    self.SetMillisSinceLastAttack(0);
    _isAttacking = true;
    _startToAttack = false;
    OnStartAttack();
  }
  self.SetMillisSinceLastAttackStarted(self.GetMillisSinceLastAttackStarted() + step);
  if (self.GetMillisSinceLastAttackStarted() >= cycle) {
    self.SetMillisSinceLastAttack(cycle - GetModel()->GetFirstAttackSpeed());
    self.SetMillisSinceLastAttackStarted(0);
  }
}

void FlamethrowerBehaviourController::Burn(Fix64 damage) {
  const BattleDragonController& self = *GetDragon();
  const BattleEntityController* target = self.GetAttackTarget();
  const HitInfo hit{damage, GetModel()->GetInstanceID(), target ? target->GetPosition() : Fix64Vector::zero};
  ForEachEnemy(self, self.GetLane()->GetDragons(), [&](BattleDragonController& enemy) {
    if (self.IsTargetValid(&enemy, true) && GetModel()->CanTarget(*enemy.GetModel()) &&
        self.DistanceToXY(enemy) <= _flameDistance) {
      enemy.Hit(hit);
    }
  });
  Blast blast;
  ForEachEnemy(self, self.GetLane()->GetObstacles(), [&](ObstacleController& obstacle) {
    if (self.DistanceTo(obstacle) <= _flameDistance && blast.Harms(obstacle)) obstacle.Hit(hit);
  });
}

// ---- beam ----

ChopperBehaviourController::ChopperBehaviourController(BattleDragonController* dragon, std::string_view name,
                                                       int damageFactor, int timeToIncrease, int maxIncreases)
    : ContinuousAttackBehaviourController(dragon, name),
      _damageMultiplier(damageFactor * 100),
      _timeToIncrease(timeToIncrease),
      _maxIncreases(maxIncreases) {}

void ChopperBehaviourController::ResetIncrease() {
  _currentIncrease = 0;
  _currentTimeToIncrease = _timeToIncrease;
  _accumulatedDamage = 0;
}

void ChopperBehaviourController::DragonStateWillChangeTo(DragonState newState) {
  if (newState == DragonState::Attacking) {
    _isAttacking = true;
    ResetIncrease();
    _dragonTarget = As<BattleDragonController>(GetDragon()->GetAttackTarget());
    OnStartShooting();
  } else if (_isAttacking) {
    _dragonTarget = nullptr;
    _isAttacking = false;
    OnStopShooting();
  }
}

void ChopperBehaviourController::Update(int deltaMillis) {
  BattleDragonController& self = *GetDragon();
  if (GetMap().IsBattleEnded() || self.GetState() != DragonState::Attacking) return;
  if (self.IsStunOrFrozen() || !self.IsCurrentTargetValid(0)) {
    ResetIncrease();
    self.ForgetTargets();
    BattleEntityController* next = self.IsStunOrFrozen() ? nullptr : self.FindClosestEnemy(true, true);
    if (!next) {
      self.SetState(DragonState::Moving);
      return;
    }
    self.SetAttackTarget(next);
    self.SetMovementTarget(next);
  }

  _currentTimeToIncrease -= deltaMillis;
  if (_currentTimeToIncrease < 1) {
    _currentTimeToIncrease = _timeToIncrease;
    if (_currentIncrease < _maxIncreases) ++_currentIncrease;
  }
  const int grown = _currentIncrease * _damageMultiplier;
  const int multiplier = grown < 1 ? 100 : grown;
  const Fix64 damage = Accumulate(_accumulatedDamage, self.GetDamageOnTarget() * multiplier *
                                                          self.GetAttackStep(deltaMillis) / 100 / 1000);
  if (damage <= 0) return;
  BattleEntityController* target = self.GetAttackTarget();
  _dragonTarget = As<BattleDragonController>(target);
  target->Hit({damage, GetModel()->GetInstanceID(), target->GetPosition()});
}

// ---- hydra ----

void HydraDragon::RestartClocks() {
  MillisSinceLastAttackStarted = std::max(std::min(MillisSinceLastAttackStarted, AttackSpeed), 0);
  MillisSinceLastAttack = AttackSpeed + MillisSinceLastAttackStarted - FirstAttackSpeed;
  if (MillisSinceLastAttack > AttackSpeed) MillisSinceLastAttack -= AttackSpeed;
}

HydraBehaviourController::HydraBehaviourController(BattleDragonController* dragon, std::string_view name,
                                                   int amountOfTargets)
    : DragonBehaviourController(dragon, name),
      _hydraDragons(static_cast<std::size_t>(std::max(amountOfTargets, 0)),
                    HydraDragon{dragon->GetMillisSinceLastAttack(), dragon->GetMillisSinceLastAttackStarted(),
                                GetModel()->GetAttackSpeed(), GetModel()->GetFirstAttackSpeed(), nullptr},
                    dragon->GetStorage().GetResource()),
      _enemiesInRange(dragon->GetStorage().GetResource()) {
  AddProperty(BehaviourProperty::Attack);
  dragon->OnIncreaseAttackTimeOffCombat.Add(this, &HydraBehaviourController::OnIncreaseAttackTimeOffCombat);
}

void HydraBehaviourController::DragonStateWillChangeTo(DragonState newState) {
  if (newState == DragonState::Attacking) {
    BattleEntityController* target = GetDragon()->GetAttackTarget();
    for (HydraDragon& head : _hydraDragons) {
      head.RestartClocks();
      head.AttackTarget = std::exchange(target, nullptr);
    }
  } else if (newState == DragonState::Dead && !GetMap().IsBattleEnded()) {
    UnRegisterStateChanges();
    QueueRemoval();
  }
}

void HydraBehaviourController::Update(int deltaMillis) {
  BattleDragonController& self = *GetDragon();
  if (self.IsStunOrFrozen() || self.GetState() != DragonState::Attacking || self.CheckStoneAndChangeState())
    return;
  AttackAnotherHeads();
  if (_enemiesInRange.empty()) {
    self.SetAttackTarget(nullptr);
    self.SetState(DragonState::Moving);
    return;
  }
  const int step = self.GetAttackStep(deltaMillis);
  for (std::size_t i = 0; i < _hydraDragons.size() && i < _enemiesInRange.size(); ++i) {
    _hydraDragons[i].AttackTarget = _enemiesInRange[i];
    UpdateHead(static_cast<int>(i), step);
  }
}

void HydraBehaviourController::AttackAnotherHeads() {
  if (GetDragon()->GetStoneTarget()) return;
  _enemiesInRange.clear();
  for (std::size_t i = 0; i < _hydraDragons.size(); ++i) {
    BattleEntityController* enemy = GetDragon()->FindClosestEnemy(true, true, _enemiesInRange);
    if (!enemy) return;
    _enemiesInRange.push_back(enemy);
  }
}

void HydraBehaviourController::UpdateHead(int index, int step) {
  const BattleDragonController& self = *GetDragon();
  HydraDragon& head = _hydraDragons[static_cast<std::size_t>(index)];
  head.MillisSinceLastAttack += step;
  head.MillisSinceLastAttackStarted += step;
  if (head.MillisSinceLastAttack > head.AttackSpeed) {
    head.MillisSinceLastAttack = 0;
    head.AttackTarget->Hit({self.GetDamage(), GetModel()->GetInstanceID(), self.GetPosition()});
    OnHeadStruck();
  }
  if (head.MillisSinceLastAttackStarted < head.AttackSpeed) return;
  head.MillisSinceLastAttack = head.AttackSpeed - head.FirstAttackSpeed;
  head.MillisSinceLastAttackStarted = 0;
  if (self.IsTargetValid(head.AttackTarget, true)) {
    OnAttackCicleStartIndex(index);
  } else {
    head.AttackTarget = nullptr;
  }
}

void HydraBehaviourController::OnIncreaseAttackTimeOffCombat(int /*deltaMillis*/) {
  if (!GetDragon()->HasJustAttacked()) return;
  for (HydraDragon& head : _hydraDragons) head.RestartClocks();
}

}  // namespace Game::DeterministicBattle::Controller
