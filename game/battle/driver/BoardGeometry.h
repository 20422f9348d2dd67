#pragma once

#include <vector>

#include "engine/core/math/Vector.h"
#include "framework/core/math/Fix64Vector.h"
#include "game/battle/sim/BattlePositionsConverter.h"
#include "game/model/battle/DeterministicBattleUtils.h"

namespace KT::Model::Game::Spells {
struct SpellBehaviorSetModel;
}

/// Where on the board a card lands. All places are those of the scene: the local player's castle stands at
/// x = -20, the opponent's at 20, and the lanes lie side by side along z.
namespace KT::BoardGeometry {

using Engine::Vector3;

inline constexpr int kColumns = ::Game::DeterministicBattle::DeterministicBattleUtils::kNumColumns;
inline constexpr int kLanes = ::Game::DeterministicBattle::DeterministicBattleUtils::kNumRows;
inline constexpr float kCellSizeX = ::Game::DeterministicBattle::BattlePositionsConverter::kEngineTileWidth;
inline constexpr float kCellSizeY = ::Game::DeterministicBattle::BattlePositionsConverter::kEngineTileHeight;
inline constexpr float kCastleDistance = kCellSizeX * kColumns / 2;

/// As the left side sees the board.
Fix64Vector ToGame(const Vector3& point);
Vector3 ToScene(const Fix64Vector& point, bool isLocalPlayerLeft);

/// The id of a lane, from 1.
int GetNearestLane(float z);
/// The left edge of the cell. From 0 leftwards, a point on an edge belongs to the cell left of it.
float SnapToCell(float x);
/// Where the player's card stands when the finger is at `x`; it goes no further right than `limit`.
Vector3 GetPlayerPosition(float x, float laneZ, float limit);
/// The middle of a spell's area, which stays on the board. `isOneLane` counts it as one lane wide.
Vector3 GetSpellPosition(float x, float laneZ, const Model::Game::Spells::SpellBehaviorSetModel& behavior,
                         bool isOneLane);

/// The ids, from 1, of the lanes that a card fills when it is dropped on one.
std::vector<int> GetLanesOfVerticalGroup(int verticalGroup, int dropLaneId);

}  // namespace KT::BoardGeometry
