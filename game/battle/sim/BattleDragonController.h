#pragma once

#include <span>

#include "engine/core/Ref.h"
#include "game/battle/sim/BehaviourControllers.h"
#include "game/battle/sim/Notification.h"

namespace Game::DeterministicBattle::Controller {

/// One dragon on the board. It deploys, walks towards the nearest enemy of its lane, picks targets, strikes
/// once in each attack cycle, waits behind stones of its own side or shoots over them, and dies. Its
/// behaviours take part in all of it.
///
/// Two clocks run an attack: the hit clock fires when it exceeds `AttackSpeed`; the cycle clock ends the
/// cycle when it reaches it.
class BattleDragonController final : public BattleEntityController {
 public:
  using DragonState = Controller::DragonState;

  /// Of what a ranged dragon throws.
  static constexpr int kProjectileSpeed = 500;
  /// Beyond its range, a dragon still sees a stone in front of it, and holds on to its target.
  static constexpr int kRangeTolerance = 25;

  BattleEntityController* GetAttackTarget() const { return _attackTarget; }
  void SetAttackTarget(BattleEntityController* value) { _attackTarget = value; }
  BattleEntityController* GetMovementTarget() const { return _movementTarget; }
  void SetMovementTarget(BattleEntityController* value) { _movementTarget = value; }
  /// The own side's stone behind which the dragon waits or over which it shoots.
  BattleEntityController* GetStoneTarget() const { return _stoneTarget; }
  void SetStoneTarget(BattleEntityController* value) { _stoneTarget = value; }
  int GetMillisSinceLastAttack() const { return _millisSinceLastAttack; }
  void SetMillisSinceLastAttack(int value) { _millisSinceLastAttack = value; }
  int GetMillisSinceLastAttackStarted() const { return _millisSinceLastAttackStarted; }
  void SetMillisSinceLastAttackStarted(int value) { _millisSinceLastAttackStarted = value; }

  BattleDragonController(MapController& map, BattleDragonModel* model, TeamController* team);

  BattleDragonModel* GetModel() const { return _dragonModel; }

  /// Raised with the requested state before every change.
  Notification<DragonState> OnDragonStateWillChange;
  Notification<> OnDragonMovedToAnotherLane;
  /// An attack fires; the dragon's own hit comes after it.
  Notification<> OnDoDamage;
  /// The dragon's own hit was launched.
  Notification<> OnDidDamage;
  Notification<int> OnIncreaseAttackTimeOffCombat;
  /// An attack cycle starts: true by the dragon's own clock, false when a target is chosen anew.
  Notification<bool> OnAttackCicleStart;
  Notification<const HitInfo&> OnReceiveHeal;
  Notification<const HitInfo&> OnReceiveDamage;

  void Update(int deltaMillis) override;

  DragonState GetState() const { return _state; }
  /// The change is announced first, and `Dying` is final: a change made by a listener is overwritten by the
  /// one that it heard of, unless the dragon is dying by then. What is `Dead` can only die.
  void SetState(DragonState newState);

  bool IsAlive() const override {
    return _state != DragonState::Dead && _state != DragonState::Dying && _dragonModel->IsAlive() &&
           _dragonModel->GetCurrentHealth() - GetExtraDamage() > Fix64::Zero;
  }
  void Hit(const HitInfo& info) override;
  void Heal(const HitInfo& info) override;
  bool IsTargetable() const override {
    for (const BaseBehaviorController* behaviour : _dragonModel->GetBehaviours()) {
      if (!behaviour->IsTargetable()) return false;
    }
    return true;
  }
  Fix64 GetDamage() const override { return _dragonModel->GetDamage(); }
  Fix64 GetCastleDamage() const { return _dragonModel->GetCastleDamage(); }
  std::int32_t GetHashCode() const override;

  /// Slows attack and walk.
  void Freeze(const FreezeInfo& info);
  /// The battle is over.
  void Kill(bool win);
  bool HasWonBattle() const { return _winBattle; }
  /// Tells the listeners of a hit that a behaviour applies by itself.
  void HitReceived(const HitInfo& info) { OnReceiveDamage(info); }
  void AttackCicleStartEvent() { OnAttackCicleStart(false); }
  void MoveToAnotherLaneEvent() { OnDragonMovedToAnotherLane(); }

