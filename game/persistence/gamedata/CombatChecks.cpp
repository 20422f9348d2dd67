#include "game/persistence/gamedata/CombatChecks.h"

#include "framework/core/Log.h"
#include "game/model/GameData.h"
#include "game/model/combat/ZIZCombatModel.h"
#include "game/model/spells/SpellModel.h"
#include "game/model/towers/BattleTowerModel.h"

namespace KT::Model::Persistence::Parsers::GameDataParsers::CombatChecks {
namespace {

using Set = Game::ZIZCombat::ZIZBehaviorSetModel;
using SpellSet = Game::Spells::SpellBehaviorSetModel;
using SpellLevel = Game::Spells::SpellLevelsModel;
using Game::ZIZCombat::ZIZConstantsModel;

/// A column that has to be above 0: an ability divides by it, goes on by it step by step, or waits for so
/// long between two acts.
template <class Row>
struct Divisor {
  std::string_view Behavior;
  const char* Column;
  int Row::*Value;
};

constexpr Divisor<Set> kDragonDivisors[] = {
    {"Waterlings", "Time1", &Set::Time1},
    {"WaterlingSwarm", "Time1", &Set::Time1},
    {"Iceling", "Time1", &Set::Time1},
    {"FireSpirit", "Time1", &Set::Time1},
    {"SpecialDeathAnimation", "Time1", &Set::Time1},
    {"MeltOverTime", "Time1", &Set::Time1},
    {"Boxer", "Time1", &Set::Time1},
    {"Liana", "Time3", &Set::Time3},
    {"Shroomy", "Distance1", &Set::Distance1},
    {"Shroomy", "Distance2", &Set::Distance2},
};
constexpr Divisor<Set> kTowerDivisors[] = {
    {"Bowler", "Time1", &Set::Time1},
    {"MeleeSpawner", "SpawnTime", &Set::SpawnTime},
    {"RangedSpawner", "SpawnTime", &Set::SpawnTime},
};
constexpr Divisor<SpellSet> kSpellDivisors[] = {{"Stone", "Time1", &SpellSet::Time1}};
constexpr Divisor<SpellLevel> kSpellLevelDivisors[] = {
    {"Stone", "SpellDuration", &SpellLevel::SpellDuration},
    {"Rejuvenation", "SpellDuration", &SpellLevel::SpellDuration},
};

/// The places of the board's settings that thrown and rising spells compute with.
struct SpellConstant {
  std::string_view Behavior;
  const char* Key;
  int ZIZConstantsModel::*Value;
  bool IsAngle;
};
constexpr SpellConstant kSpellConstants[] = {
    {"Fireball", "SpellFiringAngleFireball", &ZIZConstantsModel::FireballFiringAngle, true},
    {"Arrows", "SpellFiringAngleArrows", &ZIZConstantsModel::ArrowsFiringAngle, true},
    {"EarthSpikesArrows", "SpellFiringAngleArrows", &ZIZConstantsModel::ArrowsFiringAngle, true},
    {"FreeSpawn", "SpellFiringAngleFreeSpawn", &ZIZConstantsModel::FreeSpawnFiringAngle, true},
    {"EarthSpikes", "EarthSpikesTimeUp", &ZIZConstantsModel::EarthSpikesTimeUp, false},
    {"EarthSpikes", "EarthSpikesTimeDown", &ZIZConstantsModel::EarthSpikesTimeDown, false},
};

void Report(const std::string& behavior, const std::string& column, int value) {
  LOG_E("GameData", "The battle can't compute with the " + column + " " + std::to_string(value) +
                        " of the behaviour '" + behavior + "'");
}

void CheckValue(const std::string& behavior, const char* column, int value) {
  if (value <= 0) Report(behavior, column, value);
}

/// A flight in an arc needs an angle between the ground and straight up, and a speed.
void CheckArc(const std::string& behavior, const char* column, int angle, int speed) {
  if (angle <= 0 || angle >= 90) Report(behavior, column, angle);
  CheckValue(behavior, "ProjectileSpeed", speed);
}

template <class Row, std::size_t N>
void CheckDivisors(const Row& row, const std::string& behavior, const Divisor<Row> (&divisors)[N]) {
  for (const Divisor<Row>& divisor : divisors) {
    if (divisor.Behavior == behavior) CheckValue(behavior, divisor.Column, row.*divisor.Value);
  }
}

}  // namespace

void ReportUnusableRows(const Game::GameData& gameData) {
  for (const Set& row : gameData.GetZIZCombat().ZIZBehaviorSet) {
    CheckDivisors(row, row.BehaviorSet, kDragonDivisors);
    if (row.ThrowProjectiles && row.ParabolicBehaviour) {
      CheckArc(row.BehaviorSet, "FiringAngle", row.ProjectileFiringAngle, row.ProjectileSpeed);
    }
  }

  const auto& towers = gameData.GetBattleTowers();
  for (const Set& row : towers.ZIZBehaviorSet) CheckDivisors(row, row.BehaviorSet, kTowerDivisors);
  for (const auto& tower : towers) {
    if (tower.BehaviorSet != "Catapult" && tower.BehaviorSet != "TripleArcher") continue;
    CheckArc(tower.BehaviorSet, "FiringAngle", tower.FiringAngle, tower.ProjectileSpeed);
  }

  const auto& spells = gameData.GetSpells();
  const ZIZConstantsModel& constants = gameData.GetZIZCombat().ZIZConstants;
  for (const SpellLevel& row : spells.SpellLevels) CheckDivisors(row, row.Behavior, kSpellLevelDivisors);
  for (const SpellSet& row : spells.SpellBehaviorSet) {
    CheckDivisors(row, row.BehaviorSet, kSpellDivisors);
    for (const SpellConstant& constant : kSpellConstants) {
      if (constant.Behavior != row.BehaviorSet) continue;
      const int value = constants.*constant.Value;
      if (!constant.IsAngle) {
        CheckValue(row.BehaviorSet, constant.Key, value);
      } else if (!row.LinearBehaviour) {
        CheckArc(row.BehaviorSet, constant.Key, value, int(row.ProjectileSpeed));
      }
    }
  }
}

}  // namespace KT::Model::Persistence::Parsers::GameDataParsers::CombatChecks
