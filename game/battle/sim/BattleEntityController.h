#pragma once

#include <cstdlib>
#include <type_traits>

#include "game/battle/sim/BattleLaneController.h"
#include "game/battle/sim/BattleModels.h"
#include "game/battle/sim/BattleStorage.h"

namespace Game::DeterministicBattle::Controller {

/// What an entity is, for the questions that every step asks. A kind with more bits is a special case.
enum class EntityKind : unsigned {
  None = 0,
  Dragon = 1,
  Spell = 2,
  Defense = 4,
  Team = 8,
  Projectile = 16,
  Obstacle = 32,
  Stone = Obstacle | 64,
  AttackPoint = Obstacle | 128,
  MeleeProjectile = Projectile | 256
};

template <class T>
inline constexpr EntityKind kKindOf = EntityKind::None;
template <>
inline constexpr EntityKind kKindOf<BattleDragonController> = EntityKind::Dragon;
template <>
inline constexpr EntityKind kKindOf<BattleSpellController> = EntityKind::Spell;
template <>
inline constexpr EntityKind kKindOf<DefenseController> = EntityKind::Defense;
template <>
inline constexpr EntityKind kKindOf<TeamController> = EntityKind::Team;
template <>
inline constexpr EntityKind kKindOf<ProjectileController> = EntityKind::Projectile;
template <>
inline constexpr EntityKind kKindOf<MeleeProjectileController> = EntityKind::MeleeProjectile;
template <>
inline constexpr EntityKind kKindOf<ObstacleController> = EntityKind::Obstacle;
template <>
inline constexpr EntityKind kKindOf<StoneController> = EntityKind::Stone;
template <>
inline constexpr EntityKind kKindOf<TeamAttackPointController> = EntityKind::AttackPoint;

/// Base of everything that acts in the battle: dragons, spells, towers, obstacles, projectiles and the two
/// sides. It holds the entity's model and measures: distances along the lane, ranges, what lies behind.
///
/// Entities are made with `MapController::Make` and live as long as the battle, in a lane or out of it. An
/// entity of no other class is a point to aim at.
class BattleEntityController {
 public:
  /// Damage on its way here. A dragon counts as dead once it would be.
  Fix64 GetExtraDamage() const { return _extraDamage; }
  void SetExtraDamage(Fix64 value) { _extraDamage = value; }

  /// With a plain model of its own.
  explicit BattleEntityController(MapController& map) : BattleEntityController(map, EntityKind::None) {}
  BattleEntityController(const BattleEntityController&) = delete;
  BattleEntityController& operator=(const BattleEntityController&) = delete;
  virtual ~BattleEntityController() = default;

  MapController& GetMap() const { return _map; }
  BattleStorage& GetStorage() const;
  /// Units and sides answer with their own kind of model.
  BattleEntityModel* GetModel() const { return _model; }
  bool Is(EntityKind kind) const {
    return (static_cast<unsigned>(_kind) & static_cast<unsigned>(kind)) == static_cast<unsigned>(kind);
  }

  // Short for the model's.
  const Fix64Vector& GetPosition() const { return _model->GetPosition(); }
  TeamModel* GetTeamModel() const { return _model->GetTeam(); }
  BattleLaneController* GetLane() const { return _model->GetLane(); }
  bool IsSameTeam(const BattleEntityController& other) const {
    return GetTeamModel() == other.GetTeamModel();
  }

  virtual bool IsAlive() const { return _model->IsAlive(); }
  virtual void Hit(const HitInfo& info) { _model->Hit(info); }
  virtual void Heal(const HitInfo& info) { _model->Heal(info); }
  /// Whether enemies may choose it.
  virtual bool IsTargetable() const { return true; }
  virtual Fix64 GetDamage() const { return Fix64::Zero; }
  virtual void Update(int /*deltaMillis*/) {}
  virtual std::int32_t GetHashCode() const;

  // Whoever stands beyond an end of the board is measured as if standing at the end. Distances between
  // entities leave out their bodies.

  static Fix64 GetClampedPoint(Fix64 x) { return Fix64Math::Clamp(x, 0, BattleLaneController::kLength); }
  /// Along the lane.
  int DistanceTo(const BattleEntityController& other) const {
    return DistanceToPosition(GetPosition(), other) - _model->GetRadius();
  }
  /// Along the lane, or straight when the model says so.
  int DistanceToXY(const BattleEntityController& other) const {
    return _model->UseDistanceToXY() ? DistanceStraight(other) : DistanceTo(other);
  }
  /// Along the lane, from a point.
  int DistanceToPosition(const Fix64Vector& from, const BattleEntityController& other) const {
    return std::abs(Along(from.x, other.GetPosition().x)) - other._model->GetRadius();
  }
  int DistanceToPositionNoClampped(const Fix64Vector& from, const BattleEntityController& other) const {
    return std::abs(int(other.GetPosition().x - from.x)) - other._model->GetRadius();
  }
  /// Whether the other's centre lies in the square that reaches `range` to each side.
  virtual bool IsInRange(const BattleEntityController& other, int range) const {
    return IsInRange(other, GetPosition(), range);
  }
  bool IsInRange(const BattleEntityController& other, const Fix64Vector& position, int range) const {
    return range >= std::abs(Along(position.x, other.GetPosition().x)) &&
           range >= std::abs(int(other.GetPosition().y - position.y));
  }
  /// Behind as the side walks; the same x is not behind.
  bool IsBehindMe(const BattleEntityController& other) const { return GetWayTo(other) < 0; }
  bool IsAheadOrJustBehind(const BattleEntityController& other, int distance) const {
    return GetWayTo(other) > -distance;
  }

 protected:
  BattleEntityController(MapController& map, EntityKind kind);
  BattleEntityController(MapController& map, EntityKind kind, BattleEntityModel* model)
      : _map(map), _model(model), _kind(kind) {}

  Fix64 _extraDamage;

 private:
  static int Along(Fix64 from, Fix64 to) { return int(GetClampedPoint(to) - GetClampedPoint(from)); }
  int DistanceStraight(const BattleEntityController& other) const;
  /// How far the other stands ahead as the side walks; below 0 it is behind.
  Fix64 GetWayTo(const BattleEntityController& other) const {
    const Fix64 way = GetClampedPoint(other.GetPosition().x) - GetClampedPoint(GetPosition().x);
    return GetTeamModel()->IsLeftsidePlayer() ? way : -way;
  }

  MapController& _map;
  BattleEntityModel* _model;
  EntityKind _kind;
};

/// The entity as one of a certain class, or null when it is none.
template <class T>
T* As(BattleEntityController* entity) {
  if constexpr (kKindOf<T> == EntityKind::None) {
    return dynamic_cast<T*>(entity);
  } else {
    return entity && entity->Is(kKindOf<T>) ? static_cast<T*>(entity) : nullptr;
  }
}

}  // namespace Game::DeterministicBattle::Controller
