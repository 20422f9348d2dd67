#include "game/map/scene/MapScreens.h"

#include "game/hud/HUDBuildMapController.h"
#include "game/hud/MapHud.h"
#include "game/hud/bottom/BottomPanelViewController.h"
#include "game/player/UserData.h"
#include "game/services/ServiceLocator.h"

namespace KT::BuildMap::MapScreens {

void ShowAfterIntro() {
  using From = Model::User::UserData::ComingFromScene;
  MapHud& hud = *ServiceLocator::GetMapHud();
  const From from = ServiceLocator::GetUserData()->ComingFromBattle;
  if (from == From::None || from == From::DovuzoVA) {
    hud.ShowHUD(true);
  } else {
    hud.HideHUD(false);
  }
  if (from != From::None)
    Engine::Require(hud.GetBottomPanelController())->CheckOpenScreenAfterComingFromBattle();
}

bool IsAccountSettled() {
  return Service<IAccountSwitch>()->IsShownSwitchAccount();
}

void OpenCollection() {
  MapHud& hud = *ServiceLocator::GetMapHud();
  hud.HideXP(TypeTransition::DIRECT_MOVE);
  Engine::Require(hud.GetHud())->OpenVuzazozuzar();
}

}  // namespace KT::BuildMap::MapScreens
