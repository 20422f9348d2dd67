#pragma once

#include <coroutine>
#include <exception>
#include <memory>
#include <utility>

#include "engine/core/Watched.h"

namespace Engine {

/// Something that ends by itself: an asynchronous load, a running routine.
class Awaited {
 public:
  virtual ~Awaited() = default;
  virtual bool IsDone() const = 0;
};

// What a routine can wait for, besides another routine and anything `Awaited`.
struct NextFrame {};
struct EndOfFrame {};
/// Seconds of game time, which stands still while the time scale is 0. Waiting 0 ends in the next frame.
struct Seconds {
  double Length;
};
struct RealSeconds {
  double Length;
};

/// What a suspended routine waits for.
struct Wait {
  enum class Until : int { NextFrame, EndOfFrame, Seconds, RealSeconds, Done };
  Until For = Until::NextFrame;
  double Length = 0;
  std::shared_ptr<const Awaited> Of;
};

/// Work that goes on over several frames. Whoever steps it decides when a wait is over; a component's
/// `Run` does so with the frames of the game, and `Step` by hand with none.
///
/// Parameters go by value, and a routine is a free function, a member of a `Watched` class or a lambda
/// without captures: its frame outlives the call that made it. A member ends with its object, whoever runs
/// it; work that must outlive the object is a free function that holds a `Ref`. What a `co_yield` names is a
/// variable or a plain call, since GCC 12 destroys twice the temporaries of a `?:`, an aggregate or a
/// capturing lambda.
class Routine {
 public:
  struct promise_type;

  Routine() = default;
  Routine(Routine&& other) noexcept : _frame(std::exchange(other._frame, {})) {}
  Routine& operator=(Routine&& other) noexcept {
    std::swap(_frame, other._frame);
    return *this;
  }
  ~Routine() {
    if (_frame) _frame.destroy();
  }

  /// Runs to the next wait, whatever the present one is. False once the routine has ended.
  /// An exception that leaves the routine ends it and reaches the caller.
  bool Step();

  /// Ends it where it waits. Called while it runs, it ends at its next wait, be that a nested routine.
  void Stop();

  bool IsDone() const;
  const Wait& Waiting() const;

 private:
  explicit Routine(std::coroutine_handle<promise_type> frame) : _frame(frame) {}

  std::coroutine_handle<promise_type> _frame;
};

struct Routine::promise_type {
  promise_type() = default;
  /// The compiler hands a member routine's object to its promise, followed by the parameters. GCC 12 matches
  /// that object to no parameter of a base class, and deduces a reference for it.
  template <class First, class... Rest>
  explicit promise_type([[maybe_unused]] const First& first, Rest&...) {
    if constexpr (std::is_convertible_v<std::remove_cvref_t<First>*, const Watched*>) {
      Receiver = static_cast<const Watched&>(first).GetLife();
    }
  }

  Routine get_return_object() { return Routine(std::coroutine_handle<promise_type>::from_promise(*this)); }
  std::suspend_always initial_suspend() noexcept { return {}; }
  std::suspend_always final_suspend() noexcept { return {}; }
  void return_void() {}
  void unhandled_exception() { Failure = std::current_exception(); }

  /// On resuming, a failure of the nested routine is thrown where it was awaited.
  struct Resume {
    promise_type& Promise;
    bool await_ready() const noexcept { return false; }
    void await_suspend(std::coroutine_handle<>) const noexcept {}
    void await_resume() const {
      if (Promise.Failure) std::rethrow_exception(std::exchange(Promise.Failure, nullptr));
    }
  };

  Resume yield_value(NextFrame) { return For(Wait::Until::NextFrame); }
  Resume yield_value(EndOfFrame) { return For(Wait::Until::EndOfFrame); }
  Resume yield_value(Seconds wait) { return For(Wait::Until::Seconds, wait.Length); }
  Resume yield_value(RealSeconds wait) { return For(Wait::Until::RealSeconds, wait.Length); }
  /// A nested routine runs in place: it costs no frame when it ends at once.
  Resume yield_value(Routine& nested) {
    Nested = std::move(nested);
    IsInNested = true;
    return {*this};
  }
  Resume yield_value(Routine&& nested) { return yield_value(nested); }
  /// Waits for something that runs by itself; null counts as done.
  template <class T>
  Resume yield_value(const std::shared_ptr<T>& other) {
    Present = {Wait::Until::Done, 0, other};
    return {*this};
  }

  Resume For(Wait::Until until, double length = 0) {
    Present = {until, length, nullptr};
    return {*this};
  }

  Handle<Life> Receiver;
  bool IsStopped = false;
  Wait Present;
  Routine Nested;
  bool IsInNested = false;
  std::exception_ptr Failure;
};

}  // namespace Engine
