#pragma once

#include <exception>
#include <unordered_map>
#include <vector>

#include "engine/core/Event.h"
#include "engine/core/Ref.h"
#include "framework/core/IDisposable.h"
#include "framework/events/ListenerList.h"

namespace Quarrow::ScriptEvents {

class IEventDispatcher;

/// Ties a service to a dispatcher: registers its listeners there and raises its events on it.
struct IEventsBridge : virtual IDisposable {
  virtual void Load(IEventDispatcher& dispatcher) = 0;
};

/// The listeners by the exact type of the event.
using ListenerTable = std::unordered_map<std::type_index, ListenerList>;

/// Where the parts of the client tell each other what happened, without knowing each other.
/// `AddListener` and its kin, below, register for one type of event.
class IEventDispatcher {
 public:
  using DefaultListener = Engine::Callback<void(const AnyEvent&)>;

  virtual ~IEventDispatcher() = default;

  /// Default listeners hear every event, before the listeners to its type.
  virtual void AddDefaultListener(DefaultListener listener) = 0;
  virtual bool RemoveDefaultListener(const DefaultListener& listener) = 0;
  virtual void AddBridge(IEventsBridge* bridge) = 0;
  /// Returns when every listener has run.
  virtual void Raise(const AnyEvent& event) = 0;
  virtual ListenerTable& GetListeners() = 0;
};

/// Calls the default listeners, then those registered for exactly the type of the event, then the child
/// dispatchers.
///
/// Unlike an `Engine::Event` it keeps each listener once, and a listener to a base class hears nothing of
/// the classes derived from it. Default listeners may still change who hears the event by its type; any other
/// change during a raise counts from the next one on. Bridges and children belong to somebody else.
class EventDispatcher : public IEventDispatcher, public virtual IDisposable, public Engine::Watched {
 public:
  /// Takes what listeners throw, so that the raise goes on. With nobody here it reaches whoever raised the
  /// event, and the remaining listeners are not called.
  Engine::Event<std::exception_ptr> ExceptionThrown;

  void AddDefaultListener(DefaultListener listener) override;
  bool RemoveDefaultListener(const DefaultListener& listener) override;
  /// Loads the bridge, unless it was added before.
  void AddBridge(IEventsBridge* bridge) override;
  void AddBridges(const std::vector<IEventsBridge*>& bridges);
  void AddDispatcher(IEventDispatcher* child);
  bool RemoveDispatcher(IEventDispatcher* child);

  void Raise(const AnyEvent& event) override;
  ListenerTable& GetListeners() override { return _listeners; }

  /// Forgets listeners, children and bridges.
  void Clear();
  /// Disposes the bridges, then clears.
  void Dispose() override;

 private:
  void Call(const ListenerList& listeners, const AnyEvent& event) const;

  ListenerTable _listeners;
  std::vector<Engine::Ref<IEventDispatcher>> _dispatchers;
  std::vector<Engine::Ref<IEventsBridge>> _bridges;
  ListenerList _defaultListeners;
};

/// Works on any dispatcher and needs no qualifying:
/// `AddListener<LevelUpEvent>(dispatcher, {this, &Hud::OnLevelUp})`.
inline namespace EventDispatcherExtensions {

template <class T>
void AddListener(IEventDispatcher& dispatcher, Engine::Callback<void(const T&)> listener) {
  dispatcher.GetListeners()[typeid(T)].template Add<T>(std::move(listener));
}

/// Whether it was there.
template <class T>
bool RemoveListener(IEventDispatcher& dispatcher, Engine::Callback<void(const T&)> listener) {
  ListenerTable& table = dispatcher.GetListeners();
  const auto found = table.find(typeid(T));
  return found != table.end() && found->second.template Remove<T>(std::move(listener));
}

/// Raises a `Target` for every `Source`. The listener that does so is returned, to be removed one day.
template <class Source, class Target>
Engine::Callback<void(const Source&)> Connect(IEventDispatcher& dispatcher,
                                              Engine::Callback<Target(const Source&)> conversion) {
  const Engine::Callback<void(const Source&)> listener(&dispatcher,
                                                       [&dispatcher, conversion](const Source& event) {
                                                         if (conversion) dispatcher.Raise(conversion(event));
                                                       });
  AddListener<Source>(dispatcher, listener);
  return listener;
}

}  // namespace EventDispatcherExtensions

}  // namespace Quarrow::ScriptEvents
