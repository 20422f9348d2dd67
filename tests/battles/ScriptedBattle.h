#pragma once

#include <array>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "game/battle/sim/MapController.h"
#include "game/model/battle/Actions.h"

namespace Game::DeterministicBattle::Scripted {

using Controller::MapController;
using Controller::TeamController;
using KT::Model::Game::GameData;

constexpr int kStep = 33;
/// Of every card and tower in scripted battles.
constexpr int kLevel = 3;

/// Cards and towers by their types.
struct Side {
  std::vector<std::string> Cards;
  std::vector<std::string> Towers;
};

/// What both sides have alike.
struct Pace {
  /// Of cards and towers.
  int Level = 0;
  int CastleHealth = 0;
  int MillisToMana = 0;
};

/// Throws when the data lacks a card.
void SetUpSides(MapController& map, const std::array<Side, 2>& sides, const Pace& pace);

/// How a card of the hand is played now, but for its place. A mirror shows `lastCard`, the last one that its
/// side has played. Nothing when it has none to show, or the mana doesn't suffice.
std::optional<Test::DropInfo> TakeCard(const TeamController& team, const Info::Card& card, int lastCard);
void Play(MapController& map, const Test::DropInfo& card);

/// A minute and a half between two sides that play by rule: whenever the mana suffices, each plays the next
/// card of its hand, over all lanes in turn, and throws its spells at the first dragon that it finds. Mana
/// flows fast, so that a deck of eight is played twice or more.
class ScriptedBattle {
 public:
  /// Throws when the data lacks a card.
  ScriptedBattle(const GameData& data, const std::array<Side, 2>& sides,
                 View::IDeterministicBattleViewCreator* views = nullptr);

  /// Does nothing once the battle is over.
  void Step();
  MapController& GetMap() { return _map; }

 private:
  void PlayCard(TeamController& team);
  void AimSpell(Test::DropInfo& spell, int turn) const;

  struct Player {
    int Turn = 0;
    int LastCard = 0;
  };

  MapController _map;
  std::array<Player, 2> _players;
  int _steps = 0;
};

/// Everything on the board of a new battle after so many steps, as text, with the events of the last ones.
template <class Battle>
std::string Describe(Battle& battle, int steps) {
  for (int i = 0; i < steps; ++i) {
    // Asking for the text clears the events.
    if (i == steps - 7) battle.GetMap().ToString();
    battle.Step();
  }
  return battle.GetMap().ToString();
}

}  // namespace Game::DeterministicBattle::Scripted
