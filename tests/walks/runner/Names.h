#pragma once

#include <string>

/// The name service of a player's process. No lookup leaves the machine: every name leads to the player's
/// line.
///
/// A lookup by the main thread is logged as an error, since a frame must not wait for one.
namespace Walks::Names {

void SetAddress(const std::string& address);
/// While they are silent, whoever asks waits until the service gives up.
void SetAreSilent(bool areSilent);
/// The walk's clock, in seconds.
void SetTime(double now);

}  // namespace Walks::Names
