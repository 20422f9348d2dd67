#pragma once

#include <map>
#include <memory>
#include <typeindex>

#include "engine/core/Errors.h"
#include "engine/scene/World.h"

namespace Quarrow::Utils {

/// A state of a `StateMachine`. Each switch by type runs on a new copy.
class IState {
 public:
  virtual ~IState() = default;
  virtual std::shared_ptr<IState> Clone() const = 0;
  /// A change to this state was requested; it comes later.
  virtual void OnStateLoad() {}
  /// A change away from this state was requested.
  virtual void OnStateUnload() {}
  virtual void OnStateEnter() {}
  virtual void OnStateExit() {}
  virtual void Update() {}
  virtual void FixedUpdate() {}
};

/// Switches between states on request or by named transitions, now or after a delay, but always inside its
/// own `Update`. Its owner calls that once a frame, and `FixedUpdate` once a fixed step.
template <class Transition, class StateType, class State>
class StateMachineOf {
 public:
  const std::shared_ptr<State>& GetCurrentState() const { return _currentState; }
  const StateType& GetCurrentStateType() const { return _currentStateType; }
  /// That of the state that was left last.
  const StateType& GetLastStateType() const { return _lastStateType; }
  bool IsInTransition() const { return _nextState != nullptr; }

  /// Every switch to this type gets a copy of `state`.
  void DefineState(StateType type, std::shared_ptr<State> state) { _states[type] = std::move(state); }
  /// Holds in one state only, and there before those that hold in all.
  void DefineTransition(StateType from, Transition trans, StateType to) {
    _stateTransitions.insert_or_assign({trans, from}, to);
  }
  void DefineTransition(Transition trans, StateType to) { _transitions.insert_or_assign(trans, to); }

  /// False, and nothing else, when the type isn't defined.
  bool ChangeToState(StateType type, float deltaTime = 0) {
    const auto found = _states.find(type);
    if (found == _states.end()) return false;
    return ChangeToState(type, std::dynamic_pointer_cast<State>(Engine::Require(found->second)->Clone()),
                         deltaTime);
  }
  /// A change that was still to come is forgotten.
  bool ChangeToState(StateType type, std::shared_ptr<State> state, float deltaTime = 0) {
    Engine::Require(state);
    if (const auto current = _currentState) current->OnStateUnload();
    _nextStateDeltaTime = deltaTime;
    _nextStateType = type;
    _nextState = state;
    state->OnStateLoad();
    return true;
  }
  bool ChangeToStateWithTransition(Transition trans, float deltaTime = 0) {
    const auto own = _stateTransitions.find({trans, _currentStateType});
    if (own != _stateTransitions.end()) return ChangeToState(own->second, deltaTime);
    const auto common = _transitions.find(trans);
    return common != _transitions.end() && ChangeToState(common->second, deltaTime);
  }

  void Update() {
    _nextStateDeltaTime -= Engine::World::Get().GetTime().GetDelta();
    if (_nextState && _nextStateDeltaTime <= 0) Switch();
    if (const auto current = _currentState) current->Update();
  }
  void FixedUpdate() {
    if (const auto current = _currentState) current->FixedUpdate();
  }

  /// Leaves the current state.
  void Dispose() {
    _nextState = nullptr;
    const auto current = _currentState;
    if (!current) return;
    current->OnStateUnload();
    current->OnStateExit();
    _currentState = nullptr;
  }

 private:
  void Switch() {
    const auto left = std::exchange(_currentState, std::exchange(_nextState, nullptr));
    const StateType leftType = std::exchange(_currentStateType, _nextStateType);
    const auto entered = _currentState;
    if (left) {
      _lastStateType = leftType;
      left->OnStateExit();
    }
    entered->OnStateEnter();
  }

  float _nextStateDeltaTime = 0;
  StateType _nextStateType{};
  std::shared_ptr<State> _nextState;
  StateType _lastStateType{};
  std::map<std::pair<Transition, StateType>, StateType> _stateTransitions;
  std::map<Transition, StateType> _transitions;
  std::map<StateType, std::shared_ptr<State>> _states;
  StateType _currentStateType{};
  std::shared_ptr<State> _currentState;
};

/// Names a class; by default none.
struct StateClass {
  StateClass(std::type_index type = typeid(void)) : Type(type) {}
  std::type_index Type;
  friend auto operator<=>(const StateClass&, const StateClass&) = default;
};

/// A machine whose states are known by their classes.
template <class Transition, class State = IState>
class StateMachine : public StateMachineOf<Transition, StateClass, State> {
  using Base = StateMachineOf<Transition, StateClass, State>;

 public:
  using Base::ChangeToState;
  using Base::DefineState;
  using Base::DefineTransition;

  void DefineState(std::shared_ptr<State> state) {
    const State& prototype = *Engine::Require(state);
    DefineState(std::type_index(typeid(prototype)), std::move(state));
  }
  template <class S>
  void DefineState(std::shared_ptr<State> state) {
    DefineState(std::type_index(typeid(S)), std::move(state));
  }
  template <class F, class T>
  void DefineTransition(Transition trans) {
    DefineTransition(std::type_index(typeid(F)), trans, std::type_index(typeid(T)));
  }
  template <class T>
  void DefineTransition(Transition trans) {
    DefineTransition(trans, std::type_index(typeid(T)));
  }
  template <class S>
  bool ChangeToState(float deltaTime = 0) {
    return ChangeToState(std::type_index(typeid(S)), deltaTime);
  }
  template <class S>
  bool ChangeToState(std::shared_ptr<State> state, float deltaTime = 0) {
    return ChangeToState(std::type_index(typeid(S)), std::move(state), deltaTime);
  }
};

}  // namespace Quarrow::Utils
