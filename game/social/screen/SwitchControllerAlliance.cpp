/*
 * Turns a press on a tab button into the Pressed event, unless the lock or an unfinished tutorial
 * stops it, and sets how the buttons look. It only marks a tab as selected; opening the tab is
 * left to whoever listens to Pressed.
 */
#include "game/social/screen/SwitchControllerAlliance.h"

#include "game/player/UserData.h"
#include "game/services/Notify.h"
#include "game/services/ServiceLocator.h"
#include "game/services/audio/AudioManager.h"
#include "game/social/service/SocialService.h"
#include "game/ui/root/GUIController.h"
#include "game/utils/texts/Localize.h"

namespace KT::BuildMap::UI::Alliance::Presenters {
namespace {

ENGINE_REGISTER([] {
  Engine::Register<SwitchControllerAlliance>("KT.BuildMap.UI.Alliance.SwitchControllerAlliance");
});

/// Where an alliance is missing, a press brings only a notice.
bool CanOpen(ScreenAlliance tab) {
  const auto& social = *ServiceLocator::GetSocialService();
  // Being a member isn't enough here, the alliance's data must have arrived too.
  if (tab == ScreenAlliance::ALLIANCE_INFO) return social.HaveAllianceLoaded();
  // Without an alliance GIFTS, CREATE_ALLIANCE and SEARCH_ALLIANCE still open.
  return social.HaveAlliance() || (tab != ScreenAlliance::MEMBERS && tab != ScreenAlliance::TOURNAMENT);
}

}  // namespace

void SwitchControllerAlliance::Press(ScreenAlliance tab) {
  if (_lockButtons && tab != ScreenAlliance::ALLIANCE_INFO)
    return Notify(Localize("ALLIANCE_LOADING_JOIN_KEY"));
  if (!ServiceLocator::GetUserData()->IsAllianceTutorialCompleted()) return;
  // If the tab can't open, the mark stays where it was, but Pressed is raised all the same so that
  // its listener can react.
  if (CanOpen(tab)) EnableButton(tab);
  RaiseButtonSound("HUDTopLeft");
  Pressed(tab);
}

void SwitchControllerAlliance::EnableButton(ScreenAlliance tab) {
  // The logic is reversed: the chosen tab's object goes off and the others go on.
  for (std::size_t i = 0; i < _disabledButtons.size(); i++)
    _disabledButtons[i]->SetIsActive(i != static_cast<std::size_t>(tab));
}

void SwitchControllerAlliance::ShowButtons(bool hasAlliance) {
  _allianceInfo->SetIsActive(hasAlliance);
  _createAlliance->SetIsActive(!hasAlliance);
  _allianceTournament->SetIsActive(ServiceLocator::GetSeasonWatcher() != nullptr);
  for (const auto& button : {_allianceMember, _allianceTournament})
    ServiceLocator::GetGUIController()->ChangeAtlas(*button, !hasAlliance);
  // Comes last, since the lines above change which buttons take up room.
  _gridAlliance->Reposition();
}

void SwitchControllerAlliance::SetGiftsNumber(int number) {
  _giftsBadge->SetIsActive(number > 0);
  _giftsNumber->SetText(std::to_string(number));
}

void SwitchControllerAlliance::ShowBackButton(bool isMemory) const {
  _buttonBackMemory->SetIsActive(isMemory);
  _buttonBackDefault->SetIsActive(!isMemory);
}

}  // namespace KT::BuildMap::UI::Alliance::Presenters
