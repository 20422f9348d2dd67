/*
 * Hands an action to whatever is registered for a type that it is or derives from. Registration
 * files handlers and callbacks under their type, one entry per type in order of first
 * registration, and `HandleAction` walks the entries, each of which tries a cast to its own type.
 * Both sides share a count of running walks: while it is above 0, handlers may join or leave an
 * entry, but no entry may be added or removed.
 */
#pragma once

#include <memory>
#include <typeindex>
#include <vector>

#include "engine/core/Described.h"
#include "engine/core/Event.h"

namespace Quarrow::Utils {

/// Carries out actions of type `T` on a state.
template <class S, class T>
class IActionHandler {
 public:
  virtual ~IActionHandler() = default;
  virtual void HandleAction(S& state, T& action) = 0;
};

/// An action that carries itself out.
template <class S>
class IAppliable {
 public:
  virtual ~IAppliable() = default;
  virtual void Apply(S& state) = 0;
};

template <class S>
class AppliableActionHandler final : public IActionHandler<S, IAppliable<S>> {
 public:
  void HandleAction(S& state, IAppliable<S>& action) override { action.Apply(state); }
};

/// Hands an action to everything that is registered for its class, one of its bases or an interface of it.
/// `IAppliable` actions are always carried out.
template <class S, class T>
class ActionHandlerOf {
 public:
  template <class K>
  using Action = Engine::Callback<void(S&, K&)>;

  // The entry made first is walked first, so an action's own `Apply` runs before handlers
  // registered later for other types.
  ActionHandlerOf() { Register<IAppliable<S>>(std::make_shared<AppliableActionHandler<S>>()); }

  template <class K>
  void Register(std::shared_ptr<IActionHandler<S, K>> handler) {
    GetOrAdd<K>().Handlers.push_back(std::move(handler));
  }
  /// Callbacks come after all handlers of the type.
  template <class K>
  void Register(Action<K> action) {
    GetOrAdd<K>().Actions.Add(std::move(action));
  }
  template <class K>
  void Unregister(const std::shared_ptr<IActionHandler<S, K>>& handler) {
    // Handlers are compared by pointer and one occurrence goes, so one registered twice stays
    // once. The entry stays even when empty, which keeps a running walk valid.
    TypeHandler<K>* present = Find<K>();
    if (!present) return;
    auto& handlers = present->Handlers;
    const auto found = std::find(handlers.begin(), handlers.end(), handler);
    if (found != handlers.end()) handlers.erase(found);
  }
  template <class K>
  void Unregister(const Action<K>& action) {
    if (TypeHandler<K>* present = Find<K>()) present->Actions.Remove(action);
  }
  template <class K>
  void Unregister() {
    // Erasing an entry would invalidate the iterators of a walk in `HandleAction`.
    RequireIdle();
    std::erase_if(_handlers, [](const auto& entry) { return entry.first == typeid(K); });
  }

  /// Whether anything took the action.
  bool HandleAction(S& state, T* action) {
    // The destructor lowers the count even when a handler throws. It is a count because a handler
    // may pass another action to the same object: 2 falls back to 1, and the outer walk is still
    // guarded.
    struct Walk {
      explicit Walk(int& depth) : Depth(depth) { Depth++; }
      ~Walk() { Depth--; }
      int& Depth;
    } const walk(_walks);
    bool isHandled = false;
    for (const auto& [type, handler] : _handlers) isHandled |= handler->HandleAction(state, action);
    return isHandled;
  }

 private:
  struct ITypeHandler {
    virtual ~ITypeHandler() = default;
    virtual bool HandleAction(S& state, T* action) = 0;
  };
  template <class K>
  struct TypeHandler final : ITypeHandler {
    bool HandleAction(S& state, T* action) override {
      // A null action also casts to null and counts as not taken.
      K* own = dynamic_cast<K*>(action);
      if (!own || (Handlers.empty() && !Actions.HasListeners())) return false;
      for (std::size_t i = 0; i < Handlers.size(); i++) {
        // The index and the copied pointer let a handler register another one, which may move the
        // vector, or unregister itself while it runs.
        const auto handler = Handlers[i];
        handler->HandleAction(state, *own);
      }
      Actions(state, *own);
      return true;
    }
    std::vector<std::shared_ptr<IActionHandler<S, K>>> Handlers;
    Engine::Event<S&, K&> Actions;
  };

  template <class K>
  TypeHandler<K>* Find() {
    for (const auto& [type, handler] : _handlers) {
      // `GetOrAdd` pairs each `typeid(K)` with a `TypeHandler<K>`, and this static cast relies on
      // that.
      if (type == typeid(K)) return static_cast<TypeHandler<K>*>(handler.get());
    }
    return nullptr;
  }
  template <class K>
  TypeHandler<K>& GetOrAdd() {
    if (TypeHandler<K>* present = Find<K>()) return *present;
    // Reached for a new type only; a known one can take more handlers during a walk.
    RequireIdle();
    _handlers.emplace_back(typeid(K), std::make_unique<TypeHandler<K>>());
    return *Find<K>();
  }
  void RequireIdle() const {
    if (_walks > 0)
      throw Engine::InvalidOperationError("The types of actions can't change while one is handled");
  }

  std::vector<std::pair<std::type_index, std::unique_ptr<ITypeHandler>>> _handlers;
  int _walks = 0;
};

template <class S>
using ActionHandler = ActionHandlerOf<S, Engine::Described>;

}  // namespace Quarrow::Utils
