/*
 * Shows one achievement and passes on the tap on its claim button. SetData stores the values and
 * arms the button, and SetView writes them to the widgets. A tap disarms the button, hides the row
 * and raises the event, whose listener can supply new data and call DelayedShow.
 */
#include "game/goals/achievements/PopupAchievementsRowViewPresenter.h"

namespace KT::Common::UI::Popups::Presenters {
namespace {

using Row = PopupAchievementsRowViewPresenter;

constexpr float kBarTime = 0.4f;
constexpr float kShowDelay = 0.4f;

ENGINE_REGISTER([] {
  Engine::Register<Row>("KT.Common.UI.Popups.Presenters.PopupAchievementsRowViewPresenter");
});

}  // namespace

void PopupAchievementsRowViewPresenter::SetData(Data data) {
  _data = std::move(data);
  // Removing first keeps a single registration when SetData runs twice without a tap between.
  _buttonClaim->ButtonClicked.Remove({this, &Row::HandleButtomClaimClicked});
  _buttonClaim->ButtonClicked.Add({this, &Row::HandleButtomClaimClicked});
}

void PopupAchievementsRowViewPresenter::SetView() {
  _threeStarsView->ShowWithoutTransition();
  _threeStarsView->SetStars(_data.Stars);
  _titleLabel->SetText(_data.Title);
  _descriptionLabel->SetText(_data.Description);
  const float share =
      _data.ValueMax > 0 ? static_cast<float>(_data.Value) / static_cast<float>(_data.ValueMax) : 1;
  _achievementBar->InitIncreasers(kBarTime, share);
  _achievementBar->SetLabelText(std::to_string(_data.Value) + " / " + std::to_string(_data.ValueMax));
  _gemsLabel->SetText(std::to_string(_data.Gems));
  _gemsRewardLabel->SetText(std::to_string(_data.Gems));
  _rewardWidget->SetAlpha(_data.Claim == EClaimState::OnProgress ? 1 : 0);
  _completedLabel->SetAlpha(_data.Claim == EClaimState::Finished ? 1 : 0);
  if (_data.Claim == EClaimState::Claim) _buttonClaim->ShowWithoutTransition();
}

Routine PopupAchievementsRowViewPresenter::DoDelayedShow() {
  co_yield Seconds{kShowDelay};
  // The data is read after the wait, so the latest SetData counts.
  SetView();
  Show();
}

void PopupAchievementsRowViewPresenter::Hide(Callback<void()> endAnimationCallback) {
  _buttonClaim->Hide();
  _threeStarsView->Hide();
  BaseViewPresenter::Hide(std::move(endAnimationCallback));
}

void PopupAchievementsRowViewPresenter::HandleButtomClaimClicked() {
  // Disarmed before the hide, so a second tap during the animation can't claim again. The next
  // SetData arms it anew.
  _buttonClaim->ButtonClicked.Remove({this, &Row::HandleButtomClaimClicked});
  Hide();
  OnHandleButtonClaimClicked(*_buttonClaim, {_data.AchievementId, _data.AchievementName, _data.Stars});
}

}  // namespace KT::Common::UI::Popups::Presenters
