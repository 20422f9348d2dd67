#pragma once

#include "game/battle/sim/MapController.h"
#include "game/battle/units/spells/BattleSpellController.h"

/// Spells that work through an area, which stays on the board for a while.
namespace Game::DeterministicBattle::Controller {

class PoisonBehaviourController;
class RageAttackBehaviourController;
class RageMovementBehaviourController;
class AreaSpellBehaviourController;

/// Where and when an area works.
struct SpellArea {
  /// Along the lanes.
  int Range = 0;
  /// Across them.
  int RangeY = 0;
  int Duration = 0;
  /// From the spell's deployment to the area's start.
  int Delay = 0;
};

// ---- the areas ----

/// The area of a spell. It counts down the `Duration` of the spell's behaviour, which the views read.
class SpellAreaController : public ObstacleController {
 public:
  AreaSpellBehaviourController* GetBehaviourController() const { return _behaviourController; }
  bool IsAlive() const final { return _isAlive; }
  /// The area comes onto the board.
  void Start();

 protected:
  SpellAreaController(MapController& map, AreaSpellBehaviourController* behaviour, const SpellArea& area);

  const BattleSpellModel& GetSpellModel() const;
  /// For the effects that the area puts on others.
  std::string_view GetBehaviourName() const;
  /// What is left of the duration.
  int GetRemaining() const;
  /// Whether time is left after this step. Without any the area dies.
  bool CountDown(int deltaMillis);
  /// Calls for the living dragons of one side in the area's lanes that the spell aims at, at any distance.
  template <class Action>
  void ForEachDragon(bool ofOwnSide, Action action);

  int _range;

 private:
  AreaSpellBehaviourController* _behaviourController;
  int _duration;
  int _verticalTilesAffected;
  bool _isAlive = true;
};

/// Speeds up the caster's own dragons, or its towers when cast on its own castle. Who leaves it stays enraged
/// for the exit time.
class RageObstacleController final : public SpellAreaController {
 public:
  /// The factors are in per cent.
  RageObstacleController(MapController& map, AreaSpellBehaviourController* behaviour, const SpellArea& area,
                         int speedMP, int attackSpeedMP, int exitTime);
  void Update(int deltaMillis) override;

 private:
  struct DragonRageBehaviour {
    BattleDragonController* Dragon;
    RageMovementBehaviourController* RageMovement;
    RageAttackBehaviourController* RageAttack;
  };
  void ApplyRageOnCastle();
  void ApplyRageOnUnits();
  void ApplyExitTime(bool checkDistance);

  int _speedMP;
  int _attackSpeedMP;
  int _exitTime;
  bool _hasEnragedCastle = false;
  BattleList<DragonRageBehaviour> _dragonsAffected;
};

/// Poisons enemy dragons, or the enemy castle. Who leaves it stays poisoned for the exit time.
class VenomObstacleController final : public SpellAreaController {
 public:
  VenomObstacleController(MapController& map, AreaSpellBehaviourController* behaviour, const SpellArea& area,
                          Fix64 damage, int timeBetweenDamage, int exitTime);
  void Update(int deltaMillis) override;

 private:
  struct DragonPoisonBehaviour {
    BattleDragonController* Dragon;
    PoisonBehaviourController* Poison;
  };
  void ApplyVenomVsCastle();
  void ApplyVenomVsUnits();
  void ApplyExitTime(bool checkDistance);
  void UpdateCastleDamage(int deltaMillis);

  Fix64 _damage;
  int _timeBetweenDamage;
  int _exitTime;
  bool _hasPoisonedCastle = false;
  /// The castle has no tower that would carry the poison.
  bool _updateCastleDamageWithNoDefense = false;
  int _currentTimeToDamage = 0;
  BattleList<DragonPoisonBehaviour> _dragonsAffected;
};

/// Pulls enemy dragons into its centre.
class TornadoObstacleController final : public SpellAreaController {
 public:
  TornadoObstacleController(MapController& map, AreaSpellBehaviourController* behaviour,
                            const SpellArea& area, Fix64 damage, int timeBetweenDamage, Fix64 pushBackSpeed,
                            Fix64 pushBackAcceleration);
  void Update(int deltaMillis) override;

 private:
  Fix64 _damage;
  int _timeBetweenDamage;
  Fix64 _pushBackSpeed;
  Fix64 _pushBackAcceleration;
};

/// Stuns and hurts enemy dragons once, or the enemy castle and its towers.
class ZapObstacleController final : public SpellAreaController {
 public:
  /// The area's duration is that of the stun.
  ZapObstacleController(MapController& map, AreaSpellBehaviourController* behaviour, const SpellArea& area,
                        Fix64 damage);
  void Update(int deltaMillis) override;

 private:
  void ApplyZapOnCastle();
  void ApplyZapOnUnits();

  int _stunTime;
  Fix64 _damage;
  bool _zapApplied = false;
};

/// Sends the dragons of its lane back while they heal, those of both sides, and heals the stones there.
class RejuvenationObstacleController final : public SpellAreaController {
 public:
  RejuvenationObstacleController(MapController& map, AreaSpellBehaviourController* behaviour,
                                 const SpellArea& area, int distance, int healAmount);
  void Update(int deltaMillis) override;

 private:
  void ApplyRejuvenation();

  int _distance;
  int _healAmount;
  bool _rejuvenationApplied = false;
};

// ---- the spells ----

/// Starts its area once the spell is deployed, and ends the spell with it.
class AreaSpellBehaviourController : public SpellBehaviourController {
 public:
  void Update(int deltaMillis) override;

 protected:
  AreaSpellBehaviourController(BattleSpellController* spell, std::string_view name, const SpellArea& area);
  /// Tells the views of the spell, as what it is.
  virtual void Announce() = 0;

  SpellAreaController* _area = nullptr;

 private:
  void DoDamage() { _isDeployed = true; }

  int _currentDelayTime;
  bool _isDeployed = false;
  bool _hasStarted = false;
};

/// Gives a spell its area, whose constructor gets the same values.
template <class Spell, class Area>
class AreaSpellOf : public AreaSpellBehaviourController {
 public:
  template <class... Values>
  AreaSpellOf(BattleSpellController* spell, std::string_view name, const SpellArea& area, Values... values)
      : AreaSpellBehaviourController(spell, name, area) {
    _area = GetMap().template Make<Area>(this, area, values...);
  }

 private:
  void Announce() final { GetMap().Announce(static_cast<Spell*>(this)); }
};

class RageSpellBehaviourController final
    : public AreaSpellOf<RageSpellBehaviourController, RageObstacleController> {
  using AreaSpellOf::AreaSpellOf;
};
class VenomSpellBehaviourController final
    : public AreaSpellOf<VenomSpellBehaviourController, VenomObstacleController> {
  using AreaSpellOf::AreaSpellOf;
};
class TornadoSpellBehaviourController final
    : public AreaSpellOf<TornadoSpellBehaviourController, TornadoObstacleController> {
  using AreaSpellOf::AreaSpellOf;
};
class ZapSpellBehaviourController final
    : public AreaSpellOf<ZapSpellBehaviourController, ZapObstacleController> {
  using AreaSpellOf::AreaSpellOf;
};
class RejuvenationSpellBehaviourController final
    : public AreaSpellOf<RejuvenationSpellBehaviourController, RejuvenationObstacleController> {
  using AreaSpellOf::AreaSpellOf;
};

}  // namespace Game::DeterministicBattle::Controller
