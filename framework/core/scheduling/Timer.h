#pragma once

namespace Quarrow::Utils {

/// Measures a wait in game time since the present scene was loaded.
class Timer {
 public:
  void Wait(float waitTime);
  bool IsWaiting() const;
  bool IsFinished() const;
  /// A cancelled timer neither waits nor is finished.
  void Cancel() { _isCanceled = true; }

  /// Seconds since the wait began.
  float GetDelta() const;
  /// From 0 at the beginning of the wait to 1 at its end.
  float GetDeltaNormalized() const;

 private:
  float _startTime = 0;
  float _endTime = 0;
  bool _isCanceled = false;
};

}  // namespace Quarrow::Utils
