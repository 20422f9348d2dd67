#pragma once

#include <string>

#include "server/Realm.h"

/// What others do around a player: mates, leaders and strangers. For tests.
namespace Server::Company {

/// "win", "give" and the like, as the walks' README lists them. Nothing happens where the rules refuse it, or
/// where nobody is there to do it.
void Act(Realm& realm, const Routes& routes, const Player& player, const std::string& deed);

}  // namespace Server::Company
