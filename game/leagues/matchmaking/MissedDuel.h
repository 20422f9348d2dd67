#pragma once

namespace KT::Model::Game::Leagues {

/// Hears from the backend how duels ended while the player was away, and shows each result once, as soon as
/// the home map is free. The backend repeats what no saved game confirms.
void ListenForMissedDuels();

}  // namespace KT::Model::Game::Leagues
