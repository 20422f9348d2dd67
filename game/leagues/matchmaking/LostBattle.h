#pragma once

namespace KT::Model::Game::Leagues {

/// Hears from the backend of a battle against the computer that the player has left, and that counted as lost
/// therefore. The ladder follows, and the player is told.
void ListenForLostBattle();

}  // namespace KT::Model::Game::Leagues
