#include "game/boot/HudScreenMaker.h"

#include "engine/scene/World.h"
#include "game/cards/CardScreens.h"
#include "game/goals/achievements/PopupAchievementsViewController.h"
#include "game/goals/inbox/PopupInboxViewController.h"
#include "game/goals/leaderboards/PopupLeaderboardsViewController.h"
#include "game/goals/replays/PopupDovuzoVAViewController.h"
#include "game/hud/HUDBuildMapController.h"
#include "game/leagues/screen/LeagueNRewardsViewController.h"
#include "game/model/GameData.h"
#include "game/player/UserData.h"
#include "game/player/city/City.h"
#include "game/player/inbox/InboxItemCollection.h"
#include "game/popups/levels/LevelPopups.h"
#include "game/popups/options/PopupOptionsViewController.h"
#include "game/popups/rate/PopupRateViewQueryController.h"
#include "game/rewards/bar/BattleChestViewController.h"
#include "game/services/ServiceLocator.h"
#include "game/shop/CreateBuildingPanel.h"
#include "game/social/chat/KTChatController.h"
#include "game/social/screen/AllianceViewController.h"
#include "game/tutorials/missions/PopupStarterMissionsViewController.h"
#include "game/ui/views/Views.h"

namespace KT::BuildMap::UI::HUD {
namespace {

std::shared_ptr<PopupInboxViewController> MakeInbox(HUDBuildMapController& hud) {
  auto inbox = Make<PopupInboxViewController>(ServiceLocator::GetUserData()->GetCity().GetInboxItems(),
                                              ServiceLocator::GetGameData()->GetInboxCategories());
  inbox->ResourceTryClaim.Add({&hud, [&hud](auto& claim) {
                                 claim.WasNotClaimed =
                                     !hud.TryClaimResource(*claim.Item, *claim.ButtonPresenter.GetObject());
                               }});
  inbox->ItemClaimed.Add({&hud, [&hud](const auto&) { hud.RefreshLeftButtonsBadgeNumber(); }});
  return inbox;
}

}  // namespace

HudScreens HudScreenMaker::MakeHudScreens(HUDBuildMapController& hud) {
  HudScreens screens;
  screens.StarterMissions = Make<PopupStarterMissionsViewController>();
  screens.Cards = MakeCardScreens();
  screens.Alliance = Make<AllianceViewController>();
  screens.Leaderboards = Make<PopupLeaderboardsViewController>();
  screens.DovuzoVA = Make<PopupDovuzoVAViewController>();
  screens.Inbox = MakeInbox(hud);

  const auto rating = Make<PopupRateViewQueryController>();
  rating->RegisterAtRater();
  screens.TryToAskForRating = {rating.get(), &PopupRateViewQueryController::TryToShowViewAutomatically};
  screens.Options = Make<PopupOptionsViewController>(Make<PopupAchievementsViewController>(), rating);
  screens.Chat = Make<KTChatController>(*Engine::Require(Engine::Find<KTChatPresenter>()),
                                        *Engine::Require(Engine::Find<KTChatLastMessagePresenter>()));

  // The largest templates are read while the loading screen still stands, so that their screens open at once.
  for (const char* path :
       {"BuildMap/GUI/Alliance/KTAllianceView", "BuildMap/GUI/Leagues/LeagueNRewardsView",
        "BuildMap/GUI/DragonCard/KTUnitCardView", "BuildMap/GUI/DragonCard/KTDefenseCardView",
        "BuildMap/GUI/PopupInboxView", "Common/Popups/PopupLeaderboardsView",
        "Common/Popups/PopupLeaguesView", "Prefabs/BuildingScenes/ZovideVovedurir"})
    Views::LoadTemplate(path);
  return screens;
}

BottomScreens HudScreenMaker::MakeBottomScreens() {
  const auto chestBar = Make<BattleChestViewController>();
  chestBar->ShowView();
  // The bottom panel shows it again after the map's intro.
  chestBar->HideUpdatedWithoutTransition();
  return {.ChestBar = chestBar,
          .Leagues = Make<LeagueNRewardsViewController>(chestBar),
          .AllianceLevelUp = Make<PopupUgradeAllianceController>()};
}

Component& HudScreenMaker::AddShop(SceneObject& host) {
  return *host.Add<CreateBuildingPanel>();
}

}  // namespace KT::BuildMap::UI::HUD
