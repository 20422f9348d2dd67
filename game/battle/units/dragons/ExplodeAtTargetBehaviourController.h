#pragma once

#include "engine/core/Event.h"
#include "game/battle/units/dragons/BombBehaviours.h"

namespace Game::DeterministicBattle::Controller {

/// Sacrifices its dragon. It picks the nearest target of its lane, walks there, jumps and dies on it; the
/// dragon's bomb, which has to be attached before, does the rest. For the time of the jump the targets are
/// marked with what is on its way to them.
class ExplodeAtTargetBehaviourController final : public DragonBehaviourController {
 public:
  /// `targetIdx` is 0 for dragons of the own side and 1 for enemies. `deathDistance` is where the jump
  /// starts, `radius` how far from the target other dragons are marked.
  ExplodeAtTargetBehaviourController(BattleDragonController* dragon, std::string_view name, int targetIdx,
                                     Fix64 deathDistance, int deathDelayMillis,
                                     ExplodeEffectType explodeEffectType, int radius, Fix64 explodeDamage,
                                     int slowAttackFactor);

  /// Whether the jump is a high one, which none is.
  Engine::Event<bool> OnStartJumps;

  void Update(int deltaMillis) override;
  void OnHit(const HitInfo& info) override { GetModel()->Hit(info); }
  bool IsTargetable() const override { return !_isJumping || GetDragon()->IsStunOrFrozen(); }
  void DragonStateWillChangeTo(DragonState newState) override;
  void DragonMovedToAnotherLane() override;

 private:
  void UpdateMovement(int deltaMillis);
  /// Also finds the dragons beside it.
  BattleEntityController* GetClosestDragon();
  bool IsInSight(const BattleDragonController& dragon) const;
  bool NeedsExplosion(const BattleDragonController& dragon, bool inWholePoints) const;
  void StartJump();
  void Explode();
  void MarkTarget(BattleDragonController& dragon, bool isHelped) const;
  void UnmarkTarget(BattleDragonController& dragon) const;

  Fix64 _deathDistance;
  ExplodeEffectType _explodeEffectType;
  int _deathDelayMillis;
  Fix64 _explodeDamage;
  int _slowAttackFactor;
  bool _isJumping = false;
  bool _isHitApplied = false;
  Fix64 _movementSpeed;
  Fix64Vector _deathPosition;
  BattleEntityController* _movementTarget = nullptr;
  BattleEntityController* _target = nullptr;
  BattleList<BattleDragonController*> _targetList;
  int _targetIdx;
  int _radius;
};

}  // namespace Game::DeterministicBattle::Controller
