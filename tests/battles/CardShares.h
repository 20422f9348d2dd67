#pragma once

#include <map>
#include <string>

#include "tests/battles/ScriptedBattle.h"

namespace Game::DeterministicBattle::Scripted {

/// How often the side wins that has a card, or a tower, which the other one hasn't.
class CardShares {
 public:
  /// The winner is who did more damage to the other castle.
  void Add(const std::array<Side, 2>& sides, const MapController& map);
  /// One line for each card, the strongest first. An exclamation mark stands beside one that decides too many
  /// battles, or too few.
  std::string ToString() const;

 private:
  struct Share {
    int Won = 0;
    int Played = 0;
    int InPercent() const { return (100 * Won + Played / 2) / Played; }
  };

  std::map<std::string, Share> _shares;
};

}  // namespace Game::DeterministicBattle::Scripted
