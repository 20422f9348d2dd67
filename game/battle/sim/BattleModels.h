#pragma once

#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "game/battle/sim/Forward.h"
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
 public:
  Fix64 GetMaxHealth() const { return _maxHealth; }
  void SetMaxHealth(Fix64 value) { _maxHealth = value; }
  Fix64 GetCurrentHealth() const { return _currentHealth; }
  void SetCurrentHealth(Fix64 value) { _currentHealth = value; }
  int GetRadius() const { return _radius; }
  void SetRadius(int value) { _radius = value; }
  const Fix64Vector& GetPosition() const { return _position; }
  void SetPosition(const Fix64Vector& value) { _position = value; }
  const Fix64Vector& GetDirection() const { return _direction; }
  void SetDirection(const Fix64Vector& value) { _direction = value; }
  /// Distances to others count across the lanes too.
  bool UseDistanceToXY() const { return _useDistanceToXY; }
  void SetUseDistanceToXY(bool value) { _useDistanceToXY = value; }
  // A castle's shield.
  Fix64 GetArmourMaxHealth() const { return _armourMaxHealth; }
  void SetArmourMaxHealth(Fix64 value) { _armourMaxHealth = value; }
  Fix64 GetArmourCurrentHealth() const { return _armourCurrentHealth; }
  void SetArmourCurrentHealth(Fix64 value) { _armourCurrentHealth = value; }
  /// The side. Two entities are on one side when this is the same.
  TeamModel* GetTeam() const { return _team; }
  void SetTeam(TeamModel* value) { _team = value; }
  /// Null until the entity is put into a lane.
  Controller::BattleLaneController* GetLane() const { return _lane; }
  void SetLane(Controller::BattleLaneController* value) { _lane = value; }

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

 protected:
  Fix64 _maxHealth;
  Fix64 _currentHealth;
  int _radius = 0;
  Fix64Vector _position;
  Fix64Vector _direction;
  bool _useDistanceToXY = false;
  Fix64 _armourMaxHealth;
  Fix64 _armourCurrentHealth;
  TeamModel* _team = nullptr;
  Controller::BattleLaneController* _lane = nullptr;
};

/// A dragon, spell or tower, made from a card.
class BattleUnitModel : public BattleEntityModel {
 public:
  int GetManaCost() const { return _manaCost; }
  void SetManaCost(int value) { _manaCost = value; }
  int GetLevel() const { return _level; }
  void SetLevel(int value) { _level = value; }
  int GetUnitCardID() const { return _unitCardID; }
  void SetUnitCardID(int value) { _unitCardID = value; }
  TargetTypes GetTargets() const { return _targets; }
  void SetTargets(TargetTypes value) { _targets = value; }
  /// Against dragons.
  Fix64 GetDamage() const { return _damage; }
  void SetDamage(Fix64 value) { _damage = value; }
  /// Against everything else.
  Fix64 GetCastleDamage() const { return _castleDamage; }
  void SetCastleDamage(Fix64 value) { _castleDamage = value; }
  /// The length of an attack cycle.
  int GetAttackSpeed() const { return _attackSpeed; }
  void SetAttackSpeed(int value) { _attackSpeed = value; }
  /// From the start of a cycle to its hit.
  int GetFirstAttackSpeed() const { return _firstAttackSpeed; }
  void SetFirstAttackSpeed(int value) { _firstAttackSpeed = value; }
  int GetDeployTime() const { return _deployTime; }
  void SetDeployTime(int value) { _deployTime = value; }
  Fix64 GetSpeed() const { return _speed; }
  void SetSpeed(Fix64 value) { _speed = value; }
  Fix64 GetOriginalSpeed() const { return _originalSpeed; }
  void SetOriginalSpeed(Fix64 value) { _originalSpeed = value; }
  int GetRange() const { return _range; }
  void SetRange(int value) { _range = value; }
  int GetElement() const { return _element; }
  void SetElement(int value) { _element = value; }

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

 protected:
  int _manaCost = 0;
  int _level = 0;
  int _unitCardID = 0;
  TargetTypes _targets = TargetTypes::Ground;
  Fix64 _damage;
  Fix64 _castleDamage;
  int _attackSpeed = 0;
  int _firstAttackSpeed = 0;
  int _deployTime = 0;
  Fix64 _speed;
  Fix64 _originalSpeed;
  int _range = 0;
  int _element = 0;

