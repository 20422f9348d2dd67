#pragma once

#include <optional>

#include "server/Realm.h"

/// What battles do to a player's books: the training, battles against the computer, and the ladder. The
/// client books the same by itself, from what it was told.
namespace Server::Battles {

void AddRoutes(Routes& routes);

// A battle against the computer whose result never comes counts as lost: when the player begins the next one,
// or has been back for a while. What a client still has to report, it sends right after its return.

/// Reads the client's analytics. They tell when the player sees the board, and only then has a battle begun:
/// many a search ends without one, though an opponent was found.
void HearEvents(Realm& realm, const Player& player, const AttrList& events);
/// Takes the ids of commands that the client has.
void Confirm(Realm& realm, const Player& player, const AttrList& commandIds);
/// For a login.
void NoteReturn(Realm& realm, const Player& player);
/// Whenever the player has been heard of.
void SettleLeftBattle(Realm& realm, const Player& player);
/// What to tell the client of a battle that has counted as lost. Null without one.
Dic DescribeLostBattle(const Realm& realm, const Player& player);

/// The mana that the player starts with beyond the usual: none until a whole request's worth is there.
int GetExtraMana(const Realm& realm, const Player& player);
/// The player as an opponent's client, a match's host and a replay read one.
Dic DescribeFighter(const Realm& realm, const Player& player);

struct Outcome {
  int FlagsWon = 0;
  int FlagsLost = 0;
  bool SpentExtraMana = false;
};

struct Booking {
  /// Negative after a defeat.
  int Trophies = 0;
  /// Of the step that was reached.
  Rewards StepRewards;
  std::optional<SlotChest> Chest;
};

Booking Book(Realm& realm, Player& player, const Outcome& outcome);

}  // namespace Server::Battles
