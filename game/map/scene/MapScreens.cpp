#include "game/map/scene/MapScreens.h"

#include "game/player/UserData.h"
#include "game/services/ServiceLocator.h"
#include "game/social/accounts/SocialManager.h"
#include "game/ui/common/root/GUIController.h"
#include "game/ui/hud/HUDBuildMapController.h"
#include "game/ui/hud/bottom/BottomPanelViewController.h"

namespace KT::BuildMap::MapScreens {

void ShowAfterIntro() {
  using From = Model::User::UserData::ComingFromScene;
  GUIController& gui = *ServiceLocator::GetGUIController();
  const From from = ServiceLocator::GetUserData()->ComingFromBattle;
  if (from == From::None || from == From::DovuzoVA) {
    gui.ShowHUD(true);
  } else {
    gui.HideHUD(false);
  }
  if (from != From::None)
    Engine::Require(gui.GetBottomPanelController())->CheckOpenScreenAfterComingFromBattle();
}

bool IsAccountSettled() {
  return ServiceLocator::GetSocialManager()->IsShownSwitchAccount();
}

void OpenCollection() {
  GUIController& gui = *ServiceLocator::GetGUIController();
  gui.HideXP(TypeTransition::DIRECT_MOVE);
  Engine::Require(gui.GetHud())->OpenVuzazozuzar();
}

}  // namespace KT::BuildMap::MapScreens
