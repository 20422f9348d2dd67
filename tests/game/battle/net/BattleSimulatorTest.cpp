#include "game/battle/net/BattleSimulator.h"

#include <gtest/gtest.h>

#include "framework/core/scheduling/UpdateScheduler.h"
#include "tests/game/battle/net/ReplayHost.h"

namespace Game::DeterministicBattle::Battle {
namespace {

using KT::Common::Events::PlayerSelectedCard;

class BattleSimulatorTest : public testing::Test, public Engine::Watched {
 protected:
  BattleSimulatorTest() { Host.Scheduler = &Scheduler; }

  /// A battle in which cards are played in these turns.
  Model::BattleDataModel Record(std::initializer_list<int> turns) {
    Model::BattleDataModel battle = Network::MakeBattle();
    Model::BattleDataModel::Drops drops;
    for (const int turn : turns)
      drops.push_back({.DeployTurn = turn, .CardID = battle.Players[0].Deck.Cards[0].ID, .UnitLevel = 1});
    battle.TurnsData = battle.GetTurnsData(drops, {});
    return battle;
  }
  int Play(const Model::BattleDataModel& battle) {
    int ends = 0;
    Simulator.SetupBattle(battle, battle.TurnsData, false, true);
    Simulator.PlayBattle(Engine::Callback<void(int, int)>(this, [&ends](int, int) { ++ends; }));
    return ends;
  }

  Quarrow::Utils::UpdateScheduler Scheduler{[] { return 0; }};
  Network::ReplayHost Host;
  BattleSimulator Simulator{Host};
};

TEST_F(BattleSimulatorTest, RunsABattleToItsEndWithinACall) {
  int deployed = 0;
  Quarrow::ScriptEvents::AddListener<Network::Events::DroppedCardReceivedEvent>(
      Host.Events, {this, [&](const Network::Events::DroppedCardReceivedEvent&) {
                      ++deployed;
                      // Turn 3 of the recording ends with the 24th step.
                      if (deployed == 2) {
                        EXPECT_EQ(Simulator.GetMap()->GetElapsedTime(), 24 * 33);
                      }
                    }});
  // One command is damaged, and the last one came when the battle was over.
  auto battle = Record({0, 3, 7, 2'000'000'000});
  battle.TurnsData[1].AddCommand(std::make_shared<Quarrow::Lockstep::ClientCommandData>());
  EXPECT_EQ(Play(battle), 1);
  EXPECT_EQ(deployed, 3);
  // The duration is no multiple of a step.
  EXPECT_GE(Simulator.GetMap()->GetElapsedTime(), 240000);
  EXPECT_THROW(Play(Record({-1, 3})), Engine::FormatError);
}

TEST_F(BattleSimulatorTest, RefusesToPlayWithoutABattle) {
  EXPECT_ANY_THROW(Simulator.PlayBattle({}));
  EXPECT_ANY_THROW(Simulator.SetPlayersCastlesVulnerability(false));
  Simulator.SetupBattle(Record({}), {}, false, true);
  const auto map = Simulator.ShareMap();
  Simulator.Dispose();
  EXPECT_ANY_THROW(Simulator.PlayBattle({}));
  // The scene may still hold the map.
  map->FinishBattle();
}

TEST_F(BattleSimulatorTest, LetsTheEndOfABattleSetUpTheNext) {
  int battles = 0;
  std::function<void()> playNext = [&] {
    const auto battle = Record({});
    Simulator.SetupBattle(battle, {}, false, true);
    Simulator.PlayBattle(Engine::Callback<void(int, int)>(this, [&](int, int) {
      if (++battles < 3) playNext();
    }));
  };
  playNext();
  EXPECT_EQ(battles, 3);
}

TEST_F(BattleSimulatorTest, ShowsAReplayInTheBattleScene) {
  std::string log;
  Quarrow::ScriptEvents::AddListener<PlayerSelectedCard>(
      Host.Events, {this, [&](const PlayerSelectedCard&) {
                      log += "selected" + std::to_string(Simulator.GetCurrentTurn()) + " ";
                    }});
  Quarrow::ScriptEvents::AddListener<Network::Events::PlayersSimulationInfoReceivedEvent>(
      Host.Events,
      {this, [&](const Network::Events::PlayersSimulationInfoReceivedEvent&) { log += "players "; }});
  Simulator.PlayBattle(Record({2, 8}), {});
  EXPECT_EQ(Host.Scene, "own league");
  Host.Events.Raise(KT::Common::Events::BattleSceneIsReadyEvent());
  Host.Events.Raise(KT::Common::Events::BattleSceneIsReadyEvent());
  // The client goes by the clock; here its time is moved by hand.
  static Quarrow::Utils::DateTime now = Quarrow::Utils::TimeUtils::GetNow();
  Quarrow::Utils::TimeUtils::SetDeviceClock([] { return now; });
  const auto run = [&](int milliseconds) {
    now += std::chrono::milliseconds(milliseconds);
    Scheduler.Update(0.1f, 0.1f);
    return Simulator.GetMap()->GetElapsedTime();
  };
  EXPECT_EQ(run(1000), 0) << "its cards are loading";
  Host.Events.Raise(KT::Common::Events::SceneLoadedEvent());
  run(0);
  const int start = run(1000);
  EXPECT_EQ(log, "players selected0 selected4 ");
  Host.Events.Raise(KT::Common::Events::TimeScaleEvent(4));
  EXPECT_NEAR(run(1000) - start, 4000, 33);
  Simulator.Dispose();
  EXPECT_EQ(run(1000), run(1000));
  // Left before its scene was there: the scene that comes is another battle's.
  Simulator.PlayBattle(Record({}), {});
  Simulator.Dispose();
  Host.Events.Raise(KT::Common::Events::BattleSceneIsReadyEvent());
  Quarrow::Utils::TimeUtils::SetDeviceClock(nullptr);
}

}  // namespace
}  // namespace Game::DeterministicBattle::Battle
