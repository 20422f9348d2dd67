#pragma once

#include <algorithm>
#include <vector>

#include "engine/core/Callback.h"

namespace Engine {

/// A list of listeners, called at once and in the order in which they were added.
///
/// A raise runs over the list as it stood when it began: a listener added meanwhile waits for the next
/// raise, one removed meanwhile still runs unless its receiver died. Adding twice calls twice; removing takes
/// the last equal one. What a listener throws reaches whoever raised the event.
template <class... A>
class Event {
 public:
  using Listener = Callback<void(A...)>;

  Event() = default;
  // Listeners know one event, not its copies.
  Event(const Event&) = delete;
  Event& operator=(const Event&) = delete;
  Event(Event&&) noexcept = default;
  Event& operator=(Event&&) noexcept = default;

  void Add(Listener listener) {
    if (!listener) return;
    std::vector<Listener>& list = Change();
    if (list.size() == list.capacity()) std::erase_if(list, [](const Listener& other) { return !other; });
    list.push_back(std::move(listener));
  }

  void Remove(const Listener& listener) {
    if (!_listeners) return;
    const std::vector<Listener>& present = _listeners->List;
    const auto found = std::find(present.rbegin(), present.rend(), listener);
    if (found == present.rend()) return;
    const auto place = present.rend() - found - 1;
    std::vector<Listener>& list = Change();
    list.erase(list.begin() + place);
    if (list.empty()) Clear();
  }

  void Clear() { _listeners = {}; }
  /// Takes the listeners that another event has now, in place of its own.
  void Assign(const Event& other) { _listeners = other._listeners; }

  bool HasListeners() const {
    return _listeners && std::any_of(_listeners->List.begin(), _listeners->List.end(),
                                     [](const Listener& listener) { return static_cast<bool>(listener); });
  }

  void operator()(A... arguments) const {
    ForEach([&](const Listener& listener) { listener(arguments...); });
  }

  /// Hands each listener to a function, as a raise would meet them.
  template <class Visit>
  void ForEach(Visit&& visit) const {
    if (!_listeners) return;
    // Held here, the list stays as it is: changes go to a copy, and the event itself may end meanwhile.
    const Handle<Listeners> raised = _listeners;
    for (const Listener& listener : raised->List) visit(listener);
  }

 private:
  struct Listeners : Counted {
    std::vector<Listener> List;
  };

  /// The list to change: a copy while a raise walks the present one.
  std::vector<Listener>& Change() {
    if (!_listeners) {
      _listeners = Handle<Listeners>::Make();
    } else if (_listeners.IsShared()) {
      _listeners = Handle<Listeners>::Make(*_listeners);
    }
    return _listeners->List;
  }

  Handle<Listeners> _listeners;
};

}  // namespace Engine
