#pragma once

#include "game/battle/units/Summons.h"
#include "game/battle/units/towers/DefenseController.h"

/// Towers that help their side instead of shooting.
namespace Game::DeterministicBattle::Controller {

/// Gives its castle an armour that takes the hits until it breaks, and that recharges while nobody hits it.
class ShieldDefenseController final : public DefenseController {
 public:
  ShieldDefenseController(MapController& map, DefenseModel* model, TeamController* team, Fix64 armourHealth,
                          int healCooldownTime, Fix64 healAmount, int delayBetweenHeals);

  /// Whether the castle has some left.
  bool HasArmour() const;
  void Update(int deltaMillis) override;
  void ActiveDefense() override;

 private:
  void OnCastleHit(const HitInfo& info);
  /// The castle is invulnerable as long as it has armour.
  void SetArmour(Fix64 health);
  void RestartRecharge();

  Fix64 _armourHealth;
  int _healCooldownTime;
  Fix64 _healAmount;
  int _delayBetweenHeals;
  int _millisSinceLastHit = 0;
  int _millisHealing = 0;
};

/// Repairs its castle at intervals, but never wins a lost banner back.
class WorkerDefenseController final : public DefenseController {
 public:
  /// `workerFullHealth`: repairs beyond the stage that the castle is in.
  WorkerDefenseController(MapController& map, DefenseModel* model, TeamController* team, int cooldown,
                          Fix64 healAmount, bool workerFullHealth);

  /// With what was repaired.
  Engine::Event<Fix64> OnHeal;
  /// Each listener hears it once, as soon as the tower is deployed.
  Engine::Event<> OnStart;

  void Update(int deltaMillis) override;

 private:
  Fix64 GetRepair() const;

  Fix64 _healAmount;
  bool _workerFullHealth;
};

/// Releases dragons at its end of the board, in one lane after the other.
class SpawnerDefenseController final : public DefenseController {
 public:
  SpawnerDefenseController(MapController& map, DefenseModel* model, TeamController* team, int firstLaneIdx,
                           int spawnMillis, const Summons& summons);

  /// With the place of the last dragon of each lane.
  Engine::Event<const BattleList<Fix64Vector>&> OnSpawnEnds;

  void Update(int deltaMillis) override;

 private:
  void SpawnDragons();

  Summons _summons;
  int _lastLaneIdx;
  BattleList<Fix64Vector> _minionSpawnPosition;
};

}  // namespace Game::DeterministicBattle::Controller
