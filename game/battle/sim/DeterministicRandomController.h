#pragma once

#include <optional>
#include <string_view>

#include "framework/core/math/XRandom.h"

namespace Game::DeterministicBattle::Controller {

/// The only source of chance in a battle. Each draw moves it on, so their order is part of the battle.
class DeterministicRandomController {
 public:
  static constexpr std::uint32_t kDefaultSeed = 322428589;

  void Init(std::string_view seed);
  void Init(std::uint32_t seed);
  void Reset();
  /// 0 after `Reset`, until the next draw.
  std::uint32_t GetMatchSeed() const { return _matchSeed; }

  int GetInt(int startIncluded, int endNotIncluded);

 private:
  std::optional<Quarrow::Utils::XRandom> _rand;
  std::uint32_t _matchSeed = 0;
};

}  // namespace Game::DeterministicBattle::Controller
