#pragma once

#include <string>

#include "server/base/Dice.h"
#include "server/matches/Referee.h"

namespace Server {

/// Plays both sides of a battle from its start to its end, by the rules but without a plan. Gives the turns
/// in the form in which replays are stored.
std::string Spar(Referee& referee, Dice& dice);

}  // namespace Server
