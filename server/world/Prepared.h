#pragma once

#include "server/Backend.h"
#include "server/Realm.h"

namespace Server {

/// Puts a player into the books who has come as far as a test needs.
void AddPrepared(Realm& realm, const PreparedPlayer& prepared);

}  // namespace Server
