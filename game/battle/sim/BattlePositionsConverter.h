#pragma once

#include <array>

#include "game/battle/sim/Forward.h"
#include "game/model/battle/DeterministicBattleUtils.h"

/// From the board to the scene, where each player sees the own castle on the same side. The way back is
/// `DeterministicBattleUtils::EnginePointToGame`.
namespace Game::DeterministicBattle::BattlePositionsConverter {

/// Along the lanes, up, across the lanes.
using EnginePoint = std::array<float, 3>;

inline constexpr float kEngineTileWidth{DeterministicBattleUtils::kEngineTileWidth};
inline constexpr float kEngineTileHalfWidth = kEngineTileWidth / 2;
inline constexpr float kEngineTileHeight{DeterministicBattleUtils::kEngineTileHeight};
inline constexpr float kEngineTileHalfHeight = kEngineTileHeight / 2;
inline constexpr float kEngineDistanceToCastle = kEngineTileHalfWidth * DeterministicBattleUtils::kNumColumns;
/// Where the board's origin lies.
inline constexpr EnginePoint kEngineOriginPoint{kEngineDistanceToCastle, 0,
                                                kEngineTileHeight / 2 * DeterministicBattleUtils::kNumRows};

EnginePoint GameVectorToEngine(const Fix64Vector& gameVector);
EnginePoint GamePointToEngine(const Fix64Vector& gamePoint, bool isLocalPlayerLeft);

}  // namespace Game::DeterministicBattle::BattlePositionsConverter
