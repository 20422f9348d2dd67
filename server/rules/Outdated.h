#pragma once

#include "server/Realm.h"

/// What the books hold and the tables don't know, mostly from before these were changed.
namespace Server::Outdated {

/// Ends what can't go on with the present configuration, and lets the rest speak of what there is now.
void Settle(Realm& realm);

}  // namespace Server::Outdated
