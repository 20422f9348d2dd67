#pragma once

#include "game/battle/view/towers/DefenseView.h"

/// Towers that show what they do through effects and parts of their figures.
namespace Game::DeterministicBattle::View {

/// Bubbles while it waits, and pours over the middle of its range.
class CauldronDefenseView final : public DefenseView {
  void InitView() override;
  void EngineUpdate() override;
  void RotateTower() override {}
  void OnDoDamage() override;
  void ShowChargeFX(bool /*firstTime*/) override {}
  Routine Refill();
  Effect ShowInPot(const std::string& name) const;
  Vector3 GetMiddleOfRange() const;

  bool _isCharged = false;
  Effect _chargedFX;
  Effect _firstChargedFx;
};

/// The worker's tower, whose worker comes out to repair, and the mana tower, whose gem grows.
class ProgressDefenseView final : public DefenseView {
  void InitView() override;
  void EngineUpdate() override;
  void ShowChargeFX(bool firstTime) override;
  void OnWorkStarts() { SetIsShooting(true); }
  void OnHeal(Fix64 amount);
  void OnEarn(Fix64 amount);
  void ShowAmount(Fix64 amount, const std::string& sprite);
  Routine ShowWorker();
  Routine Recharge();

  Ref<SceneObject> _gem;
  Ref<SceneObject> _worker;
  Effect _glow;
};

/// A shield over the castle for as long as that has armour.
class ShieldDefenseView final : public DefenseView {
  void EngineUpdate() override;
  void OnStartAttack() override {}
  void ShowChargeFX(bool /*firstTime*/) override {}

  Effect _shieldFx;
};

/// A puff whenever dragons come out.
class SpawnerDefenseView final : public DefenseView {
  void InitView() override;
  void UpdateAttack() override {}
  void OnSpawnEnds(const BattleList<Fix64Vector>& positions);
};

/// Three arrows lie ready on the joints "Emitter1" to "Emitter3".
class TripleArcherDefenseView final : public DefenseView {
 public:
  /// Where an arrow of a volley starts. The one that lay there is gone for a second.
  Vector3 GetEmitterTransform(int index);

 private:
  struct Cannon {
    Ref<SceneObject> Joint;
    Effect Rocket;
  };

  void InitView() override;
  void RotateTower() override {}
  Routine Reload(Effect rocket);

  std::array<Cannon, 3> _cannons;
};

class BowlerDefenseView final : public DefenseView {
  void RotateTower() override {}
};

}  // namespace Game::DeterministicBattle::View
