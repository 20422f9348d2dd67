#pragma once

#include "game/battle/view/dragons/BehaviourView.h"
#include "game/battle/view/effects/LineRendererView.h"

/// Abilities that attack in a way of their own.
namespace Game::DeterministicBattle::View {

/// What a beam points at: a dragon, which it follows, or a fixed point of anything else.
class BeamTarget {
 public:
  BeamTarget() = default;
  /// `height` is that of the point.
  BeamTarget(BattleEntityController& target, float height);

  /// Null for a point, and once the dragon is gone.
  SceneObject* GetBone() const { return _bone.Get(); }
  std::optional<Vector3> GetPoint() const { return _bone ? GetPlace(*_bone) : _point; }

 private:
  Ref<SceneObject> _bone;
  std::optional<Vector3> _point;
};

/// A whirl around the dragon at the start of each attack.
class AxeDamageBehaviourView final : public BehaviourView {
  void InitView() override;
  void OnStateWillChange(DragonState newState) override;
  void OnAttackStarts(bool offsetTime);

  Effect _attackFx;
};

/// Charges up, and fires a beam for a second.
class CannonBehaviourView final : public BehaviourView {
  void InitView() override;
  void EngineUpdate() override;
  void OnStateWillChange(DragonState newState) override;
  void Release() override;
  void OnShoot();
  Routine ChargeAgain();
  void ShowChargeUp(int secondsPassed);

  Effect _loadingObject;
  Beam _beam;
  BeamTarget _target;
};

/// A steady beam that grows in three stages while it stays on one target.
class ChopperBehaviourView final : public BehaviourView {
  void InitView() override;
  void EngineUpdate() override;
  void OnStateWillChange(DragonState newState) override;
  void Release() override;
  void OnStartShooting();
  void OnStopShooting();
  void AimAtObstacle();

  bool _isShooting = false;
  Beam _beam;
  Vector3 _targetPos;
  int _shownStage = 0;
  Effect _stageFx;
  Effect _impactFx;
  Effect _castleEffect;
  KeptSound _attackSound;
};

/// A flame from the mouth for as long as the dragon attacks.
class FlamethrowerBehaviourView final : public BehaviourView {
  void InitView() override;
  void OnStateWillChange(DragonState newState) override;
  void Release() override;
  void OnStartAttack();

  Effect _effect;
  Effect _castleEffect;
  KeptSound _attackSound;
};

/// Each head strikes by itself.
class HydraBehaviourView final : public BehaviourView {
  void InitView() override;
  void OnAttackCicleStartIndex(int dragonIndex);
  void OnHeadStruck();
};

/// A flash of lightning to everyone whom an attack reaches: each from the dragon, or on from one to the next.
class LightningBehaviourView final : public BehaviourView {
  void InitView() override;
  void OnStrike(BattleDragonView& victim);
  void OnAttacked();
  void Flash(const Vector3& end);

  bool _jumps = false;
  /// Where a chain has got to in the attack that is under way.
  Ref<SceneObject> _lastStruck;
};

/// A vine to the target, along which the dragon flies.
class LianaBehaviourView final : public BehaviourView {
  void InitView() override;
  void EngineUpdate() override;
  void Release() override;
  void OnStartChargesUp() { GetMotion().PlayIdle(); }
  void OnStartThrow();
  void OnEndThrow();
  void OnRemoveThrowing();
  void OnAttackCicleStart(bool offsetTime);

  Beam _beam;
  BeamTarget _target;
  Effect _dashFX;
  KeptSound _chargeSound;
  bool _isThrowing = false;
};

}  // namespace Game::DeterministicBattle::View
