#pragma once

#include <vector>

#include "server/Realm.h"

namespace KT::Model::Game::AllianceData {
struct AllianceRole;
}

/// Alliances as others see them: founding, editing, searching, and their scores.
namespace Server::Alliances {

using Permission = bool KT::Model::Game::AllianceData::AllianceRole::*;

void AddRoutes(Routes& routes);

// Each of these refuses a player who isn't a member, or whose rank lacks the permission.
const Alliance& GetOwn(const Realm& realm, const Player& player);
const Alliance& GetOwn(const Realm& realm, const Player& player, Permission permission);
const Member& GetMember(const Alliance& alliance, const Player& player);
Member& GetMember(Alliance& alliance, const Player& player);

int GetScore(const Realm& realm, const Alliance& alliance);
/// Its level, which unlocks towers.
int GetTier(const Realm& realm, const Alliance& alliance);
bool IsFull(const Realm& realm, const Alliance& alliance);

// Best first.
std::vector<const Alliance*> Rank(const Realm& realm);
std::vector<const Member*> RankMembers(const Realm& realm, const Alliance& alliance);

/// Gives the alliance its id and its first chest, and puts it into the books without members.
Alliance& Found(Realm& realm, Alliance alliance);

/// As searches and boards list it.
Dic Summarize(const Realm& realm, const Alliance& alliance);
/// A player's alliance and place in it, for the login and the profile. Null without one.
Dic DescribeMembership(const Realm& realm, const Player& player);
/// As lists of members and candidates show a player.
Dic DescribePlayer(const Realm& realm, const Player& player);
/// A notification about a player.
Dic MakeNotification(int type, const Player& player);

}  // namespace Server::Alliances
