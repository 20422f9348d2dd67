#pragma once

#include <random>

#include "engine/core/math/Vector.h"

namespace Testing {

/// What somebody thinks in a battle: which card, and where to. Whoever plays by it has the hand.
class Tactics {
 public:
  explicit Tactics(unsigned seed) : _random(seed) {}

  /// From now on it keeps its spells, and sends its dragons where the fight is.
  void MakePlan() { _hasPlan = true; }
  bool KeepsSpells() const { return _hasPlan; }

  /// Whether some of this mana goes to a tower now.
  bool WantsTower(float mana);
  /// A place in the scene for a card that may go as far as that column, counted from 1 and the own castle.
  Engine::Vector3 ChoosePlace(int lastColumn);
  /// From 0 to one less than `count`.
  int Pick(int count) { return static_cast<int>(_random() % static_cast<unsigned>(count)); }

 private:
  std::minstd_rand _random;
  bool _hasPlan = false;
};

}  // namespace Testing
