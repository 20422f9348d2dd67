#pragma once

#include "framework/core/math/Fix64.h"

namespace Game::DeterministicBattle {

/// A place in the formation of a card that deploys several dragons, in fifths of a tile.
struct FPoint2D {
  KT::Fix64 x;
  KT::Fix64 y;

  friend bool operator==(const FPoint2D&, const FPoint2D&) = default;
};

}  // namespace Game::DeterministicBattle
