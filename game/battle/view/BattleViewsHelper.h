#pragma once

#include "game/battle/sim/BattlePositionsConverter.h"
#include "game/creatures/stage/Effect.h"

namespace Game::DeterministicBattle::Controller {
class MapController;
}

namespace Game::DeterministicBattle::View {
class IDeterministicBattleViewCreator;
}

/// What the views, the HUD and the driver share. Effects are shown with `ShowParticleFX` of `Effect.h`.
namespace Game::DeterministicBattle::View::BattleViewsHelper {

// A tile, along the lanes and across.
inline constexpr float CellSizeX = BattlePositionsConverter::kEngineTileWidth;
inline constexpr float CellSizeY = BattlePositionsConverter::kEngineTileHeight;

/// Where an effect of the board stands: on the ground, and in the middle of the point's tile of that lane if
/// the caller or the configuration asks for it.
Vector3 GetParticlePosition(const Vector3& pos, int laneId, bool forcedTileBased);

/// An amount with an icon that rises from an object's place and fades. At its end it calls back and destroys
/// itself. Null without an interface, and while the battle is fast-forwarded.
SceneObject* CreateEffectCollector(SceneObject* parent, float amount, const std::string& spriteName,
                                   Callback<void()> callback = {});

/// From one range to another, also beyond their ends.
template <class Number>
Number ConvertRange(Number oldStart, Number oldEnd, Number newStart, Number newEnd, Number value) {
  if (std::is_integral_v<Number> && oldStart == oldEnd)
    throw Engine::DivideByZeroError("The range is empty.");
  return newStart + (value - oldStart) * (newEnd - newStart) / (oldEnd - oldStart);
}

/// Makes all views: for `BattleContext::ViewCreator`.
IDeterministicBattleViewCreator& GetDeterministicBattleViewCreator();

/// After a fast-forward: announces everything on the map again, or only what has no view.
void CreateViews(Controller::MapController& map);
void CreateNotSpawnedViews(Controller::MapController& map);

}  // namespace Game::DeterministicBattle::View::BattleViewsHelper
