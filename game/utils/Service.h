#pragma once

#include <memory>
#include <typeinfo>
#include <utility>

#include "engine/core/Watched.h"

namespace KT {

template <class T>
class Provided;

/// The shared service of the class `T`, which may be incomplete. It reads like a pointer that is null while
/// nobody provides the service; `->` and `*` throw then.
template <class T>
class Service {
 public:
  T* Get() const { return s_current; }
  operator T*() const { return s_current; }
  T& operator*() const { return *operator->(); }
  T* operator->() const {
    if (!s_current) Engine::ThrowNull(typeid(Service).name());
    return s_current;
  }

 private:
  friend class Provided<T>;
  static inline T* s_current = nullptr;
};

/// Makes an object the shared service of the class `T` for as long as this lives. Its owner declares it after
/// the object, so that the service is withdrawn before it is destroyed.
template <class T>
class Provided {
 public:
  explicit Provided(T* service = nullptr) { Reset(service); }
  ~Provided() { Reset(); }
  Provided(const Provided&) = delete;
  Provided& operator=(const Provided&) = delete;

  /// Withdraws the present service, unless another has taken its place meanwhile, and provides this one.
  void Reset(T* service = nullptr) {
    if (service || Service<T>::s_current == _service) Service<T>::s_current = service;
    _service = service;
  }

 private:
  T* _service = nullptr;
};

/// Owns a service and provides it.
template <class T>
class Owned {
 public:
  template <class... Arguments>
  T& Make(Arguments&&... arguments) {
    Reset(Engine::Make<T>(std::forward<Arguments>(arguments)...));
    return *_object;
  }

  /// Gives back the one that it had.
  std::shared_ptr<T> Reset(std::shared_ptr<T> object = nullptr) {
    _provided.Reset(object.get());
    return std::exchange(_object, std::move(object));
  }

  /// It lives on, but others no longer find it.
  void Withdraw() { _provided.Reset(); }

  explicit operator bool() const { return _object != nullptr; }
  T& operator*() const { return *Engine::Require(_object); }
  T* operator->() const { return &**this; }

 private:
  std::shared_ptr<T> _object;
  Provided<T> _provided;
};

}  // namespace KT
