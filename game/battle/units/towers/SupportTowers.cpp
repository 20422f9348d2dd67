#include "game/battle/units/towers/SupportTowers.h"

#include "game/battle/sim/MapController.h"

namespace Game::DeterministicBattle::Controller {

// ---- shield ----

ShieldDefenseController::ShieldDefenseController(MapController& map, DefenseModel* model,
                                                 TeamController* team, Fix64 armourHealth,
                                                 int healCooldownTime, Fix64 healAmount,
                                                 int delayBetweenHeals)
    : DefenseController(map, model, team),
      _armourHealth(armourHealth),
      _healCooldownTime(healCooldownTime),
      _healAmount(healAmount),
      _delayBetweenHeals(delayBetweenHeals) {}

bool ShieldDefenseController::HasArmour() const {
  return _team->GetModel()->GetArmourCurrentHealth() > 0;
}

void ShieldDefenseController::SetArmour(Fix64 health) {
  _team->GetModel()->SetArmourCurrentHealth(health);
  _team->SetIsInvulnerable(HasArmour());
}

void ShieldDefenseController::ActiveDefense() {
  _team->GetModel()->SetArmourMaxHealth(_armourHealth);
  _team->OnHit.Add(this, &ShieldDefenseController::OnCastleHit);
  SetArmour(_armourHealth);
}

void ShieldDefenseController::OnCastleHit(const HitInfo& info) {
  RestartRecharge();
  if (HasArmour()) SetArmour(_team->GetModel()->GetArmourCurrentHealth() - info.Damage);
}

void ShieldDefenseController::RestartRecharge() {
  _millisSinceLastHit = 0;
  // The first recharge comes with the end of the cooldown.
  _millisHealing = _delayBetweenHeals;
}

void ShieldDefenseController::Update(int deltaMillis) {
  if (!UpdateDeployment(deltaMillis)) return;
  const TeamModel& castle = *_team->GetModel();
  if (IsStunned() || castle.GetArmourCurrentHealth() >= castle.GetArmourMaxHealth()) {
    RestartRecharge();
    return;
  }
  const int step = GetAttackStep(deltaMillis);
  _millisSinceLastHit += step;
  if (_millisSinceLastHit <= _healCooldownTime) return;
  _millisHealing += step;
  if (_millisHealing <= _delayBetweenHeals) return;
  _millisHealing = 0;
  SetArmour(Fix64Math::Min(castle.GetArmourCurrentHealth() + _healAmount, castle.GetArmourMaxHealth()));
}

// ---- worker ----

WorkerDefenseController::WorkerDefenseController(MapController& map, DefenseModel* model,
                                                 TeamController* team, int cooldown, Fix64 healAmount,
                                                 bool workerFullHealth)
    : DefenseController(map, model, team), _healAmount(healAmount), _workerFullHealth(workerFullHealth) {
  model->SetAttackSpeed(cooldown);
  _millisSinceLastAttack = cooldown;
}

void WorkerDefenseController::Update(int deltaMillis) {
  if (!UpdateDeployment(deltaMillis)) return;
  const Engine::Event<> start = std::exchange(OnStart, {});
  start();
  if (IsStunned()) {
    _attacking = false;
    return;
  }
  const int cooldown = GetModel()->GetAttackSpeed();
  _currentAttackSpeed = GetSlowedAttackSpeed(cooldown);
  _millisSinceLastAttack += GetAttackStep(deltaMillis);
  if (_millisSinceLastAttack < cooldown) return;
  _millisSinceLastAttack = 0;
  const Fix64 repair = GetRepair();
  if (repair <= 0) return;
  _team->Heal(MakeHit(repair));
  OnHeal(repair);
}

Fix64 WorkerDefenseController::GetRepair() const {
  if (_workerFullHealth) return _healAmount;
  const Fix64 health = _team->GetModel()->GetCurrentHealth();
  const Fix64 first = _team->GetFirstHealth();
  const Fix64 second = _team->GetSecondHealth();
  // One point less than a stage holds. A damaged castle is repaired in whole points.
  if (health > first + second) {
    return Fix64Math::Min(_team->GetModel()->GetMaxHealth() - health - 1, _healAmount);
  }
  const Fix64 stage = health > first ? first + second : first;
  return std::min(int(stage - health - 1), int(_healAmount));
}

// ---- spawner ----

SpawnerDefenseController::SpawnerDefenseController(MapController& map, DefenseModel* model,
                                                   TeamController* team, int firstLaneIdx, int spawnMillis,
                                                   const Summons& summons)
    : DefenseController(map, model, team),
      _summons(summons),
      _lastLaneIdx(firstLaneIdx),
      _minionSpawnPosition(map.GetStorage().GetResource()) {
  model->SetAttackSpeed(spawnMillis);
  _millisSinceLastAttack = spawnMillis;
}

void SpawnerDefenseController::Update(int deltaMillis) {
  if (!UpdateDeployment(deltaMillis)) return;
  if (IsStunned()) {
    _attacking = false;
    return;
  }
  const int interval = GetModel()->GetAttackSpeed();
  _currentAttackSpeed = GetSlowedAttackSpeed(interval);
  _millisSinceLastAttack += GetAttackStep(deltaMillis);
  // Without an interval it would release dragons in each step.
  if (interval <= 0 || _millisSinceLastAttack < interval) return;
  _millisSinceLastAttack = 0;
  SpawnDragons();
}

void SpawnerDefenseController::SpawnDragons() {
  const TeamModel& side = *GetTeamModel();
  const int laneId = _lastLaneIdx;
  _lastLaneIdx = (laneId == 0 ? MapController::kNumLanes : laneId) - 1;
  _summons.Release(GetMap(), side, laneId, side.IsLeftsidePlayer() ? 0 : BattleLaneController::kLength,
                   _minionSpawnPosition);
  OnSpawnEnds(_minionSpawnPosition);
}

}  // namespace Game::DeterministicBattle::Controller
