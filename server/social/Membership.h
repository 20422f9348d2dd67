#pragma once

#include "server/Realm.h"

/// How players come into an alliance, rise in it and leave it. An alliance has exactly one leader, and ends
/// with its last member.
namespace Server::Membership {

void AddRoutes(Routes& routes);

/// Makes the player a member, without a word to anybody. Refuses one who has an alliance, and a full
/// alliance.
void Admit(Realm& realm, Alliance& alliance, Player& player, int role);
void Apply(Realm& realm, const Alliance& alliance, const Player& player, std::string message);
/// The rank of the one who accepts is the caller's to check.
void Accept(Realm& realm, const Alliance& alliance, const Player& accepter, const Player& candidate);

/// Forgets applications that have waited too long.
void Advance(Realm& realm, const Alliance& alliance);

}  // namespace Server::Membership
