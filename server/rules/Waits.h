#pragma once

#include "server/Realm.h"

/// What is due later, and the clock.
namespace Server::Waits {

/// For a clock that may have been ahead until now: nothing lies further ahead than its own length, and
/// nothing has happened in the future.
void Settle(Realm& realm);

}  // namespace Server::Waits
