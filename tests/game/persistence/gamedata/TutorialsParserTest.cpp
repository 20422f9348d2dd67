#include <gmock/gmock.h>

#include "game/model/dragons/DragonModel.h"
#include "game/model/leagues/LeagueModelList.h"
#include "game/model/missions/MissionsModel.h"
#include "game/persistence/gamedata/SheetParsers.h"
#include "tests/game/persistence/gamedata/SheetFixture.h"

namespace KT::Model::Persistence::Parsers::GameDataParsers {
namespace {

using Game::Leagues::TrainingLeagueModel;
using Game::Missions::StarterMissionActionTypes;
using Game::Rewards::RewardType;
using testing::ElementsAre;

const std::string kDecks = R"("forced_deck": [
  {"deck_name": "one", "aideck": "a, b,,c", "player": ""},
  {"deck_name": "one", "aideck": "x", "MaxV": "1.0"},
  {"deck_name": "two", "aideck": "d", "player": "e,f"}])";
const std::string kBattles = R"("training_league": [
  {"battle_id": 1, "trainer_deck": "one", "arena_asset": "meadow", "opening_time": 5000000000,
   "forced_tutorial_rewards": {"cards": {"7": 3, "8": 1, "x": 1}, "gold": 50, "gems": null}},
  {"battle_id": 2, "trainer_deck": "two"}, {"battle_id": 3, "trainer_deck": "two"}])";
const std::string kGlobals =
    R"("tutorial_globals": [{"Key": "TutorialDefenseOrder", "Value": ["A", "B", "C", "D"]}])";

struct TutorialsSheet : SheetTest {
  TutorialsSheet() {
    Data.GetLeagues().SetTrainingLeagueModel(std::make_unique<TrainingLeagueModel>());
    auto dragon = std::make_shared<Game::Dragons::DragonModel>();
    dragon->Type = "Frost";
    Data.GetDragons().Add(7, std::move(dragon));
  }
};

TEST_F(TutorialsSheet, FillsTheTrainingLeagueAndTheMissions) {
  Read(TutorialsParser::Parse, "{" + kDecks + "," + kBattles + "," + kGlobals + R"(,
    "counters": [{"dragon": "a", "counter": "b"}, {"dragon": "c"}],
    "alliances": [{"name": "Reds", "leader": "Ann"}, {"name": "Blues"}],
    "battle_2_drops": [{"dragon": "a", "lane": 2, "column": 9, "delay": 1.5}, {"lane": 1}],
    "battle_3_drops": 5,
    "beginnercard": [{"ID": 4, "ActionType": "openchest", "ActionAmount": 2}]})");

  const TrainingLeagueModel& league = *Data.GetLeagues().GetTrainingLeagueModel();
  ASSERT_EQ(league.GetTrainingBattlesAmount(), 3);
  const auto& first = league.Battles[0];
  EXPECT_THAT(first.OpponentDeck, ElementsAre("a", "b", "", "c"));
  EXPECT_THAT(first.PlayerOrderedDeck, ElementsAre(""));
  EXPECT_EQ(first.ChestOpeningTime, 5000000000);
  EXPECT_EQ(first.OpponentTowers.size(), 3u);
  ASSERT_EQ(first.GetForceRewardsAmount(), 2);
  EXPECT_EQ(first.ForceRewards[0].Resources->ToString(), "50 gold");
  EXPECT_EQ(first.ForceRewards[1].RewardType, RewardType::Dragon);
  EXPECT_EQ(first.ForceRewards[1].EntityId, "Frost");
  EXPECT_EQ(first.ForceRewards[1].CardsAmount, 3);
  ASSERT_EQ(league.Battles[1].AIDrops.size(), 1u);
  EXPECT_EQ(league.Battles[1].AIDrops[0].Delay, 1.5f);
  EXPECT_EQ(league.Counters.GetCount(), 1);
  EXPECT_THAT(league.AllianceNames, ElementsAre("Reds", "Blues"));
  EXPECT_THAT(league.AllianceLeaders, ElementsAre("Ann"));
  const auto* mission =
      Data.GetMissions().FindStarterMissionByActionType(StarterMissionActionTypes::OpenChest);
  ASSERT_TRUE(mission);
  EXPECT_EQ(mission->ActionAmount, 2);
  EXPECT_FALSE(Data.GetMissions().FindStarterMissionByActionType(StarterMissionActionTypes::PlayBattle));
}

TEST_F(TutorialsSheet, FailsWhereATrainingBattleIsIncomplete) {
  const std::string twoBattles = R"("training_league": [{"trainer_deck": "one"}, {"trainer_deck": "one"}])";
  const std::string sheets[] = {
      "{}",
      "{" + kBattles + "," + kDecks + "}",
      "{" + twoBattles + "," + kDecks + "," + kGlobals + "}",
      "{" + kBattles + "," + kGlobals + "}",
      R"({"forced_deck": [{"deck_name": "a", "player": "b"}, {"deck_name": "a", "player": "b"}]})",
  };
  for (const std::string& sheet : sheets) EXPECT_ANY_THROW(Read(TutorialsParser::Parse, sheet)) << sheet;
  Data.GetLeagues().SetTrainingLeagueModel(nullptr);
  EXPECT_THROW(Read(TutorialsParser::Parse, "{" + kBattles + "," + kDecks + "," + kGlobals + "}"),
               Engine::FormatError);
}

}  // namespace
}  // namespace KT::Model::Persistence::Parsers::GameDataParsers
