#pragma once

#include <span>

#include "engine/core/Event.h"
#include "engine/core/Ref.h"
#include "game/battle/sim/BattleEntityController.h"

namespace Game::DeterministicBattle::Controller {

/// A tower, in one of the three slots of its side. The plain one is the archer and the cannon: it picks the
/// nearest enemy in range on all lanes and fires once in each attack cycle; other kinds replace parts of
/// that.
class DefenseController : public BattleEntityController {
 public:
  /// The effective length of a cycle, for the views.
  int GetCurrentAttackSpeed() const { return _currentAttackSpeed; }
  void SetCurrentAttackSpeed(int value) { _currentAttackSpeed = value; }
  /// From the tower to the point on the lane from which its range counts.
  int GetOffset() const { return _offset; }
  void SetOffset(int value) { _offset = value; }
  BattleEntityController* GetTarget() const { return _target; }
  void SetTarget(BattleEntityController* value) { _target = value; }
  TeamController* GetTeam() const { return _team; }
  void SetTeam(TeamController* value) { _team = value; }
  /// In an attack cycle.
  bool IsAttacking() const { return _attacking; }
  void SetIsAttacking(bool value) { _attacking = value; }
  int GetMillisSinceLastAttack() const { return _millisSinceLastAttack; }
  void SetMillisSinceLastAttack(int value) { _millisSinceLastAttack = value; }
  int GetMillisSinceLastAttackStarted() const { return _millisSinceLastAttackStarted; }
  void SetMillisSinceLastAttackStarted(int value) { _millisSinceLastAttackStarted = value; }
  /// The tower does nothing while this is above 0.
  int GetRemainingDeployMillis() const { return _remainingDeployMillis; }
  void SetRemainingDeployMillis(int value) { _remainingDeployMillis = value; }

  DefenseController(MapController& map, DefenseModel* model, TeamController* team);

  DefenseModel* GetModel() const { return _defenseModel; }
  Engine::Event<> OnStartAttack;
  Engine::Event<> OnDoDamage;

  void Update(int deltaMillis) override;
  /// The tower was put into its slot.
  virtual void ActiveDefense() {}

  /// The model keeps it in hundredths.
  Fix64 GetDamage() const override { return _defenseModel->GetDamage() / 100; }
  bool CanTarget(const BattleDragonModel& other) const { return _defenseModel->CanTarget(other); }
  using BattleEntityController::IsInRange;
  /// Between the tower's least and greatest reach, whatever range is asked for.
  bool IsInRange(const BattleEntityController& other, int range) const override;
  /// Orders dragons by their distance, for `ListExtensions::InsertionSort` only: it never calls two equal.
  int CompareDistance(const BattleDragonController& dragon1, const BattleDragonController& dragon2) const;
  /// The nearest enemy in range, or null. Ties go to the lower lane, then to the earlier in the list.
  BattleDragonController* EnemyOnRange(std::span<BattleDragonController* const> avoidEnities,
                                       bool avoidUnitOnDeployState) const;
  std::int32_t GetHashCode() const override;

  /// For the views, which set it.
  const Engine::Ref<View::DefenseView>& GetView() const { return _view; }
  void SetView(const Engine::Ref<View::DefenseView>& view) { _view = view; }

 protected:
  static constexpr int kTimeFactor = 100;

  virtual void NotifyStartAttack();
  virtual void FindTarget() { FindTarget(false); }
  virtual void DoDamage();
  virtual void UpdateAttack(int deltaMillis);

  void UpdateBehaviours(int deltaMillis);
  /// The behaviours' step, and whether the tower is deployed after it: how most kinds' update begins.
  bool UpdateDeployment(int deltaMillis);
  bool IsStunned() const { return _defenseModel->GetAttackSpeedSlowFactor() >= kStunFactor; }
  /// How far a step moves the attack clocks under the tower's slow and rage.
  int GetAttackStep(int deltaMillis) const;
  /// `CurrentAttackSpeed` of a cycle of that length under the tower's slow and rage.
  int GetSlowedAttackSpeed(int attackSpeed) const;
  /// Attacks the nearest enemy in range, unless there is a living target.
  void FindTarget(bool avoidUnitOnDeployState);
  /// Whether there is a living target and a battle to fire in. Otherwise the tower stops attacking.
  bool CheckTargetToFire();
  /// What a shot carries.
  HitInfo MakeHit(Fix64 damage) const { return {damage, -1, Fix64Vector::zero}; }
  /// Turns to another enemy when the shot that has just left kills the target.
  void RetargetAfterLethalShot(Fix64 damage);

  int _currentAttackSpeed = 0;
  int _offset = 0;
  BattleEntityController* _target = nullptr;
  TeamController* _team = nullptr;
  bool _attacking = false;
  int _millisSinceLastAttack = 0;
  int _millisSinceLastAttackStarted = 0;
  int _remainingDeployMillis = 0;

 private:
  DefenseModel* _defenseModel;
  Engine::Ref<View::DefenseView> _view;
};

}  // namespace Game::DeterministicBattle::Controller
