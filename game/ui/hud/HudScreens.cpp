#include "game/ui/hud/HudScreens.h"

#include "game/goals/leaderboards/PopupLeaderboardsViewController.h"
#include "game/goals/replays/PopupDovuzoVAViewController.h"
#include "game/leagues/screen/LeagueNRewardsViewController.h"
#include "game/rewards/bar/BattleChestViewController.h"
#include "game/social/screen/AllianceViewController.h"
#include "game/tutorials/missions/PopupStarterMissionsViewController.h"
#include "game/ui/cards/CardScreens.h"
#include "game/ui/popups/levels/LevelPopups.h"

namespace KT::BuildMap::UI::HUD {

HudScreens::HudScreens(HUDBuildMapController& /*hud*/) {
  StarterMissions = Make<PopupStarterMissionsViewController>();
  Cards = MakeCardScreens();
  Alliance = Make<AllianceViewController>();
  Leaderboards = Make<PopupLeaderboardsViewController>();
  DovuzoVA = Make<PopupDovuzoVAViewController>();
}

BottomScreens::BottomScreens() {
  const auto chestBar = Make<BattleChestViewController>();
  chestBar->ShowView();
  ChestBar = chestBar;
  Leagues = Make<LeagueNRewardsViewController>(chestBar);
  AllianceLevelUp = Make<PopupUgradeAllianceController>();
}

}  // namespace KT::BuildMap::UI::HUD
