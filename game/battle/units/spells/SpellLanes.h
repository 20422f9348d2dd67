#pragma once

#include <span>

#include "game/battle/sim/MapController.h"

namespace Game::DeterministicBattle::Controller {

/// How many tiles a spell's area spans, from its extent as the configuration has it.
constexpr int CountSpellTiles(int extent) {
  return extent / BattleLaneController::kHalfTileSize;
}

/// So many lanes from one up, at least that one, as far as the board goes.
inline std::span<BattleLaneController* const> GetLanesFrom(const MapController& map, int first, int count) {
  const int last = std::min(first + std::max(count, 1), MapController::kNumLanes);
  return std::span(map.GetLanes())
      .subspan(static_cast<std::size_t>(first), static_cast<std::size_t>(last - first));
}

/// The lanes that a spell covers. They begin one below its own when that is the middle one, or when there
/// are as many as the board has.
inline std::span<BattleLaneController* const> GetSpellLanes(const BattleLaneController& own, int count) {
  const bool isAround = (count >= 2 && count % 2 != 0) || count == MapController::kNumLanes;
  const int first = isAround ? std::max(own.GetID() - 1, 0) : own.GetID();
  return GetLanesFrom(own.GetMap(), first, count);
}

}  // namespace Game::DeterministicBattle::Controller
