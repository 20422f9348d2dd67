#pragma once

#include <utility>

#include "framework/core/math/Fix64.h"

namespace Game::DeterministicBattle::Controller {

/// Saves up what a step brings. It is paid out as a whole once it is more than 1; until then the result is 0.
inline KT::Fix64 Accumulate(KT::Fix64& saved, KT::Fix64 amount) {
  saved += amount;
  return saved > 1 ? std::exchange(saved, KT::Fix64::Zero) : KT::Fix64::Zero;
}

/// The same, but only whole points are paid out, and the rest stays.
inline KT::Fix64 AccumulateWhole(KT::Fix64& saved, KT::Fix64 amount) {
  saved += amount;
  if (saved <= 1) return 0;
  const KT::Fix64 whole = KT::Fix64::Floor(saved);
  saved -= whole;
  return whole;
}

}  // namespace Game::DeterministicBattle::Controller
