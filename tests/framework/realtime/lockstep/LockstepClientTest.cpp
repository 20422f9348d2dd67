#include "framework/realtime/lockstep/LockstepClient.h"

#include <gtest/gtest.h>

#include "framework/realtime/lockstep/LockstepMessages.h"
#include "framework/realtime/lockstep/TurnCushion.h"
#include "tests/framework/realtime/TestCommand.h"

namespace Quarrow::Lockstep {
namespace {

/// Writes down what a client does: "s33" for a step, "t1" for a turn with its number, "c5" for a command.
class LockstepClientTest : public testing::Test, public Engine::Watched {
 protected:
  LockstepClientTest() { Prepare(); }

  void Prepare() {
    Client = Engine::Make<LockstepClient>(nullptr);
    Client->SetConfig(Lengths(33, 198));
    Client->Simulate.Add({this, [this](int dt) { Log += "s" + std::to_string(dt) + " "; }});
    Client->TurnApplied.Add({this, [this](const ClientTurnData&, int) {
                               Log += "t" + std::to_string(Client->GetCurrentTurnNumber() + 1) + " ";
                             }});
    Client->ConnectionChanged.Add(
        {this, [this] { Log += Client->IsConnected() ? "connected " : "waiting "; }});
    Client->SimulationStarted.Add(
        {this, [this] { Log += Client->IsRecovering() ? "goes on " : "started "; }});
    Client->SimulationRecovered.Add({this, [this] { Log += "recovered "; }});
    Client->CommandFailed.Add({this, [this](const Base::Error& error, const ClientCommandData&) {
                                 Log += "failed:" + error.Msg + " ";
                               }});
    Client->RegisterCommandLogic<TestCommand>(Engine::Callback<void(const TestCommand&)>(
        this, [this](const TestCommand& command) { Log += "c" + std::to_string(command.Value) + " "; }));
  }

  static LockstepConfig Lengths(int step, int turn) {
    LockstepConfig config;
    config.SimulationStepDuration = step;
    config.CommandStepDuration = turn;
    return config;
  }
  static ClientTurnData TurnOf(std::initializer_list<int> values) {
    ClientTurnData turn;
    for (const int value : values)
      turn.AddCommand(std::make_shared<ClientCommandData>(std::make_shared<TestCommand>(value), nullptr, 0));
    return turn;
  }
  /// A listener makes the client wait for its host.
  void ConnectToHost() {
    Client->CommandAdded.Add({this, [](const ClientCommandData&) {}});
  }
  std::string Take() { return std::exchange(Log, {}); }
  std::string Run(int dt) {
    Client->Update(dt);
    return Take();
  }

