#pragma once

#include "server/Realm.h"

/// How a duel ended, for whoever was away. The client is told with every packet's answer until a saved game
/// names the duel, since what a victory brings is saved together with that name. So the player finds the
/// result once, whenever the game was closed.
namespace Server::Duels {

/// From here on the duel counts.
void Begin(Realm& realm, Id player, const std::string& matchId);
/// With what the room tells of the end to whoever is still there.
void End(Player& player, const std::string& matchId, const Dic& result);
/// Matches end with the backend: those that it was hosting were broken off.
void BreakOff(Realm& realm);

/// Takes the names of the duels whose end the player has seen out of a saved game.
void Confirm(Realm& realm, const Player& player, AttrDic& game);
/// Adds the commands to push, by their id.
void AddPushes(const Realm& realm, const Player& player, AttrDic& pushes);

}  // namespace Server::Duels
