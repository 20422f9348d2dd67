#include <gmock/gmock.h>

#include "framework/attributes/MakeDic.h"
#include "game/leagues/matchmaking/LeagueUtils.h"
#include "game/leagues/matchmaking/SearchCountdown.h"

namespace KT::BuildMap::UI::Leagues {
namespace {

constexpr float kFrame = 1 / 30.f;

TEST(SearchCountdown, WithoutCyclesItCountsTheEstimateDown) {
  const SearchCountdown::Tuning noCycles;
  for (const auto* tuning : {&noCycles, static_cast<const SearchCountdown::Tuning*>(nullptr)}) {
    SearchCountdown countdown;
    countdown.Start(10, tuning);
    countdown.Advance(3.4f);
    EXPECT_EQ(countdown.GetShownSeconds(), 7);
    countdown.Advance(6.5f);
    EXPECT_TRUE(countdown.IsActive());
    countdown.Advance(0.2f);
    EXPECT_FALSE(countdown.IsActive());
  }
}

TEST(SearchCountdown, ItStallsAndTakesSecondsBackButEndsWithTheRealEstimate) {
  const SearchCountdown::Tuning tuning{.MinRealCountdown = 5,
                                       .MaxSecondsCountdown = 22,
                                       .Cycles = 3,
                                       .MinSecondsDecrease = 1,
                                       .MaxSecondsDecrease = 1,
                                       .TimeToAddSecondsMin = 5,
                                       .TimeToAddSecondsMax = 10,
                                       .TimeAddedMin = 2,
                                       .TimeAddedMax = 5,
                                       .StopTimerSecondsMin = 4,
                                       .StopTimerSecondsMax = 8,
                                       .TimeStoppedSecondsMin = 2,
                                       .TimeStoppedSecondsMax = 3};
  SearchCountdown countdown;
  countdown.Start(60, &tuning);
  int frames = 0, rises = 0, framesUnchanged = 0, longestStall = 0;
  for (; countdown.IsActive(); frames++) {
    const int before = countdown.GetShownSeconds();
    ASSERT_LE(before, 22);
    countdown.Advance(kFrame);
    rises += countdown.GetShownSeconds() > before;
    framesUnchanged = countdown.GetShownSeconds() == before ? framesUnchanged + 1 : 0;
    longestStall = std::max(longestStall, framesUnchanged);
  }
  EXPECT_NEAR(static_cast<float>(frames) * kFrame, 60, 0.1);
  EXPECT_GT(rises, 0);
  EXPECT_GT(static_cast<float>(longestStall) * kFrame, 1.5);
}

TEST(OfflineOpponent, ACardWhoseIdIsNoNumberLeavesAnEmptyPlaceAtTheEnd) {
  const auto cards = LeagueUtils::GetCards(*Quarrow::Attributes::MakeDic({{"dragon", 9}, {"17", 3}}));
  ASSERT_EQ(cards.size(), 2u);
  EXPECT_EQ(std::tuple(cards[0].ID, cards[0].Level, cards[1].ID), std::tuple(17, 3, 0));
}

}  // namespace
}  // namespace KT::BuildMap::UI::Leagues
