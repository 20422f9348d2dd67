#pragma once

#include "game/battle/driver/Forward.h"

namespace KT {

/// Shows the time that is left, and announces the last minute, the last seconds and overtime. The simulation
/// keeps the time and decides when the battle is over.
class BattleClock {
 public:
  void UpdateTimer(MapController& map, IBattleHUD& hud, bool isPaused);

 private:
  void CountReconnectionDown();
  /// At most one notice in a frame.
  void Announce(IBattleHUD& hud, int timer);
  void SuddenDeath(IBattleHUD& hud);

  /// A player who has just returned is spared the count-down for so many seconds.
  static constexpr float kReconnectionHasHappenedTime = 2;

  bool _hasShownFullTime = false;
  bool _isSuddenDeath = false;
  bool _hasShownDoubleMana = false;
  bool _hasShownSecondsLeft = false;
  bool _hasShownCountDown = false;
  float _reconnectionHasHappenedTime = kReconnectionHasHappenedTime;
};

}  // namespace KT
