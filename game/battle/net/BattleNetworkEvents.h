#pragma once

#include "framework/attributes/AttrDic.h"
#include "game/model/battle/Actions.h"
#include "game/model/battle/PlayerInfo.h"

/// What the parts of a battle tell each other about its players. A "Send" event asks for an action, which
/// takes effect when its turn comes; the matching "Received" event follows then, on every device.
namespace Game::Network::Events {

using DeterministicBattle::Info::ActivateDefenseInfo;
using DeterministicBattle::Info::DroppedCard;
using DeterministicBattle::Info::DroppedSpellCard;
using DeterministicBattle::Info::EmoteInfo;

struct EBLNetworkEvent {};

/// The player's battle scene has loaded.
struct SendReadyEvent : EBLNetworkEvent {
  explicit SendReadyEvent(std::uint64_t player = 0, bool isReady = false)
      : playerID(player), ready(isReady) {}
  std::uint64_t playerID;
  bool ready;
};
/// The battle begins.
struct ReadyEventReceived : EBLNetworkEvent {
  explicit ReadyEventReceived(std::uint64_t player = 0, bool isReady = false)
      : playerID(player), ready(isReady) {}
  std::uint64_t playerID;
  bool ready;
};
struct PlayerInfoReceivedEvent : EBLNetworkEvent {
  explicit PlayerInfoReceivedEvent(DeterministicBattle::Info::PlayerInfo info)
      : playerInfo(std::move(info)) {}
  DeterministicBattle::Info::PlayerInfo playerInfo;
};
/// Both players of a replay.
struct PlayersSimulationInfoReceivedEvent : EBLNetworkEvent {
  PlayersSimulationInfoReceivedEvent(DeterministicBattle::Info::PlayerInfo player0,
                                     DeterministicBattle::Info::PlayerInfo player1)
      : Player0Info(std::move(player0)), Player1Info(std::move(player1)) {}
  DeterministicBattle::Info::PlayerInfo Player0Info;
  DeterministicBattle::Info::PlayerInfo Player1Info;
};

struct SendDroppedCardEvent : EBLNetworkEvent {
  explicit SendDroppedCardEvent(const DroppedCard& card) : droppedCard(card) {}
  DroppedCard droppedCard;
};
struct DroppedCardReceivedEvent : EBLNetworkEvent {
  explicit DroppedCardReceivedEvent(const DroppedCard& card) : droppedCard(card) {}
  DroppedCard droppedCard;
};
struct SendDroppedSpellCardEvent : EBLNetworkEvent {
  explicit SendDroppedSpellCardEvent(const DroppedSpellCard& card) : droppedCard(card) {}
  DroppedSpellCard droppedCard;
};
struct DroppedSpellCardReceivedEvent : EBLNetworkEvent {
  explicit DroppedSpellCardReceivedEvent(const DroppedSpellCard& card) : droppedCard(card) {}
  DroppedSpellCard droppedCard;
};
struct SendActivateDefenseEvent : EBLNetworkEvent {
  explicit SendActivateDefenseEvent(const ActivateDefenseInfo& info) : Info(info) {}
  ActivateDefenseInfo Info;
};
struct ActivateDefenseReceivedEvent : EBLNetworkEvent {
  explicit ActivateDefenseReceivedEvent(const ActivateDefenseInfo& info) : Info(info) {}
  ActivateDefenseInfo Info;
};
struct SendEmoteEvent : EBLNetworkEvent {
  explicit SendEmoteEvent(const EmoteInfo& info) : Info(info) {}
  EmoteInfo Info;
};
struct EmoteReceivedEvent : EBLNetworkEvent {
  explicit EmoteReceivedEvent(const EmoteInfo& info) : Info(info) {}
  EmoteInfo Info;
};

/// The simulation has ended with these banners and castles.
struct SendBattleResultsEvent : EBLNetworkEvent {
  SendBattleResultsEvent(std::uint8_t player1Points, std::uint8_t player2Points, int castleHealth1,
                         int castleHealth2)
      : Player1Points(player1Points),
        Player2Points(player2Points),
        CastleHealth1(castleHealth1),
        CastleHealth2(castleHealth2) {}
  std::uint8_t Player1Points;
  std::uint8_t Player2Points;
  int CastleHealth1;
  int CastleHealth2;
};
/// The host has ended the match.
struct BattleResultReceived : EBLNetworkEvent {
  explicit BattleResultReceived(std::shared_ptr<Quarrow::Attributes::AttrDic> data)
      : result(std::move(data)) {}
  std::shared_ptr<Quarrow::Attributes::AttrDic> result;
};
/// A player who returned has caught up.
struct SimulationRecoveredEvent : EBLNetworkEvent {};

}  // namespace Game::Network::Events
