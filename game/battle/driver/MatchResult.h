#pragma once

#include <cstdint>

#include "game/player/Forward.h"

namespace KT {

/// The banners that the two players of a match have won, as its host says.
struct MatchResult {
  int PlayerFlags = 0;
  int OpponentFlags = 0;

  /// Reads the host's verdict, which is keyed by user id. What it means for the player goes into the player's
  /// state: the chest, and the trophies, league and rank that the result screen is to grant.
  static MatchResult Book(const Quarrow::Attributes::AttrDic& result, std::uint64_t userId,
                          Model::User::UserData& player);
};

}  // namespace KT
