#pragma once

#include "game/model/player/UserData.h"

namespace KT::Model::User {

/// What an offered amount is worth to the player: nothing at the last level. Screens promise and celebrate
/// only this, and leave out a 0.
inline int GetUsefulExperience(const UserData& player, int experience) {
  return player.IsAtLastLevel() ? 0 : experience;
}

}  // namespace KT::Model::User
