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

template <class Card>
void ChargeCard(IBattleCommandTarget& target, const Card& card) {
  const MapController* map = target.GetMap();
  if (!map || !target.IsReconnectingFromLogin()) return;
  const int cost = DeterministicBattle::DeterministicBattleUtils::GetManaCost(
      map->GetGameData(), card.UnitModelID, card.MirrorModelID);
  target.ChargeDeployment(card.TeamIdx, cost, true);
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
  const DroppedCard card = command.GetCard();
  ChangeMap(_target, card.TeamIdx, [&card](MapController& map) { map.DeployCard(card); });
  ChargeCard(_target, card);
  _target.GetEventDispatcher().Raise(Events::DroppedCardReceivedEvent(card));
}

template <>
void AddSpellCardToMapCommandLogic::Apply(const AddSpellCardToMapCommand& command, std::uint8_t) {
  const DroppedSpellCard card = command.GetCard();
  ChangeMap(_target, card.TeamIdx, [&card](MapController& map) { map.DeploySpellCard(card); });
  ChargeCard(_target, card);
  _target.GetEventDispatcher().Raise(Events::DroppedSpellCardReceivedEvent(card));
}

template <>
void ActivateDefenseCommandLogic::Apply(const ActivateDefenseCommand& command, std::uint8_t) {
  ChangeMap(_target, command.TeamIdx,
            [&command](MapController& map) { map.ActivateDefense(command.TeamIdx, command.DefenseSlot); });
  ChargeDefense(_target, command);
  _target.GetEventDispatcher().Raise(Events::ActivateDefenseReceivedEvent(command.GetDefense()));
}

template <>
void AddEmoteCommandLogic::Apply(const AddEmoteCommand& command, std::uint8_t) {
  _target.GetEventDispatcher().Raise(Events::EmoteReceivedEvent(command.GetEmote()));
}

}  // namespace Game::Network::Commands
