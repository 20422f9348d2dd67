#pragma once

#include <array>
#include <string_view>

#include "game/battle/sim/BattleEntityController.h"

namespace Game::DeterministicBattle::Controller {

enum class DragonState : int {
  Deploying = 0,
  Attacking = 1,
  Moving = 2,
  MovingBackwards = 3,
  Dead = 4,
  Idle = 5,
  Dying = 6,
  MeleeWaitForStone = 7,
  RangeShootThroughtStone = 8,
  IdleRangeShootThroughtStone = 9,
  WalkingRangeShootThroughtStone = 10,
  PushBack = 11
};

/// An ability or effect of a unit. The unit steps it, asks it at certain points, and leaves out those of its
/// own steps that the behaviour takes over.
///
/// Behaviours are made with `Attach`. Their constructors take the owner and the name first; they store their
/// values, take over steps and listen to the owner. Whatever changes the owner's state, meets other
/// behaviours or calls something that a derived class may override happens in `OnAttach`.
class BaseBehaviorController {
 public:
  BaseBehaviorController(const BaseBehaviorController&) = delete;
  BaseBehaviorController& operator=(const BaseBehaviorController&) = delete;
  virtual ~BaseBehaviorController() = default;

  /// The name of the behaviour set, or a fixed one. It belongs to the game data.
  std::string_view GetBehaviourName() const { return _behaviourName; }
  BattleEntityController* GetEntityController() const { return _owner; }
  MapController& GetMap() const { return _owner->GetMap(); }

  /// Set by the views.
  bool HasView() const { return _hasView; }
  void SetHasView(bool value) { _hasView = value; }

  bool Overrides(BehaviourProperty property) const {
    return (_overridden >> static_cast<int>(property) & 1) != 0;
  }
  /// A bit for each property.
  unsigned GetOverridden() const { return _overridden; }

  virtual void Update(int /*deltaMillis*/) {}
  /// A hit on an owner whose `GetDamage` some behaviour has taken over.
  virtual void OnHit(const HitInfo& /*info*/) {}
  /// Only the whole part counts.
  virtual Fix64 GetAttackMultiplier(const HitInfo& /*info*/) { return Fix64::One; }
  virtual bool IsTargetValid(BattleEntityController* /*entity*/) const { return true; }
  virtual bool IsTargetValidToDealDamage(BattleEntityController* /*entity*/) const { return true; }
  /// Whether enemies may choose the owner.
  virtual bool IsTargetable() const { return true; }

 protected:
  BaseBehaviorController(BattleEntityController* owner, BattleUnitModel* unit, std::string_view name)
      : _owner(owner), _unit(unit), _behaviourName(name) {}

  /// Runs once the behaviour stands in the owner's queue.
  virtual void OnAttach() {}

  /// Takes over a step of the owner. As in a list, a property that is added twice has to be removed twice.
  void AddProperty(BehaviourProperty property);
  void RemoveProperty(BehaviourProperty property);
  /// Leaves the owner in its next behaviour step.
  void QueueRemoval() { _unit->GetBehavioursToRemove().push_back(this); }

 private:
  template <class T, class Owner, class... Arguments>
  friend T* Attach(Owner* owner, std::string_view name, Arguments&&... arguments);
  void Join();
  virtual void RegisterEvents() {}

  BattleEntityController* _owner;
  BattleUnitModel* _unit;
  std::string_view _behaviourName;
  std::array<unsigned char, 14> _properties{};
  unsigned _overridden = 0;
  bool _hasView = false;
};

/// A behaviour of a dragon. It hears of every state change that the dragon is about to make and of every
/// change of lane, also after it has left the dragon.
class DragonBehaviourController : public BaseBehaviorController {
 public:
  /// What is left of a timed effect.
  int GetTimeRemaining() const { return _timeRemaining; }
  void SetTimeRemaining(int value) { _timeRemaining = value; }

  DragonBehaviourController(BattleDragonController* dragon, std::string_view name);

  BattleDragonController* GetDragon() const { return _dragon; }
  BattleDragonModel* GetModel() const { return _model; }

  virtual void DragonStateWillChangeTo(DragonState /*newState*/) {}
  virtual void DragonMovedToAnotherLane() {}

 protected:
  void UnRegisterStateChanges();

  int _timeRemaining = 0;

 private:
  void RegisterEvents() final;

  BattleDragonController* _dragon;
  BattleDragonModel* _model;
};

class SpellBehaviourController : public BaseBehaviorController {
 public:
  /// How long the effect lasts.
  int GetDuration() const { return _duration; }
  void SetDuration(int value) { _duration = value; }

  SpellBehaviourController(BattleSpellController* spell, std::string_view name);

  BattleSpellController* GetSpell() const { return _spell; }
  BattleSpellModel* GetModel() const { return _model; }

 protected:
  int _duration = 0;

 private:
  BattleSpellController* _spell;
  BattleSpellModel* _model;
};

class DefenseBehaviourController : public BaseBehaviorController {
 public:
  DefenseBehaviourController(DefenseController* defense, std::string_view name);

  DefenseController* GetDefense() const { return _defense; }
  DefenseModel* GetModel() const { return _model; }

 private:
  DefenseController* _defense;
  DefenseModel* _model;
};

/// Makes a behaviour for a dragon, spell or tower. It becomes active in the owner's next behaviour step, but
/// hears of state changes at once.
template <class T, class Owner, class... Arguments>
T* Attach(Owner* owner, std::string_view name, Arguments&&... arguments) {
  T* behaviour = owner->GetStorage().template Make<T>(owner, name, std::forward<Arguments>(arguments)...);
  static_cast<BaseBehaviorController*>(behaviour)->Join();
  return behaviour;
}

}  // namespace Game::DeterministicBattle::Controller
