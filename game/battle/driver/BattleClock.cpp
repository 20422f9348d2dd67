#include "game/battle/driver/BattleClock.h"

#include "engine/scene/World.h"
#include "game/battle/driver/IBattleHUD.h"
#include "game/battle/sim/MapController.h"
#include "game/creatures/stage/DeterministicBattleViewsManager.h"

namespace KT {
namespace {

namespace ViewsManager = BattleViews::DeterministicBattleViewsManager;

// Milliseconds before the end.
constexpr int kSecondsLeftTime = 30000;
constexpr int kCountDownTime = 10000;

}  // namespace

void BattleClock::UpdateTimer(MapController& map, IBattleHUD& hud, bool isPaused) {
  CountReconnectionDown();
  if (!std::exchange(_hasShownFullTime, true)) return hud.UpdateTimeLeft(map.GetBattleDuration());
  if (isPaused) return;
  const int timer = map.GetBattleDuration() - map.GetElapsedTime() + (_isSuddenDeath ? map.GetOvertime() : 0);
  hud.UpdateTimeLeft(timer);
  Announce(hud, timer);
}

void BattleClock::CountReconnectionDown() {
  if (!ViewsManager::HasReconnectionHappened()) return;
  _reconnectionHasHappenedTime -= Engine::World::Get().GetTime().GetDelta();
  if (_reconnectionHasHappenedTime > 0) return;
  _reconnectionHasHappenedTime = kReconnectionHasHappenedTime;
  ViewsManager::SetReconnectionHasHappened(false);
}

void BattleClock::Announce(IBattleHUD& hud, int timer) {
  if (timer <= kCountDownTime && !_hasShownCountDown) {
    _hasShownCountDown = true;
    if (!ViewsManager::HasReconnectionHappened()) hud.ShowCountDown(true);
  } else if (timer <= MapController::kDoubleManaTime && !_hasShownDoubleMana) {
    _hasShownDoubleMana = true;
    hud.ShowDoubleManaInfo();
  } else if (timer > kSecondsLeftTime || _isSuddenDeath) {
    return;
  } else if (!_hasShownSecondsLeft) {
    _hasShownSecondsLeft = true;
    hud.ShowSecondsLeftInfo();
  } else if (timer < 0) {
    SuddenDeath(hud);
  }
}

void BattleClock::SuddenDeath(IBattleHUD& hud) {
  _isSuddenDeath = true;
  _hasShownCountDown = false;
  hud.ShowCountDown(false);
  hud.ShowSuddenDeathInfo();
}

}  // namespace KT
