#pragma once

#include "framework/attributes/AttrDic.h"
#include "game/model/battle/PlayerInfo.h"

/// Reads the players of a match, as matchmaking and recorded matches describe them.
namespace Game::Network::NetworkUtils {

using DeterministicBattle::Info::Card;
using DeterministicBattle::Info::Defense;
using DeterministicBattle::Info::PlayerInfo;
using Quarrow::Attributes::AttrDic;
using Quarrow::Attributes::AttrList;

PlayerInfo ParsePlayerInfo(const AttrDic& playerInfoAttr);
/// At most eight cards, up to the first empty entry.
std::vector<Card> ParseDeck(const AttrList& deckAttr);
/// Always three.
std::vector<Defense> ParseTowers(const AttrList& towersAttr);

}  // namespace Game::Network::NetworkUtils
