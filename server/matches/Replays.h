#pragma once

#include <array>
#include <string>

#include "server/Realm.h"

/// The latest battles of each league, for everybody to watch. A league that has too few gets some between
/// made-up players when it is first asked for.
namespace Server::Replays {

void AddRoutes(Routes& routes);

/// A league's battles with their turns and how each went, for the tool that compares a client's simulation
/// with them. It has no session, and learns nothing that a player couldn't watch.
Dic DescribeInFull(Realm& realm, const AttrDic& arguments);

/// Both arrays go by team, and the course is as a referee describes it. A battle in which nothing was played
/// isn't kept.
void Keep(Realm& realm, const std::string& matchId, Seconds time, const std::array<Dic, 2>& fighters,
          const std::array<int, 2>& flags, std::string_view turns, const Dic& course);

}  // namespace Server::Replays
