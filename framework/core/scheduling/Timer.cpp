#include "framework/core/scheduling/Timer.h"

#include "engine/scene/World.h"

namespace Quarrow::Utils {
namespace {

float GetNow() {
  return static_cast<float>(Engine::World::Get().GetTime().GetSinceSceneLoad());
}

}  // namespace

void Timer::Wait(float waitTime) {
  _startTime = GetNow();
  _endTime = _startTime + waitTime;
  _isCanceled = false;
}

bool Timer::IsWaiting() const {
  return !_isCanceled && GetNow() < _endTime;
}
bool Timer::IsFinished() const {
  return !_isCanceled && GetNow() >= _endTime;
}
float Timer::GetDelta() const {
  return GetNow() - _startTime;
}

float Timer::GetDeltaNormalized() const {
  const float length = _endTime - _startTime;
  return length > 0 ? std::clamp(GetDelta() / length, 0.0f, 1.0f) : 1;
}

}  // namespace Quarrow::Utils
