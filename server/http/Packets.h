#pragma once

#include <string>

#include "server/Realm.h"

/// The commands that clients send in sync packets.
namespace Server::Packets {

void AddRoutes(Routes& routes);

/// Carries out the packet's commands inside the caller's transaction, and gives the answer as JSON. A command
/// that was carried out before is answered as it was then.
std::string Answer(Realm& realm, const Routes& routes, const Player& caller, const AttrDic& packet);

/// For a login: no packet of the sessions before it will come again.
void ForgetOldAnswers(Realm& realm, const Player& player);

}  // namespace Server::Packets
