#pragma once

#include <algorithm>
#include <cmath>
#include <random>

#include "game/model/leagues/LeagueModelList.h"

namespace KT::BuildMap::UI::Leagues {

/// The waiting time that is shown while an opponent is searched for. It doesn't simply count the matchmaker's
/// estimate down: it hurries, stands still and takes seconds back, more so from cycle to cycle.
class SearchCountdown {
 public:
  using Tuning = Model::Game::Leagues::MatchMakingCountdownLeagueModel;

  /// Below a tenth of `maxEstimatedTime`, seconds are added in every frame.
  explicit SearchCountdown(float maxEstimatedTime = 0) : _maxEstimatedTime(maxEstimatedTime) {}

  /// Without a tuning, or with one that has no cycles, the estimate is counted down plainly.
  void Start(float estimatedTime, const Tuning* tuning);
  void Advance(float seconds);
  /// Until the estimate has really run out.
  bool IsActive() const { return _isActive; }
  int GetShownSeconds() const { return std::max(0, static_cast<int>(std::lround(_shownTime))); }

 private:
  void Simulate(float seconds);
  void Show(float seconds);
  void BeginCycle();
  void AddSeconds();
  void PlanFreeze();
  void Reseed();
  float Pick(float from, float to);
  /// From the share of a range that belongs to one cycle, counted from 1.
  float PickForCycle(int cycle, float least, float most);
  /// Pauses shrink with the cycles, and amounts grow.
  float PickPause(float least, float most) { return PickForCycle(_tuning.Cycles - _cycles + 1, least, most); }
  float PickAmount(float least, float most) { return PickForCycle(_cycles, least, most); }

  float _maxEstimatedTime;
  Tuning _tuning;
  std::mt19937 _chance;
  bool _isActive = false;
  int _cycles = 0;
  // In real seconds.
  float _estimatedTime = 0;
  float _timeToFreeze = 0;
  float _frozenTime = 0;
  bool _isFrozen = false;
  // In shown seconds, of which one takes `_decreaseTime` real ones.
  float _decreaseTime = 1;
  float _shownTime = 0;
  float _cycleTime = 0;
  float _timeToAddSeconds = 0;
};

}  // namespace KT::BuildMap::UI::Leagues
