#pragma once

#include <optional>

#include <string_view>

#include "engine/core/Callback.h"
#include "game/battle/sim/BattleEntityController.h"

namespace Game::DeterministicBattle::Controller {

/// Carries one hit from a sender to a target. It flies straight at the target, following it, and then either
/// calls back with the place of arrival or delivers its hit.
///
/// A target that is neither dragon nor obstacle takes no hit and doesn't end the projectile: such a one
/// always needs a callback. Projectiles are made and sent off with `MapController::Launch`.
class ProjectileController : public BattleEntityController {
 public:
  using ExplosionCallback = Engine::Callback<void(const Fix64Vector&)>;

  /// The speed of a projectile that doesn't fly: it hits one step later.
  static constexpr int kAtOnce = -1;

  /// For the view: set a starting rotation.
  bool UpdateInitialRotation() const { return _updateInitialRotation; }
  void SetUpdateInitialRotation(bool value) { _updateInitialRotation = value; }

  ProjectileController(MapController& map, BattleEntityController* sender, BattleEntityController* target,
                       const HitInfo& hitInfo, int speed, bool adjacentLanes,
                       ExplosionCallback explosionCallback, bool updateRotation);
  /// Starts after a delay. One of 0 differs from none only in the hash.
  ProjectileController(MapController& map, BattleEntityController* sender, BattleEntityController* target,
                       const HitInfo& hitInfo, int speed, bool adjacentLanes, std::optional<int> delayMillis,
                       ExplosionCallback explosionCallback, bool updateRotation);

  BattleEntityController* GetSender() const { return _sender; }
  /// Null once a hit has left it dead.
  BattleEntityController* GetTarget() const { return _target; }
  bool UpdateRotation() const { return _updateRotation; }
  bool AdjacentLanes() const { return _adjacentLanes; }
  /// By what the sender aims at.
  bool CanTarget(const BattleDragonModel& other) const;

  bool IsAlive() const override { return _isAlive; }
  void Kill() { _isAlive = false; }
  void Update(int deltaMillis) override;
  std::int32_t GetHashCode() const override;

 protected:
  /// For `MeleeProjectileController`.
  ProjectileController(MapController& map, EntityKind kind) : BattleEntityController(map, kind) {}
  void Init(BattleEntityController* sender, BattleEntityController* target, const HitInfo& hitInfo,
            int speed);

  /// The hit on arrival.
  virtual void DoDamage(const Fix64Vector& targetPos);
  /// Calls back, or delivers the hit.
  void Arrive(const Fix64Vector& callbackPos, const Fix64Vector& targetPos);
  /// Whether the projectile still waits to start.
  bool IsDelayed(int deltaMillis);

  BattleEntityController* _sender = nullptr;
  BattleEntityController* _target = nullptr;
  HitInfo _hitInfo;
  bool _isAlive = true;

  bool _updateInitialRotation = false;

 private:
  void UpdateAtOnce(const Fix64Vector& targetPos);

  bool _updateRotation = true;
  bool _adjacentLanes = false;
  bool _waitForFirstFrame = true;
  Fix64 _speed;
  Fix64Vector _direction;
  ExplosionCallback _explosionCallback;
  bool _hasDelay = false;
  int _delayTime = 0;
  int _currentDelayTime = 0;
};

/// Delivers a hit without flight, one step later. Until then the damage counts as on its way to the target.
///
/// By far the most projectiles are of this kind, so the map uses them again once they have hit: nobody may
/// keep one.
class MeleeProjectileController final : public ProjectileController {
 public:
  explicit MeleeProjectileController(MapController& map)
      : ProjectileController(map, EntityKind::MeleeProjectile) {}
  void Start(BattleEntityController* sender, BattleEntityController* target, const HitInfo& hitInfo);
};

/// Thrown along an arc to the place where the target stood at the start. The hit reaches the target wherever
/// it is by then.
class ParabollicProjectileController : public ProjectileController {
 public:
  /// `firingAngle` in degrees.
  ParabollicProjectileController(MapController& map, BattleEntityController* sender,
                                 BattleEntityController* target, const HitInfo& hitInfo, int speed,
                                 bool adjacentLanes, int firingAngle, ExplosionCallback explosionCallback);
  ParabollicProjectileController(MapController& map, BattleEntityController* sender,
                                 BattleEntityController* target, const HitInfo& hitInfo, int speed,
                                 bool adjacentLanes, int firingAngle, std::optional<int> delayMillis,
                                 ExplosionCallback explosionCallback);
  /// Starts beside the sender; the offset's x is forward.
  ParabollicProjectileController(MapController& map, BattleEntityController* sender,
                                 BattleEntityController* target, const HitInfo& hitInfo, int speed,
                                 bool adjacentLanes, int firingAngle, Fix64Vector offset);

  void Update(int deltaMillis) override;

 private:
  void SetProjectile(int speed, int firingAngle);

  Fix64 _gravity;
  Fix64 _flightDuration;
  Fix64 _elapsed;
  Fix64Vector _forward;
  Fix64Vector _landing;
  Fix64 _vx;
  Fix64 _vz;
};

}  // namespace Game::DeterministicBattle::Controller
