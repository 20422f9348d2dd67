#include "framework/realtime/lockstep/LockstepMessages.h"

#include <gtest/gtest.h>

#include "framework/attributes/AttrDic.h"
#include "framework/realtime/lockstep/LockstepReplay.h"
#include "framework/realtime/lockstep/ServerTurnData.h"
#include "tests/framework/realtime/TestCommand.h"

namespace Quarrow::Lockstep {
namespace {

LockstepCommandFactory MakeFactory() {
  LockstepCommandFactory factory;
  factory.Register<TestCommand>(1);
  return factory;
}

LockstepConfig GameLengths() {
  LockstepConfig config;
  config.SimulationStepDuration = 33;
  config.CommandStepDuration = 198;
  return config;
}

TEST(LockstepMessages, HaveTheirFormOnTheWire) {
  EXPECT_EQ(Write(ClientSetupMessage(GameLengths(), LockstepGameParams(7))),
            (Bytes{0xC6, 0, 0, 0, 0x21, 0, 0, 0, 7, 0, 0, 0}));
  EXPECT_EQ(Write(ClientStartMessage(1000, -3000, {"a", "b"})),
            (Bytes{0xE8, 3, 0, 0, 0x48, 0xF4, 0xFF, 0xFF, 2, 0, 0, 0, 1, 'a', 1, 'b'}));
  EXPECT_EQ(Write(PlayerReadyMessage("x", 2, "1.0")), (Bytes{1, 'x', 2, 0, 0, 0, 3, '1', '.', '0'}));
  EXPECT_EQ(Write(EmptyTurnsMessage(5)), (Bytes{5}));
  EXPECT_EQ(Write(ClientChangedConnectionStatusMessage(3, true)), (Bytes{3, 1}));
  EXPECT_EQ(Write(AttrMessage()), (Bytes{0, 0, 0, 0}));
  EXPECT_EQ(Write(ServerCommandData(5, 1, {1, 0x0A, 0x0B, 0x0C})),
            (Bytes{5, 0, 0, 0, 1, 4, 0, 0, 0, 1, 0x0A, 0x0B, 0x0C}));
  EXPECT_EQ(Write(ServerTurnData::Empty), (Bytes{0}));
}

TEST(LockstepMessages, CarryATreeAsJson) {
  auto result = Engine::Make<Attributes::AttrDic>();
  result->SetValue("banners", 3);
  const Bytes bytes = Write(AttrMessage(result));
  EXPECT_EQ(bytes.size(), 4u + bytes[0]);
  EXPECT_TRUE(Attr::Equals(ReadFrom<PlayerFinishedMessage>(bytes).Result, result));
  EXPECT_FALSE(ReadFrom<AttrMessage>({0, 0, 0, 0}).Data);
  // Lengths that the bytes don't bear out.
  EXPECT_ANY_THROW(ReadFrom<AttrMessage>({0xFF, 0xFF, 0xFF, 0x7F, '{', '}'}));
  EXPECT_ANY_THROW(ReadFrom<AttrMessage>({0xFF, 0xFF, 0xFF, 0xFF, '{', '}'}));
  EXPECT_ANY_THROW(ReadFrom<ClientStartMessage>({0, 0, 0, 0, 0, 0, 0, 0, 0xFF, 0xFF, 0xFF, 0x7F}));
  EXPECT_ANY_THROW(ReadFrom<ServerCommandData>({0, 0, 0, 0, 0, 0xFF, 0xFF, 0xFF, 0x7F, 1}));
}

TEST(LockstepTurns, KeepTheirCommandsOnTheWayThroughTheHost) {
  const auto factory = MakeFactory();
  ClientTurnData turn;
  turn.AddCommand(std::make_shared<ClientCommandData>(std::make_shared<TestCommand>(10), nullptr, 1));
  turn.AddCommand(nullptr);
  turn.AddCommand(std::make_shared<ClientCommandData>());
  const ClientTurnData back = turn.ToServer(factory).ToClient(factory);
  ASSERT_EQ(back.GetCommandCount(), 2);
  EXPECT_EQ(*back.GetCommands()[0], *turn.GetCommands()[0]);
  EXPECT_EQ(dynamic_cast<const TestCommand&>(*back.GetCommands()[0]->GetCommand()).Value, 10);
  EXPECT_FALSE(back.GetCommands()[1]->GetCommand());
  EXPECT_THROW(ReadFrom<ServerTurnData>({0}), Engine::NotImplementedError);
  EXPECT_TRUE(ServerTurnData::IsNullOrEmpty(nullptr) &&
              ServerTurnData::IsNullOrEmpty(&ServerTurnData::Empty));
}

TEST(LockstepCommandFactory, KnowsCommandsByTheirTypes) {
  struct Special final : TestCommand {};
  auto factory = MakeFactory();
  IO::SystemBinaryWriter writer;
  factory.Write(writer, Special());
  EXPECT_EQ(writer.GetBytes(), (Bytes{1, 0}));
  IO::SystemBinaryReader reader({7});
  try {
    factory.Read(reader);
    FAIL();
  } catch (const Engine::InvalidOperationError& error) {
    EXPECT_STREQ(error.what(), "Command type '7' not registered!");
  }
  EXPECT_THROW(LockstepCommandFactory().Write(writer, Special()), Engine::InvalidOperationError);
}

TEST(LockstepConfig, TellsWhatItIs) {
  EXPECT_EQ(GameLengths().ToString(), "[LockstepConfig\nSimulationStepDuration:33\nCommandStepDuration:198]");
  EXPECT_EQ(GameLengths().ToAttr()->GetKeys(),
            (std::vector<std::string>{"command_step_duration", "simulation_step_duration",
                                      "max_skipped_empty_turns"}));
  EXPECT_EQ(LockstepServerConfig().ToString(),
            "[LockstepServerConfig\nMaxPlayers:2\nClientStartDelay:3000\nClientSimulationDelay:1000\n]");
}

class LockstepReplayTest : public testing::Test, public Engine::Watched {
 protected:
  void Add(int value) { Client.AddPendingCommand(std::make_shared<TestCommand>(value)); }
  std::string Run(LockstepClient& client) {
    std::string log;
    client.RegisterCommandLogic<TestCommand>(
        Engine::Callback<void(const TestCommand&)>(this, [&](const TestCommand& command) {
          log +=
              std::to_string(client.GetCurrentTurnNumber() + 1) + ":" + std::to_string(command.Value) + " ";
        }));
    client.Start(0);
    client.Update(5000);
    return log;
  }

