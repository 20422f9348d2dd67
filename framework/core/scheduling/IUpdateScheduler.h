#pragma once

#include <vector>

namespace Quarrow::Utils {

/// Ticked by the scheduler. Implementers are `Engine::Watched`; one that dies is ticked no more.
struct IUpdateable {
  virtual ~IUpdateable() = default;
  virtual void Update() = 0;
};

/// Ticked with the seconds since its last tick, or with its interval when it has one.
struct IDeltaUpdateable {
  virtual ~IDeltaUpdateable() = default;
  virtual void Update(float elapsed) = 0;
};

/// The clock that a registration goes by. Unscaled game time stands still while the time scale is 0.
enum class UpdateableTimeMode : int { GameTimeScaled = 0, GameTimeUnscaled = 1, RealTime = 2 };

/// Ticks objects once a frame, or every so many seconds.
///
/// An object has one registration: adding it again replaces the first and starts its interval anew. Changes
/// count from the next pass on, so that an object removed during a pass may still be ticked in it; `Contains`
/// already knows of them. Null is ignored.
class IUpdateScheduler {
 public:
  static constexpr float EveryPass = -1;

  virtual ~IUpdateScheduler() = default;
  /// `interval` in seconds. There is at most one tick in a pass; surplus time is kept for the next.
  virtual void Add(IUpdateable* elm, UpdateableTimeMode updateTimeMode, float interval) = 0;
  virtual void Remove(IUpdateable* elm) = 0;
  virtual bool Contains(IUpdateable* elm) const = 0;
  virtual void Add(IDeltaUpdateable* elm, UpdateableTimeMode updateTimeMode, float interval) = 0;
  virtual void Remove(IDeltaUpdateable* elm) = 0;
  virtual bool Contains(IDeltaUpdateable* elm) const = 0;
};

namespace UpdateSchedulerExtension {

/// Every pass, in unscaled game time.
void Add(IUpdateScheduler& scheduler, IUpdateable* elm);
void Add(IUpdateScheduler& scheduler, const std::vector<IUpdateable*>& elements);
void AddFixed(IUpdateScheduler& scheduler, IUpdateable* elm, double interval,
              UpdateableTimeMode updateTimeMode = UpdateableTimeMode::GameTimeUnscaled);

}  // namespace UpdateSchedulerExtension

}  // namespace Quarrow::Utils
