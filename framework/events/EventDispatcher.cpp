/*
 * Passes an event to the default listeners, then to the list found under its exact type, then down
 * to the child dispatchers, all before Raise returns. Bridges are loaded once when added, and
 * disposed together with the dispatcher.
 */
#include "framework/events/EventDispatcher.h"

namespace Quarrow::ScriptEvents {

void EventDispatcher::AddDefaultListener(DefaultListener listener) {
  _defaultListeners.Add<AnyEvent>(std::move(listener));
}

bool EventDispatcher::RemoveDefaultListener(const DefaultListener& listener) {
  return _defaultListeners.Remove<AnyEvent>(listener);
}

void EventDispatcher::AddBridge(IEventsBridge* bridge) {
  if (!bridge || std::find(_bridges.begin(), _bridges.end(), bridge) != _bridges.end()) return;
  bridge->Load(*this);
  _bridges.push_back(bridge);
}

void EventDispatcher::AddBridges(const std::vector<IEventsBridge*>& bridges) {
  for (IEventsBridge* bridge : bridges) AddBridge(bridge);
}

void EventDispatcher::AddDispatcher(IEventDispatcher* child) {
  if (!child || std::find(_dispatchers.begin(), _dispatchers.end(), child) != _dispatchers.end()) return;
  _dispatchers.push_back(child);
}

bool EventDispatcher::RemoveDispatcher(IEventDispatcher* child) {
  return child && std::erase(_dispatchers, Engine::Ref(child)) > 0;
}

void EventDispatcher::Raise(const AnyEvent& event) {
  if (!event) throw Engine::ArgumentError("There is no event to raise: e");
  Call(_defaultListeners, event);
  // Looked up only now, because a default listener may have added the first entry for this type or
  // cleared the table, which could leave an earlier iterator stale.
  const auto typed = _listeners.find(event.GetType());
  if (typed != _listeners.end()) Call(typed->second, event);
  const std::size_t children = _dispatchers.size();
  for (std::size_t i = 0; i < children && i < _dispatchers.size(); i++) {
    if (IEventDispatcher* child = _dispatchers[i].Get()) child->Raise(event);
  }
}

void EventDispatcher::Call(const ListenerList& listeners, const AnyEvent& event) const {
  // The copied handle keeps these entries alive and shared, so an Add or Remove by a listener
  // works on a fresh copy while this loop finishes the old one.
  const auto present = listeners.GetPresent();
  if (!present) return;
  for (const auto& listener : present->List) {
    try {
      listener->Hear(event);
    } catch (...) {
      // When a default listener throws, leaving here also skips the typed listeners and the
      // children.
      if (!ExceptionThrown.HasListeners()) throw;
      ExceptionThrown(std::current_exception());
    }
  }
}

void EventDispatcher::Clear() {
  _listeners.clear();
  _dispatchers.clear();
  _bridges.clear();
  _defaultListeners = {};
}

void EventDispatcher::Dispose() {
  // Walks a copy, since a bridge may call back into the dispatcher and change the list while it is
  // disposed.
  const auto bridges = _bridges;
  for (const auto& bridge : bridges) {
    if (bridge) bridge->Dispose();
  }
  Clear();
}

}  // namespace Quarrow::ScriptEvents
