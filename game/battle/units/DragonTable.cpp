#include "game/battle/units/AmbushBehaviours.h"
#include "game/battle/units/AreaAttackBehaviours.h"
#include "game/battle/units/CardTables.h"
#include "game/battle/units/DeathBehaviours.h"
#include "game/battle/units/DragonEffects.h"
#include "game/battle/units/ProtectiveBehaviours.h"
#include "game/battle/units/SnowballBehaviourController.h"
#include "game/battle/units/SummoningBehaviours.h"
#include "game/battle/units/TargetingBehaviours.h"

namespace Game::DeterministicBattle::Controller {

namespace {

void AddSpawnOnDeath(const DragonCard& card, int time, bool spawnSameLane) {
  card.Add<SpawnOnDeathBehaviourController>(card.FindDragonCard(card.Row.DragonSpawned), card.Row.Amount,
                                            time, card.Row.AdjLane, spawnSameLane);
}

void AddNecromancer(const DragonCard& card) {
  const ZIZBehaviorSetModel& row = card.Row;
  card.Add<NecromancerBehaviourController>(card.FindDragonCard(row.DragonSpawned), row.Amount, row.Distance1,
                                           row.Time1, row.SpawnTime, row.Time2, row.AdjLane);
}

/// Dragons that leave others behind and have no other ability.
void AddBrood(const DragonCard& card) {
  AddSpawnOnDeath(card, card.Row.Time1, card.Row.SpawnOnSameLane);
}

struct Ability {
  std::string_view BehaviorSet;
  void (*Add)(const DragonCard& card);
};

/// What the dragons of a behaviour set can do. Behaviours act in the order in which they are added.
constexpr Ability kAbilities[] = {
    // ---- attacks and their loops ----
    {"OldSpike", [](const DragonCard& card) { card.Add<SpikeBehaviourController>(card.Row.Distance1); }},
    {"Tesla", [](const DragonCard& card) { card.Add<TeslaBehaviourController>(card.Row.AdjLane); }},

    // ---- hits taken, heals and growth ----
    {"MeltOverTime",
     [](const DragonCard& card) {
       if (card.Row.Time1 > 0) card.Add<MeltOverTimeBehaviourController>(card.Row.Time1);
     }},
    {"Spike",
     [](const DragonCard& card) {
       card.Add<ReturnDamageBackBehaviourController>(card.Grow(card.Row.Damage));
     }},
    {"Turtle", [](const DragonCard& card) { card.Add<TurtleBehaviourController>(); }},
    {"Vampire", [](const DragonCard& card) { card.Add<VampireBehaviourController>(int(card.Row.MP1)); }},

    // ---- movement and targets ----
    {"Boxer",
     [](const DragonCard& card) {
       if (card.Row.Time1 > 0) card.Add<PushBackBehaviourController>(card.Row.Pushback, card.Row.Time1);
     }},
    {"Ninja", [](const DragonCard& card) { card.Add<NinjaBehaviourController>(); }},
    {"NotLockCastle", [](const DragonCard& card) { card.Add<NotLockCastleBehaviourController>(); }},
    {"Reaper",
     [](const DragonCard& card) { card.Add<ReaperBehaviourController>(card.Row.Distance1, card.Row.Time1); }},
    {"Retarget", [](const DragonCard& card) { card.Add<RetargetBehaviourController>(); }},
    {"Snowball",
     [](const DragonCard& card) {
       const ZIZBehaviorSetModel& row = card.Row;
       const Fix64 damage = card.Grow(row.RollingDamage);
       const int slow = int(row.FreezeFactor);
       card.Add<SnowballBehaviourController>(row.ChargeDistance, damage, damage, row.FreezeTime,
                                             row.CastleTime, slow, slow, int(row.CastleMP1));
     }},
    {"Stalker", [](const DragonCard& card) { card.Add<StalkerBehaviourController>(); }},

    // ---- units and areas that the dragon brings ----
    {"Beehive",
     [](const DragonCard& card) {
       AddSpawnOnDeath(card, card.Row.Time3, card.Row.SpawnOnSameLane);
       AddNecromancer(card);
     }},
    {"Shroomy",
     [](const DragonCard& card) {
       const ZIZBehaviorSetModel& row = card.Row;
       // Marks with no space between them would never end.
       if (row.Distance1 <= 0 || row.Distance2 <= 0) return;
       card.Add<MinesBehaviourController>(row.Distance2, row.Distance1, int(card.Grow(row.ExplosionDamage)),
                                          row.HitSegment, row.LifeCycle);
     }},
    {"Slug", AddNecromancer},

    // ---- death ----
    {"Hydra", [](const DragonCard& card) { AddSpawnOnDeath(card, card.Row.Time1, true); }},
    {"Ocean", AddBrood},
    {"SpecialDeathAnimation",
     [](const DragonCard& card) {
       const ZIZBehaviorSetModel& row = card.Row;
       if (row.Time1 <= 0) return;
       card.Add<SpecialDeathAnimationBehaviourController>(card.Dragon->GetDamage(), row.HitSegment,
                                                          row.Distance1, row.Time1, row.AdjLane);
     }},
    {"UFO", AddBrood},
    {"Wave", [](const DragonCard& card) { card.Add<WaveBehaviourController>(card.Row.Speed); }},
};

}  // namespace

void AddAbilities(const DragonCard& card) {
  const auto found =
      std::find_if(std::begin(kAbilities), std::end(kAbilities),
                   [&card](const Ability& ability) { return ability.BehaviorSet == card.Row.BehaviorSet; });
  if (found != std::end(kAbilities)) found->Add(card);

  // What any row may ask for besides, in this order: thrown projectiles, castle only, neighbours ignored.
  const ZIZBehaviorSetModel& row = card.Row;
  if (row.ThrowProjectiles) {
    card.AddNamed<ThrowProjectilesBehaviourController>("ThrowProjectiles", row.HitSegment,
                                                       row.ProjectileSpeed, row.ProjectileFiringAngle,
                                                       row.ParabolicBehaviour, row.AdjLane);
  }
  if (row.TargetingType == ZIZBehaviorSetModel::MovementTargetingType::Castle) {
    card.AddNamed<TargetCastleOnlyBehaviourController>("TargetCastleOnly");
  }
}

}  // namespace Game::DeterministicBattle::Controller
