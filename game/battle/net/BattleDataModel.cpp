/*
 * Gathers what a battle is made from and brings recorded actions into the form of lockstep turns.
 * Turns come either from stored bytes or from lists of deploys, which are turned into the same
 * commands that players send. The Init overloads feed one another: named deploys are stripped to
 * plain ones, these become turns, and the overload that takes turns stores the result.
 * CreateBattleForData then makes the battle from the filled model.
 */
#include "game/battle/net/BattleDataModel.h"

#include "framework/attributes/AttrDic.h"
#include "framework/core/io/SystemBinaryReader.h"
#include "game/battle/net/BattleCommands.h"
#include "game/battle/net/NetworkUtils.h"
#include "game/battle/sim/BattleUtils.h"
#include "game/battle/sim/MapController.h"

namespace Game::DeterministicBattle::Model {

using Quarrow::Lockstep::ClientCommandData;
using namespace Network::Commands;

// The data is a plain run of turns up to its end, each one a 32-bit number followed by the turn's
// content. Numbers may have gaps, so 0, 1, 5 is accepted; 0, 1, 1 throws at the second 1. Empty
// data gives an empty map.
TurnsData ReadConfirmedTurns(std::vector<std::uint8_t> data) {
  Quarrow::Lockstep::LockstepCommandFactory factory;
  // The factory has to know the codes before the first turn is read, as Deserialize makes the
  // commands through it.
  RegisterBattleCommands(factory);
  Quarrow::IO::SystemBinaryReader reader(std::move(data));
  TurnsData turns;
  while (!reader.IsEof()) {
    const std::int32_t number = reader.ReadInt32();
    // Inserting first shows in one lookup whether the number is new. The entry of a refused number
    // goes away with the local map when the exception leaves.
    const auto [turn, isNew] = turns.try_emplace(number);
    if (number < 0 || !isNew)
      throw Engine::FormatError("A recorded battle can't have this turn " + std::to_string(number));
    turn->second.Deserialize(factory, reader);
  }
  return turns;
}

void BattleDataModel::Init(std::string matchID, Info::PlayerInfo leftPlayer, Info::PlayerInfo rightPlayer,
                           Model::TurnsData turnsData, bool enableView) {
  MatchId = std::move(matchID);
  Players = {std::move(leftPlayer), std::move(rightPlayer)};
  TurnsData = std::move(turnsData);
  EnableView = enableView;
}

void BattleDataModel::Init(const AttrDic& data, PlayersData* playersData, bool enableView,
                           Model::TurnsData turnsData) {
  // Holds the players when the caller brought none. It stands outside the `if` because
  // `playersData` points into it until the end of the call.
  std::optional<PlayersData> read;
  if (!playersData) playersData = &read.emplace(CreatePlayers(data));
  PlayersData& players = *playersData;
  // The side depends on the ids and not on the order in which the players came: 7 and 12 are
  // swapped, so 12 stands on the left. Equal ids stay as they are.
  if (players[0].GetUserId() < players[1].GetUserId()) std::swap(players[0], players[1]);
  Init(data.Get<std::string>(kLogMessageMatchIDKey), players[0].Info, players[1].Info, std::move(turnsData),
       enableView);
}

void BattleDataModel::Init(std::string matchID, Info::PlayerInfo leftPlayer, Info::PlayerInfo rightPlayer,
                           const Drops& drops, const Defenses& activatedDefenses, bool enableView) {
  // GetTurnsData sets TotalValidCommands while the arguments are made. The overload called here
  // doesn't touch that count, so it still holds afterwards.
  Init(std::move(matchID), std::move(leftPlayer), std::move(rightPlayer),
       GetTurnsData(drops, activatedDefenses), enableView);
}

void BattleDataModel::Init(std::string matchID, Info::PlayerInfo leftPlayer, Info::PlayerInfo rightPlayer,
                           const std::vector<InstantiatedCard>& drops,
                           const std::vector<ActivatedDefense>& activatedDefenses, bool enableView) {
  Init(std::move(matchID), std::move(leftPlayer), std::move(rightPlayer), GetDropInfo(drops),
       GetActivatedDefenseInfo(activatedDefenses), enableView);
}

// Each player is looked up under the `player_N` key first and under the key of a side if that is
// absent. The order of the result is that of the description; the Init that calls this sorts by
// id. Both get the client id 0.
BattleDataModel::PlayersData BattleDataModel::CreatePlayers(const AttrDic& data) {
  const auto create = [&data](const char* infoKey, const char* sideKey, const char* tokenKey) {
    const auto info = data.Get(data.Has(infoKey) ? infoKey : sideKey);
    return PlayerData(Network::NetworkUtils::ParsePlayerInfo(*Engine::Require(info)->AsDic()),
                      data.Get<std::string>(tokenKey), 0);
  };
  return {create(kPlayer1Info, kLeftPlayer, kPlayer1Token),
          create(kPlayer2Info, kRightPlayer, kPlayer2Token)};
}

BattleDataModel::Drops BattleDataModel::GetDropInfo(const std::vector<InstantiatedCard>& drops) {
  Drops infos;
  for (const InstantiatedCard& drop : drops) infos.push_back(drop.CardInfo);
  return infos;
}

// Keeps only DefenseInfo; the Id and Level that stand beside it don't get into the turns.
BattleDataModel::Defenses BattleDataModel::GetActivatedDefenseInfo(
    const std::vector<ActivatedDefense>& defenses) {
  Defenses infos;
  for (const ActivatedDefense& defense : defenses) infos.push_back(defense.DefenseInfo);
  return infos;
}

// Deploys needn't be sorted, as the map orders the turns and makes one at its first command. Two
// cards and a tower that all have DeployTurn 3 give a single entry with three commands, and a
// count of 3. The count starts afresh with each call.
Model::TurnsData BattleDataModel::GetTurnsData(const Drops& cardsDrops, const Defenses& activatedDefenses) {
  TotalValidCommands = 0;
  Model::TurnsData turns;
  const auto add = [&](int turn, std::shared_ptr<const Quarrow::Lockstep::ILockstepCommand> command,
                       std::uint8_t team) {
    turns[turn].AddCommand(std::make_shared<ClientCommandData>(std::move(command), nullptr, team));
    ++TotalValidCommands;
  };
  for (const Test::DropInfo& drop : cardsDrops) add(drop.DeployTurn, CreateCardDropCommand(drop), drop.Team);
  for (const Test::ActivatedDefenseInfo& defense : activatedDefenses)
    add(defense.DeployTurn, CreateActivateDefenseCommand(defense), defense.TeamIdx);
  return turns;
}

// IsSpell alone decides the type of the command: a spell carries a free position, anything else a
// lane and a column.
std::shared_ptr<const Quarrow::Lockstep::ILockstepCommand> BattleDataModel::CreateCardDropCommand(
    const Test::DropInfo& drop) {
  if (drop.IsSpell) return std::make_shared<AddSpellCardToMapCommand>(drop.GetSpell());
  return std::make_shared<AddCardToMapCommand>(drop.GetCard());
}

std::shared_ptr<const Quarrow::Lockstep::ILockstepCommand> BattleDataModel::CreateActivateDefenseCommand(
    const Test::ActivatedDefenseInfo& drop) {
  return std::make_shared<ActivateDefenseCommand>(drop.GetDefense());
}

}  // namespace Game::DeterministicBattle::Model

namespace Game::DeterministicBattle::DeterministicBattleUtils {

// Passes on the id and the players but not the recorded turns; whoever runs the battle has to
// supply those.
std::unique_ptr<Controller::MapController> CreateBattleForData(const BattleContext& context,
                                                               const Model::BattleDataModel& battleData,
                                                               int flags,
                                                               Engine::Callback<void()> onBattleEnded) {
  return CreateBattle(context, battleData.MatchId, battleData.Players, flags, std::move(onBattleEnded));
}

}  // namespace Game::DeterministicBattle::DeterministicBattleUtils
