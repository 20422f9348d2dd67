#include "framework/realtime/lockstep/LockstepServer.h"

#include <gtest/gtest.h>

#include "engine/core/Console.h"
#include "tests/framework/realtime/TestCommand.h"

namespace Quarrow::Lockstep {
namespace {

/// Writes down the turns that come out: "2" for one with two commands, "-" for an empty one.
class LockstepServerTest : public testing::Test, public Engine::Watched {
 protected:
  LockstepServerTest() {
    Server.TurnReady.Add({this, [this](const ServerTurnData* turn) {
                            Log += turn ? std::to_string(turn->GetCommandCount()) : "-";
                          }});
    Factory.Register<TestCommand>(1);
  }
  std::string Run(int dt) {
    Server.Update(dt);
    return std::exchange(Log, {});
  }
  bool Add(std::uint8_t value = 0) { return Server.AddCommand({value, 0, {1, value}}); }

  LockstepCommandFactory Factory;
  LockstepServer Server{nullptr};
  std::string Log;
};

TEST_F(LockstepServerTest, ClosesTurnsInTheirTime) {
  EXPECT_FALSE(Add());
  Server.Start(-1);
  EXPECT_FALSE(Add());
  Run(1);
  EXPECT_TRUE(Add());
  EXPECT_EQ(Run(350), "1--");
  EXPECT_EQ(Server.GetCommandDeltaTime(), 50);
  Add();
  Add();
  EXPECT_EQ(Run(50), "2");
  std::string history;
  for (const auto* turn : Server.GetTurnsEnumerator(-1000))
    history += std::to_string(turn->GetCommandCount());
  EXPECT_EQ(history, "1002");
  EXPECT_EQ(Server.GetTurnsEnumerator(3).size(), 1u);
  EXPECT_TRUE(Server.GetTurnsEnumerator(4).empty());
  EXPECT_EQ(Run(-5), "");
}

TEST_F(LockstepServerTest, HoldsEmptyTurnsBackForTheirNumber) {
  LockstepConfig config;
  config.MaxSkippedEmptyTurns = 3;
  Server.SetConfig(config);
  Server.Start(0);
  EXPECT_EQ(Run(200), "");
  EXPECT_EQ(Run(100), "---");
  Run(200);
  Add();
  EXPECT_EQ(Run(100), "--1");
  // What was held back belongs to the match before.
  Run(200);
  Server.Start(0);
  EXPECT_EQ(Run(200), "");
}

TEST_F(LockstepServerTest, CarriesNoMoreThanATurnCan) {
  Server.Start(0);
  for (int i = 0; i < 255; ++i) EXPECT_TRUE(Add());
  EXPECT_FALSE(Add());
  EXPECT_EQ(Run(100), "255");
  EXPECT_TRUE(Add());
}

TEST_F(LockstepServerTest, PutsWhatComesDuringATurnsEndIntoTheNext) {
  Server.TurnReady.Add({this, [this](const ServerTurnData* turn) {
                          if (turn && turn->GetCommandCount() == 1) {
                            Add();
                            Add();
                          }
                        }});
  Server.Start(0);
  Add();
  EXPECT_EQ(Run(300), "12-");
}

TEST_F(LockstepServerTest, DrivesALocalClient) {
  LockstepClient client(nullptr);
  std::vector<ServerEvents::Metric> metrics;
  Server.SetSendMetric({this, [&metrics](const ServerEvents::Metric& metric) { metrics.push_back(metric); }});
  Server.RegisterLocalClient(client, Factory);
  std::string applied;
  client.RegisterCommandLogic<TestCommand>(Engine::Callback<void(const TestCommand&)>(
      this, [&](const TestCommand& command) { applied += std::to_string(command.Value); }));
  Server.Start(0);
  client.Start(-50);
  Run(60);
  client.AddPendingCommand(std::make_shared<TestCommand>(5));
  Run(40);
  // Nobody can read it, so its turn is empty for all.
  Server.AddCommand({1, 0, {77}});
  Engine::Console::SetIsPrinting(false);
  for (int i = 0; i < 5; ++i) Run(50);
  Engine::Console::SetIsPrinting(true);
  EXPECT_EQ(applied, "5");
  EXPECT_TRUE(client.IsConnected());
  EXPECT_EQ(client.GetLastConfirmedTurnNumber(), 3);

  Server.OnLocalClientTurnApplied({}, 30);
  Server.OnLocalClientTurnApplied({}, 150);
  ASSERT_EQ(metrics.size(), 1u);
  EXPECT_EQ(metrics[0].Stat, "multiplayer.lockstep.turn_processing_time_exceed");
  Server.SendAverageProcessingTime();
  Server.SendAverageProcessingTime();
  EXPECT_GT(metrics[1].Value, 0);
  EXPECT_EQ(metrics[2].Value, 0);
}

}  // namespace
}  // namespace Quarrow::Lockstep
