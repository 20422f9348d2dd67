#include "game/ui/hud/HudScreens.h"

#include "game/ui/popups/levels/LevelPopups.h"

namespace KT::BuildMap::UI::HUD {

HudScreens::HudScreens(HUDBuildMapController& /*hud*/) {}

BottomScreens::BottomScreens(BottomPanelViewController& /*bar*/) {
  AllianceLevelUp = Make<PopupUgradeAllianceController>();
}

}  // namespace KT::BuildMap::UI::HUD
