#include "game/battle/ai/LaneThreats.h"

#include <gtest/gtest.h>

namespace Game::ZIZ::AI {
namespace {

TEST(LaneThreats, RatiosWithoutAValueStillGiveAVerdict) {
  using enum LaneBetterFeedback;
  constexpr float kNobodyWasHit = std::numeric_limits<float>::quiet_NaN();
  constexpr float kOnlyThePlayerWas = std::numeric_limits<float>::infinity();
  const std::tuple<float, LaneFeedback, LaneBetterFeedback> cases[] = {
      {0, LaneFeedback::Losing, BeingCrushed},         {0.5f, LaneFeedback::Losing, GettingWorse},
      {0.75f, LaneFeedback::Neutral, Neutral},         {1.25f, LaneFeedback::Neutral, GettingBetter},
      {1.5f, LaneFeedback::Winning, Crushing},         {kOnlyThePlayerWas, LaneFeedback::Winning, Crushing},
      {kNobodyWasHit, LaneFeedback::Neutral, Crushing}};
  for (const auto& [ratio, strength, trend] : cases) {
    AIThreadInLaneData lane;
    lane.SlowResolution = lane.QuickResolution = ratio;
    EXPECT_EQ(lane.GetWinningLosingFeedback(), strength) << ratio;
    EXPECT_EQ(lane.GetBetterWorseFeedback(), trend) << ratio;
  }
}

}  // namespace
}  // namespace Game::ZIZ::AI
