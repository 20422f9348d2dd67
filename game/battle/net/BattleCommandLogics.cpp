#include "game/battle/net/BattleCommandLogics.h"

#include "engine/core/Console.h"
#include "game/battle/net/BattleNetworkEvents.h"
#include "game/battle/sim/MapController.h"
#include "game/model/GameData.h"
#include "game/model/battle/DeterministicBattleUtils.h"
#include "game/model/towers/BattleTowerModel.h"

namespace Game::Network::Commands {
namespace {

using DeterministicBattle::Controller::MapController;

/// Lets the battle take the command, whatever comes of it.
template <class Act>
void ChangeMap(IBattleCommandTarget& target, int teamIdx, Act&& act) {
  try {
    act(*Engine::Require(target.GetMap()));
  } catch (const std::exception& exception) {
    Engine::Console::Write(Engine::LogKind::Error, "Exception in battle for team " + std::to_string(teamIdx) +
                                                       ": " + exception.what());
  }
}

template <class Command>
void ChargeCard(IBattleCommandTarget& target, const Command& command) {
  const MapController* map = target.GetMap();
  if (!map || !target.IsReconnectingFromLogin()) return;
  const int cost = DeterministicBattle::DeterministicBattleUtils::GetManaCost(
      map->GetGameData(), command.CardID, command.MirrorCardID);
  target.ChargeDeployment(command.TeamIdx, cost, true);
}

void ChargeDefense(IBattleCommandTarget& target, const ActivateDefenseCommand& command) {
  const MapController* map = target.GetMap();
  if (!map || !target.IsReconnectingFromLogin() || command.TeamIdx >= map->GetTeams().size()) return;
  const auto& defenses = map->GetTeams()[command.TeamIdx]->GetRegisteredDefenses();
  // The index comes from the other player.
  if (command.DefenseIdx >= defenses.size()) return;
  const auto* tower = map->GetGameData().GetBattleTowers().FindByTowerID(defenses[command.DefenseIdx].ID);
  if (tower) target.ChargeDeployment(command.TeamIdx, tower->ManaCost, false);
}

}  // namespace

template <>
void AddCardToMapCommandLogic::Apply(const AddCardToMapCommand& command, std::uint8_t) {
  ChangeMap(_target, command.TeamIdx, [&command](MapController& map) {
    map.DeployCard(command.CardID, command.Lane, command.Column, command.TeamIdx, command.Level,
                   command.MirrorCardID);
  });
  ChargeCard(_target, command);
  _target.GetEventDispatcher().Raise(
      Events::DroppedCardReceivedEvent({.UnitModelID = command.CardID,
                                        .LaneID = command.Lane,
                                        .Column = command.Column,
                                        .TeamIdx = command.TeamIdx,
                                        .UnitLevel = command.Level,
                                        .MirrorModelID = command.MirrorCardID}));
}

template <>
void AddSpellCardToMapCommandLogic::Apply(const AddSpellCardToMapCommand& command, std::uint8_t) {
  ChangeMap(_target, command.TeamIdx, [&command](MapController& map) {
    map.DeploySpellCard(command.CardID, command.PosX, command.PosY, command.TeamIdx, command.Level,
                        command.MirrorCardID);
  });
  ChargeCard(_target, command);
  _target.GetEventDispatcher().Raise(
      Events::DroppedSpellCardReceivedEvent({.UnitModelID = command.CardID,
                                             .PosX = command.PosX,
                                             .PosY = command.PosY,
                                             .TeamIdx = command.TeamIdx,
                                             .UnitLevel = command.Level,
                                             .MirrorModelID = command.MirrorCardID}));
}

template <>
void ActivateDefenseCommandLogic::Apply(const ActivateDefenseCommand& command, std::uint8_t) {
  ChangeMap(_target, command.TeamIdx,
            [&command](MapController& map) { map.ActivateDefense(command.TeamIdx, command.DefenseSlot); });
  ChargeDefense(_target, command);
  _target.GetEventDispatcher().Raise(Events::ActivateDefenseReceivedEvent(
      {.TeamIdx = command.TeamIdx, .DefenseIdx = command.DefenseIdx, .DefenseSlot = command.DefenseSlot}));
}

template <>
void AddEmoteCommandLogic::Apply(const AddEmoteCommand& command, std::uint8_t) {
  _target.GetEventDispatcher().Raise(
      Events::EmoteReceivedEvent({.TeamIdx = command.TeamIdx, .EmoteID = command.EmoteID}));
}

}  // namespace Game::Network::Commands
