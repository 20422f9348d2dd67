#pragma once

#include <optional>

#include "server/Realm.h"

/// What battles do to a player's books: the training, battles against the computer, and the ladder. The
/// client books the same by itself, from what it was told.
namespace Server::Battles {

void AddRoutes(Routes& routes);

/// The place on the ladder after winning or losing these trophies.
Standing Move(const Tables& tables, Standing standing, int trophies);
/// Moves the player there, and remembers the best that was reached.
void Place(const Tables& tables, Player& player, Standing standing);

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
