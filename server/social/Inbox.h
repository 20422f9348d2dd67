#pragma once

#include "server/Realm.h"

/// The messages of a player's inbox. They are pushed with every packet's answer until the client has them.
namespace Server::Inbox {

inline constexpr char kInvitation[] = "invitation";

void AddRoutes(Routes& routes);

void SendWelcome(Realm& realm, const Player& player);
void SendPrize(Realm& realm, const Player& player, int place, int gems);
/// `place` is the player's in the last one.
void SendNewSeason(Realm& realm, const Player& player, int place);
/// Of a battle that the player has left.
void SendLostBattle(Realm& realm, const Player& player);
/// Nothing while one of the same alliance waits for an answer.
void SendInvitation(Realm& realm, const Player& player, const Player& sender, const Alliance& alliance);
/// All of them, from an alliance that ends.
void WithdrawInvitations(Realm& realm, const Alliance& alliance);

/// With the "type" and the "params" of the record, whatever they hold.
void SendAsIs(Realm& realm, const Player& player, const AttrDic& message);

/// The commands to push, by their id.
Dic DescribePushes(const Realm& realm, const Player& player);
/// Takes ids of messages, which are those of their pushes as well; others are passed over.
void MarkDelivered(Realm& realm, const Player& player, const AttrList& ids);

}  // namespace Server::Inbox
