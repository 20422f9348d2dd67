/*
 * Holds the spells that work through an area. Each pairs a behaviour, which waits for deployment
 * and then for a delay, with an obstacle that it puts into the lane of the spell. From then on the
 * area's own Update puts effects on dragons, towers or the castle and counts down the duration,
 * which is stored in the behaviour and not in the area. Once the time is used up the area is dead,
 * and the behaviour kills the spell. Start has to come before the area's first Update, because it
 * hands over the duration.
 */
#include "game/battle/units/spells/SpellAreas.h"

#include "game/battle/units/LaneObstacles.h"
#include "game/battle/units/dragons/DragonEffects.h"
#include "game/battle/units/dragons/HinderingBehaviours.h"
#include "game/battle/units/spells/SpellLanes.h"
#include "game/battle/units/spells/TornadoBehaviourController.h"
#include "game/battle/units/towers/DefenseController.h"
#include "game/battle/units/towers/DefenseEffects.h"

namespace Game::DeterministicBattle::Controller {

// ---- every spell ----

AreaSpellBehaviourController::AreaSpellBehaviourController(BattleSpellController* spell,
                                                           std::string_view name, const SpellArea& area)
    : SpellBehaviourController(spell, name), _currentDelayTime(area.Delay) {
  AddProperty(BehaviourProperty::Attack);
  AddProperty(BehaviourProperty::DoDamage);
  GetModel()->SetRange(area.Range);
  GetModel()->SetPosition(GetModel()->GetTargetPosition());
  spell->OnDoDamage.Add(this, &AreaSpellBehaviourController::DoDamage);
}

// The delay runs from the step of deployment on. With a delay of 250 and steps of 100 it goes to
// 150, 50 and -50, and the area starts in the third step; with a delay of 0 it starts in the
// first.
void AreaSpellBehaviourController::Update(int deltaMillis) {
  if (!_isDeployed) return;
  if (_hasStarted) {
    if (!_area->IsAlive()) GetSpell()->Kill();
    return;
  }
  _currentDelayTime -= deltaMillis;
  if (_currentDelayTime >= 1) return;
  _hasStarted = true;
  // Start comes before the area enters the lane, as the area's Update counts down the duration
  // that Start sets.
  _area->Start();
  GetModel()->GetLane()->AddObstacle(_area);
  // Again: only now there is something to see.
  Announce();
}

// ---- every area ----

SpellAreaController::SpellAreaController(MapController& map, AreaSpellBehaviourController* behaviour,
                                         const SpellArea& area)
    : ObstacleController(map),
      _range(area.Range),
      _behaviourController(behaviour),
      _duration(area.Duration),
      _verticalTilesAffected(CountSpellTiles(area.RangeY)) {
  // The area takes over side and place from the spell's model, so the behaviour must have moved
  // and set up that model before it makes the area.
  GetModel()->SetTeam(GetSpellModel().GetTeam());
  GetModel()->SetPosition(GetSpellModel().GetTargetPosition());
}

// Until now the full duration has waited in the area, so the delay takes nothing from it.
void SpellAreaController::Start() {
  _behaviourController->SetDuration(_duration);
}

const BattleSpellModel& SpellAreaController::GetSpellModel() const {
  return *_behaviourController->GetModel();
}
std::string_view SpellAreaController::GetBehaviourName() const {
  return _behaviourController->GetBehaviourName();
}
int SpellAreaController::GetRemaining() const {
  return _behaviourController->GetDuration();
}

// A duration of 250 with steps of 100 leaves 150, 50 and -50, so the area dies in the third step.
// Where an Update calls this matters: rage and venom call it first and use the last step to let
// their dragons go, while the others act first and so still see the time before the step.
bool SpellAreaController::CountDown(int deltaMillis) {
  _behaviourController->SetDuration(GetRemaining() - deltaMillis);
  _isAlive = GetRemaining() >= 1;
  return _isAlive;
}

// The action has to check the range itself, since some areas include their edge and others don't.
// The body stands in this source file, so areas defined elsewhere couldn't use it.
template <class Action>
void SpellAreaController::ForEachDragon(bool ofOwnSide, Action action) {
  for (BattleLaneController* lane : GetSpellLanes(*GetLane(), _verticalTilesAffected)) {
    const auto& dragons = lane->GetDragons();
    for (std::size_t i = 0; i < dragons.size(); ++i) {
      BattleDragonController* dragon = dragons[i];
      if (dragon->IsAlive() && IsSameTeam(*dragon) == ofOwnSide &&
          GetSpellModel().CanTarget(*dragon->GetModel())) {
        action(dragon);
      }
    }
  }
}

namespace {

template <class Records>
bool IsRecorded(const Records& records, const BattleDragonController* dragon) {
  return std::any_of(records.begin(), records.end(),
                     [dragon](const auto& record) { return record.Dragon == dragon; });
}

// Told by the strength of the slowdown and not by a certain behaviour, so whatever slows the
// attack this far counts as a stun.
bool IsStunned(const BattleDragonController& dragon) {
  return dragon.GetModel()->GetAttackSpeedSlowFactor() >= kStunFactor;
}

}  // namespace

// ---- rage ----

RageObstacleController::RageObstacleController(MapController& map, AreaSpellBehaviourController* behaviour,
                                               const SpellArea& area, int speedMP, int attackSpeedMP,
                                               int exitTime)
    : SpellAreaController(map, behaviour, area),
      _speedMP(speedMP),
      _attackSpeedMP(attackSpeedMP),
      _exitTime(exitTime),
      _dragonsAffected(map.GetStorage().GetResource()) {}

// The last step only releases dragons. Before that, dragons are looked for in every step, as they
// come and go, while the castle is done once: exchange returns false the first time and true from
// then on.
void RageObstacleController::Update(int deltaMillis) {
  if (!CountDown(deltaMillis)) {
    ApplyExitTime(false);
  } else if (!GetSpellModel().IsTargetingCastle()) {
    ApplyRageOnUnits();
  } else if (!std::exchange(_hasEnragedCastle, true)) {
    ApplyRageOnCastle();
  }
}

void RageObstacleController::ApplyRageOnCastle() {
  for (DefenseController* defense : GetMap().GetTeam(*GetTeamModel())->GetDefenses()) {
    // A castle's list can hold empty places.
    if (!defense) continue;
    // The time left is that after this step's countdown, so the towers' rage is made to end with
    // the area.
    Attach<RageAttackDefenseBehaviourController>(defense, GetBehaviourName(), _speedMP, GetRemaining());
  }
}

void RageObstacleController::ApplyRageOnUnits() {
  ForEachDragon(true, [this](BattleDragonController* dragon) {
    // A stunned dragon is passed over without a record, so a later step can still enrage it when
    // the stun is over. The record keeps a dragon that stays inside from being enraged again in
    // every step.
    if (DistanceTo(*dragon) > _range || IsStunned(*dragon) || IsRecorded(_dragonsAffected, dragon)) return;
    // Long enough for a dragon that stays to the end: with 2000 left and an exit time of 500 it
    // gets 2500. If it leaves earlier, ApplyExitTime cuts that to 500.
    const int time = _exitTime + GetRemaining();
    auto* movement =
        Attach<RageMovementBehaviourController>(dragon, GetBehaviourName(), _speedMP, time, true);
    auto* attack = Attach<RageAttackBehaviourController>(dragon, GetBehaviourName(), _attackSpeedMP, time);
    _dragonsAffected.push_back({dragon, movement, attack});
  });
  ApplyExitTime(true);
}

// Shortens the rage of released dragons to the exit time and forgets them, so that one that comes
// back is enraged anew. With `checkDistance` only those beyond the range are released; without it,
// at the end of the area, the living ones are released wherever they stand.
void RageObstacleController::ApplyExitTime(bool checkDistance) {
  std::erase_if(_dragonsAffected, [this, checkDistance](const DragonRageBehaviour& rage) {
    const bool isReleased = (!checkDistance && rage.Dragon->IsAlive()) || DistanceTo(*rage.Dragon) > _range;
    // A stunned dragon keeps its record and its times. During the area's life the next step tries
    // again; at the end its effects run on with the time they were given.
    if (!isReleased || IsStunned(*rage.Dragon)) return false;
    rage.RageMovement->SetTimeRemaining(_exitTime);
    rage.RageAttack->SetTimeRemaining(_exitTime);
    return true;
  });
}

// ---- venom ----

VenomObstacleController::VenomObstacleController(MapController& map, AreaSpellBehaviourController* behaviour,
                                                 const SpellArea& area, Fix64 damage, int timeBetweenDamage,
                                                 int exitTime)
    : SpellAreaController(map, behaviour, area),
      _damage(damage),
      _timeBetweenDamage(timeBetweenDamage),
      _exitTime(exitTime),
      _dragonsAffected(map.GetStorage().GetResource()) {}

// On the board, enemies are looked for in every step. Against a castle the poison is set up once,
// either on a tower or, if there is none, as damage that the last line deals from this very step
// on.
void VenomObstacleController::Update(int deltaMillis) {
  if (!CountDown(deltaMillis)) {
    ApplyExitTime(false);
    return;
  }
  if (!GetSpellModel().IsTargetingCastle()) {
    ApplyVenomVsUnits();
  } else if (!std::exchange(_hasPoisonedCastle, true)) {
    ApplyVenomVsCastle();
  }
  if (_updateCastleDamageWithNoDefense) UpdateCastleDamage(deltaMillis);
}

void VenomObstacleController::ApplyVenomVsCastle() {
  TeamController* enemy = GetMap().GetEnemyOf(*GetTeamModel());
  for (DefenseController* defense : enemy->GetDefenses()) {
    if (!defense) continue;
    // One of them carries the poison for the whole castle.
    Attach<PoisonDefenseBehaviourController>(defense, GetBehaviourName(), enemy, _timeBetweenDamage,
                                             GetRemaining(), _damage);
    return;
  }
  // Reached only if the loop found no tower.
  _updateCastleDamageWithNoDefense = true;
}

// The timer starts at 0, so the first hit comes at once. With 1000 between hits and steps of 300
// the timer then goes to 700, 400, 100 and -200, and the next hit comes after four steps; the 200
// too many aren't carried over.
void VenomObstacleController::UpdateCastleDamage(int deltaMillis) {
  _currentTimeToDamage -= deltaMillis;
  if (_currentTimeToDamage > 0) return;
  _currentTimeToDamage = _timeBetweenDamage;
  GetMap().GetEnemyOf(*GetTeamModel())->Hit({_damage, -1, Fix64Vector::zero});
}

void VenomObstacleController::ApplyVenomVsUnits() {
  ForEachDragon(false, [this](BattleDragonController* dragon) {
    if (DistanceTo(*dragon) > _range || IsRecorded(_dragonsAffected, dragon)) return;
    // Unlike rage, the poison gets just the time left of the area. The exit time comes in when
    // ApplyExitTime lets the dragon go.
    auto* poison = Attach<PoisonBehaviourController>(dragon, GetBehaviourName(), _timeBetweenDamage,
                                                     GetRemaining(), _damage);
    _dragonsAffected.push_back({dragon, poison});
  });
  ApplyExitTime(true);
}

// With `checkDistance` a dragon within the range keeps its record, the edge included: at a range
// of 300 one at 300 stays and one at 301 goes. Without it the living are let go at any distance,
// and a dead one stays recorded if it lies within the range. Forgetting a dragon allows it to be
// poisoned again when it returns.
void VenomObstacleController::ApplyExitTime(bool checkDistance) {
  std::erase_if(_dragonsAffected, [this, checkDistance](const DragonPoisonBehaviour& record) {
    const bool mayStay = checkDistance || !record.Dragon->IsAlive();
    if (mayStay && DistanceTo(*record.Dragon) <= _range) return false;
    record.Poison->SetTimeRemaining(_exitTime);
    return true;
  });
}

// ---- tornado ----

TornadoObstacleController::TornadoObstacleController(MapController& map,
                                                     AreaSpellBehaviourController* behaviour,
                                                     const SpellArea& area, Fix64 damage,
                                                     int timeBetweenDamage, Fix64 pushBackSpeed,
                                                     Fix64 pushBackAcceleration)
    : SpellAreaController(map, behaviour, area),
      _damage(damage),
      _timeBetweenDamage(timeBetweenDamage),
      _pushBackSpeed(pushBackSpeed),
      _pushBackAcceleration(pushBackAcceleration) {}

// Builds the pull afresh in each step, so that its duration shrinks along with the area. This
// happens before the countdown, so the pull still includes the current step.
void TornadoObstacleController::Update(int deltaMillis) {
  const TornadoPull pull{.TornadoPosition = GetPosition(),
                         .Duration = GetRemaining(),
                         .TimeBetweenDamage = _timeBetweenDamage,
                         .Damage = _damage,
                         .AccelerationSpeed = _pushBackAcceleration};
  ForEachDragon(false, [&](BattleDragonController* dragon) {
    if (DistanceTo(*dragon) >= _range) return;
    // A dragon carries one tornado behaviour at a time. If it is already pulled, even by another
    // tornado, that behaviour is turned to this one, so among overlapping tornadoes the last to
    // update wins. The push back speed is given only with a new behaviour.
    if (auto* running = dragon->GetModel()->FindBehaviour<TornadoBehaviourController>()) {
      running->Redirect(pull);
    } else {
      Attach<TornadoBehaviourController>(dragon, GetBehaviourName(), pull, _pushBackSpeed);
    }
  });
  CountDown(deltaMillis);
}

// ---- zap ----

namespace {

/// On the board the zap strikes at once, but can be seen for that long.
constexpr int kZapDuration = 500;

// Works on its own copy, so the caller's duration stays as it was.
SpellArea MakeZapArea(SpellArea area, const AreaSpellBehaviourController& behaviour) {
  if (!behaviour.GetModel()->IsTargetingCastle()) area.Duration = kZapDuration;
  return area;
}

}  // namespace

// The base gets the changed area, but the stun time is taken from the original one. A duration of
// 1500 thus gives a stun of 1500 and an area that lasts 500 on the board; on a castle both last
// 1500.
ZapObstacleController::ZapObstacleController(MapController& map, AreaSpellBehaviourController* behaviour,
                                             const SpellArea& area, Fix64 damage)
    : SpellAreaController(map, behaviour, MakeZapArea(area, *behaviour)),
      _stunTime(area.Duration),
      _damage(damage) {}

// The strike falls in the first step. The steps after it merely run down the time for which the
// area, and with it the spell, remains.
void ZapObstacleController::Update(int deltaMillis) {
  if (!std::exchange(_zapApplied, true)) {
    if (GetSpellModel().IsTargetingCastle()) {
      ApplyZapOnCastle();
    } else {
      ApplyZapOnUnits();
    }
  }
  CountDown(deltaMillis);
}

void ZapObstacleController::ApplyZapOnCastle() {
  TeamController* enemy = GetMap().GetEnemyOf(*GetTeamModel());
  // Each tower is stunned, but the castle takes a single hit, however many towers it has and even
  // if it has none.
  for (DefenseController* defense : enemy->GetDefenses()) {
    if (defense) Attach<StunDefenseBehaviourController>(defense, GetBehaviourName(), _stunTime);
  }
  enemy->Hit({_damage, -1, Fix64Vector::zero});
}

void ZapObstacleController::ApplyZapOnUnits() {
  ForEachDragon(false, [this](BattleDragonController* dragon) {
    // Here the edge of the range is outside, other than for rage and venom.
    if (DistanceTo(*dragon) >= _range) return;
    Attach<StunBehaviourController>(dragon, GetBehaviourName(), _stunTime, true);
    dragon->Hit({_damage, -1, Fix64Vector::zero});
  });
}

// ---- rejuvenation ----

RejuvenationObstacleController::RejuvenationObstacleController(MapController& map,
                                                               AreaSpellBehaviourController* behaviour,
                                                               const SpellArea& area, int distance,
                                                               int healAmount)
    : SpellAreaController(map, behaviour, area), _distance(distance), _healAmount(healAmount) {
  // It covers the whole lane, and has no place in it.
  GetModel()->SetPosition(Fix64Vector::zero);
}

// The effect goes out before the first countdown, so dragons and stones get the full duration.
// Dragons that enter the lane later get nothing.
void RejuvenationObstacleController::Update(int deltaMillis) {
  if (!std::exchange(_rejuvenationApplied, true)) ApplyRejuvenation();
  CountDown(deltaMillis);
}

// Goes through the lane itself and not through ForEachDragon, because that takes one side only and
// may cover several lanes. Distance isn't checked either, which is why the area can do without a
// place.
void RejuvenationObstacleController::ApplyRejuvenation() {
  const auto& dragons = GetLane()->GetDragons();
  for (std::size_t i = 0; i < dragons.size(); ++i) {
    if (!GetSpellModel().CanTarget(*dragons[i]->GetModel())) continue;
    Attach<RejuvenationBehaviourController>(dragons[i], GetBehaviourName(), _distance, GetRemaining(),
                                            _healAmount);
  }
  // Stones are healed for the same time and amount as the dragons, but whether the spell can
  // target them isn't asked. Other obstacles, such as the areas of spells, are passed over.
  for (ObstacleController* obstacle : GetLane()->GetObstacles()) {
    if (auto* stone = As<StoneController>(obstacle)) stone->HealOverTIme(GetRemaining(), _healAmount);
  }
}

}  // namespace Game::DeterministicBattle::Controller
