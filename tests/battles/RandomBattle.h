#pragma once

#include <random>

#include "tests/battles/ScriptedBattle.h"

namespace Game::DeterministicBattle::Scripted {

/// Two minutes between two sides that play at random moments and places, with any cards and towers that the
/// data has. In every second battle the decks consist of few different cards, which meet again and again. The
/// castles last, so that much happens. The same seed gives the same battle.
class RandomBattle {
 public:
  RandomBattle(const GameData& data, int seed, View::IDeterministicBattleViewCreator* views = nullptr);

  /// Does nothing once the battle is over.
  void Step();
  MapController& GetMap() { return _map; }
  /// What takes part.
  const std::array<Side, 2>& GetSides() const { return _sides; }

 private:
  /// Below `end`.
  int Draw(int end) { return static_cast<int>(_random() % static_cast<unsigned>(end)); }
  Side DrawSide(const GameData& data, int differentCards);
  void BuildTower(const TeamController& team);
  void PlayCard(const TeamController& team);
  void AimSpell(Test::DropInfo& spell);

  std::mt19937 _random;
  std::array<Side, 2> _sides;
  MapController _map;
  std::array<int, 2> _lastCards{};
};

}  // namespace Game::DeterministicBattle::Scripted
