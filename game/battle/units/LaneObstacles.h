#pragma once

#include <string_view>

#include "engine/core/Event.h"
#include "game/battle/units/ObstacleController.h"

namespace Game::DeterministicBattle::Controller {

class StoneSpellBehaviourController;

/// The wall that the stone spell drops. It stands in the way of both sides, either may attack it, and it
/// crumbles by itself.
class StoneController final : public ObstacleController {
 public:
  static constexpr int kModelRadius = 50;

  /// Its place is set by whoever makes it. `radius` is the spell's reach, which only the views need.
  StoneController(MapController& map, StoneSpellBehaviourController* controller, Fix64 hp, int hpTime,
                  int radius, int level, TeamModel* team);

  StoneSpellBehaviourController* GetBehaviourController() const { return _behaviourController; }
  int GetRadius() const { return _radius; }
  int GetLevel() const { return _level; }
  Engine::Event<> OnReceiveHeal;

  void Update(int deltaMillis) override;
  bool CanBeAttacked() const override { return true; }
  bool CanBeSecondaryAttacked() const override { return true; }
  bool CanBeAttackedBothTeams() const override { return true; }
  /// Heals by an amount per second, in place of a heal that is under way.
  void HealOverTIme(int healDuration, int healAmount);

 private:
  void UpdateHeal(int deltaMillis);

  StoneSpellBehaviourController* _behaviourController;
  int _radius;
  int _level;
  int _healAmount = 0;
  int _healDuration = 0;
  bool _healingOverTime = false;
  Fix64 _accumulatedHealAmount;
  /// Lost in a millisecond.
  Fix64 _healthByTime;
  Fix64 _accumulatedDamage;
};

/// Explodes under enemies that walk over it, when it is hit, or when its time is up. Flying dragons neither
/// set it off nor take harm.
class MineController final : public ObstacleController {
 public:
  /// An `expireTime` below 1 is never.
  MineController(MapController& map, int damage, int radius, int expireTime, TeamModel* team,
                 std::string_view behaviourName);

  std::string_view GetBehaviourName() const { return _behaviourName; }
  int GetRadius() const { return _radius; }
  Fix64 GetDamage() const override { return _damage; }
  // Set by the view.
  Engine::Callback<void()> OnExplode;
  Engine::Callback<void()> OnKill;

  bool IsAlive() const override { return _isAlive; }
  void Hit(const HitInfo& info) override;
  void Update(int deltaMillis) override;
  bool CanBeSecondaryAttacked() const override { return true; }
  /// Leaves the mine armed.
  void Kill() override;

 private:
  bool IsVictim(const BattleDragonController& dragon) const;
  void Explode(BattleDragonController* dragonTriggerMine);

  std::string_view _behaviourName;
  int _radius;
  Fix64 _damage;
  bool _isAlive = true;
  int _expireTime;
};

/// What a dying dragon leaves behind: after a delay it releases new dragons.
class SpawnDragonsController final : public ObstacleController {
 public:
  /// Its side, lane and place are set by whoever makes it.
  SpawnDragonsController(MapController& map, int spawnedId, int spawnedAmount, int spawnedLevel,
                         int deathDelayMillis, bool adjacentLanes, bool spawnSameLane);

  bool IsAlive() const override { return _isAlive; }
  void Update(int deltaMillis) override;

 private:
  void SpawnDragons();
  void SpawnDragons(int laneId, int amount);

  bool _isAlive = true;
  int _spawnedId;
  int _spawnedAmount;
  int _spawnedLevel;
  bool _adjacentLanes;
  /// From one lane to the next that gets dragons.
  int _addLaneIdx;
  int _deathDelayMillis;
};

/// The bowl that the bowling tower rolls down a lane. It hits every enemy once and pushes it back.
class BowlController final : public ObstacleController {
 public:
  static constexpr int kModelRadius = 50;

  BowlController(MapController& map, DefenseController* controller, BattleLaneController* lane,
                 const Fix64Vector& initialPos, int rollDistance, int rollSpeed, int pushTime,
                 int distancePushed);

  DefenseController* GetDefenseController() const { return _controller; }
  void Update(int deltaMillis) override;

 private:
  void HitDragons();

  DefenseController* _controller;
  BattleLaneController* _lane;
  int _rollSpeed;
  int _rollDistance;
  int _distancePushed;
  int _pushTime;
  BattleList<BattleDragonController*> _dragonsAffected;
};

/// The pool that a magma shot leaves under its target. It burns enemies on the ground; a second shot of its
/// side on the same place renews it.
class MagmaObstacleController final : public ObstacleController {
 public:
  /// `damage` is dealt in a second. A pool that renewed another one is dead from the start.
  MagmaObstacleController(MapController& map, TeamModel* team, const Fix64Vector& position,
                          BattleLaneController* lane, Fix64 damage, int duration, int radius);

  bool IsAlive() const override { return _isAlive; }
  void Update(int deltaMillis) override;

  /// The dragon whose shot left it. Only the views ask for it.
  const BattleDragonController* Sender = nullptr;

 private:
  Fix64 _damage;
  int _duration;
  Fix64 _accumulatedDamage;
  bool _isAlive = true;
};

}  // namespace Game::DeterministicBattle::Controller
