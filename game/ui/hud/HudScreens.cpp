#include "game/ui/hud/HudScreens.h"

namespace KT::BuildMap::UI::HUD {

HudScreens::HudScreens(HUDBuildMapController& /*hud*/) {}

BottomScreens::BottomScreens(BottomPanelViewController& /*bar*/) {}

}  // namespace KT::BuildMap::UI::HUD
