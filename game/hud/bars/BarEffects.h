#pragma once

#include "game/utils/EngineNames.h"

/// What the HUD's counters have in common.
namespace KT::BuildMap::UI::HUD::Presenters::BarEffects {

/// The category of a gain that the player has picked up from a building.
inline constexpr char kCollectCategory[] = "Collect";

/// How full a bar is; empty without a capacity.
inline float GetShare(int amount, int capacity) {
  return capacity > 0 ? static_cast<float>(amount) / static_cast<float>(capacity) : 0;
}

/// The icon swells for a moment, as when a flying piece reaches it.
void Bounce(SceneObject& icon, Callback<void()> finished = {});
/// The number swells and turns red for a moment: there is no room for more.
Routine WarnFull(Ref<Label> label, float scale);

}  // namespace KT::BuildMap::UI::HUD::Presenters::BarEffects