  std::shared_ptr<LockstepClient> Client;
  std::string Log;
};

TEST_F(LockstepClientTest, RunsStepsThenTurnsInTheOrderOfTime) {
  Client->Start(-10);
  EXPECT_EQ(Run(9), "");
  EXPECT_EQ(Run(1), "started recovered ");
  EXPECT_EQ(Run(197), "s33 s33 s33 s33 s33 ");
  EXPECT_EQ(Run(1), "s33 t1 ");
  EXPECT_EQ(Client->GetCurrentTurnNumber(), 1);
  // Lengths that don't fit each other, and that change in the middle.
  Client->Stop();
  Client->SetConfig(Lengths(30, 100));
  Client->Start(0);
  EXPECT_EQ(Run(120), "started s30 s30 s30 t1 s30 recovered ");
  Client->Stop();
  Client->Start(30);
  EXPECT_EQ(Run(0), "goes on s30 recovered ");
}

TEST_F(LockstepClientTest, PlacesLocalCommandsAheadWithoutAHost) {
  const auto command = std::make_shared<TestCommand>(7);
  const auto finish = Engine::Callback<void()>(this, [this] { Log += "finished "; });
  EXPECT_EQ(Client->AddPendingCommand<TestCommand>(command, finish), nullptr);
  EXPECT_EQ(Take(), "finished ");
  Client->Start(0);
  EXPECT_NE(Client->AddPendingCommand<TestCommand>(command, finish), nullptr);
  Client->AddPendingCommand(std::make_shared<TestCommand>(8));
  Run(1187);
  EXPECT_EQ(Run(1), "s33 c7 finished c8 t6 ");
}

TEST_F(LockstepClientTest, WaitsForTheTurnsOfItsHost) {
  ConnectToHost();
  Client->GetClientConfig().RecoverGracefully = false;
  Client->Start(0);
  EXPECT_EQ(Client->GetAverageTurnBuffer(), -1);
  Client->AddConfirmedTurn(TurnOf({1}));
  Client->AddConfirmedEmptyTurns(EmptyTurnsMessage(1));
  EXPECT_EQ(Client->GetLowestTurnBuffer(), 1);
  EXPECT_EQ(Client->GetHighestTurnBuffer(), 2);
  EXPECT_EQ(
      Run(3 * 198),
      "started s33 s33 s33 s33 s33 s33 c1 t1 s33 s33 s33 s33 s33 s33 t2 s33 s33 s33 s33 s33 s33 waiting ");
  EXPECT_EQ(Client->GetDisconnects(), 1);
  EXPECT_EQ(Client->GetDisconnectTime(), 594);
  EXPECT_EQ(Run(40), "");
  Client->AddConfirmedTurn(TurnOf({2}));
  EXPECT_EQ(Run(0), "c2 t3 s33 recovered connected ");
}

TEST_F(LockstepClientTest, AfterALateTurnTheNextOnesComeInTime) {
  constexpr int kFrame = 16;
  constexpr int kTurnLength = 198;
  constexpr int kAhead = 400;
  constexpr int kLate = 900;
  // Each 25th turn is so late, and those behind it queue up.
  const auto play = [&] {
    ConnectToHost();
    Client->GetClientConfig().RecoverGracefully = false;
    Client->Start(0);
    int confirmed = 0;
    for (int time = 0; time < 90'000; time += kFrame) {
      const auto isDue = [&](int turn) {
        return time >= turn * kTurnLength - kAhead + (turn % 25 == 0 ? kLate : 0);
      };
      for (; isDue(confirmed + 1); confirmed++) Client->AddConfirmedTurn();
      Client->Update(kFrame);
    }
    return Client->GetDisconnects();
  };
  EXPECT_GT(play(), 15);
  Prepare();
  const TurnCushion cushion(*Client);
  EXPECT_LE(play(), 2);
  EXPECT_EQ(Client->GetClientConfig().SpeedFactor, 1);
  EXPECT_GE(Client->GetUpdateTime(), 90'000 - TurnCushion::kMostBehind);
}

TEST_F(LockstepClientTest, RunsBehindByItsLimitAtMostAndPlaysTheLastTurnsAllTheSame) {
  constexpr int kFrame = 16;
  constexpr int kTurnLength = 198;
  const TurnCushion cushion(*Client);
  ConnectToHost();
  Client->GetClientConfig().RecoverGracefully = false;
  Client->Start(0);
  int time = 0;
  // Every turn comes later than the one before, until the last ones are two seconds late.
  for (int confirmed = 0; time < 90'000; time += kFrame) {
    for (; time >= (confirmed + 1) * kTurnLength + std::min(confirmed * 10, 2000); ++confirmed)
      Client->AddConfirmedTurn();
    Client->Update(kFrame);
  }
  EXPECT_NEAR(Client->GetUpdateTime(), time - TurnCushion::kMostBehind, kFrame);

  Client->AddConfirmedEmptyTurns(EmptyTurnsMessage(20));
  const int last = Client->GetLastConfirmedTurnNumber();
  Take();
  Client->Finish();
  EXPECT_NE(Take().find("t" + std::to_string(last) + " "), std::string::npos);
  EXPECT_FALSE(Client->IsRunning());
}

TEST_F(LockstepClientTest, RecoversOnlyWhenTurnsComeRegularly) {
  ConnectToHost();
  Client->Start(0);
  Client->AddConfirmedTurn();
  Run(200);
  Run(1000);
  EXPECT_FALSE(Client->IsConnected());
  // One second for a turn is too long.
  for (int i = 0; i < 6; ++i) Client->AddConfirmedTurn();
  EXPECT_TRUE(Client->WillRecoverGracefully());
  EXPECT_NE(Run(0), "");
  Run(1000);
  Client->AddConfirmedTurn();
  Run(1000);
  Client->AddConfirmedTurn();
  EXPECT_FALSE(Client->WillRecoverGracefully());
  EXPECT_EQ(Run(0), "");
}

TEST_F(LockstepClientTest, SpreadsStepsOverFrames) {
  Client->GetClientConfig().MaxSimulationStepsPerFrame = 2;
  Client->Start(0);
  EXPECT_EQ(Run(170), "started s33 s33 s33 ");
  EXPECT_TRUE(Client->IsRecovering());
  EXPECT_EQ(Run(0), "s33 s33 recovered ");
  Client->GetClientConfig().SpeedFactor = 0.5f;
  Run(33);
  EXPECT_EQ(Client->GetUpdateTime(), 186);
}

TEST_F(LockstepClientTest, AppliesWhatIsLeftOfATurnWhenACommandFails) {
  Client->RegisterCommandLogic<TestCommand>(
      Engine::Callback<void(const TestCommand&)>(this, [this](const TestCommand& command) {
        if (command.Value == 2) throw std::runtime_error("no");
        Log += "c" + std::to_string(command.Value) + " ";
      }));
  Client->Start(0);
  Client->AddConfirmedTurn(TurnOf({1, 2, 3}));
  ClientTurnData withoutCommand;
  withoutCommand.AddCommand(std::make_shared<ClientCommandData>());
  Client->AddConfirmedTurn(withoutCommand);
  const std::string steps = "s33 s33 s33 s33 s33 s33 ";
  EXPECT_EQ(Run(5 * 198), "started " + steps + "c1 failed:no c3 t1 recovered ");
  EXPECT_TRUE(Run(0).starts_with(steps + "failed:"));
  EXPECT_TRUE(Run(0).starts_with(steps + "t3 "));
}

TEST_F(LockstepClientTest, GivesACommandToTheLogicOfItsBaseClassToo) {
  struct Special final : TestCommand {
    using TestCommand::TestCommand;
  };
  Client->RegisterCommandLogic<Special>(Engine::Callback<void()>(this, [this] { Log += "special "; }));
  Client->Start(0);
  Client->AddConfirmedTurn(
      ClientTurnData({std::make_shared<ClientCommandData>(std::make_shared<Special>(4), nullptr, 0)}));
  Client->AddConfirmedTurn(TurnOf({5}));
  Run(197);
  EXPECT_EQ(Run(1), "s33 c4 special t1 ");
  Run(197);
  EXPECT_EQ(Run(1), "s33 c5 t2 ");
}

TEST_F(LockstepClientTest, MayBeReplacedByItsOwnStep) {
  Client->Simulate.Add({this, [this](int) {
                          Client->Stop();
                          Prepare();
                          Client->Start(0);
                        }});
  Client->Start(0);
  EXPECT_TRUE(Run(1000).starts_with("started s33 "));
  EXPECT_EQ(Run(33), "started s33 recovered ");
}

TEST_F(LockstepClientTest, BeginsAnewAfterAStopWithinAStep) {
  const Engine::Callback<void(int)> stop(this, [this](int) { Client->Stop(); });
  Client->Simulate.Add(stop);
  Client->Start(0);
  Run(500);
  Client->Simulate.Remove(stop);
  Client->Start(0);
  EXPECT_EQ(Run(33), "started s33 recovered ");
}

TEST_F(LockstepClientTest, RefusesLengthsWithoutATime) {
  for (const auto& [step, turn] : {std::pair{0, 100}, {10, 0}, {-5, 100}, {10, -100}, {1, 2'000'000'000}})
    EXPECT_THROW(Client->SetConfig(Lengths(step, turn)), Engine::ArgumentError) << step << " " << turn;
  EXPECT_EQ(Client->GetConfig().CommandStepDuration, 198);
}

TEST_F(LockstepClientTest, GivesEverybodyTheSameChances) {
  Client->SetGameParams(LockstepGameParams(7));
  const std::uint32_t first = Client->CreateRandomGenerator().Next();
  EXPECT_NE(Client->CreateRandomGenerator().Next(), first);
  Client->Stop();
  EXPECT_EQ(Client->CreateRandomGenerator().Next(), first);
}

TEST_F(LockstepClientTest, PutsACommandThatLogicSubmitsIntoTheNextTurnAtTheEarliest) {
  Client->SetConfig(Lengths(198, 198));
  Client->GetClientConfig().LocalSimulationDelay = 0;
  Client->Start(0);
  Run(0);
  Client->AddPendingCommand<TestCommand>(std::make_shared<TestCommand>(1),
                                         Engine::Callback<void()>(this, [this] {
                                           Client->AddPendingCommand(std::make_shared<TestCommand>(2));
                                         }));
  EXPECT_EQ(Run(2 * 198), "s198 c1 t1 s198 c2 t2 ");
}

}  // namespace
}  // namespace Quarrow::Lockstep
