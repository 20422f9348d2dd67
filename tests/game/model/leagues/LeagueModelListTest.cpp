/*
 * Checks how the list orders leagues, links them as neighbours and finds them by trophies, name or
 * index. The fixture adds the leagues out of order, with the training league set apart from them.
 * Ranking steps form a chain of their own, sorted by trophies, in which each step refers to a
 * league by index.
 */
#include "game/model/leagues/LeagueModelList.h"

#include <gtest/gtest.h>

#include <limits>

namespace KT::Model::Game::Leagues {
namespace {

LeagueModel League(const char* id, int promotion, int demotion) {
  LeagueModel league;
  league.LeagueID = id;
  league.PromotionTrophies = promotion;
  league.DemotionTrophies = demotion;
  return league;
}

LeagueRankingModel Step(const char* league, int trophies) {
  LeagueRankingModel step;
  step.LeagueID = league;
  step.Trophies = trophies;
  return step;
}

struct Ladder : testing::Test {
  Ladder() {
    auto training = std::make_unique<TrainingLeagueModel>();
    training->LeagueID = "training";
    List.SetTrainingLeagueModel(std::move(training));
    List.SetLeaguesDataList({League("gold", 400, 350), League("wood", 0, 0), League("iron", 200, 150)});
  }
  LeagueModelList List;
};

TEST_F(Ladder, StandsInTheOrderOfTrophies) {
  // Walks the chain from the training league upwards, checking that each link also leads back.
  const LeagueModel* league = List.GetTrainingLeagueModel();
  for (const char* id : {"training", "wood", "iron", "gold"}) {
    ASSERT_NE(league, nullptr);
    EXPECT_EQ(league->LeagueID, id);
    EXPECT_TRUE(!league->PreviousLeague || league->PreviousLeague->NextLeague == league) << id;
    EXPECT_EQ(List.FindByLeagueIndex(league->LeagueIndex), league);
    league = league->NextLeague;
  }
  EXPECT_EQ(league, nullptr);
  EXPECT_EQ(List.GetFirstLeague()->PreviousLeague, List.GetTrainingLeagueModel());
  // The field leads back to the training league, but this method does not count it as a previous
  // league.
  EXPECT_EQ(List.GetPreviousLeague(*List.GetFirstLeague()), nullptr);
}

TEST_F(Ladder, KeepsPlayersAboveTheDemotionThreshold) {
  // The demotion value decides: iron asks for 200 to enter, yet 150 is enough to be placed in it.
  const std::pair<int, const char*> cases[] = {{-5, "wood"},  {149, "wood"}, {150, "iron"},
                                               {349, "iron"}, {350, "gold"}, {9999, "gold"}};
  for (const auto& [trophies, id] : cases) {
    EXPECT_EQ(List.GetLeagueForTrophies(trophies, false)->LeagueID, id) << trophies;
  }
  // An unknown name falls back to the trophies, whereas index 3 is found and its 0 trophies are
  // not used.
  EXPECT_EQ(List.GetLeagueForName("nowhere", 200)->LeagueID, "iron");
  EXPECT_EQ(List.GetLeagueForIndex(3, 0)->LeagueID, "gold");
  EXPECT_EQ(LeagueModelList().GetLeagueForTrophies(100, true), nullptr);
}

TEST_F(Ladder, FallsBackToTheTrainingLeagueForUnknownNames) {
  EXPECT_EQ(List.FindByNameID("iron")->LeagueID, "iron");
  for (const char* id : {"", "IRON", "nowhere"})
    EXPECT_EQ(List.FindByNameID(id), List.GetTrainingLeagueModel()) << id;
}

TEST_F(Ladder, StepsFindTheirLeagueInLowerCase) {
  List.SetLeaguesRankingDataList(
      {Step("IRON", 250), Step("wood", 50), Step("iron", 210), Step("nowhere", 900)});
  EXPECT_EQ(List.GetFirtsLeagueRanking()->Trophies, 50);
  EXPECT_EQ(List.GetFirtsLeagueRanking()->NextLeagueRanking->Trophies, 210);
  EXPECT_EQ(List.GetFirstRankForLeague(*List.FindByNameID("iron"))->Trophies, 210);
  // Gold has no step of its own and gets the first of all steps, while the lookup by index below
  // returns null instead.
  EXPECT_EQ(List.GetFirstRankForLeague(*List.FindByNameID("gold"))->Trophies, 50);
  EXPECT_EQ(List.GetFirtsLeagueRankingForLeague(3), nullptr);
  // The last step names an unknown league and so counts towards the training league; without one,
  // its index is the largest int.
  EXPECT_EQ(List.GetLastRank()->LeagueIndex, List.GetTrainingLeagueModel()->LeagueIndex);

  LeagueModelList empty;
  empty.SetLeaguesRankingDataList({Step("wood", 1)});
  EXPECT_EQ(empty.GetLastRank()->LeagueIndex, std::numeric_limits<int>::max());
}

}  // namespace
}  // namespace KT::Model::Game::Leagues
