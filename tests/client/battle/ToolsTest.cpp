#include "game/battle/driver/BattleCards.h"
#include "game/battle/net/BattleSimulator.h"
#include "game/battle/net/live/BattleLogger.h"
#include "game/battle/net/live/NetworkConnectionsController.h"
#include "game/battle/sim/MapController.h"
#include "game/battle/tools/BattleDeterminismTest.h"
#include "game/battle/tools/BattlePerformanceReporter.h"
#include "game/battle/tools/ReconnectionManager.h"
#include "game/battle/tools/ReplayTestUtils.h"
#include "game/model/GameData.h"
#include "game/ui/loading/SceneTransitionManager.h"
#include "tests/client/battle/RunningBattle.h"

namespace KT {
namespace {

namespace Simulation = ::Game::DeterministicBattle;
using Simulation::Reconnection::ReconnectionManager;

class BattleTools : public RunningBattle {
 protected:
  BattleTools() { Start(Server::Progress::Trained); }

  static int IdOf(const std::string& type) { return BattleCards::FindModel(type)->Id; }

  /// A dragon in step 5, then a spell in step 9.
  static void SaveMatch() {
    ReconnectionManager saved;
    GetPlayer().ExpectedWinTrophies = 31;
    saved.StartNewSave(true, &GetPlayer());
    saved.SetStepTimeDuration(33);
    saved.SetPlayersData({}, {.Name = "Rival", .Deck = {{{IdOf("Quillers"), 2}}}});
    saved.DropCard({5, IdOf("Quillers"), 3, 7, 1, 2});
    saved.DropCard({9, IdOf("spell_02"), 350, -999, 0, 1, -1, true});
  }
  static void Cut(std::uintmax_t bytes) {
    const auto file = ReconnectionManager::GetAIRealtimeSaveName();
    std::filesystem::resize_file(file, std::filesystem::file_size(file) - bytes);
  }
};

TEST_F(BattleTools, ASavedMatchComesBackWithTheTargetsOfItsSpells) {
  SaveMatch();
  ReconnectionManager loaded;
  ASSERT_TRUE(loaded.HasActiveAIMatch());
  ASSERT_TRUE(loaded.DeserializeSavedMatch());
  EXPECT_EQ(loaded.GetMatchUserDataInfo().WinTrophies, 31);
  EXPECT_EQ(loaded.GetEnemyInfo().Name, "Rival");
  const auto& drops = loaded.GetSaveData().Drops;
  ASSERT_EQ(drops.size(), 2u);
  EXPECT_EQ(std::pair(drops[0].Lane, drops[0].Column), std::pair(3, 7));
  EXPECT_EQ(std::pair(drops[1].Lane, drops[1].Column), std::pair(350, -999));
}

TEST_F(BattleTools, ARecordThatWasCutOffMakesRoomForTheNext) {
  Fight();
  SaveMatch();
  Cut(3);
  ReconnectionManager resumed;
  ASSERT_TRUE(resumed.DeserializeSavedMatch());
  resumed.Update(4);
  EXPECT_FALSE(resumed.IsMatchRecovered());
  resumed.Update(5);
  ASSERT_TRUE(resumed.IsMatchRecovered());
  resumed.ActivateDefense({12, 1, 0, 2});

  ReconnectionManager again;
  ASSERT_TRUE(again.DeserializeSavedMatch());
  EXPECT_EQ(again.GetSaveData().Drops.size(), 1u);
  EXPECT_EQ(again.GetSaveData().ActivatedDefenses.size(), 1u);
}

TEST_F(BattleTools, ASavedMatchWithoutItsOpponentIsDiscarded) {
  SaveMatch();
  Cut(60);
  ReconnectionManager loaded;
  EXPECT_FALSE(loaded.DeserializeSavedMatch());
  loaded.Update(100);
  EXPECT_FALSE(loaded.IsMatchRecovered());
  EXPECT_FALSE(loaded.HasActiveAIMatch());
}

TEST_F(BattleTools, AScriptedBattleGoesAlikeEachTime) {
  std::vector<bool> verdicts;
  const auto gameData = Simulation::Test::BattleDeterminismTest::MockedGameData();
  Simulation::Test::BattleDeterminismTest test(*gameData, {},
                                               {this, [&](bool isEqual) { verdicts.push_back(isEqual); }});
  test.SimulationsPerTest = 3;
  test.TestingDeterminism = true;
  test.SimulationParameters = MapController::kDeployCards;
  test.SaveCallback = {this, [](const Simulation::Test::GameStatus& first) {
                         EXPECT_LT(first.Steps.back().player2Health, first.Steps.front().player2Health);
                       }};
  test.Simulate({{1000, IdOf("Cinderwisps"), 1, 4, 0, 5}}, {}, {});
  EXPECT_THAT(verdicts, testing::ElementsAre(true, true));
}

TEST_F(BattleTools, TheBackendsRecordingsEndHereAsTheyDidThere) {
  Simulation::ReplayTestUtils replays(*ServiceLocator::GetHttpClient(), Backend->GetUrl());
  replays.Init(1, false);
  PlayUntil([] { return ServiceLocator::GetBattleSimulator()->GetMap() != nullptr; });
  EXPECT_EQ(replays.GetErrorsAmount(), 0);
  EXPECT_FALSE(BattleController::IsReplayMatch());
}

TEST_F(BattleTools, ARecordingEndsAlikeWhenItIsWatchedInTheScene) {
  // As a search for the computer leaves it when the backend has no answer.
  ServiceLocator::GetNetworkConnectionsController()->SetIsSinglePlayerMode(true);
  Simulation::ReplayTestUtils replays(*ServiceLocator::GetHttpClient(), Backend->GetUrl());
  replays.Init(1, true);
  See("slot4/Card");
  PlayUntil([] { return GetBattle().IsBattleEnded(); }, 300);
  EXPECT_EQ(replays.GetErrorsAmount(), 0);
  Raise(Events::SimulationEndedEvent(1, 2));
  See("BattleResult");
  BattleController::SetIsReplayMatch(false);
}

TEST_F(BattleTools, AReplayThatCannotBeShownLeavesTheNextBattleAlone) {
  BattleController::SetIsReplayMatch(true);
  SceneTransitionManager::ReturnToBuildmapScene(Common::Services::SceneNames::kBuildmap, false);
  EXPECT_FALSE(BattleController::IsReplayMatch());
}

TEST_F(BattleTools, ABattlesLogReachesTheBackend) {
  using Simulation::Utils::BattleLogger;
  BattleLogger logger(Backend->GetUrl());
  bool isTaken = false;
  logger.OnServerRequestFinishedCallback.Add({this, [&] { isTaken = true; }});
  logger.TestSessionStart(BattleLogger::Server, BattleLogger::SenderType::Client1, 1000);
  logger.BattleStart("match");
  logger.TestSessionEnd("", "", "log.txt");
  PlayUntil([&] { return isTaken; });
}

TEST(BattlePerformanceReporter, SummarizesItsSamples) {
  const auto report = ::Game::ZIZ::BattlePerformanceReporter::Summarize({60, 20, 60, 40});
  EXPECT_THAT(
      (std::array{report.Min, report.Max, report.Median, report.Average, report.Mode, report.Deviation}),
      testing::ElementsAre(20, 60, 50, 45, 60, 25));
}

}  // namespace
}  // namespace KT
