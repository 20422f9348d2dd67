#pragma once

#include <concepts>
#include <memory>
#include <type_traits>
#include <typeindex>

#include "engine/core/Described.h"

namespace Quarrow::ScriptEvents {

/// Base of events that form a class hierarchy, or that are known by the name of their class. Plain records
/// are events without it.
struct EventObject : Engine::Described {};

/// Any event, seen without its type. Made from a reference it is valid as long as the event itself;
/// made from a shared pointer it keeps the event.
class AnyEvent {
 public:
  AnyEvent() = default;
  AnyEvent(std::nullptr_t) {}

  template <class T>
  requires(std::is_class_v<T> && !requires(const T& pointer) { *pointer; }) AnyEvent(const T& event) {
    if constexpr (std::derived_from<T, EventObject>) {
      _object = &event;
      _event = dynamic_cast<const void*>(&event);
    } else {
      static_assert(!std::is_polymorphic_v<T>, "an event with virtual functions derives from EventObject");
      _event = &event;
    }
    _type = &typeid(event);
  }

  template <class T>
  AnyEvent(const std::shared_ptr<T>& event) : AnyEvent(event ? AnyEvent(*event) : AnyEvent()) {
    _kept = event;
  }

  explicit operator bool() const { return _event != nullptr; }

  /// The type that the event was made as, whatever it was raised through.
  const std::type_info& GetType() const { return *_type; }

  /// The event, if it is a `T` or of a class derived from it; else null.
  template <class T>
  const T* As() const {
    if (*_type == typeid(T)) return static_cast<const T*>(_event);
    if constexpr (std::derived_from<T, EventObject>) return dynamic_cast<const T*>(_object);
    return nullptr;
  }

 private:
  const void* _event = nullptr;
  const EventObject* _object = nullptr;
  const std::type_info* _type = &typeid(void);
  std::shared_ptr<const void> _kept;
};

}  // namespace Quarrow::ScriptEvents
