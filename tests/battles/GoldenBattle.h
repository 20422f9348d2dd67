#pragma once

#include <filesystem>

#include "tests/battles/ScriptedBattle.h"

namespace Game::DeterministicBattle::Scripted {

/// A scripted battle and how it went when it was recorded. The two stand in a text file in `golden/`, beside
/// the configuration that all golden battles are played with: a copy that no change of a card touches.
///
/// The record has one character for each step. It stands for everything that has happened so far in one part
/// of the battle: four lanes, two sides and the projectiles take turns.
struct GoldenBattle {
  std::string Name;
  std::array<Side, 2> Sides;
  std::string Record;

  static std::filesystem::path GetFolder();
  static std::filesystem::path GetConfigurationPath();
  /// By name.
  static std::vector<GoldenBattle> ReadAll();
  void Write() const;

  /// The record of the battle as it goes now. It ends early, soon after the first step that differs from the
  /// one that is known.
  std::string Play(const GameData& data) const;
  /// Says where that one leaves the known record, and in which part of the battle; empty when it doesn't.
  std::string Compare(const std::string& played) const;
  std::string Describe(const GameData& data, int steps) const;
};

}  // namespace Game::DeterministicBattle::Scripted
