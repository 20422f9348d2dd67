#pragma once

#include <vector>

#include "engine/core/Watched.h"
#include "framework/core/scheduling/IUpdateScheduler.h"
#include "game/events/BattleEvents.h"

namespace Game::ZIZ {

/// Samples the frame rate and the round trip to the room service while a battle runs.
class BattlePerformanceReporter final : public Quarrow::Utils::IUpdateable, public Engine::Watched {
 public:
  /// Forgets what it has. `rate` is the seconds between two samples.
  void StartRecording(float rate);
  BattlePerformanceReport StopRecording();

  /// All 0 without samples. The deviation is the largest one.
  static BattlePerformanceReport::ValueReport Summarize(std::vector<int> values);

 private:
  void Update() override;

  std::vector<int> _fpsList;
  /// In milliseconds.
  std::vector<int> _pingList;
};

}  // namespace Game::ZIZ
