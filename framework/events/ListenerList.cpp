#include "framework/events/ListenerList.h"

namespace Quarrow::ScriptEvents {

std::vector<Engine::Handle<Listener>>& ListenerList::Change() {
  if (!_entries) {
    _entries = Engine::Handle<Entries>::Make();
  } else if (_entries.IsShared()) {
    _entries = Engine::Handle<Entries>::Make(*_entries);  // a raise walks the present one
  }
  // A new receiver may stand where a dead one stood, and would then equal it.
  std::erase_if(_entries->List, [](const auto& listener) { return !listener->IsAlive(); });
  return _entries->List;
}

void ListenerList::Add(Engine::Handle<Listener> listener) {
  if (!listener->IsAlive()) return;
  auto& list = Change();
  if (std::any_of(list.begin(), list.end(), [&](const auto& other) { return other->IsEqual(*listener); }))
    return;
  list.push_back(std::move(listener));
}

bool ListenerList::Remove(const Listener& listener) {
  if (!_entries) return false;
  auto& list = Change();
  const auto found =
      std::find_if(list.begin(), list.end(), [&](const auto& other) { return other->IsEqual(listener); });
  if (found == list.end()) return false;
  list.erase(found);
  return true;
}

}  // namespace Quarrow::ScriptEvents
