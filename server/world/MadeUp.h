#pragma once

#include "server/Realm.h"

/// The players who keep the world from being empty. They never log in, and do no more than a lone player
/// needs of them: invite and accept, ask and give, and win enough to be company.
namespace Server::MadeUp {

/// Fills new books from the tables. Players and most made-up ones are from that country, if the game lists
/// it.
void Populate(Realm& realm, const std::string& country);
Player& AddPlayer(Realm& realm, const std::string& name, int trophies, const std::string& country);
/// Puts others in the places of those whose records were damaged.
void ReplaceLost(Realm& realm);
/// Adds those whom the tables have got since the books were filled, except to alliances.
void AddNewcomers(Realm& realm);
/// So many namesakes of the players in the tables.
void AddCrowd(Realm& realm, int count);
/// On a new day they have other trophies and share some of their progress with their alliance, and in a new
/// week they invite those who have none. Only so many pass the day at once; the others follow at the next
/// call.
void PassDay(Realm& realm, int most);
/// Lets the made-up members of an alliance do what is due.
void Advance(Realm& realm, const Alliance& alliance);

}  // namespace Server::MadeUp
