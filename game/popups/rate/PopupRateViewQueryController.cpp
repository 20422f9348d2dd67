#include "game/popups/rate/PopupRateViewQueryController.h"

#include "game/hud/HudServices.h"
#include "game/model/GameData.h"
#include "game/model/GlobalsModel.h"
#include "game/player/UserData.h"
#include "game/popups/rate/RatePopupViews.h"
#include "game/services/ServiceLocator.h"
#include "game/services/prompts/KTAppRater.h"
#include "game/services/utilities/CustomerSupport.h"

namespace KT::Common::UI::Popups::Controllers {
namespace {

constexpr char kGlobalVictoriesFirstTime[] = "VictoriesToRatePopupFirstTime";
constexpr char kGlobalVictoriesNextTimes[] = "VictoriesToRatePopupNextTime";
constexpr int kUsualVictories = 4;
constexpr char kReviewPage[] = "market://details?id=es.quarrow.vantor";

}  // namespace

PopupRateViewQueryController::PopupRateViewQueryController()
    : RatePopupController("PopupRateViewRate"),
      _victoriesUntilPromptNoRateFirstTime(
          _gameData->GetGlobals().GetInt(kGlobalVictoriesFirstTime, kUsualVictories)),
      _victoriesUntilPromptNoRateNextTimes(
          _gameData->GetGlobals().GetInt(kGlobalVictoriesNextTimes, kUsualVictories)) {}

void PopupRateViewQueryController::RegisterAtRater() {
  const auto rater = ServiceLocator::GetAppRater();
  rater->SetGUI(std::static_pointer_cast<PopupRateViewQueryController>(shared_from_this()));
  rater->StoreUrl = _gameData->GetGlobals().GetString("androidReviewUrl", kReviewPage);
  rater->GetUserLevel = {this, [] { return ServiceLocator::GetUserData()->GetLevel(); }};
  rater->ConditionsAreSuccessfulShowRate = {this,
                                            &PopupRateViewQueryController::AreConditionSuccessFulToShowRate};
}

// ---- when to ask ----

void PopupRateViewQueryController::TryToShowViewAutomatically() {
  ServiceLocator::GetAppRater()->IncrementUsesCounts(true);
}

bool PopupRateViewQueryController::AreConditionSuccessFulToShowRate() const {
  const auto player = ServiceLocator::GetUserData();
  const Service<HUD::IHudTutorials> tutorials;
  const int needed = player->RateAppCounter == 0 ? _victoriesUntilPromptNoRateFirstTime
                                                 : _victoriesUntilPromptNoRateNextTimes;
  return player->GetVictoriesAfterRatePopup() >= needed && player->HasLastBattleBeenWon() &&
         !(tutorials && tutorials->IsAllianceTutorialEnabled());
}

bool PopupRateViewQueryController::Show(bool /*showLaterButton*/) {
  if (IsShown()) return false;
  ServiceLocator::GetUserData()->SetVictoriesAfterRatePopup(0);
  ShowView();
  return true;
}

void PopupRateViewQueryController::ShowViewManually() {
  _isManuallyOpened = true;
  ShowView();
}

// ---- asking ----

void PopupRateViewQueryController::ShowView() {
  if (IsShown()) return;
  const bool hasSupport = CustomerSupport::IsAvailable();
  ShowOverMap({this, hasSupport ? &PopupRateViewQueryController::ContactSupport
                                : &PopupRateViewQueryController::Close});
  ServiceLocator::GetUserData()->RateAppCounter++;
  auto& view = GetPresenter<PopupRateViewQueryPresenter>();
  view.SetEventsButtons(hasSupport);
  view.RateButtonClicked.Add({this, &PopupRateViewQueryController::OnRateButtonClicked});
  view.CustomButtonClicked.Add({this, &PopupRateViewQueryController::ContactSupport});
  view.CloseButtonClicked.Add({this, &PopupRateViewQueryController::Close});
  if (_isManuallyOpened) OnRateButtonClicked();
  _isManuallyOpened = false;
}

void PopupRateViewQueryController::OnRateButtonClicked() {
  RateUs();
  HideView();
}

}  // namespace KT::Common::UI::Popups::Controllers
