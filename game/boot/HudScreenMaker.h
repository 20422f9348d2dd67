/*
 * Declares a maker of HUD screens behind the `IHudScreenMaker` interface, whose `Provided` member
 * is given `this` and lives exactly as long as the maker.
 */
#pragma once

#include "game/hud/HudScreens.h"
#include "game/utils/Service.h"

namespace KT::BuildMap::UI::HUD {

class HudScreenMaker final : public IHudScreenMaker {
 public:
  HudScreens MakeHudScreens(HUDBuildMapController& hud) override;
  BottomScreens MakeBottomScreens() override;
  Component& AddShop(SceneObject& host) override;

 private:
  Provided<IHudScreenMaker> _provided{this};
};

}  // namespace KT::BuildMap::UI::HUD
