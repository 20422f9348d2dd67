#pragma once

#include "game/battle/driver/BattleController.h"
#include "game/battle/driver/IBattleHUD.h"
#include "game/events/BattleEvents.h"
#include "game/leagues/matchmaking/LeagueUtils.h"
#include "game/player/UserData.h"
#include "game/services/ServiceLocator.h"
#include "tests/client/RunningClient.h"

namespace KT {

/// A battle against the computer in its scene. The computer plays no cards unless a test activates it.
class RunningBattle : public RunningClient {
 protected:
  enum class Kind : int { League, TrainingCamp };

  /// From the home map until the hand has been dealt.
  void Fight(Kind kind = Kind::League) {
    See("ZIZButton", 60);
    const auto& dealt = Record<Events::BattleHUDIShown>();
    kind == Kind::League ? LeagueUtils::OfflineMatchMaking() : LeagueUtils::TrainingCampMatchmaking();
    PlayUntil([] { return BattleController::GetHUD() != nullptr; }, 30);
    GetBattle().SetActiveAI(false);
    PlayUntil([&] { return !dealt.empty(); });
    Play(1.2);
  }

  static BattleController& GetBattle() { return *ServiceLocator::GetBattleController(); }
  static IBattleHUD& GetHUD() { return *Engine::Require(BattleController::GetHUD()); }
  static Model::User::UserData& GetPlayer() { return *ServiceLocator::GetUserData(); }
};

}  // namespace KT
