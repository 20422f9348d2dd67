#pragma once

#include "game/battle/units/towers/DefenseController.h"
#include "game/battle/view/BattleView.h"
#include "game/battle/view/effects/Frost.h"
#include "game/model/towers/BattleTowerModel.h"

namespace Engine {
class Animator;
}

namespace Game::DeterministicBattle::Controller {
class SlowAttackDefenseBehaviourController;
}

namespace Game::DeterministicBattle::View {

using KT::Model::Game::BattleTowers::BattleTowerModel;

const BattleTowerModel& GetTowerCard(const DefenseController& tower);

/// Shows one tower until the scene ends. It grows from its platform, turns towards its target, and shows the
/// charge and the flash of each shot. Other kinds of towers add to that, or switch a step off.
///
/// Its figure may have the joints "Emitter", "Dummy" (where it charges), "b_control" (which turns) and
/// "b_control_v" (which tilts), and an animator with the parameter "shoot".
class DefenseView : public BattleView {
 public:
  /// The figure comes a frame later at the earliest.
  virtual void InitData(DefenseController* controller);
  void OnFrame() final;
  void OnDestroy() override { Engine::Destroy(_levelIndicator); }

  bool IsPlayer() const { return _isPlayer; }
  bool IsLoaded() const { return static_cast<bool>(_defenseObject); }
  /// The way in which it faces at rest.
  float GetFxRotationY() const { return GetFacing(_isPlayer); }
  /// The view's own object for a figure without the joint.
  SceneObject& GetEmitTransform() const { return _emitter ? *_emitter : *GetObject(); }
  KT::Skin& GetSkin() { return _skin; }

  void ShowLevelIndicator();
  void HideLevelIndicator();

 protected:
  /// Once, with the figure in place.
  virtual void InitView() {}
  /// In every frame from then on.
  virtual void EngineUpdate();
  /// In every frame in which the tower isn't stunned.
  virtual void UpdateAttack();
  virtual void RotateTower();
  virtual void OnStartAttack() { SetIsShooting(true); }
  virtual void OnDoDamage();
  /// When the tower begins to attack, and after each shot.
  virtual void ShowChargeFX(bool firstTime);

  /// Throws for a tower of another class.
  template <class T = DefenseController>
  T& GetController() const {
    return dynamic_cast<T&>(*_controller);
  }
  const BattleTowerModel& GetDataModel() const { return *_dataModel; }
  const KT::Model::Game::ZIZCombat::ZIZBehaviorSetModel& GetRow() const {
    return _dataModel->GetBehaviorSetModel();
  }
  SceneObject& GetFxChargeTransform() const { return _chargeJoint ? *_chargeJoint : *GetObject(); }
  /// The whole figure turns where it has no joint for that.
  Engine::Transform& GetControlDummy() const;

  bool IsStunned() const { return _controller->GetModel()->GetAttackSpeedSlowFactor() >= kStunFactor; }
  bool IsBattleEnded() const;
  float GetSpeedOfEffects() const;
  /// Lets the animator run as fast as rage and slow let the tower attack.
  void UpdateAnimationSpeed() const;
  /// Sets the animator's "shoot", also of one that is still to come.
  void SetIsShooting(bool isShooting);
  /// One frame's share of a smooth turn.
  void TurnTowards(const Quaternion& rotation) const;

  Effect _chargeFx;

 private:
  Routine DownloadAsset();
  void PlaceFigure(SceneObject& original);
  void Appear();
  Routine ShowChargeNextFrame(std::string name);

  DefenseController* _controller = nullptr;
  const BattleTowerModel* _dataModel = nullptr;
  bool _isPlayer = false;
  bool _isAttacking = false;
  bool _isShootingDue = false;

  Ref<SceneObject> _defenseObject;
  Ref<Engine::Animator> _animator;
  Ref<SceneObject> _emitter;
  Ref<SceneObject> _chargeJoint;
  Ref<SceneObject> _controlDummy;
  KT::Skin _skin;
  Ref<SceneObject> _levelIndicator;
};

/// Ice on a slowed tower and its castle. It stands on the object of the tower's view, and ends with the ice.
class FreezerDefenseBehaviourView final : public BattleView {
 public:
  void InitData(SlowAttackDefenseBehaviourController* controller);
  void OnFrame() override;

 private:
  SlowAttackDefenseBehaviourController* _controller = nullptr;
  std::optional<Frost> _frost;
  Effect _castleEffect;
};

}  // namespace Game::DeterministicBattle::View
