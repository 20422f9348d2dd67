#include <gtest/gtest.h>
#include <sys/resource.h>

#include "engine/core/Console.h"
#include "framework/core/io/SystemBinaryReader.h"
#include "framework/core/math/XRandom.h"
#include "tests/game/battle/net/Match.h"

namespace Game::Network {
namespace {

using Bytes = std::vector<std::uint8_t>;
using namespace Quarrow::Lockstep;
namespace Type = LockstepMsgType;

/// Sound messages of every type, which the test then spoils.
std::vector<std::pair<std::uint8_t, Bytes>> MakeMessages(const Device& device) {
  std::vector<std::pair<std::uint8_t, Bytes>> messages;
  const auto add = [&messages](std::uint8_t type, const Quarrow::IO::INetworkShareable& body) {
    Quarrow::IO::SystemBinaryWriter writer;
    body.Serialize(writer);
    messages.emplace_back(type, writer.GetBytes());
  };
  LockstepConfig config;
  config.SimulationStepDuration = 33;
  config.CommandStepDuration = 198;
  const int card = device.Battle->GetTeams()[0]->GetHand()[0].ID;
  ClientTurnData turn;
  for (const std::shared_ptr<const ILockstepCommand>& command :
       {std::shared_ptr<const ILockstepCommand>(std::make_shared<Commands::AddCardToMapCommand>(
            Commands::DroppedCard{.UnitModelID = card, .LaneID = 1, .Column = 2, .UnitLevel = 1})),
        std::shared_ptr<const ILockstepCommand>(
            std::make_shared<Commands::AddSpellCardToMapCommand>(Commands::DroppedSpellCard{
                .UnitModelID = 301, .PosX = 500, .PosY = 150, .TeamIdx = 1, .UnitLevel = 1})),
        std::shared_ptr<const ILockstepCommand>(
            std::make_shared<Commands::ActivateDefenseCommand>(Commands::ActivateDefenseInfo{0, 1, 1})),
        std::shared_ptr<const ILockstepCommand>(
            std::make_shared<Commands::AddEmoteCommand>(Commands::EmoteInfo{0, 1}))}) {
    turn.AddCommand(std::make_shared<ClientCommandData>(command, nullptr, 0));
    add(Type::Command, turn.GetCommands().back()->ToServer(device.Factory));
  }
  auto result = Engine::Make<AttrDic>();
  result->SetValue("number", 1.5);
  result->SetValue("text", "text");
  add(Type::Turn, turn.ToServer(device.Factory));
  add(Type::EmptyTurns, EmptyTurnsMessage(200));
  add(Type::ClientSetup, ClientSetupMessage(config, LockstepGameParams(1)));
  add(Type::PlayerReady, PlayerReadyMessage("token of 0", 3, "1.0"));
  add(Type::ClientStart, ClientStartMessage(1, 1000, {"token of 0", "token of 1"}));
  add(Type::PlayerFinish, AttrMessage(result));
  add(Type::ClientEnd, AttrMessage(result));
  add(Type::ClientConnectionStatus, ClientChangedConnectionStatusMessage(1, true));
  add(Type::MatchIsOver, AttrMessage());
  add(Quarrow::Network::NetworkLatencyMessage::MessageType, Quarrow::Network::NetworkLatencyMessage(5));
  return messages;
}

class Spoiler {
 public:
  Bytes Spoil(Bytes bytes) {
    for (int changes = Below(4); changes > 0 && !bytes.empty(); --changes) {
      const auto place = bytes.begin() + Below(static_cast<int>(bytes.size()));
      static constexpr std::uint8_t kExtremes[] = {0, 1, 0x7F, 0x80, 0xFF};
      switch (Below(4)) {
        case 0:
          *place = kExtremes[Below(5)];
          break;
        case 1:
          *place = static_cast<std::uint8_t>(Below(256));
          break;
        case 2:
          bytes.erase(place, bytes.end());
          break;
        default:
          bytes.insert(place, static_cast<std::uint8_t>(Below(256)));
      }
    }
    return bytes;
  }
  int Below(int limit) { return _random.Range(0, limit); }

 private:
  Quarrow::Utils::XRandom _random{20};
};

long GetPeakMemory() {
  rusage usage{};
  getrusage(RUSAGE_SELF, &usage);
  return usage.ru_maxrss / 1024;
}

/// Gives a receiver what no transport would keep from it.
void Feed(Quarrow::Network::INetworkMessageReceiver& receiver, std::uint8_t type, std::uint8_t clientId,
          const Bytes& body) {
  Quarrow::IO::SystemBinaryReader reader(body);
  try {
    receiver.OnMessageReceived({.MessageType = type, .ClientId = clientId}, reader);
  } catch (const std::exception&) {
    // A body that can't be read is the transport's business.
  }
}

TEST(HostileMessages, NeitherStopNorFillClientAndHost) {
  Engine::Console::SetIsPrinting(false);
  Spoiler spoiler;
  const long memory = GetPeakMemory();
  int battles = 0;
  for (int round = 0; round < 200; ++round) {
    Match match(MakeBattle());
    match.Host.RegisterLocalClient(match.Left.Lockstep(), match.Left.Factory);
    match.Start();
    const auto messages = MakeMessages(match.Right);
    for (int i = 0; i < 400; ++i) {
      const auto& [type, body] =
          messages[static_cast<std::size_t>(spoiler.Below(static_cast<int>(messages.size())))];
      Feed(match.Right.Stats, type, 0, spoiler.Spoil(body));
      Feed(match.Host, type, static_cast<std::uint8_t>(spoiler.Below(4)), spoiler.Spoil(body));
      match.Right.Lockstep().Update(33);
      match.Host.Update(33);
    }
    if (match.Right.Battle->GetElapsedTime() > 5000) ++battles;
  }
  EXPECT_LT(GetPeakMemory() - memory, 200);
  // Most of them are harmless, so that the battle goes on.
  EXPECT_GT(battles, 100);
  Engine::Console::SetIsPrinting(true);
}

}  // namespace
}  // namespace Game::Network