  LockstepCommandFactory Factory = MakeFactory();
  LockstepClient Client{nullptr};
  LockstepReplay Replay{Client, Factory};
};

TEST_F(LockstepReplayTest, GivesEachCommandItsTurnAgain) {
  Client.SetConfig(GameLengths());
  Replay.Record();
  Replay.Record();
  Client.Start(0);
  Add(1);
  Client.Update(700);
  Add(2);
  Add(3);
  const std::string played = Run(Client);
  EXPECT_EQ(played, "6:1 9:2 9:3 ");
  EXPECT_EQ(Replay.GetCommandCount(), 3);
  EXPECT_EQ(Replay.GetTurnsEnumerator().size(), 9u);

  const Bytes bytes = Write(Replay);
  LockstepClient other(nullptr);
  LockstepReplay read(other, Factory);
  IO::SystemBinaryReader reader(bytes);
  read.Deserialize(reader);
  EXPECT_EQ(Write(read), bytes);
  read.Replay();
  EXPECT_EQ(other.GetConfig().CommandStepDuration, 198);
  EXPECT_EQ(Run(other), played);
}

TEST_F(LockstepReplayTest, RefusesTurnsThatNoBattleHas) {
  EXPECT_EQ(Write(Replay), Bytes());
  for (const Bytes& number : {Bytes{0xFF, 0xFF, 0xFF, 0xFF}, Bytes{0, 0, 0, 0x7F}}) {
    Bytes bytes{0xC6, 0, 0, 0, 0x21, 0, 0, 0, 7, 0, 0, 0, 1, 0, 0, 0};
    bytes.insert(bytes.end(), number.begin(), number.end());
    bytes.push_back(0);
    IO::SystemBinaryReader reader(bytes);
    EXPECT_ANY_THROW(Replay.Deserialize(reader));
  }
}

}  // namespace
}  // namespace Quarrow::Lockstep
