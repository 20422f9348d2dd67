#pragma once

#include <memory>
#include <type_traits>
#include <typeinfo>

#include "engine/core/Ref.h"
#include "framework/core/IDisposable.h"

namespace Quarrow::Dependency {

/// An object in the container, seen through one of its types. It isn't owned, and reads as empty once a
/// watched object is gone.
class Instance {
 public:
  Instance() = default;
  template <class T>
  explicit Instance(T* object) {
    if (!object) return;
    _object = _whole = object;
    _type = &typeid(*object);
    if constexpr (std::is_polymorphic_v<T>) {
      _whole = dynamic_cast<void*>(object);
      _disposable = dynamic_cast<IDisposable*>(object);
      if (const auto* watched = dynamic_cast<const Engine::Watched*>(object)) _life = watched->GetLife();
    }
  }

  explicit operator bool() const { return _object && (!_life || _life->IsAlive()); }

  /// `T` is exactly the type that it is seen through.
  template <class T>
  T* As() const {
    return *this ? static_cast<T*>(_object) : nullptr;
  }

  /// Goes from one type to another; null when the object isn't of that type.
  using Conversion = void* (*)(void*);
  /// The same object seen through another type; empty when it isn't of that type.
  Instance Convert(Conversion conversion) const {
    Instance converted = *this;
    converted._object = *this ? conversion(_object) : nullptr;
    return converted;
  }

  /// Equal for the same object, whatever it is seen through.
  const void* GetIdentity() const { return _whole; }
  const std::type_info& GetType() const { return *_type; }
  /// Null if the object is none.
  IDisposable* GetDisposable() const { return *this ? _disposable : nullptr; }

 private:
  void* _object = nullptr;
  void* _whole = nullptr;
  IDisposable* _disposable = nullptr;
  const std::type_info* _type = &typeid(void);
  Engine::Handle<Engine::Life> _life;
};

template <class From, class To>
void* ConvertInstance(void* object) {
  From* from = static_cast<From*>(object);
  if constexpr (std::is_convertible_v<From*, To*>) {
    return static_cast<To*>(from);
  } else if constexpr (std::is_polymorphic_v<From>) {
    return dynamic_cast<To*>(from);
  } else {
    return nullptr;
  }
}

/// What a factory gives to the container: a shared pointer hands the object over, a plain one names an object
/// that somebody else owns.
template <class T>
struct Provided {
  Provided(std::nullptr_t = nullptr) {}
  template <class U>
  requires std::is_convertible_v<U*, T*> Provided(U* object) : Object(object) {}
  template <class U>
  requires std::is_convertible_v<U*, T*> Provided(std::shared_ptr<U> object)
      : Object(object.get()), Owner(std::move(object)) {}

  T* Object = nullptr;
  std::shared_ptr<void> Owner;
};

}  // namespace Quarrow::Dependency
