#include "tests/battles/Watcher.h"

#include <boost/core/demangle.hpp>
#include <typeinfo>

#include "game/battle/units/LaneObstacles.h"
#include "game/battle/units/dragons/DragonEffects.h"
#include "game/battle/units/dragons/ForcedMovementBehaviours.h"
#include "game/battle/units/dragons/HealthBehaviours.h"
#include "game/battle/units/dragons/HinderingBehaviours.h"
#include "game/battle/units/dragons/LianaBehaviourController.h"
#include "game/battle/units/dragons/MovementBehaviours.h"
#include "game/battle/units/dragons/ProtectiveBehaviours.h"
#include "game/battle/units/projectiles/ProjectileController.h"
#include "game/battle/units/spells/BattleSpellController.h"
#include "game/battle/units/spells/ThrownSpells.h"
#include "game/battle/units/towers/DefenseEffects.h"
#include "game/battle/units/towers/EffectTowers.h"
#include "game/battle/units/towers/SniperDefenseController.h"
#include "game/model/GameData.h"
#include "game/model/dragons/DragonModel.h"
#include "game/model/spells/SpellModel.h"
#include "tests/battles/RandomBattle.h"

namespace Game::DeterministicBattle::Scripted {

using namespace Controller;

namespace {

/// Between two looks.
constexpr int kSteps = 10;
constexpr int kLooksPerSecond = 3;

std::string GetName(const BattleEntityController& entity) {
  if (entity.Is(EntityKind::Defense))
    return static_cast<const DefenseController&>(entity).GetModel()->GetDefenseModelId();
  if (entity.Is(EntityKind::Projectile))
    return "a shot of " + GetName(*static_cast<const ProjectileController&>(entity).GetSender());
  if (entity.Is(EntityKind::Dragon) || entity.Is(EntityKind::Spell)) {
    const int card = static_cast<const BattleUnitModel*>(entity.GetModel())->GetUnitCardID();
    return Engine::Require(entity.GetMap().GetGameData().FindUnitById(card))->Type;
  }
  const std::string type = boost::core::demangle(typeid(entity).name());
  return type.substr(type.rfind(':') + 1);
}

/// With its armour.
Fix64 GetHealth(const BattleEntityController& entity) {
  const Fix64 health = entity.GetModel()->GetCurrentHealth();
  if (!entity.Is(EntityKind::Dragon)) return health;
  const auto& model = *static_cast<const BattleDragonController&>(entity).GetModel();
  const auto* armour = model.FindBehaviour<ArmourHealthBehaviourController>();
  return armour ? health + armour->GetAmourHealthCurrent() : health;
}

/// What an obstacle loses between two looks by itself. Only stones do: they crumble evenly.
Fix64 GetDecay(const ObstacleController& obstacle) {
  if (!obstacle.Is(EntityKind::Stone)) return 0;
  const auto& stone = static_cast<const StoneController&>(obstacle);
  const auto* row = stone.GetMap().GetGameData().GetSpells().SpellLevels.FindByBehaviorLevel(
      stone.GetBehaviourController()->GetBehaviourName(), stone.GetLevel());
  return stone.GetModel()->GetMaxHealth() * kSteps * kStep / Engine::Require(row)->SpellDuration;
}

/// With all that works on it, and what joins in the next step.
template <class Action>
void ForEachEffect(BattleUnitModel& model, Action action) {
  for (const auto* effects : {&model.GetBehaviours(), &std::as_const(model.GetBehavioursToAdd())}) {
    for (const BaseBehaviorController* effect : *effects) {
      if (!model.IsLeaving(effect)) action(*effect);
    }
  }
}

/// All that slows and speeds a dragon, in per cent.
struct Factors {
  int SlowWalk = 0;
  int SlowAttack = 0;
  int FastWalk = 0;
  int FastAttack = 0;
};

Factors SumUp(BattleDragonModel& model) {
  Factors sum;
  ForEachEffect(model, [&sum](const BaseBehaviorController& effect) {
    if (const auto* stun = dynamic_cast<const StunBehaviourController*>(&effect)) {
      sum.SlowWalk += stun->GetSlowFactor();
      sum.SlowAttack += stun->GetSlowFactor();
    } else if (const auto* walk = dynamic_cast<const SlowMovementBehaviourController*>(&effect)) {
      sum.SlowWalk += walk->GetSlowFactor();
    } else if (const auto* attack = dynamic_cast<const SlowAttackBehaviourController*>(&effect)) {
      sum.SlowAttack += attack->GetSlowFactor();
    } else if (dynamic_cast<const JumpBackBehaviourController*>(&effect)) {
      sum.SlowWalk += kStunFactor;
      sum.SlowAttack += kStunFactor;
    } else if (const auto* rage = dynamic_cast<const RageBehaviourController*>(&effect)) {
      (dynamic_cast<const RageMovementBehaviourController*>(rage) ? sum.FastWalk : sum.FastAttack) +=
          rage->GetRageFactor();
    }
  });
  return sum;
}

/// Whether nothing keeps it from walking and fighting.
bool CanAct(const BattleDragonController& dragon) {
  const DragonState state = dragon.GetState();
  if (!dragon.IsAlive() || state == DragonState::Deploying || dragon.IsStunOrFrozen()) return false;
  // In ambush.
  if (!dragon.IsTargetable()) return false;
  // A stone of its own side bars the way, or the song of a spell leads it home.
  if (state == DragonState::MovingBackwards || state == DragonState::MeleeWaitForStone) return false;
  const auto* shell = dragon.GetModel()->FindBehaviour<TurtleBehaviourController>();
  return !shell || !shell->IsHiding();
}

/// Whether an enemy's stone is the next that a player expects it to strike.
bool IsBarred(const BattleDragonController& dragon) {
  const BattleDragonModel& model = *dragon.GetModel();
  // Whoever is slow, by more than a mark, may need longer than the stone lasts. A push ends the slow of a
  // vine, but not its hold.
  if (!CanAct(dragon) || model.GetAttackSpeedSlowFactor() > 1 ||
      model.FindBehaviour<StunBehaviourController>())
    return false;
  const BattleEntityController* next = dragon.FindClosestEnemy(true, true);
  return next && next->Is(EntityKind::Stone) && !next->IsSameTeam(dragon);
}

/// Whether a player expects it to walk or to fight.
bool IsFree(const BattleDragonController& dragon) {
  const DragonState state = dragon.GetState();
  const BattleDragonModel& model = *dragon.GetModel();
  if (!CanAct(dragon) ||
      dragon.GetMap().IsThereAnyStoneInFrontOfMe(dragon, *dragon.GetLane(), model.GetRange() + 25)) {
    return false;
  }
  if (!model.FindBehaviour<HealerBehaviourController>()) {
    if (state == DragonState::Attacking) return true;
    // In a crowd it may have to wait for its turn, or for a way to the friend whom it wants to heal.
    const auto* goal = As<BattleDragonController>(dragon.GetMovementTarget());
    const bool isOnItsWay = goal && goal->IsSameTeam(dragon) && dragon.DistanceTo(*goal) >= model.GetRange();
    return !isOnItsWay && dragon.FindClosestEnemy(true, false);
  }
  // It heals those before it, and a scratch is soon gone.
  return std::ranges::any_of(dragon.GetLane()->GetDragons(), [&](const BattleDragonController* other) {
    return other != &dragon && other->IsAlive() && other->IsSameTeam(dragon) && !dragon.IsBehindMe(*other) &&
           other->GetModel()->GetCurrentHealth() < other->GetModel()->GetMaxHealth() * 9 / 10;
  });
}

/// Whether an ability or a spell changes the dragon's own speed.
bool IsCharging(const BattleDragonController& dragon) {
  const BattleDragonModel& model = *dragon.GetModel();
  const auto* bull = model.FindBehaviour<BullBehaviourController>();
  const auto* vine = model.FindBehaviour<LianaBehaviourController>();
  return (bull && bull->Overrides(BehaviourProperty::DoDamage)) ||
         (vine && vine->Overrides(BehaviourProperty::Movement)) ||
         model.FindBehaviour<InvulnerableChargeMovementBehaviourController>() ||
         model.FindBehaviour<RejuvenationBehaviourController>();
}

}  // namespace

Watcher::Watcher(MapController& map, int seed, Findings& findings)
    : _map(map), _seed(seed), _findings(findings) {
  for (TeamController* team : map.GetTeams()) team->OnHit.Add(this, &Watcher::HearOfHit);
}

void Watcher::Look() {
  // Strikes are shots, too, and last no longer than two steps.
  for (const ProjectileController* shot : _map.GetProjectiles()) {
    const auto sender = _subjects.find(shot->GetSender());
    if (sender != _subjects.end()) sender->second.HasActed = true;
  }
  if (++_step % kSteps != 0 || _map.IsBattleEnded()) return;
  for (BattleLaneController* lane : _map.GetLanes()) {
    for (BattleDragonController* dragon : lane->GetDragons()) Look(*dragon);
  }
  for (const TeamController* team : _map.GetTeams()) {
    for (const DefenseController* tower : team->GetDefenses()) {
      if (tower) Look(*tower);
    }
  }
  LookForEndless();
}

void Watcher::Look(BattleDragonController& dragon) {
  const BattleDragonModel& model = *dragon.GetModel();
  const DragonState state = dragon.GetState();
  const bool isActive = IsActive(dragon);
  // Of slow gunners that fire as one, all but the first may find their target as good as dead, a few times.
  const int patience = std::max(10, 5 * model.GetAttackSpeed() / 1000);
  Doubt(dragon, IsFree(dragon) && !isActive, patience, "stands and hurts nobody");
  Doubt(dragon, IsBarred(dragon) && !isActive, 2 + model.GetAttackSpeed() / 1000,
        "doesn't hurt the stone that bars its way");
  LookAtPace(dragon);

  const auto* stun = model.FindBehaviour<StunBehaviourController>();
  const bool isHeld = stun && stun->GetTimeRemaining() == StunBehaviourController::kEndless;
  // Whoever has thrown a vine may be carried off by waves, or led home by songs. It lets go once it is back.
  const auto isLedHome = [&dragon](const BattleDragonController* other) {
    return other->GetState() == DragonState::MovingBackwards && !other->IsSameTeam(dragon);
  };
  Doubt(dragon, isHeld && std::ranges::none_of(dragon.GetLane()->GetDragons(), isLedHome), 25, "stays held");
  Doubt(dragon, model.IsPropertyOverridden(BehaviourProperty::Invulnerable) && !IsCharging(dragon), 16,
        "stays beyond harm");
  // Each healer that jumps at an enemy takes it for dead, even one that rolls on unhurt.
  Doubt(dragon, model.IsAlive() && !dragon.IsAlive(), 3, "lives and counts as dead");
  Doubt(dragon, !model.IsAlive() || state == DragonState::Dead, 2, "is dead and stands in the way");
  const BattleEntityController* target = dragon.GetAttackTarget();
  // Those who run their attacks themselves choose other targets.
  Doubt(dragon,
        state == DragonState::Attacking && target && !target->IsAlive() && !isActive && IsFree(dragon) &&
            !model.IsPropertyOverridden(BehaviourProperty::Attack),
        6, "attacks somebody dead");
}

Watcher::Subject& Watcher::Meet(BattleDragonController& dragon) {
  const auto [place, isNew] = _subjects.try_emplace(&dragon);
  if (isNew) {
    _dragons[dragon.GetModel()->GetInstanceID()] = &place->second;
    dragon.OnReceiveDamage.Add(this, &Watcher::HearOfHit);
    dragon.OnReceiveHeal.Add(this, &Watcher::HearOfHit);
    const auto* card = _map.GetGameData().GetDragons().FindById(dragon.GetModel()->GetUnitCardID());
    _hasMarks |= card && card->BehaviorSet == "Iceling";
  }
  return place->second;
}

bool Watcher::IsActive(BattleDragonController& dragon) {
  const BattleDragonModel& model = *dragon.GetModel();
  Subject& known = Meet(dragon);
  bool isActive = std::exchange(known.HasActed, false);
  // Whoever is thrown about moves on, too. A boxer's punches start its enemy's clock anew: alone with it, the
  // slowest fighters never strike. That is what it is for.
  if ((dragon.GetPosition() - known.Place).GetMagnitude() > 20) {
    known.Place = dragon.GetPosition();
    isActive = true;
  }
  BattleEntityController* target = dragon.GetAttackTarget();
  // Some roll past unhurt.
  const auto* victim = As<BattleDragonController>(target);
  isActive |= victim && victim->GetModel()->IsPropertyOverridden(BehaviourProperty::Invulnerable);
  const Fix64 health = target ? GetHealth(*target) : 0;
  const BattleEntityController* before = std::exchange(known.Target, target);
  const Fix64 healthBefore = std::exchange(known.TargetHealth, health);
  const auto isInReach = [&](const BattleEntityController& entity) {
    return dragon.DistanceToXY(entity) < model.GetRange();
  };
  const bool wasInReach = std::exchange(known.HasTargetInReach, target && isInReach(*target));
  if (isActive || !before) return isActive;
  const auto isTouched = [this](const ObstacleController* obstacle) { return _subjects[obstacle].IsTouched; };
  // Not every hit is told of. Where two stones bar the way, some aim at one and strike the other.
  if (before->Is(EntityKind::Stone) ? std::ranges::any_of(dragon.GetLane()->GetObstacles(), isTouched)
                                    : GetHealth(*before) < healthBefore) {
    return true;
  }
  // Somebody else has killed its target, or thrown it out of reach.
  return before != target && (!before->IsAlive() || (wasInReach && !isInReach(*before)));
}

void Watcher::LookAtPace(const BattleDragonController& dragon) {
  BattleDragonModel& model = *dragon.GetModel();
  const Factors factors = SumUp(model);
  Doubt(dragon, model.GetMovementSpeedSlowFactor() != factors.SlowWalk, 3,
        "walks at another pace than its slows account for");
  Doubt(dragon, !_hasMarks && model.GetAttackSpeedSlowFactor() != factors.SlowAttack, 3,
        "attacks at another pace than its slows account for");
  Doubt(dragon, model.GetMovementSpeedRageFactor() != factors.FastWalk, 3,
        "walks at another pace than its rage accounts for");
  Doubt(dragon, model.GetAttackSpeedRageFactor() != factors.FastAttack, 3,
        "attacks at another pace than its rage accounts for");
  Doubt(dragon, model.GetSpeed() != model.GetOriginalSpeed() && !IsCharging(dragon), 3,
        "has another speed than its own");
}

void Watcher::Look(const DefenseController& tower) {
  DefenseModel& model = *tower.GetModel();
  bool isSlowed = false;
  ForEachEffect(model, [&isSlowed](const BaseBehaviorController& effect) {
    isSlowed |= dynamic_cast<const SlowAttackDefenseBehaviourController*>(&effect) ||
                dynamic_cast<const StunDefenseBehaviourController*>(&effect);
  });
  Doubt(tower, model.GetAttackSpeedSlowFactor() != 0 && !isSlowed, 3, "is slow without a reason");

  if (dynamic_cast<const HealerDefenseController*>(&tower) || model.GetMaxRange() == 0) return;
  const auto* sniper = dynamic_cast<const SniperDefenseController*>(&tower);
  const bool isAtWork = tower.IsAttacking() || (sniper && sniper->IsTargetting());
  bool hasEnemy = false;
  for (BattleLaneController* lane : _map.GetLanes()) {
    for (const BattleDragonController* dragon : lane->GetDragons()) {
      hasEnemy |= dragon->IsAlive() && !tower.IsSameTeam(*dragon) && dragon->IsTargetable() &&
                  tower.CanTarget(*dragon->GetModel()) && tower.IsInRange(*dragon, model.GetMaxRange());
    }
  }
  const bool canAct = tower.GetRemainingDeployMillis() <= 0 && model.GetAttackSpeedSlowFactor() < kStunFactor;
  // Some wait for a whole cycle after a stun.
  const int patience = 3 + 2 * model.GetAttackSpeed() / 1000;
  Doubt(tower, hasEnemy && canAct && !isAtWork, patience, "rests although an enemy is in its range");
  // Others may be faster, several times in a row.
  const BattleEntityController* target = tower.GetTarget();
  const bool isSameTarget = std::exchange(_subjects[&tower].Target, target) == target;
  Doubt(tower, target && isSameTarget && !target->IsAlive(), patience, "aims at somebody dead");
}

void Watcher::LookForEndless() {
  for (const ProjectileController* shot : _map.GetProjectiles()) {
    // A strike lasts two steps, and its object strikes again later.
    if (!shot->Is(EntityKind::MeleeProjectile)) Doubt(*shot, true, 25, "never ends");
  }
  for (BattleLaneController* lane : _map.GetLanes()) {
    for (const BattleSpellController* spell : lane->GetSpells()) {
      // That of a stone ends with it.
      Doubt(*spell, !spell->GetModel()->FindBehaviour<StoneSpellBehaviourController>(), 40, "never ends");
    }
    for (const ObstacleController* obstacle : lane->GetObstacles()) {
      // A stone may stand in two lanes.
      if (obstacle->Is(EntityKind::AttackPoint) || obstacle->GetLane() != lane) continue;
      // Each shot renews a pool of magma, and songs heal a stone.
      const Fix64 health = obstacle->GetModel()->GetCurrentHealth();
      Subject& known = _subjects[obstacle];
      const Fix64 before = std::exchange(known.Health, health);
      // Stones lose more than a point at a time, and a song may heal what a hit takes.
      known.IsTouched = Fix64::Abs(before - health - GetDecay(*obstacle)) > 1;
      const bool isRenewed = health > before || dynamic_cast<const MagmaObstacleController*>(obstacle);
      Doubt(*obstacle, !isRenewed, 40, "never ends");
    }
  }
}

void Watcher::Doubt(const BattleEntityController& entity, bool isWrong, int seconds, const char* what) {
  if (_subjects[&entity].Doubts.HasLasted(what, isWrong, seconds * kLooksPerSecond))
    _findings.Add(GetName(entity), what, _seed, _step);
}

void Watcher::HearOfHit(const HitInfo& hit) {
  const auto dealer = _dragons.find(hit.DamageDealerId);
  if (dealer != _dragons.end()) dealer->second->HasActed = true;
}

void WatchBattle(const KT::Model::Game::GameData& data, int seed, Findings& findings) {
  RandomBattle battle(data, seed);
  RandomBattle twin(data, seed);
  Watcher watcher(battle.GetMap(), seed, findings);
  bool agree = true;
  for (int step = 1; !battle.GetMap().IsBattleEnded(); ++step) {
    battle.Step();
    twin.Step();
    watcher.Look();
    // Whoever has gone another way doesn't come back.
    if (!agree || step % kSteps != 0 || battle.GetMap().GetHashCode() == twin.GetMap().GetHashCode())
      continue;
    agree = false;
    findings.Add("The battle", "goes another way the second time", seed, step);
  }
}

}  // namespace Game::DeterministicBattle::Scripted