 private:
  Controller::MapController& _map;
  int _instanceID;
  unsigned _overridden = 0;
  Behaviours _behaviours;
  Behaviours _behavioursToRemove;
  Behaviours _behavioursToAdd;
};

class BattleDragonModel final : public BattleUnitModel {
 public:
  /// The lane the dragon is put in; below 0 the one where the card was dropped.
  int GetDeployLane() const { return _deployLane; }
  void SetDeployLane(int value) { _deployLane = value; }
  /// The heavier of two dragons that push each other moves less.
  int GetWeight() const { return _weight; }
  void SetWeight(int value) { _weight = value; }
  const Fix64Vector& GetDeployOffset() const { return _deployOffset; }
  void SetDeployOffset(const Fix64Vector& value) { _deployOffset = value; }
  MovementMode GetMoves() const { return _moves; }
  void SetMoves(MovementMode value) { _moves = value; }
  TargetTypes GetDamageTargets() const { return _damageTargets; }
  void SetDamageTargets(TargetTypes value) { _damageTargets = value; }
  bool ThrowsProjectile() const { return _throwsProjectile; }
  void SetThrowsProjectile(bool value) { _throwsProjectile = value; }
  bool TargetMultilane() const { return _targetMultilane; }
  void SetTargetMultilane(bool value) { _targetMultilane = value; }
  int GetAttackSpeedSlowFactor() const { return _attackSpeedSlowFactor; }
  void SetAttackSpeedSlowFactor(int value) { _attackSpeedSlowFactor = value; }
  int GetMovementSpeedSlowFactor() const { return _movementSpeedSlowFactor; }
  void SetMovementSpeedSlowFactor(int value) { _movementSpeedSlowFactor = value; }
  int GetAttackSpeedRageFactor() const { return _attackSpeedRageFactor; }
  void SetAttackSpeedRageFactor(int value) { _attackSpeedRageFactor = value; }
  int GetMovementSpeedRageFactor() const { return _movementSpeedRageFactor; }
  void SetMovementSpeedRageFactor(int value) { _movementSpeedRageFactor = value; }
  /// One of several dragons that one card deployed.
  bool IsInGroup() const { return _isInGroup; }
  void SetIsInGroup(bool value) { _isInGroup = value; }
  /// The card's formation, which lies in the battle's storage.
  std::span<const FPoint2D> GetBattleOffset() const { return _battleOffset; }
  void SetBattleOffset(std::span<const FPoint2D> value) { _battleOffset = value; }

  using BattleUnitModel::BattleUnitModel;

  void Hit(const HitInfo& info) override;
  void Heal(const HitInfo& info) override;
  bool CanTarget(const BattleDragonModel& other) const override { return Matches(_targets, other._moves); }
  bool CanDamage(const BattleDragonModel& other) const { return Matches(_damageTargets, other._moves); }
  std::int32_t GetHashCode() const override;

 private:
  int _deployLane = -1;
  int _weight = 0;
  Fix64Vector _deployOffset;
  MovementMode _moves = MovementMode::Ground;
  TargetTypes _damageTargets = TargetTypes::Ground;
  bool _throwsProjectile = false;
  bool _targetMultilane = false;
  int _attackSpeedSlowFactor = 0;
  int _movementSpeedSlowFactor = 0;
  int _attackSpeedRageFactor = 0;
  int _movementSpeedRageFactor = 0;
  bool _isInGroup = false;
  std::span<const FPoint2D> _battleOffset;
};

class BattleSpellModel final : public BattleUnitModel {
 public:
  enum class CastleTargetingType : int { None = 0, Player = 1, Enemy = 2 };

  const Fix64Vector& GetTargetPosition() const { return _targetPosition; }
  void SetTargetPosition(const Fix64Vector& value) { _targetPosition = value; }
  /// Reach across the lanes.
  int GetRangeY() const { return _rangeY; }
  void SetRangeY(int value) { _rangeY = value; }
  /// The spell was cast on a castle.
  bool IsTargetingCastle() const { return _isTargetingCastle; }
  void SetIsTargetingCastle(bool value) { _isTargetingCastle = value; }
  CastleTargetingType GetCastleTargetingTypes() const { return _castleTargetingTypes; }
  void SetCastleTargetingTypes(CastleTargetingType value) { _castleTargetingTypes = value; }
  // For the views.
  const std::string& GetTintDragonColor() const { return _tintDragonColor; }
  void SetTintDragonColor(const std::string& value) { _tintDragonColor = value; }
  const std::vector<std::string>& GetFXDeployArea() const { return _fxDeployArea; }
  void SetFXDeployArea(const std::vector<std::string>& value) { _fxDeployArea = value; }
  const std::vector<std::string>& GetFXSpellArea() const { return _fxSpellArea; }
  void SetFXSpellArea(const std::vector<std::string>& value) { _fxSpellArea = value; }
  const std::string& GetFXGround() const { return _fxGround; }
  void SetFXGround(const std::string& value) { _fxGround = value; }
  const std::string& GetFXGroundCastle() const { return _fxGroundCastle; }
  void SetFXGroundCastle(const std::string& value) { _fxGroundCastle = value; }
  bool ShowFxOnEnemy() const { return _showFxOnEnemy; }
  void SetShowFxOnEnemy(bool value) { _showFxOnEnemy = value; }

