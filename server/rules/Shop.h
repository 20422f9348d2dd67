#pragma once

#include "server/Realm.h"

/// The card shop, offers, and purchases in the platform's store. What is on sale follows from the player and
/// the time, so only what was bought is kept.
namespace Server::Shop {

void AddRoutes(Routes& routes);

/// The login's member "offers".
Dic DescribeOffers(const Realm& realm, const Player& player);

/// Judges a receipt of the stand-in store, which signs nothing, and gives the HTTP status that says so.
int CheckOrder(Realm& realm, const Player& player, const std::string& orderData);

}  // namespace Server::Shop
