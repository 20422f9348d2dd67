#pragma once

#include <array>
#include <concepts>
#include <cstddef>
#include <cstring>

#include "engine/core/Watched.h"

namespace Engine {

template <class Signature>
class Callback;

/// A call that can be compared, and that does nothing once its receiver is gone (it then returns a
/// default value). Made from a receiver and a method it is equal to every other one made from the same two;
/// made from a lambda it is equal to its copies. A lambda that captures anything names a guard: the object
/// without which the call makes no sense.
template <class R, class... A>
class Callback<R(A...)> {
 public:
  Callback() = default;
  Callback(std::nullptr_t) {}

  template <class T, class C>
  requires std::derived_from<T, C> Callback(T* receiver, R (C::*method)(A...)) {
    BindMethod<C>(receiver, method);
  }
  template <class T, class C>
  requires std::derived_from<T, C> Callback(T* receiver, R (C::*method)(A...) const) {
    BindMethod<const C>(receiver, method);
  }
  /// A method whose parameters or result differ from the signature, but convert.
  template <class T, class M>
  requires(std::is_member_function_pointer_v<M>&& std::is_invocable_r_v<R, M, T*, A...>)
      Callback(T* receiver, M method) {
    BindMethod<T>(receiver, method);
  }

  template <class G, class F>
  requires(!std::is_member_function_pointer_v<F> && std::is_invocable_r_v<R, F&, A...>)
      Callback(G* guard, F function) {
    _life = Require(WatchedPart(Require(guard)))->GetLife();
    _closure = Handle<Closure>(new ClosureOf<F>(std::move(function)));
    _invoke = &InvokeClosure<F>;
  }

  /// Without a guard: the receiver is known to outlive every call. Needs no life and allocates nothing.
  template <class T, class M>
  requires(std::is_member_function_pointer_v<M>&& std::is_invocable_r_v<R, M, T*, A...>) static Callback
      Unguarded(T* receiver, M method) {
    Callback callback;
    callback.template Store<T>(Require(receiver), method);
    return callback;
  }

  /// A plain function, or a lambda that captures nothing.
  template <class F>
  requires(!std::same_as<F, Callback> && std::convertible_to<F, R (*)(A...)>) Callback(F function) {
    R (*plain)(A...) = function;
    if (!plain) return;
    std::memcpy(_method.data(), &plain, sizeof plain);
    _invoke = &InvokeFunction;
  }

  /// Whether a call would reach anything.
  explicit operator bool() const { return _invoke && (!_life || _life->IsAlive()); }

  R operator()(A... arguments) const {
    if (*this) return _invoke(*this, std::forward<A>(arguments)...);
    if constexpr (!std::is_void_v<R>) return R();
  }

  friend bool operator==(const Callback& a, const Callback& b) {
    // A new receiver may stand where a dead one stood; its life is another.
    return a._invoke == b._invoke && a._receiver == b._receiver && a._life == b._life &&
           a._method == b._method && a._closure == b._closure;
  }

 private:
  struct Closure : Counted {
    virtual ~Closure() = default;
  };
  template <class F>
  struct ClosureOf final : Closure {
    explicit ClosureOf(F&& function) : Function(std::move(function)) {}
    F Function;
  };

  template <class C, class T, class M>
  void BindMethod(T* receiver, M method) {
    _life = Require(WatchedPart(Require(receiver)))->GetLife();
    Store<C>(receiver, method);
  }
  template <class C, class T, class M>
  void Store(T* receiver, M method) {
    static_assert(sizeof method <= sizeof _method);
    _receiver = const_cast<void*>(static_cast<const void*>(static_cast<C*>(receiver)));
    std::memcpy(_method.data(), &method, sizeof method);
    _invoke = &InvokeMethod<C, M>;
  }

  template <class C, class M>
  static R InvokeMethod(const Callback& self, A... arguments) {
    M method;
    std::memcpy(&method, self._method.data(), sizeof method);
    return (static_cast<C*>(self._receiver)->*method)(std::forward<A>(arguments)...);
  }
  template <class F>
  static R InvokeClosure(const Callback& self, A... arguments) {
    // The call may destroy the callback that it came from.
    const Handle<Closure> closure = self._closure;
    return static_cast<ClosureOf<F>*>(closure.Get())->Function(std::forward<A>(arguments)...);
  }
  static R InvokeFunction(const Callback& self, A... arguments) {
    R (*plain)(A...);
    std::memcpy(&plain, self._method.data(), sizeof plain);
    return plain(std::forward<A>(arguments)...);
  }

  R (*_invoke)(const Callback&, A...) = nullptr;
  void* _receiver = nullptr;
  alignas(void*) std::array<std::byte, 2 * sizeof(void*)> _method{};
  Handle<Closure> _closure;
  Handle<Life> _life;
};

}  // namespace Engine
