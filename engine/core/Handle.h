#pragma once

#include <cstdint>
#include <utility>

namespace Engine {

/// Base of the small values that several holders share. The count is plain: such values stay on one thread.
class Counted {
 public:
  Counted() = default;
  Counted(const Counted&) {}
  Counted& operator=(const Counted&) { return *this; }

 private:
  template <class T>
  friend class Handle;
  std::uint32_t _holders = 0;
};

/// Holds one share of a `Counted` value; the last holder frees it.
template <class T>
class Handle {
 public:
  Handle() = default;
  explicit Handle(T* value) : _value(value) { Take(); }
  Handle(const Handle& other) : _value(other._value) { Take(); }
  Handle(Handle&& other) noexcept : _value(std::exchange(other._value, nullptr)) {}
  Handle& operator=(Handle other) noexcept {
    std::swap(_value, other._value);
    return *this;
  }
  ~Handle() {
    // The only delete outside the pools: this class is the owner.
    if (_value && --_value->_holders == 0) delete _value;
  }

  template <class... Arguments>
  static Handle Make(Arguments&&... arguments) {
    return Handle(new T(std::forward<Arguments>(arguments)...));
  }

  T* Get() const { return _value; }
  T* operator->() const { return _value; }
  T& operator*() const { return *_value; }
  explicit operator bool() const { return _value != nullptr; }
  bool IsShared() const { return _value && _value->_holders > 1; }
  friend bool operator==(const Handle& a, const Handle& b) { return a._value == b._value; }

 private:
  void Take() {
    if (_value) ++_value->_holders;
  }

  T* _value = nullptr;
};

}  // namespace Engine
