#pragma once

#include "server/Realm.h"

/// Leaderboards and profiles, and the seasons for which the boards count.
namespace Server::Boards {

void AddRoutes(Routes& routes);

/// The login's member "season".
Dic DescribeSeason(const Realm& realm);
/// Among all players, from 1.
int GetPlace(const Realm& realm, const Player& player);

/// Begins the first season, and ends one whose time is over: prizes are sent, and trophies above the limit
/// are taken away.
void Advance(Realm& realm);

}  // namespace Server::Boards
