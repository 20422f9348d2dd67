#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/core/Routine.h"

namespace Engine {

class Component;
class Time;

/// A routine that the frames carry on: the handle by which it is awaited and stopped.
class RunningRoutine final : public Awaited {
 public:
  explicit RunningRoutine(Routine routine, std::string name = {})
      : _routine(std::move(routine)), _name(std::move(name)) {}

  const std::string& GetName() const { return _name; }
  bool IsDone() const override { return _isDone; }
  /// Ends it where it waits; nothing behind that runs any more. It may stop itself: it then ends at its
  /// next wait. Stopping what has ended is harmless.
  void Stop();

 private:
  friend class Routines;

  Routine _routine;
  std::string _name;
  bool _isDone = false;
  bool _isStepping = false;
  double _due = 0;               // on the clock that it waits by
  std::int64_t _waitsSince = 0;  // the frame, or the end of frame, in which the wait began
};

/// The running routines of a world, in the order in which they were started.
class Routines {
 public:
  explicit Routines(const Time& time) : _time(time) {}

  /// Runs to the first wait before it returns.
  void Start(const std::shared_ptr<RunningRoutine>& running);
  void Start(Routine routine) { Start(std::make_shared<RunningRoutine>(std::move(routine))); }

  // Called by the world.
  void StepFrame();
  void StepEndOfFrame();

 private:
  void Step(RunningRoutine& running);
  void StepAll(bool isEndOfFrame);
  bool IsOver(const RunningRoutine& running) const;

  const Time& _time;
  std::int64_t _endOfFrames = 0;
  std::vector<std::shared_ptr<RunningRoutine>> _running;
};

}  // namespace Engine
