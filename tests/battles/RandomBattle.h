#pragma once

#include <random>

#include "tests/battles/ScriptedBattle.h"

namespace Game::DeterministicBattle::Scripted {

/// Three minutes between two sides that play at random moments and places, with any cards and towers that the
/// data has. In every second battle the decks consist of few different cards, which meet again and again.
/// Mana flows fast and the castles last, so that much happens, except in ordinary battles. The same seed
/// gives the same battle.
class RandomBattle {
 public:
  /// Seeds that it divides bring ordinary battles, with full decks, the game's own pace and its rules for
  /// towers: their outcomes tell how good the cards are.
  static constexpr int kOrdinary = 4;

  RandomBattle(const GameData& data, int seed, View::IDeterministicBattleViewCreator* views = nullptr);

  /// Does nothing once the battle is over.
  void Step();
  MapController& GetMap() { return _map; }
  /// What takes part.
  const std::array<Side, 2>& GetSides() const { return _sides; }

 private:
  /// Below `end`.
  int Draw(int end) { return static_cast<int>(_random() % static_cast<unsigned>(end)); }
  std::size_t DrawPlace(std::size_t size) { return _random() % size; }
  Side DrawSide(const GameData& data, int differentCards);
  void BuildTower(const TeamController& team);
  void PlayCard(const TeamController& team);
  void AimSpell(Test::DropInfo& spell);

  struct Player {
    /// The place in the hand of the card for which it saves its mana.
    std::size_t Next = 0;
    int LastCard = 0;
  };

  bool _isOrdinary;
  std::mt19937 _random;
  std::array<Side, 2> _sides;
  MapController _map;
  std::array<Player, 2> _players{};
};

}  // namespace Game::DeterministicBattle::Scripted
