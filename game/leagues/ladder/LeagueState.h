#pragma once

namespace KT::Leagues {

/// Where a league of the ladder lies for the player. `PRESENT_FAKE` is the one that is about to be unlocked:
/// still grey, and already in motion.
enum class LeagueState : int { NONE = -1, PAST, PRESENT, PRESENT_FAKE, FUTURE };

}  // namespace KT::Leagues
