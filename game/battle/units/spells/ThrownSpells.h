#pragma once

#include "game/battle/units/spells/BattleSpellController.h"

/// Spells that throw something at their aim and act where it lands.
namespace Game::DeterministicBattle::Controller {

class ProjectileController;
class StoneController;

/// How a spell's projectiles fly.
struct SpellFlight {
  Fix64Vector Start;
  int Speed = 0;
  /// Straight instead of in an arc.
  bool IsLinear = false;
  /// Of the arc, in degrees.
  int FiringAngle = 0;
};

/// One projectile. Where it lands, the enemies around take the damage, or the enemy castle when the spell was
/// cast on one.
class FireballSpellBehaviourController : public SpellBehaviourController {
 public:
  /// `range` reaches along the lanes, `rangeY` across them.
  FireballSpellBehaviourController(BattleSpellController* spell, std::string_view name, Fix64 damage,
                                   int range, int rangeY, const SpellFlight& flight);

 protected:
  /// The spell is deployed.
  virtual void FireProjectile();
  /// A projectile has landed.
  virtual void OnExplode(const Fix64Vector& explosionPosition);
  /// The effect of the landing.
  virtual void BaseExplode();
  /// What an explosion on the board reaches, of the other side.
  virtual bool IsVictim(const BattleDragonController& dragon) const;
  virtual bool IsVictim(const ObstacleController& obstacle) const;

  /// Sends a projectile from where the spell stands now.
  ProjectileController* Throw(const Fix64Vector& aim, const Fix64Vector& hitPosition,
                              std::optional<int> delayMillis, bool updateRotation);
  /// Pushes the dragons around the last projectile away from it, over a time in milliseconds. Where a stone
  /// stands in the way of one, it and those after it are driven back towards their own castle.
  void PushBackBehaviour(bool affectSameTeam, bool doRotateAnimation, int pushTime, int distancePushed);

  int _range;
  /// The lanes that the explosion spans.
  int _verticalTilesAffected;
  SpellFlight _flight;
  ProjectileController* _projectilleController = nullptr;

 private:
  void ExplodeVsUnits();

  Fix64 _damage;
};

/// A volley that covers the tiles around the aim, or the lanes in front of a castle. The first arrow that
/// lands deals the damage of all.
class ArrowsSpellBehaviourController final : public FireballSpellBehaviourController {
 public:
  /// `castleLanes` is what a volley at a castle covers; `arrowsPerTile` fall on each tile, or lane.
  ArrowsSpellBehaviourController(BattleSpellController* spell, std::string_view name, int damage, int range,
                                 int rangeY, const SpellFlight& flight, int castleLanes, int arrowsPerTile);

 private:
  void FireProjectile() override;
  void FireAtCastle();
  void FireAtBoard();
  void FireAtTile(const Fix64Vector& tile, int delayMillis);
  void OnExplode(const Fix64Vector& explosionPosition) override;
  bool IsVictim(const BattleDragonController& dragon) const override;
  bool IsVictim(const ObstacleController& obstacle) const override;
  Fix64 GetFakeRandom();

  int _castleLanes;
  int _arrowsPerTile;
  /// One more than have landed.
  int _arrowIndex = 1;
  /// The arrow index that ends the spell.
  int _lastArrowIndex = 0;
  std::size_t _currentRandomPoint = 0;
};

/// Brings dragons to where it lands and does no harm.
class FreeSpawnSpellBehaviourController final : public FireballSpellBehaviourController {
 public:
  FreeSpawnSpellBehaviourController(BattleSpellController* spell, std::string_view name, int range,
                                    const SpellFlight& flight, int unitId, int unitLevel);

 private:
  void BaseExplode() override;

  int _unitId;
  int _unitLevel;
};

/// Drops a stone from the sky. It pushes the dragons of both sides away and remains as a wall across two
/// lanes; the spell lasts as long as the wall.
class StoneSpellBehaviourController final : public FireballSpellBehaviourController {
 public:
  struct Stone {
    int Speed = 0;
    // Dragons that it lands on are pushed back so far, in so many milliseconds.
    int PushTime = 0;
    int PushDistance = 0;
    int Health = 0;
    /// It crumbles within so many milliseconds.
    int Duration = 0;
  };

  StoneSpellBehaviourController(BattleSpellController* spell, std::string_view name, int range, int rangeY,
                                const Stone& stone);
  void Update(int deltaMillis) override;

 private:
  void FireProjectile() override;
  void OnExplode(const Fix64Vector& explosionPosition) override;
  void DropStone();

  Stone _stone;
  StoneController* _stoneController = nullptr;
};

}  // namespace Game::DeterministicBattle::Controller
