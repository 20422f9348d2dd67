#pragma once

#include "game/player/Forward.h"
#include "game/player/saved/SavedFormat.h"

namespace KT::Model::Persistence {

/// The dictionary in which a player is saved, at its top level. Whoever gives the player another field that
/// lasts adds it here.
const SavedFormat<User::UserData>& GetPlayerFormat();

}  // namespace KT::Model::Persistence
