#pragma once

#include "engine/core/Ref.h"

namespace Engine {

/// Marks a control as the one that is telling others, for as long as it lives: several controls may share one
/// listener, which asks whose turn it is.
template <class T>
class Current {
 public:
  explicit Current(T* control) : _before(std::exchange(Holder(), control)) {}
  ~Current() { Holder() = _before; }
  Current(const Current&) = delete;
  Current& operator=(const Current&) = delete;

  static T* Get() { return Holder().Get(); }

 private:
  static Ref<T>& Holder() {
    static Ref<T> holder;
    return holder;
  }

  Ref<T> _before;
};

}  // namespace Engine
