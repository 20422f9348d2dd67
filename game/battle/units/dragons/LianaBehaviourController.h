#pragma once

#include <optional>

#include "engine/core/Event.h"
#include "game/battle/units/dragons/AbilityParts.h"

namespace Game::DeterministicBattle::Controller {

struct LianaValues {
  int Range = 0;
  // Times in milliseconds. The search cools down after each pull; the target's stun ends so long after the
  // first blow; the vine's whole length takes the movement time.
  int CooldownTime = 0;
  int StunCooldownTime = 0;
  int MovementTime = 1;
  int ChargingUpTime = 0;
  /// Pulls; below 0 there is no end.
  int Repetitions = 0;
  int FirstHitMultiplier = 1;
  bool AdjacentLanes = false;
};

/// Throws a vine at an enemy out of the dragon's own reach, which stuns it, and pulls the dragon over to it.
/// Nothing harms the dragon on its flight, and its first blow is a hard one.
class LianaBehaviourController final : public DragonBehaviourController {
 public:
  LianaBehaviourController(BattleDragonController* dragon, std::string_view name, const LianaValues& values);

  /// Of the present throw.
  BattleEntityController* GetTarget() const { return _target; }
  Engine::Event<> OnStartChargesUp;
  Engine::Event<> OnStartThrow;
  /// The dragon starts to fight, after a throw or without one.
  Engine::Event<> OnEndThrow;
  Engine::Event<> OnRemoveThrowing;
  void Update(int deltaMillis) override;
  void DragonStateWillChangeTo(DragonState newState) override;

 private:
  enum class LianaState : int { WALKING_OR_ATTACKING = 0, CHARGING_UP = 1, WAITING_PULLING = 2 };

  /// What the dragon's next blow is.
  enum class Blow : int {
    Ordinary,
    /// It has just landed, and the blow will be a hard one.
    AfterPull,
    /// The first of a fight, from which the stun runs out.
    First
  };

  void Search(int deltaMillis);
  void ChargeUp(int deltaMillis);
  void Pull(int deltaMillis);
  bool EndPull(bool hasArrived);
  void StartThrow();
  void StartFight();
  /// Whether the step has reached the destination.
  bool UpdateMovement(int deltaMillis);
  void ResetBehaviour(bool moving);
  /// Lets go of whoever is held and isn't chosen again.
  void ChooseTarget();
  BattleEntityController* GetClosestTarget() const;
  /// Whether an entity at that distance is out of the dragon's reach, but not of the vine's.
  bool IsInReach(int distance) const;
  void LimitStunOfTarget(int time);
  void OnDoDamage();

  LianaValues _values;
  Fix64 _movementSpeed;
  int _repetitions;
  int _accumulatedChargingUpTime = 0;
  int _accumulatedCooldownTime = 0;
  /// From the first blow on: the time until the target's stun ends.
  std::optional<int> _untilStunEnds;
  Blow _blow = Blow::Ordinary;
  /// Whom the vine has stunned without end, perhaps since the dragon has never struck it.
  BattleEntityController* _heldTarget = nullptr;
  /// The vine is never thrown again.
  bool _castleReached = false;
  Fix64Vector _destinyPosition;
  BattleEntityController* _target = nullptr;
  LianaState _lianaState = LianaState::WALKING_OR_ATTACKING;
};

}  // namespace Game::DeterministicBattle::Controller
