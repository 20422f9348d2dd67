#pragma once

#include "server/Realm.h"

/// Chests: the four slots, the two free ones, and what is inside. The backend only tells the contents; the
/// client adds them to what the player has.
namespace Server::Chests {

void AddRoutes(Routes& routes);

/// The login's member "chests".
Dic DescribeAll(const Realm& realm, const Player& player);
Dic Describe(const SlotChest& chest);

/// Takes the ids of commands whose answers the client has booked.
void Confirm(Realm& realm, const Player& player, const AttrList& commandIds);
/// For a login: the client has never heard what was in the chests that it didn't confirm.
void PutBackUnconfirmed(Realm& realm, const Player& player);

/// Reads the tier by which the shop names what chests hold from a game that the client saves. The client
/// hears late that its alliance has fallen, and what it has sold counts.
void NoteTier(Realm& realm, const Player& player, const AttrDic& game);

/// What a chest of that name holds for this player in that league.
Rewards Roll(Realm& realm, const Player& player, std::string_view nameId, std::string_view league);

/// Puts the next chest for a victory into the first free slot. Null where there is none.
const SlotChest* Win(Realm& realm, Player& player);
/// The chest of the last training battle, which the client can't make again by itself after a restart.
void WinLastTrainingChest(const Realm& realm, Player& player);
/// They are lost while the dragon chest rests.
void AddDragonPoints(const Realm& realm, Player& player, int points);

}  // namespace Server::Chests
