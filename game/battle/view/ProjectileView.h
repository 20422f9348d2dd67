#pragma once

#include "game/battle/view/BattleView.h"

namespace Game::DeterministicBattle::View {

/// Shows a projectile's flight and its impact. One that is thrown in an arc follows the simulation. One that
/// flies straight slides from the mouth or muzzle to the target's body, by the share of its way that is left.
class ProjectileView : public BattleView {
 public:
  void Init(ProjectileController* controller);
  void OnFrame() override;

 protected:
  /// Sets the origin and the length of the way, and turns the view for the start.
  virtual void CalculateOriginPosition();
  void SetOrigin(const Vector3& position, const Fix64Vector& gamePoint);

  ProjectileController* _controller = nullptr;

 private:
  void SetupTarget();
  /// These three give the name of what flies.
  std::string SetupDragonSender(const BattleDragonController& sender);
  std::string SetupSpellSender(const BattleSpellController& sender);
  std::string SetupDefenseSender(const DefenseController& sender);
  void ShowCrosshair(bool isPlayer);
  void Fly();
  void Land();

  // Names of effects, and of a sound.
  std::string _impact;
  std::string _castleImpact;
  std::string _special;
  std::string _impactSound;
  bool _forceTileCentered = false;

  bool _isThrown = false;
  Vector3 _originPos;
  /// In game units; never 0.
  int _originalDistance = 1;
  /// As they were when the target last lived.
  Vector3 _targetPos;
  Fix64Vector _lastTargetPosition;
  BattleEntityController* _target = nullptr;
  /// One of these two moves it.
  Glide<Vector3> _place;
  Glide<float> _shareLeft;

  Effect _projectileObject;
  Effect _crosshair;
};

/// An arrow that leaves from its own place on the triple archer's tower.
class TripleArcherProjectileView final : public ProjectileView {
  void CalculateOriginPosition() override;
};

}  // namespace Game::DeterministicBattle::View
