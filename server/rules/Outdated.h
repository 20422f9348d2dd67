#pragma once

#include "server/Realm.h"

/// What the books hold from before the tables were changed.
namespace Server::Outdated {

/// Once for each new configuration: ends what can't go on with it, and lets the rest speak of what there is
/// now.
void Settle(Realm& realm);

}  // namespace Server::Outdated
