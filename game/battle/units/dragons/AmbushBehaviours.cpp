#include "game/battle/units/dragons/AmbushBehaviours.h"

#include "game/battle/sim/MapController.h"
#include "game/battle/units/EnemiesInLane.h"
#include "game/battle/units/dragons/ForcedMovementBehaviours.h"

namespace Game::DeterministicBattle::Controller {

// ---- ninja ----

NinjaBehaviourController::NinjaBehaviourController(BattleDragonController* dragon, std::string_view name)
    : DragonBehaviourController(dragon, name) {
  AddProperty(BehaviourProperty::Movement);
}

void NinjaBehaviourController::DragonStateWillChangeTo(DragonState newState) {
  if (newState != DragonState::Attacking) return;
  UnRegisterStateChanges();
  QueueRemoval();
  // The change restarts the attack clocks; only after that can the first blow be brought forward.
  GetDragon()->OnAttackCicleStart.Add(this, &NinjaBehaviourController::StrikeAtOnce);
}

void NinjaBehaviourController::StrikeAtOnce(bool /*byOwnClock*/) {
  GetDragon()->OnAttackCicleStart.Remove(this, &NinjaBehaviourController::StrikeAtOnce);
  GetDragon()->SetMillisSinceLastAttack(GetModel()->GetAttackSpeed());
}

// ---- reaper ----

ReaperBehaviourController::ReaperBehaviourController(BattleDragonController* dragon, std::string_view name,
                                                     int distance, int time)
    : DragonBehaviourController(dragon, name),
      _distance(distance),
      _time(time),
      _possibleTargets(dragon->GetStorage().GetResource()) {
  dragon->OnDidDamage.Add(this, &ReaperBehaviourController::CheckShouldJump);
}

void ReaperBehaviourController::CheckShouldJump() {
  const BattleEntityController* target = GetDragon()->GetAttackTarget();
  if (_active || (target && target->IsAlive())) return;
  _possibleTargets.clear();
  for (BattleLaneController* lane : GetMap().GetLanes()) {
    ForEachEnemy(*GetDragon(), lane->GetDragons(), [this](BattleDragonController& enemy) {
      if (enemy.IsAlive() && GetModel()->CanTarget(*enemy.GetModel())) _possibleTargets.push_back(&enemy);
    });
  }
  if (_possibleTargets.empty()) return;

  _jumpTimeRemaining = _time;
  _active = true;
  _didJump = false;
  AddProperty(BehaviourProperty::Movement);
  AddProperty(BehaviourProperty::Attack);
  DeterministicRandomController& random = GetMap().GetRandomController();
  const int drawn = random.GetInt(0, static_cast<int>(_possibleTargets.size()));
  GetMap().GetGameEvents().Add("RANDOM - int requested for reaper: {0}, seed: {1}", drawn,
                               random.GetMatchSeed());
  _target = _possibleTargets[static_cast<std::size_t>(drawn)];
}

void ReaperBehaviourController::Update(int deltaMillis) {
  if (!_active) return;
  _jumpTimeRemaining -= deltaMillis;
  if (_jumpTimeRemaining < _time / 2 && !_didJump) Jump();
  if (_jumpTimeRemaining > 0) return;
  _active = false;
  RemoveProperty(BehaviourProperty::Movement);
  RemoveProperty(BehaviourProperty::Attack);
}

void ReaperBehaviourController::Jump() {
  _didJump = true;
  // In front of its victim as it stands now, dead or alive.
  Fix64Vector place = _target->GetPosition();
  place.x += GetDragon()->GetTeamModel()->IsLeftsidePlayer() ? -_distance : _distance;
  GetModel()->SetPosition(place);
  GetDragon()->GetLane()->MoveDragonToLane(GetDragon(), _target->GetLane()->GetID());
}

// ---- boxer ----

PushBackBehaviourController::PushBackBehaviourController(BattleDragonController* dragon,
                                                         std::string_view name, Fix64 distancePushed,
                                                         int pushTime)
    : DragonBehaviourController(dragon, name), _distancePushed(distancePushed), _pushTime(pushTime) {
  dragon->OnDoDamage.Add(this, &PushBackBehaviourController::PunchEnemy);
}

void PushBackBehaviourController::PunchEnemy() {
  auto* victim = As<BattleDragonController>(GetDragon()->GetAttackTarget());
  if (!victim) return;
  GetMap().Announce(
      Attach<JumpBackBehaviourController>(victim, GetBehaviourName(), _pushTime, _distancePushed));
}

}  // namespace Game::DeterministicBattle::Controller
