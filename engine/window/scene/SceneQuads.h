#pragma once

#include "engine/window/Quads.h"
#include "engine/window/scene/SceneItems.h"

namespace Engine {

/// Adds the corners of an item that consists of quads, as a view sees them.
void AddSceneQuads(std::vector<QuadCorner>& corners, const SceneItem& item, const View& view, Glyphs& glyphs);

/// White in the middle and clear at the rim: the picture of shadows, and of particles that name none.
std::shared_ptr<Texture> PaintSoftSpot();

}  // namespace Engine
