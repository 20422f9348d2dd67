#pragma once

#include "game/hud/HudScreens.h"

namespace KT {

/// The deck editor, the collection and the details of cards, for the HUD to open.
std::shared_ptr<BuildMap::UI::HUD::ICardScreens> MakeCardScreens();

}  // namespace KT
