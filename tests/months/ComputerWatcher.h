#pragma once

#include <map>

#include "game/battle/driver/Forward.h"

namespace Months {

/// Watches how the computer plays one battle: a player wonders when it sits on its mana, or throws a spell at
/// nobody.
class ComputerWatcher {
 public:
  explicit ComputerWatcher(const KT::BattleController& battle) : _battle(battle) {}

  /// After each frame, which was so many seconds long.
  void Look(double seconds);

  /// How often its bar was full for five seconds.
  int GetIdleBars() const { return _idleBars; }
  int GetSpells() const { return static_cast<int>(_spells.size()); }
  /// Nobody whom they could have reached came near them.
  int GetVainSpells() const;

 private:
  const KT::BattleController& _battle;
  double _fullSeconds = 0;
  int _idleBars = 0;
  /// Whether each has had somebody to act on.
  std::map<const ::Game::DeterministicBattle::Controller::BattleSpellController*, bool> _spells;
};

}  // namespace Months
