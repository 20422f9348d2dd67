/*
 * Runs a spell that throws up one strong enemy after another. At deployment the spell's behaviour
 * puts all its spikes into the lane at once, each with a longer delay than the last. A spike whose
 * delay is over asks the behaviour for an enemy, throws and stuns it, and hits it when the throw
 * ends. The behaviour keeps the list of enemies already picked, which all its spikes share, slows
 * the enemies in reach while a spike lives, and kills the spell when none is left.
 */
#include "game/battle/units/spells/EarthSpikes.h"

#include "game/battle/sim/MapController.h"
#include "game/battle/units/dragons/ForcedMovementBehaviours.h"
#include "game/battle/units/dragons/HinderingBehaviours.h"

namespace Game::DeterministicBattle::Controller {

namespace {
/// Before the first spike.
constexpr int kFirstDelay = 500;
constexpr int kThrowHeight = 100;
}  // namespace

// ---- spike ----

EarthSpikesController::EarthSpikesController(MapController& map,
                                             EarthSpikesSpellBehaviourController* behaviour, int delayTime)
    : ObstacleController(map), _behaviourController(behaviour), _currentDelayTime(delayTime + kFirstDelay) {
  GetModel()->SetTeam(behaviour->GetModel()->GetTeam());
}

// One timer serves two phases. With steps of 100, a spike of delay 0 starts at 500 and explodes in
// its fifth step. If the throw takes 300 up and 300 down, the timer is then set to 600, drops to
// 500 in that same step, and the hit falls five steps later.
void EarthSpikesController::Update(int deltaMillis) {
  if (_hasDelay) {
    _currentDelayTime -= deltaMillis;
    if (_currentDelayTime > 0) return;
    _hasDelay = false;
    Explode();
  }
  // Explode found nobody, and the spike is already dead.
  if (!_currentEnemy) return;
  // The step of the throw counts already.
  _currentDelayTime -= deltaMillis;
  if (_currentDelayTime > 0) return;
  _currentEnemy->Hit({_behaviourController->GetSpikes().Damage, -1, Fix64Vector::zero});
  _isAlive = false;
}

// The enemy is chosen now and not when the spike is made, so the health that counts is that of
// this moment.
void EarthSpikesController::Explode() {
  _currentEnemy = _behaviourController->PickEnemy();
  if (!_currentEnemy) {
    _isAlive = false;
    return;
  }
  const auto& spikes = _behaviourController->GetSpikes();
  const std::string_view name = _behaviourController->GetBehaviourName();
  // Must be set before the effects, as the stun lasts exactly this long: the enemy can't act from
  // the throw until it is down again.
  _currentDelayTime = spikes.AnimationTimeUp + spikes.AnimationTimeDown;
  GetMap().Announce(Attach<JumpUpBehaviourController>(_currentEnemy, name, spikes.AnimationTimeUp,
                                                      spikes.AnimationTimeDown, kThrowHeight));
  GetMap().Announce(Attach<StunBehaviourController>(_currentEnemy, name, _currentDelayTime, false));
  GetMap().Announce(this);
}

// ---- spell ----

EarthSpikesSpellBehaviourController::EarthSpikesSpellBehaviourController(BattleSpellController* spell,
                                                                         std::string_view name,
                                                                         const Spikes& spikes)
    : SpellBehaviourController(spell, name),
      _spikes(spikes),
      _enemiesAttacked(spell->GetStorage().GetResource()),
      _earthSpikesController(spell->GetStorage().GetResource()) {
  AddProperty(BehaviourProperty::Attack);
  AddProperty(BehaviourProperty::DoDamage);
  GetModel()->SetRange(spikes.Range);
  // ForEachEnemy measures distances from the spell, so the spell has to stand at its aim.
  GetModel()->SetPosition(GetModel()->GetTargetPosition());
  spell->OnDoDamage.Add(this, &EarthSpikesSpellBehaviourController::DoDamage);
}

void EarthSpikesSpellBehaviourController::DoDamage() {
  // With a DelayTime of 200 and three spikes, the delays passed are 0, 200 and 400, and the spikes
  // go off after 500, 700 and 900, as each adds the first delay itself.
  for (int i = 0; i < _spikes.Amount; ++i) {
    auto* spike = GetMap().Make<EarthSpikesController>(this, i * _spikes.DelayTime);
    GetModel()->GetLane()->AddObstacle(spike);
    _earthSpikesController.push_back(spike);
  }
}

template <class Action>
void EarthSpikesSpellBehaviourController::ForEachEnemy(Action action) {
  for (BattleLaneController* lane : GetMap().GetLanes()) {
    const auto& dragons = lane->GetDragons();
    for (std::size_t i = 0; i < dragons.size(); ++i) {
      BattleDragonController* dragon = dragons[i];
      // The distance must be below the range: an enemy exactly at its edge is out of reach.
      if (dragon->IsAlive() && !GetSpell()->IsSameTeam(*dragon) &&
          GetModel()->CanTarget(*dragon->GetModel()) && GetSpell()->DistanceTo(*dragon) < _spikes.Range) {
        action(dragon);
      }
    }
  }
}

// Picking also records the enemy, so a spike must call this once and keep the result. With healths
// of 300, 500 and 500, the first call returns the first of the two with 500, since an equal health
// doesn't replace the best so far; the next call returns the other, and the third the one with
// 300.
BattleDragonController* EarthSpikesSpellBehaviourController::PickEnemy() {
  BattleDragonController* strongest = nullptr;
  Fix64 bestHealth;
  ForEachEnemy([&](BattleDragonController* dragon) {
    const Fix64 health = dragon->GetModel()->GetCurrentHealth();
    if (health <= bestHealth ||
        std::find(_enemiesAttacked.begin(), _enemiesAttacked.end(), dragon) != _enemiesAttacked.end()) {
      return;
    }
    strongest = dragon;
    bestHealth = health;
  });
  if (strongest) _enemiesAttacked.push_back(strongest);
  return strongest;
}

void EarthSpikesSpellBehaviourController::Update(int /*deltaMillis*/) {
  // Before deployment there are no spikes. Without this check none_of would be true for the empty
  // list and kill the spell while it still deploys.
  if (_earthSpikesController.empty()) return;
  if (std::none_of(_earthSpikesController.begin(), _earthSpikesController.end(),
                   [](const EarthSpikesController* spike) { return spike->IsAlive(); })) {
    GetSpell()->Kill();
    return;
  }
  // The span from the first spike to the last, and not what is left of it: five spikes 200 apart
  // give 800 in every step. As the slow is attached anew in each step, enemies that walk in later
  // get it too.
  const int effectDuration = _spikes.DelayTime * (_spikes.Amount - 1);
  ForEachEnemy([&](BattleDragonController* dragon) {
    Attach<SlowMovementBehaviourController>(dragon, GetBehaviourName(), effectDuration, _spikes.SlowFactor,
                                            false);
  });
}

}  // namespace Game::DeterministicBattle::Controller
