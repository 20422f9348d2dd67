#include "game/hud/HUDBuildMapViewPresenter.h"

#include "framework/services/support/IHelpshift.h"
#include "game/hud/HudServices.h"
#include "game/player/UserData.h"
#include "game/services/ServiceLocator.h"
#include "game/utils/texts/Localize.h"

namespace KT::BuildMap::UI::HUD::Presenters {
namespace {

void ShowIfActive(BaseViewPresenter& button) {
  if (button.GetObject()->IsActive()) {
    button.Show();
  } else {
    button.Hide();
  }
}

ENGINE_REGISTER([] {
  Engine::Register<HUDBuildMapViewPresenter>("KT.BuildMap.UI.HUD.Presenters.HUDBuildMapViewPresenter");
});

}  // namespace

void HUDBuildMapViewPresenter::SetIsVisitingOtherPlayers(bool isVisiting) {
  _isVisitingOtherPlayers = isVisiting;
  ApplyButtonStates();
}

void HUDBuildMapViewPresenter::SetIsLeaderboardsButtonActive(bool isActive) {
  _isLeaderboardsButtonActive = isActive && ServiceLocator::GetUserData()->IsMainTutorialCompleted();
  ApplyButtonStates();
  if (IsShown()) ShowIfActive(*_leaderboardsBtn);
}

void HUDBuildMapViewPresenter::ApplyButtonStates() {
  _inboxBtn->GetObject()->SetIsActive(!_isVisitingOtherPlayers);
  _optionsBtn->GetObject()->SetIsActive(!_isVisitingOtherPlayers);
  _leaderboardsBtn->GetObject()->SetIsActive(_isLeaderboardsButtonActive);
  _grid->Reposition();
}

void HUDBuildMapViewPresenter::Show(Callback<void()> endAnimationCallback) {
  BaseViewPresenter::Show(std::move(endAnimationCallback));
  ShowIfActive(*_inboxBtn);
  ShowIfActive(*_leaderboardsBtn);
  if (_chatPresenter && ServiceLocator::GetUserData()->IsBattleTrainingFinished()) _chatPresenter->Show();
  ShowOptionsButton();
  _grid->Reposition();
}

void HUDBuildMapViewPresenter::ShowOptionsButton() {
  const bool isActive = _optionsBtn->GetObject()->IsActive();
  if (isActive && _optionsBtn->IsShown()) return;
  ShowIfActive(*_optionsBtn);
  const Service<IHudAchievements> achievements;
  _optionsBtn->SetNumber(isActive && achievements ? achievements->GetTotalPendentClaims() : 0);
  UpdateCSBadge(isActive);
}

void HUDBuildMapViewPresenter::Hide(Callback<void()> endAnimationCallback) {
  BaseViewPresenter::Hide(std::move(endAnimationCallback));
  for (const auto& button : {_inboxBtn, _leaderboardsBtn, _optionsBtn}) {
    if (button->GetObject()->IsActive()) button->Hide();
  }
  if (_chatPresenter) _chatPresenter->Hide();
}

void HUDBuildMapViewPresenter::UpdateCSBadge(bool show) {
  const auto support = ServiceLocator::GetHelpshift();
  const bool hasAnswers = show && support && support->GetPendingNotificationsCount() > 0;
  _csBadge->SetIsActive(hasAnswers);
  if (!show) _csTooltip->Hide();
  if (!hasAnswers || std::exchange(ServiceLocator::GetUserData()->CSTooltipShown, true)) return;
  _csTooltip->SetText(Localize("NEW_CS_MESSAGE"));
  _csTooltip->Show();
}

void HUDBuildMapViewPresenter::ShowNews(int count) {
  if (count < 1) return _inboxTooltip->Hide();
  _inboxTooltip->SetText(count == 1 ? Localize("HUD_INBOX_NEWMESSAGE_KEY")
                                    : Localize("HUD_INBOX_NEWMESSAGES_KEY", count));
  if (ServiceLocator::GetUserData()->IsMainTutorialCompleted()) _inboxTooltip->Show();
}

}  // namespace KT::BuildMap::UI::HUD::Presenters
