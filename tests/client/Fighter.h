#pragma once

#include <functional>
#include <random>

#include "engine/core/math/Vector.h"

namespace Testing {

/// A finger that plays the battle on the screen: it drags any card that it can pay to any place where it may
/// go, and builds the towers that it is offered.
class Fighter {
 public:
  /// `nextFrame` runs one frame of the game, a thirtieth of a second or so.
  Fighter(std::function<void()> nextFrame, unsigned seed) : _nextFrame(std::move(nextFrame)), _random(seed) {}

  /// From now on it keeps its spells, and sends its dragons where the fight is. That beats the computer of
  /// the first leagues.
  void MakePlan() { _hasPlan = true; }

  /// Whether a battle runs and its HUD stands.
  static bool CanFight();
  /// Makes one move if it has one, and thinks for some frames.
  void Move();

 private:
  bool BuildTower();
  void PlayCard();
  /// The tile for a card that may go so far.
  Engine::Vector2 ChooseTile(int columns);
  void Drag(Engine::Vector2 from, Engine::Vector2 to);
  /// From 0 to one less than `count`.
  int Pick(int count) { return static_cast<int>(_random() % static_cast<unsigned>(count)); }

  std::function<void()> _nextFrame;
  std::minstd_rand _random;
  bool _hasPlan = false;
};

}  // namespace Testing
