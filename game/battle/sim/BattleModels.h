#pragma once

#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "game/battle/sim/Forward.h"
#include "game/battle/sim/Property.h"
#include "game/model/battle/FPoint2D.h"

/// The state of everything that stands on the board. Distances are in game units, 100 to a tile, times in
/// whole milliseconds, speeds in game units per second, slow and rage factors in per cent.
namespace Game::DeterministicBattle::Model {

enum class MovementMode : int { Ground = 0, Air = 1, Castle = 2 };
enum class TargetTypes : int { Ground = 0, Air = 1, Castle = 2, All = 3 };

constexpr bool Matches(TargetTypes targets, MovementMode movement) {
  return targets == TargetTypes::All || static_cast<int>(targets) == static_cast<int>(movement);
}

/// A step of a unit that one of its behaviours may take over.
enum class BehaviourProperty : int {
  Attack = 0,                      ///< the attack step of a dragon
  GetDamage = 1,                   ///< hits go to the behaviours' `OnHit` and don't lower the health
  DoDamage = 2,                    ///< an attack is announced, but launches no hit of its own
  ValidateTarget = 3,              ///< which targets are valid
  ValidateTargetToDealDamage = 4,  ///< which targets may be damaged
  FindTarget = 5,                  ///< looking for targets
  Movement = 6,                    ///< walking
  Death = 7,                       ///< a dragon told to die stays `Dead`
  Deploy = 8,                      ///< the deploy clock
  IgnoreNeighbours = 9,            ///< keeping distance from other dragons
  Invulnerable = 10,               ///< `Freeze` and the bowl have no effect
  ResetAttack = 11,                ///< restarting the attack clocks on entering `Attacking`
  StartMovingAfterEnemyDies = 12,  ///< declared by a behaviour, consulted by nobody
  None = 13
};

/// The slow factor from which a unit counts as stunned or frozen.
inline constexpr int kStunFactor = 99;

/// A hit or, with a negative damage, a heal.
struct HitInfo {
  Fix64 Damage;
  /// The dealer's `InstanceID`, or -1.
  int DamageDealerId = -1;
  Fix64Vector DamagePosition;

  std::int32_t GetHashCode() const;
};

struct FreezeInfo {
  /// The name that the resulting slows carry.
  std::string_view BehaviourName;
  int SlowAttackMP = 0;
  int SlowSpeedMP = 0;
  int SlowDuration = 0;
};

class BattleEntityModel {
  BATTLE_VALUE(Fix64, MaxHealth, _maxHealth);
  BATTLE_VALUE(Fix64, CurrentHealth, _currentHealth);
  BATTLE_VALUE(int, Radius, _radius);
  BATTLE_VALUE(Fix64Vector, Position, _position);
  BATTLE_VALUE(Fix64Vector, Direction, _direction);
  /// Distances to others count across the lanes too.
  BATTLE_FLAG(UseDistanceToXY, _useDistanceToXY);
  // A castle's shield.
  BATTLE_VALUE(Fix64, ArmourMaxHealth, _armourMaxHealth);
  BATTLE_VALUE(Fix64, ArmourCurrentHealth, _armourCurrentHealth);
  /// The side. Two entities are on one side when this is the same.
  BATTLE_VALUE(TeamModel*, Team, _team, nullptr);
  /// Null until the entity is put into a lane.
  BATTLE_VALUE(Controller::BattleLaneController*, Lane, _lane, nullptr);

 public:
  virtual ~BattleEntityModel() = default;

  bool IsAlive() const { return _currentHealth > Fix64::Zero; }
  virtual void Hit(const HitInfo& info);
  virtual void Heal(const HitInfo& info);
  /// Bodies that only touch don't overlap.
  bool Overlaps(const BattleEntityModel& other) const {
    const int reach = _radius + other._radius;
    const Fix64 along = other._position.x - _position.x;
    return along < reach && -along < reach &&
           int((other._position - _position).GetSqrMagnitude()) < reach * reach;
  }

