#include "game/battle/units/CardTables.h"
#include "game/battle/units/towers/EffectTowers.h"
#include "game/battle/units/towers/ShotTowers.h"
#include "game/battle/units/towers/SniperDefenseController.h"
#include "game/battle/units/towers/SupportTowers.h"
#include "game/model/combat/ZIZCombatModel.h"

namespace Game::DeterministicBattle::Controller {

namespace {

struct Kind {
  std::string_view BehaviorSet;
  DefenseController* (*Make)(const TowerCard& card);
};

DefenseController* MakeSpawner(const TowerCard& card) {
  const Summons summons{FindDragonCard(card.Team->GetMap().GetGameData(), card.Row.DragonSpawned),
                        Engine::Require(card.Special)->UnitLevel, card.Row.Amount, card.Row.AdjLane};
  return card.Make<SpawnerDefenseController>(MapController::kNumLanes - 1, card.Row.SpawnTime, summons);
}

/// The towers that are more than an archer or a cannon.
constexpr Kind kKinds[] = {
    // ---- shots of their own ----
    {"Bowler",
     [](const TowerCard& card) {
       return card.Make<BowlerDefenseController>(card.Row.RollingDistance, card.Tower.ProjectileSpeed,
                                                 card.Row.Time1, card.Row.Pushback);
     }},
    {"Catapult",
     [](const TowerCard& card) {
       const auto& constants = card.Team->GetMap().GetGameData().GetZIZCombat().ZIZConstants;
       return card.Make<CatapultDefenseController>(card.Tower.FiringAngle, constants.CatapulProjectileOffset);
     }},
    {"Mojito",
     [](const TowerCard& card) {
       const int slow = int(card.Row.FreezeFactor);
       return card.Make<MojitoDefenseController>(slow, slow, card.Row.FreezeTime);
     }},
    {"Sniper", [](const TowerCard& card) { return card.Make<SniperDefenseController>(card.Row.ChargeTime); }},
    {"Tesla",
     [](const TowerCard& card) {
       return card.Make<ChainDefenseController>(card.Row.Distance1, card.Row.StunTime, int(card.Row.MP1),
                                                card.Row.Amount, card.Row.AdjLane);
     }},
    {"TripleArcher",
     [](const TowerCard& card) {
       return card.Make<TripleArcherDefenseController>(card.Row.Amount, true, card.Tower.FiringAngle);
     }},

    // ---- effects that run with time ----
    {"Cauldron",
     [](const TowerCard& card) {
       return card.Make<CauldronDefenseController>(card.Row.Duration, card.Row.Time1, card.Row.Delay);
     }},
    {"Healer",
     [](const TowerCard& card) {
       return card.Make<HealerDefenseController>(card.Row.Amount, Engine::Require(card.Special)->HealAmount);
     }},
    {"Inferno",
     [](const TowerCard& card) {
       return card.Make<InfernoDefenseController>(int(card.Row.MP1), card.Row.Time1, card.Row.Amount);
     }},
    {"MachineGun", [](const TowerCard& card) { return card.Make<MachineGunDefenseController>(); }},
    {"Mana",
     [](const TowerCard& card) {
       const auto& special = *Engine::Require(card.Special);
       return card.Make<ManaDefenseController>(special.ProductionTime, special.ProductionAmount);
     }},

    // ---- help for the own side ----
    {"MeleeSpawner", MakeSpawner},
    {"RangedSpawner", MakeSpawner},
    {"Shield",
     [](const TowerCard& card) {
       const auto& level = *Engine::Require(card.Special);
       return card.Make<ShieldDefenseController>(level.ShieldHP, level.RechargeTime, level.RechargeAmount,
                                                 card.Row.RechargeDelay);
     }},
    {"Worker",
     [](const TowerCard& card) {
       const auto& level = *Engine::Require(card.Special);
       return card.Make<WorkerDefenseController>(level.HealTime, level.HealAmount, false);
     }},
};

}  // namespace

DefenseController* MakeTower(const TowerCard& card) {
  const auto found = std::find_if(std::begin(kKinds), std::end(kKinds), [&card](const Kind& kind) {
    return kind.BehaviorSet == card.Tower.BehaviorSet;
  });
  return found != std::end(kKinds) ? found->Make(card) : card.Make<DefenseController>();
}

std::vector<std::string_view> GetTowerKinds() {
  std::vector<std::string_view> names;
  for (const auto& entry : kKinds) names.push_back(entry.BehaviorSet);
  return names;
}

}  // namespace Game::DeterministicBattle::Controller
