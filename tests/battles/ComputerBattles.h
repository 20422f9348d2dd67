#pragma once

#include <functional>
#include <string>

#include "tests/battles/Findings.h"
#include "tests/client/RunningClient.h"

namespace Game::DeterministicBattle::Scripted {

/// Battles of the computer, at its best, against somebody who plays at random. They run in the real client,
/// so only one thread may play them, but without views. Any card and tower may take part. The same seed gives
/// the same battle, whatever was played before.
class ComputerBattles final : public KT::RunningClient {
 public:
  /// From this one on, seeds mean battles against the computer.
  static constexpr int kFirstSeed = 1'000'000;

  ComputerBattles();

  /// Reports what a player would not understand about the computer's play.
  void Watch(int seed, Scripted::Findings& findings);
  /// What stands on the board after so many steps, with the events of the last ones.
  std::string Describe(int seed, int steps);

 private:
  void TestBody() override {}

  /// Loads the scene of a new battle, and sets that battle up.
  void Enter(int seed);
  /// `look` gets the number of each step that has been played.
  void Play(int seed, Scripted::Findings& findings, const std::function<void(int step)>& look);
};

}  // namespace Game::DeterministicBattle::Scripted