  virtual std::int32_t GetHashCode() const;
};

/// A dragon, spell or tower, made from a card.
class BattleUnitModel : public BattleEntityModel {
  BATTLE_VALUE(int, ManaCost, _manaCost);
  BATTLE_VALUE(int, Level, _level);
  BATTLE_VALUE(int, UnitCardID, _unitCardID);
  BATTLE_VALUE(TargetTypes, Targets, _targets, TargetTypes::Ground);
  /// Against dragons.
  BATTLE_VALUE(Fix64, Damage, _damage);
  /// Against everything else.
  BATTLE_VALUE(Fix64, CastleDamage, _castleDamage);
  /// The length of an attack cycle.
  BATTLE_VALUE(int, AttackSpeed, _attackSpeed);
  /// From the start of a cycle to its hit.
  BATTLE_VALUE(int, FirstAttackSpeed, _firstAttackSpeed);
  BATTLE_VALUE(int, DeployTime, _deployTime);
  BATTLE_VALUE(Fix64, Speed, _speed);
  BATTLE_VALUE(Fix64, OriginalSpeed, _originalSpeed);
  BATTLE_VALUE(int, Range, _range);
  BATTLE_VALUE(int, Element, _element);

 public:
  /// Every unit model that is made draws the next id, for whatever it is used.
  explicit BattleUnitModel(Controller::MapController& map);

  Controller::MapController& GetMap() const { return _map; }
  int GetInstanceID() const { return _instanceID; }

  /// Whether the movement of the other is one that this unit aims at.
  virtual bool CanTarget(const BattleDragonModel& other) const;

  using Behaviours = BattleList<Controller::BaseBehaviorController*>;
  const Behaviours& GetBehaviours() const { return _behaviours; }
  // They become active, or leave, in the owner's next behaviour step.
  Behaviours& GetBehavioursToAdd() { return _behavioursToAdd; }
  Behaviours& GetBehavioursToRemove() { return _behavioursToRemove; }
  /// The first active behaviour of a class that isn't about to leave, or null.
  template <class T>
  T* FindBehaviour() const {
    for (Controller::BaseBehaviorController* behaviour : _behaviours) {
      if (T* found = dynamic_cast<T*>(behaviour); found && !IsLeaving(behaviour)) return found;
    }
    return nullptr;
  }
  /// Whether the next step drops an active behaviour. Such a one has come to its end: it must not take
  /// anything over from another.
  bool IsLeaving(const Controller::BaseBehaviorController* behaviour) const {
    return std::find(_behavioursToRemove.begin(), _behavioursToRemove.end(), behaviour) !=
           _behavioursToRemove.end();
  }

  /// Whether some active behaviour takes over that step.
  bool IsPropertyOverridden(BehaviourProperty property) const {
    return (_overridden >> static_cast<int>(property) & 1) != 0;
  }

  // The two halves of a behaviour step that come before the updates; their order differs by owner.
  void ApplyAdditions();
  void ApplyRemovals();
  void UpdateBehaviours(int deltaMillis);
  /// Behaviours say so whenever their properties change.
  void RefreshOverridden();

  std::int32_t GetHashCode() const override;

 private:
  Controller::MapController& _map;
  int _instanceID;
  unsigned _overridden = 0;
  Behaviours _behaviours;
  Behaviours _behavioursToRemove;
  Behaviours _behavioursToAdd;
};

class BattleDragonModel final : public BattleUnitModel {
  /// The lane the dragon is put in; below 0 the one where the card was dropped.
  BATTLE_VALUE(int, DeployLane, _deployLane, -1);
  /// The heavier of two dragons that push each other moves less.
  BATTLE_VALUE(int, Weight, _weight);
  BATTLE_VALUE(Fix64Vector, DeployOffset, _deployOffset);
  BATTLE_VALUE(MovementMode, Moves, _moves, MovementMode::Ground);
  BATTLE_VALUE(TargetTypes, DamageTargets, _damageTargets, TargetTypes::Ground);
  BATTLE_FLAG(ThrowsProjectile, _throwsProjectile);
  BATTLE_FLAG(TargetMultilane, _targetMultilane);
  BATTLE_VALUE(int, AttackSpeedSlowFactor, _attackSpeedSlowFactor);
  BATTLE_VALUE(int, MovementSpeedSlowFactor, _movementSpeedSlowFactor);
  BATTLE_VALUE(int, AttackSpeedRageFactor, _attackSpeedRageFactor);
  BATTLE_VALUE(int, MovementSpeedRageFactor, _movementSpeedRageFactor);
  /// One of several dragons that one card deployed.
  BATTLE_FLAG(IsInGroup, _isInGroup);
  /// The card's formation, which lies in the battle's storage.
  BATTLE_VALUE(std::span<const FPoint2D>, BattleOffset, _battleOffset);

