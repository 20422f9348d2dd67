#include "benchmarks/Figures.h"
#include "tests/game/battle/net/Match.h"

namespace Game::Network {
namespace {

constexpr int kFrame = 33;

/// Counts the bytes that reach a player.
struct Receiver final : Quarrow::Network::INetworkClientDelegate, Engine::Watched {
  void OnClientConnected() override {}
  void OnClientDisconnected() override {}
  void OnMessageReceived(const Quarrow::Network::NetworkMessageData& data) override {
    Bytes += data.MessageLength;
  }
  void OnNetworkError(const Quarrow::Base::Error&) override {}
  int Bytes = 0;
};

/// Both devices and the host, to the end of the battle.
void Play(Match& match) {
  match.Start();
  while (!match.Left.Battle->IsBattleEnded()) match.Update(kFrame);
}

/// Gives a recorded command to a battle without any of it.
void Apply(const Quarrow::Lockstep::ILockstepCommand& command, Device& device) {
  if (const auto* card = dynamic_cast<const Commands::AddCardToMapCommand*>(&command)) {
    Commands::AddCardToMapCommandLogic(device).Apply(*card, 0);
  } else if (const auto* spell = dynamic_cast<const Commands::AddSpellCardToMapCommand*>(&command)) {
    Commands::AddSpellCardToMapCommandLogic(device).Apply(*spell, 0);
  } else if (const auto* tower = dynamic_cast<const Commands::ActivateDefenseCommand*>(&command)) {
    Commands::ActivateDefenseCommandLogic(device).Apply(*tower, 0);
  }
}

/// The two simulations of the match, side by side and nothing else.
void Simulate(const DeterministicBattle::Model::TurnsData& turns) {
  const BattleDataModel battle = MakeBattle();
  Device left(battle), right(battle);
  for (int step = 1; !left.Battle->IsBattleEnded(); ++step) {
    const auto turn = step % 6 == 0 ? turns.find(step / 6 - 1) : turns.end();
    for (Device* device : {&left, &right}) {
      device->Battle->Update(kFrame);
      if (turn == turns.end()) continue;
      for (const auto& data : turn->second.GetCommands()) Apply(*data->GetCommand(), *device);
    }
  }
}

FIGURES(lockstep) {
  Receiver receiver;
  Match match(MakeBattle());
  match.Left.Local.AddDelegate(&receiver);
  Play(match);
  const auto turns = DeterministicBattle::Model::ReadConfirmedTurns(match.GetRecording());

  const auto time = Figures::Compare(
      [] {
        Match again(MakeBattle(), true);
        Play(again);
      },
      [&turns] { Simulate(turns); });
  const double minutes = match.Left.Battle->GetElapsedTime() / 60000.0;
  Figures::Print("lockstep.match", time.Own * 1e3, "ms");
  Figures::Print("lockstep.overhead", (time.Ratio() - 1) * 100, "%");
  Figures::Print("lockstep.sent", match.Left.Stats.GetUploadBandwith() / minutes, "bytes a minute");
  Figures::Print("lockstep.received", receiver.Bytes / minutes, "bytes a minute");
}

}  // namespace
}  // namespace Game::Network
