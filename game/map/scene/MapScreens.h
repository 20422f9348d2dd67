#pragma once

#include "game/map/Forward.h"
#include "game/utils/Service.h"

namespace KT::BuildMap {

/// The player's accounts at the platform's game service, which may belong to two games.
struct IAccountSwitch {
  virtual ~IAccountSwitch() = default;
  /// Whether it is settled for this run which game the player keeps. The map's upgrades wait for it.
  virtual bool IsShownSwitchAccount() const = 0;
};

}  // namespace KT::BuildMap

/// What the home map's own states and links ask of the HUD and of the screens over it.
namespace KT::BuildMap::MapScreens {

/// When the map has come to rest: shows the HUD, or the screen to which the last battle leads.
void ShowAfterIntro();
/// Whether the player has been asked which account to keep, if that was necessary. Upgrades wait for it.
bool IsAccountSettled();

void OpenCollection();

}  // namespace KT::BuildMap::MapScreens
