#pragma once

namespace KT::Model::User {

/// For a card's new level, until its celebration is over. The player is saved as if it had been paid already,
/// since the game may be closed meanwhile.
struct PendingExperience {
  int Amount = 0;
};

}  // namespace KT::Model::User
