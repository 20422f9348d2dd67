#pragma once

#include "server/Realm.h"

/// A gift to a mate and the founding of an alliance have a price, and gifts a reward. The client books both
/// by itself, so the backend keeps a bill until a saved game holds them: the answer may be lost, and the
/// client may end before it saves.
namespace Server::Bills {

/// Gives the id of the bill. `details` are for the client.
std::string Write(Realm& realm, const Player& player, const Dic& details);

/// Takes the list of paid bills out of the game that the client saves.
void Confirm(Realm& realm, const Player& player, AttrDic& game);

}  // namespace Server::Bills
