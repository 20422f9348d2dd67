#pragma once

#include "engine/core/Event.h"
#include "game/battle/units/dragons/AbilityParts.h"

/// What happens to the hits that a dragon takes, and how it gets health back. The first four take the hits
/// over: they alone decide what reaches the dragon's health.
namespace Game::DeterministicBattle::Controller {

/// An armour with health of its own. The hit that breaks it does no further harm.
class ArmourHealthBehaviourController final : public DragonBehaviourController {
 public:
  ArmourHealthBehaviourController(BattleDragonController* dragon, std::string_view name, Fix64 armourHealth);

  Fix64 GetArmoutHealthMax() const { return _armourHealthMax; }
  Fix64 GetAmourHealthCurrent() const { return _armourHealthCurrent; }
  bool HasArmour() const { return _hasArmour; }
  /// The armour broke.
  Engine::Event<> OnHitReceived;
  void OnHit(const HitInfo& info) override;

 private:
  Fix64 _armourHealthMax;
  Fix64 _armourHealthCurrent;
  bool _hasArmour = true;
};

/// A shield that takes a number of hits, however hard.
class KnightBehaviourController final : public DragonBehaviourController {
 public:
  KnightBehaviourController(BattleDragonController* dragon, std::string_view name, int hitsToBlock);

  int GetBlockedHits() const { return _blockedHits; }
  Engine::Event<> OnHitReceived;
  void OnHit(const HitInfo& info) override;

 private:
  int _hitsToBlock;
  int _blockedHits = 0;
};

/// No single hit does more damage than the cap.
class ForceShieldBehaviourController final : public DragonBehaviourController {
 public:
  ForceShieldBehaviourController(BattleDragonController* dragon, std::string_view name, Fix64 baseDamageCap,
                                 int continuosDamageTicksPerSec);

  /// For the view.
  int GetContinuosDamageTicksPerSec() const { return _continuosDamageTicksPerSec; }
  Engine::Event<> OnHitReceived;
  void OnHit(const HitInfo& info) override;

 private:
  Fix64 _baseDamageCap;
  int _continuosDamageTicksPerSec;
};

/// Heals itself every second, once nobody has hit it for a while.
class GolemBehaviourController final : public DragonBehaviourController {
 public:
  GolemBehaviourController(BattleDragonController* dragon, std::string_view name, int time, Fix64 healAmount);

  Engine::Event<> OnDragonHealed;
  Engine::Event<> OnDragonHit;
  void OnHit(const HitInfo& info) override;
  void Update(int deltaMillis) override;

 private:
  int _time;
  Fix64 _healAmount;
  int _millisSinceLastAttack = 0;
  int _millisHealing = 0;
};

/// Doesn't fight: it follows the wounded of its side and heals everybody around the one that it tends.
class HealerBehaviourController final : public DragonBehaviourController {
 public:
  HealerBehaviourController(BattleDragonController* dragon, std::string_view name, int healRadius,
                            bool adjacentLanes);
  void Update(int deltaMillis) override;

 private:
  void Tend(int deltaMillis);
  void Follow(int deltaMillis);
  /// Towards the enemy's castle, but no closer to it than to a friend.
  void Walk(int deltaMillis);
  /// Whether a dragon stands where it can be healed. For those behind it, it can only wait.
  bool IsAhead(const BattleDragonController& dragon) const;
  BattleDragonController* GetClosestDragon(bool injured) const;
  void HealDragonsInTargetRadius(Fix64 amount);

  int _healRadius;
  bool _adjacentLanes;
  Fix64 _accumulatedHealth;
  /// Of the one that it tends.
  int _timeWithoutWounds = 0;
  TeamAttackPointController* _movementTarget = nullptr;
  BattleDragonController* _healTarget = nullptr;
};

/// Turns the dragon into its next stage from time to time. What it has lost of its health stays lost.
class GrowthBehaviourController final : public DragonBehaviourController {
 public:
  using StageList = BattleList<BattleDragonModel*>;

  GrowthBehaviourController(BattleDragonController* dragon, std::string_view name, int timeToEvolve,
                            StageList stages);

  const StageList& GetStages() const { return _stages; }
  int GetCurrentEvolutionIndex() const { return _currentEvolutionIndex; }
  /// Raised with the new stage's card.
  Engine::Event<int> OnModelChange;
  void Update(int deltaMillis) override;

 private:
  void Become(const BattleDragonModel& stage);

  StageList _stages;
  int _currentEvolutionIndex = 0;
  int _timeToEvolve;
  int _millisSinceLastEvolution = 0;
};

}  // namespace Game::DeterministicBattle::Controller
