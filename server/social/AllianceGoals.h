#pragma once

#include "server/Realm.h"

/// What the members of an alliance work for together: banners fill the day's chest, and trophies pass the
/// season's milestones. Both end as gifts.
namespace Server::AllianceGoals {

void AddRoutes(Routes& routes);

/// Counts a victory for the player's alliance, if there is one.
void AddVictory(Realm& realm, Player& player, int flags, int trophies);
/// Counts trophies for the season's milestones and prizes.
void AddTrophies(Realm& realm, const Player& player, int trophies);
/// Gives each member what the chest holds now, and empties it.
void OpenChest(Realm& realm, Alliance& alliance);
/// Opens the chest whose time is over, and begins the next one.
void Advance(Realm& realm, const Alliance& alliance);

}  // namespace Server::AllianceGoals
