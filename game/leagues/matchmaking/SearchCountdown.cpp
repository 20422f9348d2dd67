#include "game/leagues/matchmaking/SearchCountdown.h"

#include "framework/core/TimeUtils.h"

namespace KT::BuildMap::UI::Leagues {

void SearchCountdown::Start(float estimatedTime, const Tuning* tuning) {
  _tuning = tuning ? *tuning : Tuning();
  _estimatedTime = _shownTime = estimatedTime;
  _isActive = true;
  _isFrozen = false;
  if (_tuning.Cycles <= 0) return;

  _shownTime = std::min(_tuning.MaxSecondsCountdown, estimatedTime);
  BeginCycle();
  _decreaseTime = Pick(_tuning.MinSecondsDecrease, _tuning.MaxSecondsDecrease);
  _timeToAddSeconds = PickPause(_tuning.TimeToAddSecondsMin, _tuning.TimeToAddSecondsMax);
  PlanFreeze();
}

void SearchCountdown::Advance(float seconds) {
  constexpr float kPercentageCloseMinimumTime = 0.1f;
  _estimatedTime -= seconds;
  if (_tuning.Cycles <= 0) {
    _shownTime = _estimatedTime;
  } else if (_estimatedTime < _tuning.MinRealCountdown) {
    Show(seconds / _decreaseTime);
  } else if (_isFrozen) {
    _frozenTime -= seconds;
    _isFrozen = _frozenTime >= 0;
  } else if (_shownTime < _maxEstimatedTime * kPercentageCloseMinimumTime) {
    AddSeconds();
  } else {
    Simulate(seconds);
  }
  if (_estimatedTime < 0) _isActive = false;
}

void SearchCountdown::Simulate(float seconds) {
  if ((_timeToFreeze -= seconds) < 0) {
    _isFrozen = true;
    Reseed();
    PlanFreeze();
  }
  const float step = seconds / _decreaseTime;
  if ((_cycleTime -= step) < 0) BeginCycle();
  if ((_timeToAddSeconds -= step) < 0) AddSeconds();
  Show(step);
}

void SearchCountdown::Show(float seconds) {
  _shownTime = std::min(_shownTime - seconds, _tuning.MaxSecondsCountdown);
}

void SearchCountdown::BeginCycle() {
  _cycleTime = _estimatedTime / static_cast<float>(_tuning.Cycles);
  _cycles++;
  Reseed();
  _decreaseTime = Pick(_tuning.MinSecondsDecrease, _tuning.MaxSecondsDecrease);
}

void SearchCountdown::AddSeconds() {
  Reseed();
  _timeToAddSeconds = PickPause(_tuning.TimeToAddSecondsMin, _tuning.TimeToAddSecondsMax);
  _shownTime += PickAmount(_tuning.TimeAddedMin, _tuning.TimeAddedMax);
}

void SearchCountdown::PlanFreeze() {
  _timeToFreeze = PickPause(_tuning.StopTimerSecondsMin, _tuning.StopTimerSecondsMax);
  _frozenTime = PickAmount(_tuning.TimeStoppedSecondsMin, _tuning.TimeStoppedSecondsMax);
}

void SearchCountdown::Reseed() {
  _chance.seed(static_cast<std::uint32_t>(Quarrow::Utils::TimeUtils::GetTimestamp()));
}

float SearchCountdown::Pick(float from, float to) {
  // The ends may come in either order.
  return std::lerp(from, to, std::uniform_real_distribution<float>()(_chance));
}

float SearchCountdown::PickForCycle(int cycle, float least, float most) {
  const float share = (least + most) / static_cast<float>(_tuning.Cycles);
  return Pick(std::max(static_cast<float>(cycle - 1) * share, least),
              std::min(static_cast<float>(cycle) * share, most));
}

}  // namespace KT::BuildMap::UI::Leagues
