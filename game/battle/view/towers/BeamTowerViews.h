#pragma once

#include "game/battle/view/effects/LineRendererView.h"
#include "game/battle/view/towers/DefenseView.h"

/// Towers that draw beams.
namespace Game::DeterministicBattle::View {

/// Steady fire onto the tile of the target, from a gun that turns and tilts.
class MachineGunDefenseView final : public DefenseView {
  void InitView() override;
  void EngineUpdate() override;
  void UpdateAttack() override;
  void RotateTower() override;
  void ShowChargeFX(bool /*firstTime*/) override {}
  void StartAttack();
  void StopAttack();
  /// The tile that it fires at, within its reach.
  void Aim();

  bool _isFiring = false;
  Ref<SceneObject> _tiltJoint;
  Vector3 _targetPos;
  Effect _muzzleFx;
  Effect _shellsFx;
  Effect _impactFx;
  Beam _tracers;
  KeptSound _attackSound;
};

/// One beam that widens as its damage grows.
class InfernoDefenseView final : public DefenseView {
  void EngineUpdate() override;
  void UpdateAttack() override {}
  void OnStartAttack() override {}
  void ShowChargeFX(bool /*firstTime*/) override {}
  void StartAttack();
  void StopAttack();

  bool _isBurning = false;
  Beam _beam;
  Effect _impactFx;
  KeptSound _attackSound;
};

/// Turns smoothly, and keeps a thin beam on its target while it charges.
class SniperDefenseView final : public DefenseView {
 public:
  void InitData(DefenseController* controller) override;

 private:
  void EngineUpdate() override;
  void RotateTower() override;
  void OnDoDamage() override { RaiseAttackSound(GetDataModel().AttackSound); }
  /// Its charge is the beam.
  void ShowChargeFX(bool /*firstTime*/) override {}

  bool _isTargetting = false;
  Beam _tracerBeam;
};

/// A beam to each dragon that it heals.
class HealerDefenseView final : public DefenseView {
  void InitView() override;
  void EngineUpdate() override;
  void UpdateAttack() override {}
  void OnStartAttack() override {}
  void ShowChargeFX(bool /*firstTime*/) override {}
  void OnHeal(const BattleList<BattleDragonController*>& healed);
  void OnStopAttack() { OnHeal({}); }

  std::vector<std::pair<BattleDragonController*, Beam>> _beams;
};

/// Lightning from dragon to dragon, for as long as they are stunned.
class ChainDefenseView final : public DefenseView {
  void InitView() override;
  void EngineUpdate() override;
  void UpdateAttack() override {}
  void OnAttack(const BattleList<BattleDragonController*>& hit);
  void UpdateBeams(bool showImpact);
  void ClearBeams();

  std::vector<BattleDragonController*> _hitEnemies;
  std::vector<Beam> _beams;
  // Seconds until the chain ends, and until it is laid anew around a dragon that has died.
  float _remaining = 0;
  std::optional<float> _untilRefresh;
};

}  // namespace Game::DeterministicBattle::View
