#pragma once

#include <array>
#include <optional>
#include <string>

#include "framework/events/EventDispatcher.h"
#include "game/battle/net/BaseBattleSimulator.h"
#include "server/tables/Tables.h"

namespace Server {

/// Of team 0 and team 1.
template <class T>
using ByTeam = std::array<T, 2>;

/// The backend's own simulation of a battle, by which it knows who won. Whoever drives its lockstep client
/// brings the turns.
class Referee final : private Game::DeterministicBattle::Battle::ISimulatorHost,
                      public Game::DeterministicBattle::Battle::BaseBattleSimulator {
 public:
  /// The fighters as `Battles::DescribeFighter` gives them; team 0 is the one with the larger id. The turns
  /// of a battle that is played again come in the form in which replays are stored.
  Referee(const GameData& game, const std::string& matchId, const ByTeam<Dic>& fighters,
          std::string_view turns = {});

  /// With the turns that it was given.
  void PlayToEnd() { PlayBattle({}); }
  /// For tests. Strikes the castle down to so much health.
  void StrikeCastle(std::size_t team, int health);

  Quarrow::Lockstep::LockstepClient& GetClient() const { return *_client; }
  bool HasEnded() const;
  ByTeam<int> GetFlags() const;
  /// How long the battle has taken, when each flag fell and what is left of the castles.
  Dic DescribeCourse() const;

  struct Order {
    std::size_t Team = 0;
    int Cost = 0;
    /// Of a tower.
    std::optional<std::size_t> Slot{};
  };
  /// Who gives such a command, and the mana that it costs. No value for one that isn't of a battle. Throws
  /// for a tower that the side hasn't brought, and for cards that no client plays so.
  std::optional<Order> Describe(const Quarrow::Lockstep::ILockstepCommand* command) const;
  int GetMana(std::size_t team) const;
  bool HasTower(std::size_t team, std::size_t slot) const;
  /// How many more towers the side may build now.
  int CountFreePlatforms(std::size_t team) const;

 private:
  Game::DeterministicBattle::BattleContext GetBattleContext() override { return {.GameData = &_game}; }
  Quarrow::ScriptEvents::IEventDispatcher& GetEventDispatcher() override { return _nobodyListens; }

  const GameData& _game;
  ByTeam<std::string> _fighterIds;
  /// In seconds, for each flag that the side has taken.
  ByTeam<std::vector<int>> _flagTimes;
  Quarrow::ScriptEvents::EventDispatcher _nobodyListens;
};

}  // namespace Server
