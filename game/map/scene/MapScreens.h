#pragma once

#include "game/map/Forward.h"

/// What the home map's own states and links ask of the HUD and of the screens over it.
namespace KT::BuildMap::MapScreens {

/// When the map has come to rest: shows the HUD, or the screen to which the last battle leads.
void ShowAfterIntro();
/// Whether the player has been asked which account to keep, if that was necessary. Upgrades wait for it.
bool IsAccountSettled();

void OpenCollection();

}  // namespace KT::BuildMap::MapScreens
