#include "engine/scene/Time.h"

#include <algorithm>
#include <chrono>

namespace Engine {

double SystemClock::GetSeconds() const {
  return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count();
}

void Time::BeginFrame() {
  const double now = _clock.GetSeconds();
  _unscaledDelta = static_cast<float>(now - _frameStart);
  const double played = std::min(now - std::max(_frameStart, _return), kLongestFrame);
  _delta = static_cast<float>(played) * _scale;
  _smoothDelta = _frame == 0 ? _delta : _smoothDelta + (_delta - _smoothDelta) * 0.2f;
  _now += played * static_cast<double>(_scale);
  _frameStart = now;
  _frame++;
}

}  // namespace Engine
