#pragma once

#include "server/Realm.h"

/// The players who keep the world from being empty. They never log in, and do no more than a lone player
/// needs of them: accept applications, ask and give, and help to fill the alliance's chest.
namespace Server::MadeUp {

/// Fills new books from the tables.
void Populate(Realm& realm);
Player& AddPlayer(Realm& realm, const std::string& name, int trophies, const std::string& country);
/// Puts others in the places of those whose records were damaged.
void ReplaceLost(Realm& realm);
/// So many namesakes of the players in the tables.
void AddCrowd(Realm& realm, int count);
/// Lets the made-up members of an alliance do what is due.
void Advance(Realm& realm, const Alliance& alliance);

}  // namespace Server::MadeUp
