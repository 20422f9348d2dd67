#pragma once

#include <memory>

#include "engine/core/Described.h"
#include "engine/core/Errors.h"
#include "engine/core/Handle.h"

namespace Engine {

/// Says whether an object still lives, and outlives it for those who ask later.
class Life : public Counted {
 public:
  bool IsAlive() const { return _alive; }

 private:
  friend class Watched;
  bool _alive = true;
};

/// Base of everything that others may refer to without owning it: `Ref` reads as null and
/// callbacks fall silent once it is gone.
class Watched : public Described {
 public:
  Watched() = default;
  // A copy is an object of its own: nobody refers to it yet.
  Watched(const Watched& other) : Described(other) {}
  Watched& operator=(const Watched&) { return *this; }
  ~Watched() override { MarkGone(); }

  bool IsGone() const { return _gone; }
  const Handle<Life>& GetLife() const;

  /// Ends the object for everyone who refers to it, before its memory goes. Whoever destroys a
  /// watched object calls this first; `Make` and the scene do, so that no event reaches half an object.
  void MarkGone() {
    _gone = true;
    if (_life) _life->_alive = false;
  }

 private:
  mutable Handle<Life> _life;
  bool _gone = false;
};

/// The watched part of an object that is reached through any of its classes or interfaces.
template <class T>
const Watched* WatchedPart(T* object) {
  if constexpr (std::is_convertible_v<T*, const Watched*>) {
    return object;
  } else {
    static_assert(std::is_polymorphic_v<T>, "only a Watched object can be referred to");
    return dynamic_cast<const Watched*>(object);
  }
}

namespace Detail {
/// Marks an object as gone just before its destructor runs.
template <class T>
struct WatchedAllocator : std::allocator<T> {
  template <class U>
  struct rebind {
    using other = WatchedAllocator<U>;
  };
  WatchedAllocator() = default;
  template <class U>
  WatchedAllocator(const WatchedAllocator<U>&) {}
  template <class U>
  void destroy(U* object) {
    if constexpr (std::is_base_of_v<Watched, U>) object->MarkGone();
    object->~U();
  }
};
}  // namespace Detail

/// Makes an object that several share, in one allocation.
template <class T, class... Arguments>
std::shared_ptr<T> Make(Arguments&&... arguments) {
  return std::allocate_shared<T>(Detail::WatchedAllocator<T>(), std::forward<Arguments>(arguments)...);
}

}  // namespace Engine
