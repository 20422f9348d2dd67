#pragma once

#include <exception>
#include <functional>
#include <optional>
#include <stdexcept>

#include "engine/core/Watched.h"
#include "framework/core/scheduling/IUpdateScheduler.h"

namespace Quarrow::Utils {

/// What passed since the last pass, in seconds.
struct UpdateableTime {
  float DeltaTime;
  float UnscaledDeltaTime;
  float RealDeltaTime;
};

/// Says in which passes a registration ticks.
class UpdateableTimer {
 public:
  explicit UpdateableTimer(float interval) : _interval(interval) {}
  /// True when it ticks now; `elapsed` is then the time to report.
  bool Step(float delta, float& elapsed);

 private:
  float _interval;
  float _current = 0;
};

/// The scheduler itself. Whoever owns it calls `Update` once a frame.
class UpdateScheduler : public IUpdateScheduler, public Engine::Watched {
 public:
  /// Everything that objects threw in one pass.
  class AggregateException : public std::runtime_error {
   public:
    explicit AggregateException(std::vector<std::exception_ptr> exceptions);
    const std::vector<std::exception_ptr>& GetExceptions() const { return _exceptions; }

   private:
    std::vector<std::exception_ptr> _exceptions;
  };

  /// `now` gives the seconds of the wall clock.
  explicit UpdateScheduler(std::function<double()> now = {});

  void Add(IUpdateable* elm, UpdateableTimeMode updateTimeMode, float interval) override;
  void Remove(IUpdateable* elm) override;
  bool Contains(IUpdateable* elm) const override;
  void Add(IDeltaUpdateable* elm, UpdateableTimeMode updateTimeMode, float interval) override;
  void Remove(IDeltaUpdateable* elm) override;
  bool Contains(IDeltaUpdateable* elm) const override;

  /// One pass over all objects. What they throw is collected and thrown as one after the pass.
  void Update(float deltaTime, float unscaledDeltaTime);

 private:
  /// One object is one key, whichever of its interfaces it is reached through.
  using Key = Engine::Handle<Engine::Life>;

  struct Handler {
    UpdateableTimeMode Mode;
    UpdateableTimer Timer;
    IUpdateable* Plain;
    IDeltaUpdateable* WithDelta;
    void Update(const UpdateableTime& time);
  };
  struct Element {
    Key Object;
    Handler Tick;
  };
  /// Without a handler, a removal.
  struct Change {
    Key Object;
    std::optional<Handler> Tick;
  };

  void Request(Key object, std::optional<Handler> handler);
  bool Contains(const Key& object) const;
  void Synchronize();
  UpdateableTime GetUpdateTime(float deltaTime, float unscaledDeltaTime);

  std::function<double()> _now;
  std::vector<Element> _elements;
  std::vector<Change> _changes;
  bool _dirty = false;
  std::vector<std::exception_ptr> _exceptions;
  std::optional<double> _lastUpdateTimestamp;
};

}  // namespace Quarrow::Utils
