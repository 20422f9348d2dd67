#pragma once

#include <vector>

#include "game/model/cards/DragonTypes.h"
#include "server/base/Dice.h"
#include "server/books/Player.h"
#include "server/tables/Tables.h"

/// Which cards a player can come by, and how decks are told.
namespace Server::Cards {

using KT::Model::Game::Dragons::DragonTypes::Rarity;
using Pool = std::vector<const CardModel*>;

inline constexpr int kDeckSize = 8;
inline constexpr int kTowerCount = 3;

/// The dragons and spells of the leagues up to this one, and the towers of the alliance tiers up to this one.
struct Reach {
  int League = 1;
  int Tier = 0;
  bool Dragons = true;
  bool Spells = true;
  bool Towers = false;
};

Pool Find(const Tables& tables, const Reach& reach);
/// Where none of the rarity is within reach, those that come into reach first.
Pool Find(const Tables& tables, Reach reach, Rarity rarity);
/// Adds so many cards to the rewards, in a few stacks.
void Deal(Dice& dice, const Pool& pool, int amount, Rewards& rewards);

/// The level at which a card is about as strong as a common one at that level.
int GetEqualLevel(const Tables& tables, const CardModel& card, int commonLevel);
/// A deck and towers that suit the league, for the computer and for made-up players.
BattleProfile MakeUpProfile(const Tables& tables, Dice& dice, const LeagueModel& league);

/// {card id: level}, in the deck's order.
Dic DescribeDeck(const BattleProfile& profile);
/// [{ID, Level}]
List DescribeTowers(const BattleProfile& profile);
/// {gold, gems, cards}, each where there is any.
Dic Describe(const Rewards& rewards);

}  // namespace Server::Cards