  using BattleUnitModel::BattleUnitModel;
  std::int32_t GetHashCode() const override;

 private:
  Fix64Vector _targetPosition;
  int _rangeY = 0;
  bool _isTargetingCastle = false;
  CastleTargetingType _castleTargetingTypes = CastleTargetingType::None;
  std::string _tintDragonColor;
  std::vector<std::string> _fxDeployArea;
  std::vector<std::string> _fxSpellArea;
  std::string _fxGround;
  std::string _fxGroundCastle;
  bool _showFxOnEnemy = true;
};

class DefenseModel final : public BattleUnitModel {
 public:
  const std::string& GetDefenseModelId() const { return _defenseModelId; }
  void SetDefenseModelId(const std::string& value) { _defenseModelId = value; }
  int GetMaxRange() const { return _maxRange; }
  void SetMaxRange(int value) { _maxRange = value; }
  int GetMinRange() const { return _minRange; }
  void SetMinRange(int value) { _minRange = value; }
  int GetProjectileSpeed() const { return _projectileSpeed; }
  void SetProjectileSpeed(int value) { _projectileSpeed = value; }
  /// The tower also reaches the neighbouring lanes.
  bool AdjacentLanes() const { return _adjacentLanes; }
  void SetAdjacentLanes(bool value) { _adjacentLanes = value; }
  int GetAttackSpeedSlowFactor() const { return _attackSpeedSlowFactor; }
  void SetAttackSpeedSlowFactor(int value) { _attackSpeedSlowFactor = value; }
  int GetAttackSpeedRageFactor() const { return _attackSpeedRageFactor; }
  void SetAttackSpeedRageFactor(int value) { _attackSpeedRageFactor = value; }
  int GetAttackRadius() const { return _attackRadius; }
  void SetAttackRadius(int value) { _attackRadius = value; }

  using BattleUnitModel::BattleUnitModel;
  std::int32_t GetHashCode() const override;

 private:
  std::string _defenseModelId;
  int _maxRange = 0;
  int _minRange = 0;
  int _projectileSpeed = 0;
  bool _adjacentLanes = false;
  int _attackSpeedSlowFactor = 0;
  int _attackSpeedRageFactor = 0;
  int _attackRadius = 0;
};

/// One side of the battle. Its health is that of the castle.
class TeamModel final : public BattleEntityModel {
 public:
  int GetBannersEarned() const { return _bannersEarned; }
  void SetBannersEarned(int value) { _bannersEarned = value; }
  int GetBannersLost() const { return _bannersLost; }
  void SetBannersLost(int value) { _bannersLost = value; }
  /// In per cent, until the mana starts to flow faster.
  int GetManaGenerationMultiplier() const { return _manaGenerationMultiplier; }
  void SetManaGenerationMultiplier(int value) { _manaGenerationMultiplier = value; }
  int GetMana() const { return _mana; }
  void SetMana(int value) { _mana = value; }
  int GetMaxMana() const { return _maxMana; }
  void SetMaxMana(int value) { _maxMana = value; }
  /// What enemy dragons near the castle take when it loses a banner.
  Fix64 GetExplosionDamage() const { return _explosionDamage; }
  void SetExplosionDamage(Fix64 value) { _explosionDamage = value; }
  /// The castle keeps its last point of health.
  bool IsInvincible() const { return _isInvincible; }
  void SetIsInvincible(bool value) { _isInvincible = value; }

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
  int _bannersEarned = 0;
  int _bannersLost = 0;
  int _manaGenerationMultiplier = 0;
  int _mana = 0;
  int _maxMana = 0;
  Fix64 _explosionDamage;
  bool _isInvincible = false;
};

}  // namespace Game::DeterministicBattle::Model
