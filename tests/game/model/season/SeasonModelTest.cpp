#include "game/model/season/SeasonModel.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

namespace KT::Model::Game::Season {
namespace {

TEST(SeasonModel, FindsTheMilestoneThatComesNext) {
  SeasonModel season;
  for (int trophies : {100, 300, 600}) {
    SeasonMilestonesModel& milestone = season.Milestones.emplace_back();
    milestone.Trophies = trophies;
    milestone.Level = static_cast<int>(season.Milestones.size());
  }
  struct {
    int Trophies, Threshold, Span;
  } const cases[] = {{0, 100, 100}, {99, 100, 100}, {100, 300, 200}, {600, 600, 300}, {5000, 600, 300}};
  for (const auto& [trophies, threshold, span] : cases) {
    EXPECT_EQ(season.GetCurrentMilestoneTrophies(trophies), threshold) << trophies;
    EXPECT_EQ(season.GetCurrentMaxMilestoneTrophies(trophies), span) << trophies;
  }
  EXPECT_TRUE(season.IsFirstMilestoneLevel(99));
  EXPECT_TRUE(season.IsMaxMilestoneLevel(300));
  EXPECT_EQ(season.GetTrophiesByLevel(3), 600);
  EXPECT_EQ(season.GetCurrentMilestoneByLevel(0), nullptr);
  EXPECT_EQ(season.GetCurrentMilestoneByLevel(4), nullptr);
  EXPECT_THAT(season.GetListMilestonesToAnimate(150, 400), testing::ElementsAre(300, 600));
  EXPECT_THAT(season.GetListMilestonesToAnimate(150, 200), testing::ElementsAre(300));
}

TEST(SeasonModel, HasNoMilestoneWhereThereIsNone) {
  EXPECT_EQ(SeasonModel().GetCurrentMilestone(5), nullptr);
  EXPECT_THAT(SeasonModel().GetListMilestonesToAnimate(0, 100), testing::IsEmpty());
  EXPECT_THROW(SeasonModel().GetCurrentMilestoneLevel(0), Engine::NullReferenceError);
}

}  // namespace
}  // namespace KT::Model::Game::Season
