#pragma once

#include <array>

#include "game/battle/sim/Forward.h"

/// From the board to the scene, where each player sees the own castle on the same side. The way back is
/// `DeterministicBattleUtils::EnginePointToGame`.
namespace Game::DeterministicBattle::BattlePositionsConverter {

/// Along the lanes, up, across the lanes.
using EnginePoint = std::array<float, 3>;

inline constexpr float kEngineTileWidth = 4;
inline constexpr float kEngineTileHalfWidth = kEngineTileWidth / 2;
inline constexpr float kEngineTileHeight = 5;
inline constexpr float kEngineTileHalfHeight = kEngineTileHeight / 2;
inline constexpr float kEngineDistanceToCastle = 20;
/// Where the board's origin lies.
inline constexpr EnginePoint kEngineOriginPoint{kEngineTileHalfWidth * 10, 0, kEngineTileHalfHeight * 4};

EnginePoint GameVectorToEngine(const Fix64Vector& gameVector);
EnginePoint GamePointToEngine(const Fix64Vector& gamePoint, bool isLocalPlayerLeft);

}  // namespace Game::DeterministicBattle::BattlePositionsConverter
