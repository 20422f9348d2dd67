#pragma once

#include "server/Realm.h"

/// The public chat and those of the alliances.
namespace Server::Chat {

void AddRoutes(Routes& routes);

/// The member "services" for a session that begins. The router gives each topic its subscription.
Dic DescribeServices(const Realm& realm, const Player& player);
/// The same with nothing but the chat of an alliance that the player has just entered.
Dic DescribeServices(const Player& player, const Alliance& alliance);

/// Passes a player's line on to the others. Who wrote it and when is the backend's to say.
void Say(Realm& realm, const Player& player, const std::string& topic, const AttrDic& publication);
/// Tells all members something that stays in the chat's history.
void Announce(Realm& realm, const Alliance& alliance, const Dic& notification);
/// Refuses more news of a player who comes, goes or rises faster than people do. They would fill the history.
void DemandPace(const Realm& realm, const Alliance& alliance, const Player& player);

}  // namespace Server::Chat
