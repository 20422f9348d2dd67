#pragma once

#include "server/books/Player.h"
#include "server/tables/Tables.h"

/// The leagues and their steps, which players climb by trophies.
namespace Server::Ladder {

/// The place on the ladder after winning or losing these trophies.
Standing Move(const Tables& tables, Standing standing, int trophies);
/// Moves the player there, and remembers the best that was reached.
void Place(const Tables& tables, Player& player, Standing standing);

}  // namespace Server::Ladder
