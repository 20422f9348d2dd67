#pragma once

#include <functional>

#include "tests/client/Tactics.h"

namespace Testing {

/// A finger that plays the battle on the screen: it drags any card that it can pay to any place where it may
/// go, and builds the towers that it is offered.
class Fighter {
 public:
  /// `nextFrame` runs one frame of the game, a thirtieth of a second or so.
  Fighter(std::function<void()> nextFrame, unsigned seed)
      : _nextFrame(std::move(nextFrame)), _tactics(seed) {}

  /// That beats the computer of the first leagues.
  void MakePlan() { _tactics.MakePlan(); }

  /// Whether a battle runs and its HUD stands.
  static bool CanFight();
  /// Makes one move if it has one, and thinks for some frames.
  void Move();

 private:
  bool BuildTower();
  void PlayCard();
  void Drag(Engine::Vector2 from, Engine::Vector2 to);

  std::function<void()> _nextFrame;
  Tactics _tactics;
};

}  // namespace Testing
