#include "engine/resources/Preferences.h"
#include "framework/attributes/AttrDic.h"
#include "framework/attributes/MakeDic.h"
#include "framework/sync/CommandReceiver.h"
#include "framework/sync/ICommandQueue.h"
#include "game/battle/screen/result/BattleReport.h"
#include "game/player/chests/ChestInstance.h"
#include "tests/client/battle/RunningBattle.h"

namespace KT::BuildMap::UI::ZIZ {
namespace {

using Quarrow::ServerSync::Command;

class Result : public RunningBattle {
 protected:
  void Begin(Kind kind = Kind::League, Server::Progress stage = Server::Progress::Trained) {
    Start(stage);
    ServiceLocator::GetCommandQueue()->CommandResponse.Add(
        {this, [this](const Command& command, const auto&) { _answered.push_back(command); }});
    if (stage != Server::Progress::New) Fight(kind);
  }

  /// Of the latest answered command of that name; null without one.
  std::shared_ptr<Quarrow::Attributes::AttrDic> FindArguments(const std::string& name) const {
    const auto found = std::find_if(_answered.rbegin(), _answered.rend(),
                                    [&](const Command& command) { return command.GetName() == name; });
    return found == _answered.rend() ? nullptr : found->GetArguments()->AsDic();
  }

  static std::size_t CountChests() { return GetPlayer().GetChests().GetTreasureChests().size(); }

 private:
  std::vector<Command> _answered;
};

TEST_F(Result, AVictoryIsBookedAndReportedAndBringsAChest) {
  Begin();
  const int trophies = GetPlayer().GetTrophies() + GetPlayer().ExpectedWinTrophies;
  const std::string battleId = GetBattle().GetBattleUID();
  const auto& shown = Record<Events::EndBattleShown>();
  GetBattle().ForceVictory();
  PlayUntil([&] { return !shown.empty(); });

  EXPECT_EQ(GetPlayer().GetTrophies(), trophies);
  EXPECT_TRUE(GetPlayer().HasLastBattleBeenWon());
  EXPECT_EQ(CountChests(), 1u);
  EXPECT_TRUE(Sees("playerPoints/winner") && Sees("chestLabel"));
  EXPECT_EQ(Read("wonTrophies"), "+" + std::to_string(GetPlayer().ExpectedWinTrophies));
  const auto report = Engine::Require(FindArguments("finish_offline_match").get());
  EXPECT_EQ(report->Get<std::string>("battle_id"), battleId);
  EXPECT_EQ(report->Get<int>("flags_won"), 3);
  EXPECT_FALSE(Engine::Preferences::Get().Has("CurrentBattleUniqueId"));
  Play(11);
  EXPECT_FALSE(Sees("PopupErrorView")) << "the reply has stopped the time-out";
}

TEST_F(Result, ADefeatCostsTrophiesAndShowsBothDecks) {
  Begin(Kind::League, Server::Progress::Veteran);
  const int trophies = GetPlayer().GetTrophies() + GetPlayer().ExpectedLoseTrophies;
  const std::size_t chests = CountChests();
  GetBattle().ForceDefeat();
  See("BattleResult/OK");
  EXPECT_EQ(GetPlayer().GetTrophies(), trophies);
  EXPECT_EQ(CountChests(), chests);
  EXPECT_EQ(Read("lostTrophies"), std::to_string(GetPlayer().ExpectedLoseTrophies));
  EXPECT_TRUE(Sees("enemyPoints/winner"));
  for (const char* deck : {"playerPoints/gridDeck", "enemyPoints/gridDeck"})
    EXPECT_EQ(Get(deck).GetChildCount(), 8);
}

TEST_F(Result, ADrawMovesNobodyButItsBannersCount) {
  Start(Server::Progress::Veteran);
  GetPlayer().ExpectedWinTrophies = 30;
  GetPlayer().ExpectedLoseTrophies = -20;
  const int trophies = GetPlayer().GetTrophies(), points = GetPlayer().GetDragonPoints();
  BattleReport::Book({FinishState::DRAW, 1, 1});
  EXPECT_EQ(GetPlayer().GetTrophies(), trophies);
  EXPECT_EQ(GetPlayer().GetDragonPoints(), points + 1);
}

TEST_F(Result, ThePlayerHearsOnceThatADuelWasBrokenOff) {
  using Quarrow::Attributes::MakeDic;
  const auto tell = [this] {
    const auto duel = MakeDic(
        {{"cid", "duel"}, {"cmd", "duel.ended"}, {"ts", 1}, {"args", MakeDic({{"match_id", "duel"}})}});
    std::string id;
    ServiceLocator::GetCommandReceiver()->Receive(*duel, id);
    Play(1);
    return Sees("The game's servers*");
  };
  Start(Server::Progress::Veteran);
  See("ZIZButton", 60);
  Play(3);
  EXPECT_TRUE(tell());
  Play(10);
  EXPECT_FALSE(tell());
}

TEST_F(Result, AChestThatComesAfterThePlayerHasLeftIsStillBooked) {
  Begin();
  GetBattle().ForceVictory();
  PlayUntil([] { return GetBattle().IsBattleEnded(); });
  IsBackendStalled = true;
  See("BattleResult/OK");
  Press("BattleResult/OK");
  EXPECT_EQ(CountChests(), 0u);
  IsBackendStalled = false;
  PlayUntil([] { return CountChests() == 1; }, 2);
}

TEST_F(Result, AnAwaitedReplyThatStaysAwayEndsInAnErrorOverTheMap) {
  Begin();
  GetBattle().ForceVictory();
  IsBackendStalled = true;
  Press("BattleResult/OK");
  See("PopupErrorView", 6);
}

TEST_F(Result, ALostTrainingBattleGivesItsChestAndIsFoughtAgain) {
  Begin(Kind::League, Server::Progress::New);
  EXPECT_NE(BattleReport::ReportTraining({FinishState::DEFEAT, 0, 3}), nullptr);
  EXPECT_EQ(GetPlayer().GetTrainingBattlesPlayed(), 0);
  EXPECT_EQ(GetPlayer().GetChests().GetTreasureChests().at(0)->TutorialChestId, 1);
  Play(1);
  BattleReport::ReportTraining({FinishState::VICTORY, 3, 0});
  Play(1);
  EXPECT_EQ(GetPlayer().GetTrainingBattlesPlayed(), 1);
  EXPECT_EQ(Engine::Require(FindArguments("tutorial.finish_match").get())->Get<int>("battle_id"), 1);
}

TEST_F(Result, LeavingTheTrainingCampGivesTheBattleUpOnce) {
  Begin(Kind::TrainingCamp);
  const int trophies = GetPlayer().GetTrophies();
  Press("Pause");
  Press("Leave");
  PlayUntil([this] { return FindArguments("finish_training_camp_match") != nullptr; }, 60);
  EXPECT_TRUE(FindArguments("finish_training_camp_match")->Get<bool>("abandoned"));
  EXPECT_FALSE(Engine::Preferences::Get().Has("TrainingCampBattleInProgress"));
  EXPECT_FALSE(GetPlayer().IsBattleInTrainingCamp());
  EXPECT_EQ(GetPlayer().GetTrophies(), trophies);
}

}  // namespace
}  // namespace KT::BuildMap::UI::ZIZ
