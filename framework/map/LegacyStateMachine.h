#pragma once

#include <map>
#include <memory>

#include "engine/core/Errors.h"
#include "engine/scene/World.h"

namespace KT::Utils {

/// A state of the map, of a building or of a touch.
class ILegacyState {
 public:
  virtual ~ILegacyState() = default;
  /// It has been asked for, and is pending.
  virtual void OnStateLoad() {}
  /// It runs, and another has been asked for: once for each request.
  virtual void OnStateUnload() {}
  virtual void OnStateEnter() {}
  /// The machine's current state is the next one already.
  virtual void OnStateExit() {}
  virtual void Update() {}
  virtual void FixedUpdate() {}
};

/// States by id, and transitions between them. A change that is asked for takes effect in the first `Update`
/// after its delay, and a later request replaces it.
template <class TIdState, class TIdTransition, class TState = ILegacyState>
class LegacyStateMachine {
 public:
  /// Null before the first change has taken effect.
  TState* GetCurrentState() const { return _current.get(); }
  TIdState GetCurrentStateId() const { return _currentId; }
  bool IsInTransition() const { return _next != nullptr; }

  TState& GetState(TIdState id) const {
    const auto found = _states.find(id);
    if (found == _states.end()) throw Engine::KeyNotFoundError("There is no state with this id");
    return *found->second;
  }

  void AddState(TIdState id, std::shared_ptr<TState> state) {
    if (!_states.emplace(id, std::move(state)).second)
      throw Engine::DuplicateKeyError("There is a state with this id already");
  }

  void SetTransition(TIdTransition trans, TIdState current, TIdState next) {
    _transitions[{trans, current}] = next;
  }
  /// From every state that has no entry of its own.
  void SetTransition(TIdTransition trans, TIdState next) { _defaultTransitions[trans] = next; }

  /// An unknown id gives false, and drops the change that was pending.
  bool ChangeToState(TIdState id, float deltaTime = 0) {
    const auto found = _states.find(id);
    _next = found == _states.end() ? nullptr : found->second;
    if (!_next) return false;
    Tell(_current, &ILegacyState::OnStateUnload);
    _secondsToNext = deltaTime;
    _nextId = id;
    Tell(_next, &ILegacyState::OnStateLoad);
    return true;
  }

  /// From the running state, also while a change is pending. Without an entry nothing changes.
  bool ChangeToStateWithTransition(TIdTransition trans, float deltaTime = 0) {
    if (const auto found = _transitions.find({trans, _currentId}); found != _transitions.end())
      return ChangeToState(found->second, deltaTime);
    const auto found = _defaultTransitions.find(trans);
    return found != _defaultTransitions.end() && ChangeToState(found->second, deltaTime);
  }

  /// Once in each frame.
  void Update() {
    _secondsToNext -= Engine::World::Get().GetTime().GetDelta();
    if (_next && _secondsToNext <= 0) {
      const auto previous = std::exchange(_current, std::exchange(_next, nullptr));
      _currentId = _nextId;
      Tell(previous, &ILegacyState::OnStateExit);
      Tell(_current, &ILegacyState::OnStateEnter);
    }
    Tell(_current, &ILegacyState::Update);
  }

  void FixedUpdate() { Tell(_current, &ILegacyState::FixedUpdate); }

  /// Ends the running state and forgets all states. The transitions stay.
  void Dispose() {
    _states.clear();
    _next = nullptr;
    Tell(_current, &ILegacyState::OnStateUnload);
    Tell(_current, &ILegacyState::OnStateExit);
    _current = nullptr;
  }

 private:
  /// By value, since a hook may dispose of the machine.
  static void Tell(std::shared_ptr<TState> state, void (ILegacyState::*hook)()) {
    if (state) ((*state).*hook)();
  }

  std::map<TIdState, std::shared_ptr<TState>> _states;
  std::map<std::pair<TIdTransition, TIdState>, TIdState> _transitions;
  std::map<TIdTransition, TIdState> _defaultTransitions;
  std::shared_ptr<TState> _current;
  std::shared_ptr<TState> _next;
  TIdState _currentId{};
  TIdState _nextId{};
  float _secondsToNext = 0;
};

}  // namespace KT::Utils