 public:
  using BattleUnitModel::BattleUnitModel;

  void Hit(const HitInfo& info) override;
  void Heal(const HitInfo& info) override;
  bool CanTarget(const BattleDragonModel& other) const override { return Matches(_targets, other._moves); }
  bool CanDamage(const BattleDragonModel& other) const { return Matches(_damageTargets, other._moves); }
  std::int32_t GetHashCode() const override;
};

class BattleSpellModel final : public BattleUnitModel {
 public:
  enum class CastleTargetingType : int { None = 0, Player = 1, Enemy = 2 };

  BATTLE_VALUE(Fix64Vector, TargetPosition, _targetPosition);
  /// Reach across the lanes.
  BATTLE_VALUE(int, RangeY, _rangeY);
  /// The spell was cast on a castle.
  BATTLE_FLAG(IsTargetingCastle, _isTargetingCastle);
  BATTLE_VALUE(CastleTargetingType, CastleTargetingTypes, _castleTargetingTypes, CastleTargetingType::None);
  // For the views.
  BATTLE_VALUE(std::string, TintDragonColor, _tintDragonColor);
  BATTLE_VALUE(std::vector<std::string>, FXDeployArea, _fxDeployArea);
  BATTLE_VALUE(std::vector<std::string>, FXSpellArea, _fxSpellArea);
  BATTLE_VALUE(std::string, FXGround, _fxGround);
  BATTLE_VALUE(std::string, FXGroundCastle, _fxGroundCastle);
  BATTLE_FLAG(ShowFxOnEnemy, _showFxOnEnemy, true);

 public:
  using BattleUnitModel::BattleUnitModel;
  std::int32_t GetHashCode() const override;
};

class DefenseModel final : public BattleUnitModel {
  BATTLE_VALUE(std::string, DefenseModelId, _defenseModelId);
  BATTLE_VALUE(int, MaxRange, _maxRange);
  BATTLE_VALUE(int, MinRange, _minRange);
  BATTLE_VALUE(int, ProjectileSpeed, _projectileSpeed);
  /// The tower also reaches the neighbouring lanes.
  BATTLE_FLAG(AdjacentLanes, _adjacentLanes);
  BATTLE_VALUE(int, AttackSpeedSlowFactor, _attackSpeedSlowFactor);
  BATTLE_VALUE(int, AttackSpeedRageFactor, _attackSpeedRageFactor);
  BATTLE_VALUE(int, AttackRadius, _attackRadius);

 public:
  using BattleUnitModel::BattleUnitModel;
  std::int32_t GetHashCode() const override;
};

/// One side of the battle. Its health is that of the castle.
class TeamModel final : public BattleEntityModel {
  BATTLE_VALUE(int, BannersEarned, _bannersEarned);
  BATTLE_VALUE(int, BannersLost, _bannersLost);
  /// In per cent, until the mana starts to flow faster.
  BATTLE_VALUE(int, ManaGenerationMultiplier, _manaGenerationMultiplier);
  BATTLE_VALUE(int, Mana, _mana);
  BATTLE_VALUE(int, MaxMana, _maxMana);
  /// What enemy dragons near the castle take when it loses a banner.
  BATTLE_VALUE(Fix64, ExplosionDamage, _explosionDamage);
  /// The castle keeps its last point of health.
  BATTLE_FLAG(IsInvincible, _isInvincible);

 public:
  TeamModel(int idx, Fix64 health, std::string name, bool useDistanceToXY);

  int GetIdx() const { return _idx; }
  const std::string& GetName() const { return _name; }
  bool IsLeftsidePlayer() const { return _idx == 0; }

  // The controller does the work.
  void Hit(const HitInfo&) override {}
  void Heal(const HitInfo&) override {}
  std::int32_t GetHashCode() const override;

 private:
  int _idx;
  std::string _name;
};

}  // namespace Game::DeterministicBattle::Model
