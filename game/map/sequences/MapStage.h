#pragma once

#include "game/utils/EngineNames.h"

/// Gets the map ready for a sequence that plays on it.
namespace KT::BuildMap::BuildmapAnimation::Animation::MapStage {

/// Takes the map's input away, and the HUD with the camera that draws it.
void Clear();
/// Every glide of the camera releases the input, so sequences call this again after one.
void IgnoreInput();
void SetIsHudCameraOn(bool isOn);
/// An effect in the units of the interface, on the parent's layer. Nothing happens until its bundle is there.
void AddEffect(const std::string& bundle, SceneObject& parent, float seconds);

}  // namespace KT::BuildMap::BuildmapAnimation::Animation::MapStage
