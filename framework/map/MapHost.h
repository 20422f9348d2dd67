#pragma once

#include "engine/core/Callback.h"
#include "engine/core/math/Vector.h"
#include "engine/scene/World.h"

namespace Quarrow::TileMap {

/// What the map asks of the game around it. A question that nobody answers counts as "no".
struct MapHost {
  static MapHost& Get() { return Engine::World::Get().GetPart<MapHost>(); }
  explicit MapHost(Engine::World&) {}

  /// For a point of the screen.
  Engine::Callback<bool(Engine::Vector2)> IsOverHud;
  /// Whether the map on the screen is another player's.
  Engine::Callback<bool()> IsVisiting;
  /// At each poll in which a finger has just come down, whether or not others rest on the screen.
  Engine::Callback<void()> TouchBegan;
};

}  // namespace Quarrow::TileMap