  bool IsStunOrFrozen() const {
    return _dragonModel->GetAttackSpeedSlowFactor() >= kStunFactor ||
           _dragonModel->GetMovementSpeedSlowFactor() >= kStunFactor;
  }
  bool IsTargetDragon() const { return _attackTarget && _attackTarget->Is(EntityKind::Dragon); }
  /// `Damage` or `CastleDamage`, as the attack target asks for.
  Fix64 GetDamageOnTarget() const { return IsTargetDragon() ? GetDamage() : GetCastleDamage(); }
  /// A cycle was started and its time hasn't run out, in combat or out of it.
  bool HasJustAttacked() const { return _justAttacked; }
  /// How far a step moves the attack clocks under the dragon's slow and rage.
  int GetAttackStep(int deltaMillis) const;

  /// The nearest enemy unit or obstacle; ties go to the lower lane, to dragons, to the earlier in the list.
  BattleEntityController* FindClosestEnemy(bool inRange, bool checkStones,
                                           std::span<BattleEntityController* const> avoid = {}) const;
  /// The nearest obstacle in range that the dragon may attack, whether enemies stand there or not.
  ObstacleController* FindObstacleInRange() const;
  /// The enemy castle's point in the dragon's lane, or null.
  TeamAttackPointController* FindEnemyCastle() const;
  /// A stone may stand in two.
  bool IsInOwnLane(const BattleEntityController& entity) const {
    return entity.GetLane() == GetLane() || entity.Is(EntityKind::Stone);
  }
  /// The same for the lanes that `MapController::GetLanesAround` gives.
  bool IsInLanesAround(const BattleEntityController& entity, bool adjacentLanes) const {
    return IsInOwnLane(entity) ||
           (adjacentLanes && std::abs(entity.GetLane()->GetID() - GetLane()->GetID()) == 1);
  }
  bool IsTargetValid(BattleEntityController* entity, bool checkBehindMe) const;
  bool IsTargetValidAndInRange(BattleEntityController* entity, int offset) const;
  bool IsTargetValidAndInToDealDamage(BattleEntityController* entity) const;
  bool IsCurrentTargetValid(int offset) const { return IsTargetValidAndInRange(_attackTarget, offset); }
  /// Whether an entity of any side and lane lives, stands in the dragon's range and may be chosen.
  bool CanReach(const BattleEntityController* entity) const;
  /// Its range to an entity. The one that it attacks may be pushed away a little, as it may be itself.
  int GetReachTo(const BattleEntityController& entity) const {
    return _dragonModel->GetRange() + (&entity == _attackTarget ? kRangeTolerance : 0);
  }
  bool TargetIsGonnaBeDead() const;
  /// Of attack and movement. The dragon looks for others in its next step.
  void ForgetTargets();
  /// Looks for an enemy in range. Without one the dragon walks; with one it strikes anew, if asked to.
  void ResetTargetOrMoving(bool resetAttack);
  /// Whether the dragon gave up its target for a stone in front of it.
  bool CheckStoneAndChangeState();
  /// The push that separates the two bodies.
  Fix64Vector GetAvoidVector(const BattleDragonController& other) const;
  /// The x at which a dragon that is moved by force stays on the board: its own side's units end half a tile
  /// before the far end.
  Fix64 KeepOnBoard(Fix64 x) const;

  /// The hit clock also fires when it only reaches `AttackSpeed`. Without that, a hit at the very end of the
  /// cycle would never come where the steps meet that time to the millisecond.
  void LetStrikeAtEndOfCycle() { _strikesAtEndOfCycle = true; }
  /// Lines the attack clocks up for a cycle that is under way.
  void RestartAttackClocks();
  void UpdateMovement(Fix64 deltaSeconds);

  /// For the views, which set it.
  const Engine::Ref<View::BattleDragonView>& GetView() const { return _view; }
  void SetView(const Engine::Ref<View::BattleDragonView>& view) { _view = view; }

 private:
  void UpdateDeploy(int deltaMillis);
  void UpdateAttack(int deltaMillis);
  void UpdateAttackDragon(int deltaMillis);
  void UpdateMeleeWaitForStone();
  void UpdateRangeShootThroughtStone(int deltaMillis);
  void IncreaseAttackTimeOffCombat(int deltaMillis);
  void FindMovementTarget();
  void FindAttackTarget();
  Fix64Vector GetMovementPosition(Fix64 deltaSeconds);
  bool DoDamage();

  BattleDragonModel* _dragonModel;
  DragonState _state = DragonState::Deploying;
  int _millisToDeploy = 0;
  bool _justAttacked = false;
  bool _strikesAtEndOfCycle = false;
  bool _winBattle = false;
  Engine::Ref<View::BattleDragonView> _view;
  BattleEntityController* _attackTarget = nullptr;
  BattleEntityController* _movementTarget = nullptr;
  BattleEntityController* _stoneTarget = nullptr;
  int _millisSinceLastAttack = 0;
  int _millisSinceLastAttackStarted = 0;
};

}  // namespace Game::DeterministicBattle::Controller
