#pragma once

#include "engine/core/Event.h"
#include "game/battle/units/dragons/AbilityParts.h"

/// Other ways to walk: charges, and dragons that keep neither to their lane nor their distance.
namespace Game::DeterministicBattle::Controller {

/// Gathers speed while it walks. The first attack after that hits harder, and the dragon starts anew.
class BullBehaviourController final : public DragonBehaviourController {
 public:
  /// `chargeTimer` is the walk before a charge; below 0 `repetitions` have no end.
  BullBehaviourController(BattleDragonController* dragon, std::string_view name, Fix64 damageMultiplier,
                          Fix64 chargeSpeedMultiplier, int chargeTimer, int repetitions);

  Engine::Event<> OnChargeStarts;
  Engine::Event<> OnChargeEnds;
  Engine::Event<> OnChargeCancel;
  void Update(int deltaMillis) override;
  void DragonStateWillChangeTo(DragonState newState) override;

 private:
  void StartFight();
  void ChargeEnemy();
  void StartMoving();
  void CancelCharge();

  int _chargeTimer;
  int _damageMultiplier;
  int _repetitions;
  bool _charging = false;
  bool _loading = true;
  int _timeToCharge;
  int _timeToResetCharge;
  /// No charge has hit yet.
  bool _firstCharge = true;
  bool _resetCharge = false;
  Fix64 _movementSpeed;
};

/// Rushes out when the dragon first walks: faster, through the crowd, and nothing harms it. The charge lasts
/// for a time or until the first fight, and its protection a little longer.
class InvulnerableChargeMovementBehaviourController final : public DragonBehaviourController {
 public:
  InvulnerableChargeMovementBehaviourController(BattleDragonController* dragon, std::string_view name,
                                                int speedMultiplier, int invulnerableTime,
                                                bool invulnerableUntilContact, bool isArmadillo);

  /// For the view, which hides the dragon in its ball.
  bool IsArmadillo() const { return _isArmadillo; }
  Engine::Event<> OnChargeStarts;
  Engine::Event<> OnChargeEnds;
  /// The charge ends since the dragon fights or stands still.
  Engine::Event<> OnChargeEndsAndIdle;
  void DragonStateWillChangeTo(DragonState newState) override;
  void OnHit(const HitInfo& info) override;
  void Update(int deltaMillis) override;

 private:
  void UpdateCharge(int deltaMillis);
  ObstacleController* FindStoneInTheWay() const;
  void StopAtStone(ObstacleController* stone);
  void GiveSpeedBack();
  void UpdateEnd(int deltaMillis, const Engine::Event<>& ended);
  void RemoveBehaviour();

  bool _invulnerableUntilContact;
  int _invulnerableTime;
  bool _triggered = false;
  bool _charging = false;
  bool _attackTriggered = false;
  int _timeToRemoveInvincible;
  bool _resetBehaviour = false;
  bool _isArmadillo;
  Fix64 _movementSpeed;
};

/// The dragon attacks into other lanes, and changes over when it has drifted more than half a tile away.
class LaneFreeBehaviourController final : public DragonBehaviourController {
 public:
  LaneFreeBehaviourController(BattleDragonController* dragon, std::string_view name);
  void Update(int deltaMillis) override;
};

/// Nobody pushes the dragon aside.
class IgnoreNeighboursBehaviourController final : public DragonBehaviourController {
 public:
  IgnoreNeighboursBehaviourController(BattleDragonController* dragon, std::string_view name);
};

}  // namespace Game::DeterministicBattle::Controller
