#pragma once

#include <deque>
#include <limits>
#include <string>
#include <vector>

#include "game/battle/driver/Forward.h"

namespace Months {

/// Watches how the computer plays one battle: a player wonders when it sits on its mana, or throws a spell at
/// nobody.
class ComputerWatcher {
 public:
  explicit ComputerWatcher(const KT::BattleController& battle) : _battle(battle) {}

  /// After each step of the battle.
  void Look();

  struct Spell {
    std::string Type;
    /// At which it was thrown.
    int Step = 0;
  };

  /// The steps at which its bar had been full for five seconds, although it could have played something.
  const std::vector<int>& GetIdleBars() const { return _idleBars; }
  int GetSpells() const { return static_cast<int>(_spells.size()); }
  /// From a moment before their throw to their end, nobody was there whom they could reach.
  std::vector<Spell> GetVainSpells() const;

 private:
  struct ThrownSpell {
    const ::Game::DeterministicBattle::Controller::BattleSpellController* Controller;
    int Step;
    bool IsOfUse;
  };

  struct Sighting {
    int Step;
    const ::Game::DeterministicBattle::Controller::BattleLaneController* Lane;
    const ::Game::DeterministicBattle::Controller::BattleDragonController* Dragon;
    KT::Fix64 X;
  };

  void LookAtDragons();
  void LookAtSpells();
  bool HasSomebodyToActOn(const ::Game::DeterministicBattle::Controller::BattleSpellController& spell) const;

  const KT::BattleController& _battle;
  int _step = 0;
  /// For so many steps.
  int _full = 0;
  /// The last step at which its bar was full and its hand held nothing but spells.
  int _lastStuck = std::numeric_limits<int>::min();
  std::vector<int> _idleBars;
  std::vector<ThrownSpell> _spells;
  /// The last ones.
  std::deque<Sighting> _sightings;
};

}  // namespace Months
