#pragma once

#include <cstdint>

namespace Engine {

/// Where the engine takes its time from; tests hand in one that they move.
class Clock {
 public:
  virtual ~Clock() = default;
  /// Seconds since any fixed moment, never going back.
  virtual double GetSeconds() const = 0;
};

class SystemClock final : public Clock {
 public:
  double GetSeconds() const override;
};

/// A clock that stands still until it is moved.
class ManualClock final : public Clock {
 public:
  double GetSeconds() const override { return _seconds; }
  void Advance(double seconds) { _seconds += seconds; }

 private:
  double _seconds = 0;
};

/// The time of the present frame, in seconds. Game time runs at the time scale and stands still at 0.
class Time {
 public:
  explicit Time(const Clock& clock) : _clock(clock), _start(clock.GetSeconds()), _frameStart(_start) {}

  /// However long a frame takes, no more seconds than these pass for the game.
  static constexpr double kLongestFrame = 1;

  float GetDelta() const { return _delta; }
  float GetUnscaledDelta() const { return _unscaledDelta; }
  /// The game time of a frame, without its jitter.
  float GetSmoothDelta() const { return _smoothDelta; }

  double GetNow() const { return _now; }
  double GetUnscaledNow() const { return _frameStart - _start; }
  /// Read from the clock now, not at the frame's beginning.
  double GetRealNow() const { return _clock.GetSeconds() - _start; }
  /// Game time since the last scene load.
  double GetSinceSceneLoad() const { return _now - _sceneLoad; }
  std::int64_t GetFrame() const { return _frame; }

  float GetScale() const { return _scale; }
  void SetScale(float scale) { _scale = scale < 0 ? 0 : scale; }

  // Called by the world.
  void BeginFrame();
  /// What has passed since the last frame was spent in the background, and is no game time.
  void MarkReturn() { _return = _clock.GetSeconds(); }
  void MarkSceneLoad() { _sceneLoad = _now; }

 private:
  const Clock& _clock;
  double _start;
  double _frameStart;
  double _return = _start;
  double _now = 0;
  double _sceneLoad = 0;
  std::int64_t _frame = 0;
  float _delta = 0;
  float _unscaledDelta = 0;
  float _smoothDelta = 0;
  float _scale = 1;
};

}  // namespace Engine
