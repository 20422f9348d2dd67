/*
 * Builds towers on the deployment, stun and clock steps of the plain tower, but lets them work
 * over time. Damage and healing are rates for a second: each step takes its share of the rate and
 * passes it through Accumulate with a field that lives on between steps, and nothing is dealt
 * while the result is not above 0. For the healer and the inferno the attack speed is a wait
 * before the effect sets in, for the cauldron and the mana tower it is the time between two
 * effects, and the machine gun works without a wait.
 */
#include "game/battle/units/towers/EffectTowers.h"

#include "game/battle/sim/InsertionSort.h"
#include "game/battle/sim/MapController.h"
#include "game/battle/units/Accumulator.h"

namespace Game::DeterministicBattle::Controller {

// ---- cauldron ----

namespace {
/// The first pour comes that soon after the tower is deployed.
constexpr int kFirstPourDelay = 200;
}  // namespace

CauldronDefenseController::CauldronDefenseController(MapController& map, DefenseModel* model,
                                                     TeamController* team, int duration, int time,
                                                     int delayToApplyDamage)
    : DefenseController(map, model, team), _duration(duration), _cooldown(delayToApplyDamage) {
  model->SetAttackSpeed(time);
  model->SetFirstAttackSpeed(time);
  // The wait is nearly over from the start: with a time of 5000 the clock begins at 4800, and it
  // does not move before the tower is deployed.
  _millisSinceLastAttack = time - kFirstPourDelay;
}

void CauldronDefenseController::Update(int deltaMillis) {
  if (!UpdateDeployment(deltaMillis)) return;
  // A stun does not end a pour: _isPouring and the pour's own clocks stay as they are, and the
  // pour goes on afterwards.
  if (IsStunned()) {
    _target = nullptr;
    _attacking = false;
    return;
  }
  _currentAttackSpeed = GetSlowedAttackSpeed(GetModel()->GetAttackSpeed());
  const int step = GetAttackStep(deltaMillis);
  _millisSinceLastAttack += step;
  // The clock stays full while nobody is in range, so a pour starts as soon as an enemy comes.
  // NotifyStartAttack does nothing here and so leaves the clock alone. OnDoDamage is raised once
  // for each pour.
  if (_millisSinceLastAttack >= GetModel()->GetAttackSpeed()) {
    FindTarget();
    if (_target && !std::exchange(_isPouring, true)) OnDoDamage();
  }
  if (_isPouring) UpdatePour(deltaMillis, step);
}

void CauldronDefenseController::UpdatePour(int deltaMillis, int step) {
  _currentCooldown += deltaMillis;
  // Delay and duration run in plain time; only the damage follows slow and rage. A delay of 300, a
  // duration of 1000 and steps of 100 give damage in steps 3 to 12 of the pour.
  if (_currentCooldown < _cooldown) return;
  _currentDuration += deltaMillis;
  if (_currentDuration >= _duration) EndPour();
  // The last step still counts.
  const Fix64 damage = Accumulate(_accumulatedDamage, GetDamage() * step / 1000);
  if (damage <= 0) return;
  for (BattleLaneController* lane : GetMap().GetLanes()) {
    const auto& dragons = lane->GetDragons();
    // By index, with the size read anew, because a hit that adds dragons to the lane could leave
    // the iterators of a range loop dangling.
    for (std::size_t i = 0; i < dragons.size(); ++i) {
      if (CheckTarget(*dragons[i])) dragons[i]->Hit(MakeHit(damage));
    }
  }
}

void CauldronDefenseController::EndPour() {
  _isPouring = false;
  _target = nullptr;
  _millisSinceLastAttack = 0;
  _accumulatedDamage = 0;
  _currentDuration = 0;
  _currentCooldown = 0;
}

bool CauldronDefenseController::CheckTarget(const BattleDragonController& other) const {
  return other.IsAlive() && !IsSameTeam(other) && other.IsTargetable() && CanTarget(*other.GetModel()) &&
         IsInRange(other, GetModel()->GetMaxRange());
}

// ---- healer ----

HealerDefenseController::HealerDefenseController(MapController& map, DefenseModel* model,
                                                 TeamController* team, int numDragonsAffected,
                                                 Fix64 healAmount)
    : DefenseController(map, model, team),
      _numDragonsAffected(numDragonsAffected),
      _healAmount(healAmount),
      _dragonsInRange(map.GetStorage().GetResource()) {}

void HealerDefenseController::Update(int deltaMillis) {
  if (!UpdateDeployment(deltaMillis)) return;
  if (!IsStunned()) {
    FindTarget();
    if (!_dragonsInRange.empty()) {
      UpdateAttack(deltaMillis);
      return;
    }
  }
  ResetTarget();
}

void HealerDefenseController::ResetTarget() {
  // After a stun or a step with nobody to heal, the full attack speed must pass again before
  // healing resumes.
  _millisSinceLastAttack = 0;
  _accumulatedHealAmount = 0;
  OnStopAttack();
}

bool HealerDefenseController::NeedsHeal(const BattleDragonController& dragon) const {
  const BattleDragonModel& model = *dragon.GetModel();
  return dragon.IsAlive() && model.GetCurrentHealth() < model.GetMaxHealth() && IsSameTeam(dragon) &&
         dragon.IsTargetable() && CanTarget(model) && IsInRange(dragon, GetModel()->GetMaxRange());
}

void HealerDefenseController::FindTarget() {
  _dragonsInRange.clear();
  for (BattleLaneController* lane : GetMap().GetLanes()) {
    for (BattleDragonController* dragon : lane->GetDragons()) {
      if (NeedsHeal(*dragon)) _dragonsInRange.push_back(dragon);
    }
  }
  // A negative number has to become 0 before the cast, which would turn it into a huge limit.
  const auto limit = static_cast<std::size_t>(std::max(_numDragonsAffected, 0));
  if (_dragonsInRange.size() <= limit) return;
  // CompareDistance gives -1 both ways round for two different places equally far away, which
  // breaks the ordering that std::sort demands.
  ListExtensions::InsertionSort(_dragonsInRange, [this](const auto* dragon1, const auto* dragon2) {
    return CompareDistance(*dragon1, *dragon2);
  });
  _dragonsInRange.resize(limit);
}

void HealerDefenseController::UpdateAttack(int deltaMillis) {
  if (GetMap().IsBattleEnded()) return;
  const int step = GetAttackStep(deltaMillis);
  _millisSinceLastAttack += step;
  // Delays only the first heal: the clock is not set back, so afterwards the tower heals step by
  // step. An amount of 200 in a second makes 10 in a step of 50 ms.
  if (_millisSinceLastAttack < GetModel()->GetAttackSpeed()) return;
  const Fix64 amount = Accumulate(_accumulatedHealAmount, _healAmount * step / 1000);
  if (amount <= 0) return;
  for (BattleDragonController* dragon : _dragonsInRange) dragon->Heal(MakeHit(amount));
  OnHeal(_dragonsInRange);
}

// ---- inferno ----

InfernoDefenseController::InfernoDefenseController(MapController& map, DefenseModel* model,
                                                   TeamController* team, int damageMultiplier,
                                                   int timeToIncrease, int maxIncreases)
    : DefenseController(map, model, team),
      _damageMultiplier(damageMultiplier),
      _timeToIncrease(timeToIncrease),
      _maxIncreases(maxIncreases) {}

void InfernoDefenseController::Update(int deltaMillis) {
  DefenseController::Update(deltaMillis);
  // Losing the target also loses the increases, so the next one burns from 100 per cent again. A
  // deploying tower is not attacking either, and so gets its first full _currentTimeToIncrease
  // here.
  if (IsStunned() || !_attacking) ResetTarget();
}

void InfernoDefenseController::ResetTarget() {
  _target = nullptr;
  _attacking = false;
  _isDealingDamage = false;
  _millisSinceLastAttack = 0;
  _currentIncrease = 0;
  _currentTimeToIncrease = _timeToIncrease;
}

void InfernoDefenseController::UpdateAttack(int deltaMillis) {
  if (!CheckTargetToFire()) return;
  const int step = GetAttackStep(deltaMillis);
  _millisSinceLastAttack += step;
  if (_millisSinceLastAttack < GetModel()->GetAttackSpeed()) return;
  _isDealingDamage = true;
  _currentTimeToIncrease -= deltaMillis;
  if (_currentTimeToIncrease < 0) {
    _currentTimeToIncrease = _timeToIncrease;
    if (_currentIncrease <= _maxIncreases) ++_currentIncrease;
  }
  // With a multiplier of 150 the damage goes from 100 to 150, 300 and 450 per cent.
  const int increased = _currentIncrease * _damageMultiplier;
  const int percent = increased < 1 ? 100 : increased;
  const Fix64 damage = Accumulate(_accumulatedDamage, GetDamage() * percent * step / 100 / 1000);
  if (damage > 0) _target->Hit(MakeHit(damage));
}

// ---- machine gun ----

void MachineGunDefenseController::UpdateAttack(int deltaMillis) {
  if (!CheckTargetToFire()) return;
  // Tested in each step, since there is no cycle here whose end could do it.
  if (!IsInRange(*_target, GetModel()->GetMaxRange())) {
    _target = nullptr;
    _attacking = false;
    return;
  }
  _currentAttackSpeed = GetSlowedAttackSpeed(GetModel()->GetAttackSpeed());
  const Fix64 damage = Accumulate(_accumulatedDamage, GetDamage() * GetAttackStep(deltaMillis) / 1000);
  if (damage > 0) DoDamage(damage);
}

void MachineGunDefenseController::DoDamage(Fix64 damage) {
  constexpr int kTile = BattleLaneController::kTileSize;
  // Tile and lane are read before the first hit, because the target is among those hit and its
  // death may clear _target.
  const int tileStart = int(_target->GetPosition().x) / kTile * kTile;
  int first = _target->GetLane()->GetID();
  int last = first;
  if (GetModel()->AdjacentLanes()) {
    // At the edge of the board the strip reaches two lanes inwards.
    first = std::clamp(first - 1, 0, MapController::kNumLanes - 3);
    last = first + 2;
  }
  for (int id = first; id <= last; ++id) {
    const auto& dragons = Engine::At(GetMap().GetLanes(), id)->GetDragons();
    for (std::size_t i = 0; i < dragons.size(); ++i) {
      BattleDragonController* dragon = dragons[i];
      const int x = int(GetClampedPoint(dragon->GetPosition().x));
      if (dragon->IsAlive() && !IsSameTeam(*dragon) && tileStart <= x && x <= tileStart + kTile) {
        dragon->Hit(MakeHit(damage));
      }
    }
  }
}

// ---- mana ----

ManaDefenseController::ManaDefenseController(MapController& map, DefenseModel* model, TeamController* team,
                                             int cooldown, Fix64 amount)
    : DefenseController(map, model, team), _amount(amount) {
  model->SetAttackSpeed(cooldown);
}

void ManaDefenseController::Update(int deltaMillis) {
  if (!UpdateDeployment(deltaMillis)) return;
  if (IsStunned()) {
    _attacking = false;
    return;
  }
  _currentAttackSpeed = GetSlowedAttackSpeed(GetModel()->GetAttackSpeed());
  _millisSinceLastAttack += GetAttackStep(deltaMillis);
  if (_millisSinceLastAttack < GetModel()->GetAttackSpeed()) return;
  _millisSinceLastAttack = 0;
  TeamModel* side = _team->GetModel();
  // Full mana does not hold the clock back: the interval is spent and the point is lost.
  side->SetMana(std::min(side->GetMana() + 1, side->GetMaxMana()));
  OnEarn(_amount);
}

}  // namespace Game::DeterministicBattle::Controller
