#pragma once

#include <limits>

#include "engine/core/Callback.h"
#include "game/battle/sim/BattleStorage.h"

namespace Game::DeterministicBattle {

/// An event to which the simulation itself listens, besides its views. It behaves like `Engine::Event`: a
/// raise calls the listeners that stood in the list when it began, in the order in which they were added, and
/// one that is removed meanwhile still runs. The list lies in the battle's storage.
///
/// Battle objects, which live as long as the battle, add themselves with object and method; everybody else
/// adds a callback.
template <class... A>
class Notification {
 public:
  using Listener = Engine::Callback<void(A...)>;

  explicit Notification(BattleStorage& storage) : _storage(storage) {}
  Notification(const Notification&) = delete;
  Notification& operator=(const Notification&) = delete;
  ~Notification() {
    for (Entry* entry = _first; entry; entry = entry->Next) entry->~Entry();
  }

  template <class T, class Method>
  void Add(T* receiver, Method method) {
    Add(Listener::Unguarded(receiver, method));
  }
  template <class T, class Method>
  void Remove(T* receiver, Method method) {
    Remove(Listener::Unguarded(receiver, method));
  }

  void Add(Listener listener) {
    if (!listener) return;
    void* place = _storage.GetResource()->allocate(sizeof(Entry), alignof(Entry));
    Entry* entry = ::new (place) Entry{std::move(listener), nullptr, ++_version, kNever};
    (_last ? _last->Next : _first) = entry;
    _last = entry;
  }

  /// Removes the last equal listener; an absent one is ignored.
  void Remove(const Listener& listener) {
    Entry* found = nullptr;
    for (Entry* entry = _first; entry; entry = entry->Next) {
      if (entry->Removed == kNever && entry->Listens == listener) found = entry;
    }
    if (!found) return;
    found->Removed = ++_version;
    _hasRemoved = true;
    if (_raising == 0) DropRemoved();
  }

  bool HasListeners() const {
    for (const Entry* entry = _first; entry; entry = entry->Next) {
      if (entry->Removed == kNever && entry->Listens) return true;
    }
    return false;
  }

  void operator()(A... arguments) {
    if (!_first) return;
    const Raise raise(*this);
    const unsigned began = _version;
    for (const Entry* entry = _first; entry && entry->Added <= began; entry = entry->Next) {
      if (entry->Removed > began) entry->Listens(arguments...);
    }
  }

 private:
  static constexpr unsigned kNever = std::numeric_limits<unsigned>::max();

  struct Entry {
    Listener Listens;
    Entry* Next;
    // The list's version with which the listener came and went.
    unsigned Added;
    unsigned Removed;
  };

  /// While one is under way, no entry leaves the list.
  struct Raise {
    explicit Raise(Notification& raised) : Raised(raised) { ++Raised._raising; }
    ~Raise() {
      if (--Raised._raising == 0 && Raised._hasRemoved) Raised.DropRemoved();
    }
    Notification& Raised;
  };

  void DropRemoved() {
    _hasRemoved = false;
    _last = nullptr;
    for (Entry** link = &_first; Entry* entry = *link;) {
      if (entry->Removed == kNever) {
        _last = entry;
        link = &entry->Next;
      } else {
        *link = entry->Next;
        entry->~Entry();
      }
    }
  }

  BattleStorage& _storage;
  Entry* _first = nullptr;
  Entry* _last = nullptr;
  unsigned _version = 0;
  unsigned _raising = 0;
  bool _hasRemoved = false;
};

}  // namespace Game::DeterministicBattle
