#include "game/battle/net/BattleCommands.h"

#include <gtest/gtest.h>

#include "engine/core/Console.h"
#include "game/battle/net/BattleMessages.h"
#include "tests/framework/realtime/TestCommand.h"
#include "tests/game/battle/net/Match.h"

namespace Game::Network::Commands {
namespace {

using Quarrow::Lockstep::Bytes;
using Quarrow::Lockstep::Write;

TEST(BattleCommands, HaveTheirFormOnTheWire) {
  Quarrow::Lockstep::LockstepCommandFactory factory;
  RegisterBattleCommands(factory);
  const std::pair<std::shared_ptr<const Quarrow::Lockstep::ILockstepCommand>, Bytes> cases[] = {
      {std::make_shared<AddCardToMapCommand>(
           DroppedCard{.UnitModelID = 1203, .LaneID = 2, .Column = 7, .TeamIdx = 1, .UnitLevel = 9}),
       {1, 1, 2, 7, 9, 0xFF, 0xFF, 0xFF, 0xFF, 0xB3, 4, 0, 0}},
      {std::make_shared<AddSpellCardToMapCommand>(
           DroppedSpellCard{.UnitModelID = 7, .PosX = 5, .PosY = 6, .UnitLevel = 3, .MirrorModelID = 8}),
       {2, 0, 5, 0, 0, 0, 6, 0, 0, 0, 3, 7, 0, 0, 0, 8, 0, 0, 0}},
      {std::make_shared<ActivateDefenseCommand>(ActivateDefenseInfo{1, 2, 0}), {3, 1, 2, 0}},
      {std::make_shared<AddEmoteCommand>(EmoteInfo{1, 12}), {4, 1, 12}}};
  for (const auto& [command, bytes] : cases) {
    Quarrow::IO::SystemBinaryWriter writer;
    factory.Write(writer, *command);
    EXPECT_EQ(writer.GetBytes(), bytes);
    Quarrow::IO::SystemBinaryReader reader(bytes);
    EXPECT_EQ(Write(*factory.Read(reader)), Write(*command));
    EXPECT_EQ(Write(*command->Clone()), Write(*command));
  }
  EXPECT_EQ(Write(Messages::EndBattleMessage(3, 1, 1200, 0)), (Bytes{3, 1, 0xB0, 4, 0, 0, 0, 0, 0, 0}));
}

/// A battle whose screen is told of costs: "team:cost", with a "+" while the mana is still to be taken off.
class CommandLogic : public testing::Test, public Engine::Watched {
 protected:
  struct Target final : Device {
    using Device::Device;
    bool IsReconnectingFromLogin() const override { return IsReconnecting; }
    void ChargeDeployment(int teamIdx, int cost, bool isPending) override {
      Charged += std::to_string(teamIdx) + ":" + std::to_string(cost) + (isPending ? "+ " : " ");
    }
    bool IsReconnecting = false;
    std::string Charged;
  };

  template <class Event>
  void Listen() {
    Quarrow::ScriptEvents::AddListener<Event>(Target.Events, {this, [this](const Event&) { ++Heard; }});
  }
  template <class Command>
  void Apply(const Command& command) {
    BattleCommandLogic<Command>(Target).Apply(command, 0);
  }

  BattleDataModel Battle = MakeBattle();
  Target Target{Battle};
  int Heard = 0;
};

TEST_F(CommandLogic, TellsOfACommandEvenIfTheBattleRefusesIt) {
  Listen<Events::DroppedCardReceivedEvent>();
  Listen<Events::EmoteReceivedEvent>();
  std::string log;
  const Engine::Callback<void(const Engine::LogLine&)> listen(
      this, [&log](const Engine::LogLine& line) { log = line.Text; });
  Engine::Console::OnLine().Add(listen);
  Engine::Console::SetIsPrinting(false);
  Apply(AddCardToMapCommand({.UnitModelID = Battle.Players[1].Deck.Cards[0].ID,
                             .LaneID = 77,
                             .Column = 1,
                             .TeamIdx = 1,
                             .UnitLevel = 1}));
  Engine::Console::SetIsPrinting(true);
  Engine::Console::OnLine().Remove(listen);
  EXPECT_TRUE(log.starts_with("Exception in battle for team 1: ")) << log;
  Apply(AddEmoteCommand({0, 1}));
  EXPECT_EQ(Heard, 2);
}

TEST_F(CommandLogic, TellsTheScreenOfCostsItMissed) {
  const auto& data = GetPracticeData();
  const auto& card = Battle.Players[0].Deck.Cards[0];
  const auto* tower = data.GetBattleTowers().FindByTowerID(Battle.Players[0].Defenses[1].ID);
  Apply(AddCardToMapCommand({.UnitModelID = card.ID, .LaneID = 1, .Column = 1, .UnitLevel = 1}));
  EXPECT_EQ(Target.Charged, "");
  Target.IsReconnecting = true;
  Apply(AddCardToMapCommand(
      {.UnitModelID = card.ID, .LaneID = 1, .Column = 1, .UnitLevel = 1, .MirrorModelID = 5}));
  Apply(ActivateDefenseCommand({0, 1, 0}));
  // Another player may send any index.
  Apply(ActivateDefenseCommand({0, 200, 1}));
  const int cost = data.GetDragons().FindById(card.ID)->ManaCost;
  EXPECT_EQ(Target.Charged, "0:" + std::to_string(cost + 1) + "+ 0:" + std::to_string(tower->ManaCost) + " ");
}

TEST(LockstepCommandsController, MakesCommandsOfWhatPlayersDo) {
  Device device(MakeBattle());
  DeterministicBattle::Commands::LockstepCommandsController controller(device);
  const auto take = [&]() -> const Quarrow::Lockstep::ILockstepCommand& {
    const auto& turns = controller.GetLockstepClient()->GetConfirmedTurns();
    EXPECT_EQ(turns.size(), 1u);
    EXPECT_EQ(turns.begin()->second.GetCommandCount(), 1);
    return *turns.begin()->second.GetCommands()[0]->GetCommand();
  };
  for (int i = 0; i < 2; ++i) controller.InitializeLockstepClient(nullptr, true);
  device.Events.Raise(Events::SendDroppedCardEvent({1, 2, 3, 1, 300, -1}));
  EXPECT_EQ(Write(take()), Write(AddCardToMapCommand(
                               {.UnitModelID = 1, .LaneID = 2, .Column = 3, .TeamIdx = 1, .UnitLevel = 44})));
  controller.InitializeLockstepClient(nullptr, true);
  device.Events.Raise(Events::SendDroppedSpellCardEvent({.UnitModelID = 7, .PosX = 5, .PosY = -999}));
  EXPECT_EQ(Write(take()),
            Write(AddSpellCardToMapCommand({.UnitModelID = 7, .PosX = 5, .PosY = -999, .UnitLevel = 0})));
  controller.StopLockstepClient();
  device.Events.Raise(Events::SendEmoteEvent({0, 1}));
  EXPECT_FALSE(controller.GetLockstepClient());
}

}  // namespace
}  // namespace Game::Network::Commands
