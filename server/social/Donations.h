#pragma once

#include "server/Realm.h"

/// Members ask each other for cards and mana. Wherever a card is named, 0 stands for mana.
namespace Server::Donations {

void AddRoutes(Routes& routes);

/// How long this player waits between two requests.
Seconds GetCoolDown(const Realm& realm, const Player& player, int card);
/// How long the cards that a player gives count towards the limit.
Seconds GetWeightTime(const Realm& realm);
/// How many cards, or how much mana, a request of this player collects.
int GetRequestSize(const Realm& realm, const Player& player, int card);
bool MayAsk(const Realm& realm, const Player& player, int card);
void Ask(Realm& realm, const Player& player, int card);
/// Why the donor can't give to that request at that time; null where nothing stands against it.
const char* FindObstacle(const Realm& realm, const Request& request, const Player& donor, Seconds time);
/// One card or one mana.
void Give(Realm& realm, Request& request, const Player& donor, Seconds time);

/// The login's member "donations". Its inboxes are empty: the client asks for them once it has its alliance,
/// and would credit twice what it heard of twice.
Dic DescribeLimits(const Realm& realm, const Player& player);
/// The alliance's open requests.
Dic DescribeRequests(const Realm& realm, const Alliance& alliance);

}  // namespace Server::Donations
