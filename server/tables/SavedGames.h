#pragma once

#include <functional>

#include "server/books/Player.h"
#include "server/tables/Cards.h"

/// The document in which the client saves a game. The backend looks only for its lists of what was booked
/// and for the tier that the shop goes by, and writes only the one that a player starts with.
namespace Server::SavedGames {

inline constexpr char kKey[] = "data";

/// Takes a list of ids out of a game that the client saves, and says which ids it holds. An older client has
/// no such list, and holds all of them. It would also bring back a list that it was given.
std::function<bool(const std::string&)> TakeList(AttrDic& game, const char* key);

/// The client adds the cards and their homes by itself.
Dic MakeFirst(const Tables& tables);
/// The towers that everybody has from the start.
std::vector<std::string> GetFirstTowers(const Tables& tables);

struct Belongings {
  int Gold = 0;
  int Gems = 0;
  int Hammers = 0;
  /// Over the years.
  int CollectedGold = 0;
  /// The cards outside the deck, which are at their first level.
  Cards::Pool Collection;
  /// Of each card, towards its next level.
  int SpareCards = 0;
  bool HasDoneAllTutorials = false;
  /// The collection and its homes are at their last levels.
  bool IsComplete = false;
};

/// Of a player who has finished the main tutorial and has seen the place on the ladder.
Dic MakeAdvanced(const Tables& tables, const Player& player, const Belongings& belongings);

}  // namespace Server::SavedGames
