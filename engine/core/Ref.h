#pragma once

#include <concepts>
#include <memory>

#include "engine/core/Watched.h"

namespace Engine {

/// Refers to an object that somebody else owns, and reads as null once that object is gone.
/// `T` may be an incomplete type wherever no reference is made from a pointer.
template <class T>
class Ref {
 public:
  Ref() = default;
  Ref(std::nullptr_t) {}
  Ref(T* target) : _target(target) {
    if (target) _life = Require(WatchedPart(target))->GetLife();
  }
  Ref(const std::shared_ptr<T>& target) : Ref(target.get()) {}
  template <class U>
  requires(!std::same_as<U, T> && std::convertible_to<U*, T*>) Ref(const Ref<U>& other)
      : _target(other.Get()), _life(other._life) {}

  /// Null when the reference was never set, or its target is gone.
  T* Get() const { return _life && _life->IsAlive() ? _target : nullptr; }
  T* operator->() const {
    T* target = Get();
    if (!target) ThrowNull(typeid(Ref).name());
    return target;
  }
  T& operator*() const { return *operator->(); }
  explicit operator bool() const { return Get() != nullptr; }

  /// Whether there ever was a target, gone or not.
  bool WasSet() const { return static_cast<bool>(_life); }

  friend bool operator==(const Ref& a, const Ref& b) { return a.Get() == b.Get(); }

 private:
  template <class U>
  friend class Ref;

  T* _target = nullptr;
  Handle<Life> _life;
};

/// A field that a template may leave empty. Where the template says nothing of it, only the component's own
/// object and those below it are searched for its name.
template <class T>
class OptionalRef : public Ref<T> {
 public:
  using Ref<T>::Ref;
  OptionalRef(const Ref<T>& other) : Ref<T>(other) {}
};

}  // namespace Engine
