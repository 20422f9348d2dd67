#include "server/matches/Sparring.h"

#include "framework/core/io/SystemBinaryWriter.h"
#include "framework/realtime/lockstep/LockstepClient.h"
#include "framework/realtime/lockstep/LockstepCommandFactory.h"
#include "game/battle/net/BattleCommands.h"
#include "game/battle/sim/BattleLaneController.h"
#include "game/battle/sim/MapController.h"
#include "game/battle/sim/TeamController.h"
#include "game/model/dragons/DragonModel.h"

namespace Server {
namespace {

using namespace Game::DeterministicBattle::Controller;
using namespace Game::Network::Commands;
using namespace Quarrow::Lockstep;

/// A side acts in one of so many turns.
constexpr int kHesitation = 8;
/// Enough for any tower.
constexpr int kManaForTower = 5;
constexpr int kDeployColumns = 3;

/// Null where the side waits.
std::shared_ptr<const ILockstepCommand> Decide(const MapController& map, std::uint8_t side, Dice& dice) {
  if (dice.Between(1, kHesitation) != 1) return nullptr;
  const TeamController& team = *map.GetTeams()[side];
  const int mana = team.GetModel()->GetMana();
  if (team.IsDefenseAvailable()) {
    const auto slot = static_cast<std::uint8_t>(team.GetActiveDefensesCount());
    return mana >= kManaForTower
               ? std::make_shared<ActivateDefenseCommand>(ActivateDefenseInfo{side, slot, slot})
               : nullptr;
  }

  const auto& card = dice.Pick(team.GetHand());
  const auto* dragon = map.GetGameData().GetDragons().FindById(card.ID);
  if (!dragon || dragon->ManaCost > mana) return nullptr;
  const int depth = dice.Between(0, kDeployColumns - 1);
  const int column = side == 0 ? depth : BattleLaneController::kNumColumns - 1 - depth;
  return std::make_shared<AddCardToMapCommand>(
      DroppedCard{.UnitModelID = card.ID,
                  .LaneID = dice.Between(0, MapController::kNumLanes - 1),
                  .Column = column,
                  .TeamIdx = side,
                  .UnitLevel = card.Level});
}

}  // namespace

std::string Spar(Referee& referee, Dice& dice) {
  LockstepCommandFactory commands;
  RegisterBattleCommands(commands);
  Quarrow::IO::SystemBinaryWriter writer;

  LockstepClient& client = referee.GetClient();
  client.Start(0);
  for (std::int32_t number = 0; client.IsRunning(); ++number) {
    ClientTurnData turn;
    for (const std::uint8_t side : {0, 1}) {
      if (auto command = Decide(*referee.GetMap(), side, dice))
        turn.AddCommand(std::make_shared<ClientCommandData>(std::move(command), nullptr, side));
    }
    if (turn.GetCommandCount() > 0) {
      writer.Write(number);
      turn.Serialize(commands, writer);
    }
    client.AddConfirmedTurn(std::move(turn));
    client.Update(client.GetConfig().CommandStepDuration);
  }
  return {writer.GetBytes().begin(), writer.GetBytes().end()};
}

}  // namespace Server
