#include "game/battle/sim/DeterministicBattleDataHelper.h"
#include "game/battle/units/CardTables.h"
#include "game/battle/units/dragons/AmbushBehaviours.h"
#include "game/battle/units/dragons/AreaAttackBehaviours.h"
#include "game/battle/units/dragons/AttackLoopBehaviours.h"
#include "game/battle/units/dragons/DeathBehaviours.h"
#include "game/battle/units/dragons/DragonEffects.h"
#include "game/battle/units/dragons/ExplodeAtTargetBehaviourController.h"
#include "game/battle/units/dragons/HealthBehaviours.h"
#include "game/battle/units/dragons/LianaBehaviourController.h"
#include "game/battle/units/dragons/MovementBehaviours.h"
#include "game/battle/units/dragons/ProtectiveBehaviours.h"
#include "game/battle/units/dragons/SnowballBehaviourController.h"
#include "game/battle/units/dragons/SpecialHitBehaviours.h"
#include "game/battle/units/dragons/SummoningBehaviours.h"
#include "game/battle/units/dragons/TargetingBehaviours.h"

namespace Game::DeterministicBattle::Controller {

namespace {

void AddSpawnOnDeath(const DragonCard& card, int time, bool spawnSameLane) {
  card.Add<SpawnOnDeathBehaviourController>(card.FindDragonCard(card.Row.DragonSpawned), card.Row.Amount,
                                            time, card.Row.AdjLane, spawnSameLane);
}

void AddNecromancer(const DragonCard& card) {
  const ZIZBehaviorSetModel& row = card.Row;
  card.Add<NecromancerBehaviourController>(NecromancerValues{.CardId = card.FindDragonCard(row.DragonSpawned),
                                                             .Amount = row.Amount,
                                                             .Distance = row.Distance1,
                                                             .FirstTime = row.Time1,
                                                             .LaterTime = row.SpawnTime,
                                                             .CastingTime = row.Time2,
                                                             .AdjacentLanes = row.AdjLane});
}

/// Dragons that leave others behind and have no other ability.
void AddBrood(const DragonCard& card) {
  AddSpawnOnDeath(card, card.Row.Time1, card.Row.SpawnOnSameLane);
}

FreezeEffect GetFreeze(const ZIZBehaviorSetModel& row) {
  return {.Time = row.FreezeTime,
          .CastleTime = row.CastleTime,
          .SpeedFactor = int(row.FreezeFactor),
          .AttackFactor = int(row.FreezeFactor),
          .CastleAttackFactor = int(row.CastleMP1)};
}

void AddBomb(const DragonCard& card) {
  const ZIZBehaviorSetModel& row = card.Row;
  card.Add<BombBehaviourController>(BombValues{.Amount = card.Grow(row.DeathDamage),
                                               .AmountCastle = card.Grow(row.CastleDamage),
                                               .Effect = row.ExplodeType,
                                               .Radius = row.HitSegment,
                                               .AdjacentLanes = row.AdjLane,
                                               .ExplodeAtContact = row.OnContact,
                                               .ExplodeAtCastleContact = row.OnCastleContact,
                                               .ExplodeAtDead = row.ExplodeAtDead,
                                               .HealAmount = card.Grow(row.HealAmount),
                                               .Freeze = GetFreeze(row)});
}

void AddSacrifice(const DragonCard& card) {
  AddBomb(card);
  const ZIZBehaviorSetModel& row = card.Row;
  if (row.Time1 == 0) return;
  card.Add<ExplodeAtTargetBehaviourController>(static_cast<int>(row.TargetType), row.Distance1, row.Time1,
                                               row.ExplodeType, row.HitSegment, card.Grow(row.DeathDamage),
                                               int(row.FreezeFactor));
}

void AddCharge(const DragonCard& card, bool isArmadillo) {
  card.Add<InvulnerableChargeMovementBehaviourController>(int(card.Row.SpeedMP), card.Row.ChargeDistance,
                                                          card.Row.OnContact, isArmadillo);
}

void AddVine(const DragonCard& card) {
  const ZIZBehaviorSetModel& row = card.Row;
  if (row.Time3 == 0) return;
  card.Add<LianaBehaviourController>(LianaValues{.Range = row.PullRange,
                                                 .CooldownTime = row.Time1,
                                                 .StunCooldownTime = row.Time2,
                                                 .MovementTime = row.Time3,
                                                 .ChargingUpTime = row.ChargeTime,
                                                 .Repetitions = row.Amount,
                                                 .FirstHitMultiplier = int(row.ChargeDamageMP),
                                                 .AdjacentLanes = row.AdjLane});
}

/// The stages are other dragons, which grow with the level and rarity of this one.
void AddGrowth(const DragonCard& card) {
  MapController& map = card.Dragon->GetMap();
  const BattleDragonModel& model = *card.Dragon->GetModel();
  const auto& dragons = map.GetGameData().GetDragons();
  const auto rarity = Engine::Require(dragons.FindById(model.GetUnitCardID()))->Rarity;
  GrowthBehaviourController::StageList stages(map.GetStorage().GetResource());
  for (const std::string& creatureType : card.Row.FxLoadDragons) {
    const auto& stage = *Engine::Require(dragons.FindByCreatureType(creatureType));
    stages.push_back(DeterministicBattleDataHelper::CreateDragonModel(map, stage, model.GetLevel(), rarity));
    stages.back()->SetBattleOffset(model.GetBattleOffset());
  }
  card.Add<GrowthBehaviourController>(card.Row.Time1, std::move(stages));
}

struct Ability {
  std::string_view BehaviorSet;
  void (*Add)(const DragonCard& card);
};

/// What the dragons of a behaviour set can do. Behaviours act in the order in which they are added.
constexpr Ability kAbilities[] = {
    // ---- attacks and their loops ----
    {"Bomber",
     [](const DragonCard& card) {
       card.Add<BomberBehaviourController>(card.Row.HitSegment, card.Row.AdjLane);
     }},
    {"Dracannon",
     [](const DragonCard& card) { card.Add<ChargedAttackBehaviourController>(card.Row.ChargeTime); }},
    {"ElectricChain",
     [](const DragonCard& card) {
       card.Add<ElectricChainBehaviourController>(card.Row.Distance1, int(card.Row.MP1), card.Row.AdjLane,
                                                  card.Row.Amount);
     }},
    {"Electrode", [](const DragonCard& card) { card.Add<ElectrodeBehaviourController>(card.Row.AdjLane); }},
    {"FirstHitMP",
     [](const DragonCard& card) { card.Add<FirstHitMultiplierBehaviourController>(int(card.Row.MP1)); }},
    {"Freeze",
     [](const DragonCard& card) {
       card.Add<FreezerBehaviourController>(card.Row.Duration, int(card.Row.LevelMP));
     }},
    {"Fugu",
     [](const DragonCard& card) {
       card.Add<FuguBehaviourController>(card.Row.HitSegment, card.Row.AdjLane);
     }},
    {"GroundBurn",
     [](const DragonCard& card) {
       card.Add<MagmaBehaviourController>(card.Row.HitSegment, card.Row.Time1, card.Grow(card.Row.Damage));
     }},
    {"Helishark",
     [](const DragonCard& card) {
       card.Add<ChopperBehaviourController>(int(card.Row.MP1), card.Row.Time1, card.Row.Amount);
     }},
    {"Hydra",
     [](const DragonCard& card) {
       card.Add<HydraBehaviourController>(card.Row.Targets);
       AddSpawnOnDeath(card, card.Row.Time1, true);
     }},
    {"IceTea",
     [](const DragonCard& card) {
       card.Add<CocktailBehaviourController>(card.Row.ProjectileSpeed, card.Row.HitSegment,
                                             GetFreeze(card.Row), card.Row.AdjLane);
     }},
    {"Liana", AddVine},
    {"OldSpike",
     [](const DragonCard& card) {
       card.Add<ChargedAttackBehaviourController>(card.Row.Time1);
       card.Add<SpikeBehaviourController>(card.Row.Distance1);
     }},
    {"Pyro", [](const DragonCard& card) { card.Add<FlamethrowerBehaviourController>(card.Row.Distance1); }},
    {"Tesla", [](const DragonCard& card) { card.Add<TeslaBehaviourController>(card.Row.AdjLane); }},
    {"Valkyrie", [](const DragonCard& card) { card.Add<AxeDamageBehaviourController>(card.Row.HitSegment); }},

    // ---- hits taken, heals and growth ----
    {"Colossus",
     [](const DragonCard& card) {
       card.Add<GolemBehaviourController>(card.Row.HealTime, card.Grow(card.Row.HealAmount));
     }},
    {"Enrage", AddGrowth},
    {"Healer",
     [](const DragonCard& card) {
       card.Add<HealerBehaviourController>(card.Row.HitSegment, card.Row.AdjLane);
     }},
    {"HitBlock", [](const DragonCard& card) { card.Add<KnightBehaviourController>(card.Row.Amount); }},
    {"Knights",
     [](const DragonCard& card) { card.Add<ArmourHealthBehaviourController>(card.Grow(card.Row.HP2)); }},
    {"MeltOverTime",
     [](const DragonCard& card) {
       if (card.Row.Time1 > 0) card.Add<MeltOverTimeBehaviourController>(card.Row.Time1);
     }},
    {"Spike",
     [](const DragonCard& card) {
       card.Add<ReturnDamageBackBehaviourController>(card.Grow(card.Row.Damage));
     }},
    {"T-34",
     [](const DragonCard& card) {
       card.Add<ForceShieldBehaviourController>(card.Grow(card.Row.DamageCap),
                                                card.Row.ContinuosDamageTicksPerSec);
     }},
    {"Turtle", [](const DragonCard& card) { card.Add<TurtleBehaviourController>(); }},
    {"Vampire", [](const DragonCard& card) { card.Add<VampireBehaviourController>(int(card.Row.MP1)); }},

    // ---- movement and targets ----
    {"Boxer",
     [](const DragonCard& card) {
       if (card.Row.Time1 > 0) card.Add<PushBackBehaviourController>(card.Row.Pushback, card.Row.Time1);
     }},
    {"Bubble", [](const DragonCard& card) { AddCharge(card, true); }},
    {"Bulldozer",
     [](const DragonCard& card) {
       const ZIZBehaviorSetModel& row = card.Row;
       card.Add<BullBehaviourController>(row.ChargeDamageMP, row.ChargeDamageMP, row.Time1, row.Amount);
     }},
    {"LaneFree", [](const DragonCard& card) { card.Add<LaneFreeBehaviourController>(); }},
    {"Ninja", [](const DragonCard& card) { card.Add<NinjaBehaviourController>(); }},
    {"NotLockCastle", [](const DragonCard& card) { card.Add<NotLockCastleBehaviourController>(); }},
    {"Reaper",
     [](const DragonCard& card) { card.Add<ReaperBehaviourController>(card.Row.Distance1, card.Row.Time1); }},
    {"Retarget", [](const DragonCard& card) { card.Add<RetargetBehaviourController>(); }},
    {"Snowball",
     [](const DragonCard& card) {
       AddCharge(card, false);
       const Fix64 damage = card.Grow(card.Row.RollingDamage);
       card.Add<SnowballBehaviourController>(card.Row.ChargeDistance, damage, damage, GetFreeze(card.Row));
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
    {"Coral",
     [](const DragonCard& card) {
       card.Add<CoralBehaviourController>(card.Row.Duration, card.Row.HitSegment, card.Row.AdjLane);
     }},
    {"FireSpirit", AddSacrifice},
    {"Frosty", AddBomb},
    {"Iceling", AddSacrifice},
    {"LaBomba", AddBomb},
    {"Missile", AddBomb},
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
    {"WaterlingSwarm", AddSacrifice},
    {"Waterlings", AddSacrifice},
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
  if (row.IgnoreNeighbours) card.AddNamed<IgnoreNeighboursBehaviourController>("IgnoreNeighbours");
}

std::vector<std::string_view> GetDragonAbilities() {
  std::vector<std::string_view> names;
  for (const auto& entry : kAbilities) names.push_back(entry.BehaviorSet);
  return names;
}

}  // namespace Game::DeterministicBattle::Controller
