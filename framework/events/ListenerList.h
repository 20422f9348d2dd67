#pragma once

#include <vector>

#include "engine/core/Callback.h"
#include "framework/events/AnyEvent.h"

namespace Quarrow::ScriptEvents {

/// A listener whose event type is forgotten; `ListenerTo` remembers it.
class Listener : public Engine::Counted {
 public:
  virtual ~Listener() = default;
  virtual void Hear(const AnyEvent& event) const = 0;
  virtual bool IsAlive() const = 0;
  /// `other` listens to the same type.
  virtual bool IsEqual(const Listener& other) const = 0;
};

template <class T>
class ListenerTo final : public Listener {
 public:
  using Call = Engine::Callback<void(const T&)>;

  explicit ListenerTo(Call call) : _call(std::move(call)) {}

  void Hear(const AnyEvent& event) const override {
    if constexpr (std::same_as<T, AnyEvent>) {
      _call(event);
    } else {
      _call(*event.As<T>());
    }
  }
  bool IsAlive() const override { return static_cast<bool>(_call); }
  bool IsEqual(const Listener& other) const override {
    return _call == static_cast<const ListenerTo&>(other)._call;
  }

 private:
  Call _call;
};

/// The listeners to one type of event, each there once, in the order in which they were added.
/// One whose receiver has gone falls silent and is dropped.
class ListenerList {
 public:
  template <class T>
  void Add(Engine::Callback<void(const T&)> listener) {
    Add(Engine::Handle<Listener>(new ListenerTo<T>(std::move(listener))));
  }
  /// Whether it was there.
  template <class T>
  bool Remove(Engine::Callback<void(const T&)> listener) {
    return Remove(ListenerTo<T>(std::move(listener)));
  }

  struct Entries : Engine::Counted {
    std::vector<Engine::Handle<Listener>> List;
  };
  /// The list as it stands now, which later changes leave alone; null when nobody was ever added.
  const Engine::Handle<Entries>& GetPresent() const { return _entries; }

 private:
  void Add(Engine::Handle<Listener> listener);
  bool Remove(const Listener& listener);
  /// The living listeners, to be changed.
  std::vector<Engine::Handle<Listener>>& Change();

  Engine::Handle<Entries> _entries;
};

}  // namespace Quarrow::ScriptEvents
