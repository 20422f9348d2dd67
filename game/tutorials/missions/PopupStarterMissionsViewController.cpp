#include "game/tutorials/missions/PopupStarterMissionsViewController.h"

#include "framework/core/Log.h"
#include "game/hud/MapCover.h"
#include "game/hud/MapHud.h"
#include "game/hud/bottom/BottomPanelViewController.h"
#include "game/model/leagues/LeagueModel.h"
#include "game/player/UserData.h"
#include "game/player/chests/ChestInstance.h"
#include "game/player/progress/MissionsManager.h"
#include "game/rewards/opening/ChestOpening.h"
#include "game/services/ServiceLocator.h"
#include "game/tutorials/missions/PopupStarterMissionsViewPresenter.h"
#include "game/ui/root/GUIController.h"
#include "game/utils/texts/Localize.h"

namespace KT::Common::UI::Popups::Controllers {

PopupStarterMissionsViewController::PopupStarterMissionsViewController()
    : PopupViewController("Common/Popups/PopupStarterMissionsView", Localize("HUD_MISSION_TITLE_KEY")) {}

void PopupStarterMissionsViewController::ShowView() {
  _backAction.Take({this, &PopupStarterMissionsViewController::HideView});
  PopupViewController::ShowView();
  MapCover::RestAsItIs();
}

void PopupStarterMissionsViewController::InitViewData() {
  PopupViewController::InitViewData();
  auto& view = GetPresenter<BuildMap::UI::Missions::Presenters::PopupStarterMissionsViewPresenter>();
  view.Init(*_userData, *ServiceLocator::GetMissionsManager());
  view.GoToBattleButtonClicked.Add({this, &PopupStarterMissionsViewController::OnGoToBattleButtonClicked});
  view.CollectRewardButtonClicked.Add(
      {this, &PopupStarterMissionsViewController::OnCollectRewardButtonClicked});
}

void PopupStarterMissionsViewController::HideView() {
  _backAction.Release();
  PopupViewController::HideView();
  MapCover::WakeUnlessCovered();
}

void PopupStarterMissionsViewController::OnGoToBattleButtonClicked() {
  // No lesson may begin between the two screens. The leagues allow them again as they close.
  MapCover::SetCanShowTutorials(false);
  HideView();
  ServiceLocator::GetMapHud()->GetBottomPanelController()->OpenLeagues();
}

void PopupStarterMissionsViewController::OnCollectRewardButtonClicked() {
  // No lesson may begin before the chest has closed.
  MapCover::SetCanShowTutorials(false);
  HideView();
  MapCover::SetCanShowTutorials(true);
  const auto* model = ServiceLocator::GetMissionsManager()->GetFinalChestRewardModel();
  if (!model) return LOG_E("The starter missions have no chest to give");
  const auto chest = Make<Model::User::Chests::ChestInstance>(
      model, Engine::Require(_userData->GetLastLeagueSeen())->LeagueID);
  _userData->Missions.FinishedStarterMissions = true;
  ChestUtils::KeepUntilOpened(*_userData, chest);
  ChestUtils::OpenMissionChest(chest, ChestUtils::OpenedFrom::BUILDMAP);
}

}  // namespace KT::Common::UI::Popups::Controllers
