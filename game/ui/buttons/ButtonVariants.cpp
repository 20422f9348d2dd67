#include "game/ui/buttons/CountDownButtonViewPresenter.h"
#include "game/ui/buttons/MissionButtonViewPresenter.h"
#include "game/ui/buttons/QWUIButton.h"
#include "game/ui/buttons/SlidingButtonViewPresenter.h"
#include "game/ui/buttons/Tabs.h"
#include "game/ui/helpers/Extensions.h"
#include "game/utils/texts/Localize.h"

namespace KT::BuildMap::UI::Common::Presenters {
namespace {

ENGINE_REGISTER([] {
  const std::string space = "KT.BuildMap.UI.Common.Presenters.";
  Engine::Register<SlidingButtonViewPresenter>(space + "SlidingButtonViewPresenter");
  Engine::Register<SlidingButtonWithBadgesViewPresenter>(space + "SlidingButtonWithBadgesViewPresenter");
  Engine::Register<CountDownButtonViewPresenter>(space + "CountDownButtonViewPresenter");
  Engine::Register<MissionButtonViewPresenter>(space + "MissionButtonViewPresenter");
  Engine::Register<TwoStylesButton>("KT.Common.GUI.TwoStylesButton");
  Engine::Register<QWUIButton>("KT.QWUIButton");
  Engine::Register<TabBadgePresenter>("KT.TabBadgePresenter");
});

}  // namespace

// ---- sliding ----

void SlidingButtonViewPresenter::Show(Callback<void()> endAnimationCallback) {
  SetViewState(EViewState::Hidden);
  StopRoutines();
  ButtonViewPresenter::Show(std::move(endAnimationCallback));
}

void SlidingButtonViewPresenter::Hide(Callback<void()> endAnimationCallback) {
  SetViewState(EViewState::Shown);
  StopRoutines();
  ButtonViewPresenter::Hide(std::move(endAnimationCallback));
}

const Vector3& SlidingButtonViewPresenter::GetShownPosition() {
  if (!_shownPosition) _shownPosition = GetTransform().GetLocalPosition();
  return *_shownPosition;
}

void SlidingButtonViewPresenter::ClearCurrentGoTransition() {
  if (const Tween::Handle slide = std::exchange(_currentGoTransition, nullptr)) slide->Stop();
}

float SlidingButtonViewPresenter::PlayShowTransition() {
  return Slide(GetShownPosition(), _transitionTime, _showDelay, Engine::Ease::OutBack);
}

float SlidingButtonViewPresenter::PlayHideTransition() {
  return Slide(GetShownPosition() + _hiddenOffset, _transitionTime / 2, 0, Engine::Ease::InQuad);
}

float SlidingButtonViewPresenter::Slide(const Vector3& to, float secondsForAll, float delay,
                                        Engine::Ease ease) {
  ClearCurrentGoTransition();
  SetAlpha(1);
  const float whole = _hiddenOffset.GetLength();
  const float share = whole > 0 ? (to - GetTransform().GetLocalPosition()).GetLength() / whole : 0;
  const float seconds = secondsForAll * share + 0.01f;
  _currentGoTransition = Tween::MoveLocal(*GetObject(), to, {seconds, delay, ease});
  return seconds;
}

void SlidingButtonWithBadgesViewPresenter::SetBadgeCount(int number) {
  _badgeSprite->SetIsEnabled(number > 0);
  _badgeLabel->SetIsEnabled(number > 0);
  _badgeLabel->SetText(std::to_string(number));
}

// ---- with a countdown ----

void CountDownButtonViewPresenter::AwakeEngineMsg() {
  ButtonViewPresenter::AwakeEngineMsg();
  ToggleAvailability(false);
}

void CountDownButtonViewPresenter::ToggleAvailability(bool toggle) {
  if (_tweensArray.empty() || _tweensArray.front()->IsEnabled() == toggle) return;
  for (const Ref<Engine::TweenPlayer>& tween : _tweensArray) {
    tween->SetIsEnabled(toggle);
    if (!toggle) tween->ResetToBeginning();
  }
}

void CountDownButtonViewPresenter::Show(Callback<void()> endAnimationCallback) {
  ButtonViewPresenter::Show();
  _countDownLabel->Show(std::move(endAnimationCallback));
}

void CountDownButtonViewPresenter::Hide(Callback<void()> endAnimationCallback) {
  _countDownLabel->Hide();
  ButtonViewPresenter::Hide(std::move(endAnimationCallback));
}

// ---- of the missions ----

void MissionButtonViewPresenter::ShowMissionsCompleted(bool completed) {
  _completedView->SetIsActive(completed);
  if (completed) _tooltip->Show();
  _tooltip->SetText(Localize("HUD_MISSION_TOOLTIP_KEY"));
}

void MissionButtonViewPresenter::HideInactivityPromptAniamtion() {
  _inactivityAnimation->Stop();
  _inactivityAnimation->SetShare(0);
  _inactivityAnimation->Show();
}

}  // namespace KT::BuildMap::UI::Common::Presenters

namespace KT {

Routine QWUIButton::ClickDelayed() {
  float seconds = 0;
  for (const auto* tween : GetObject()->FindAllBelow<Engine::TweenScale>())
    seconds += 2 * tween->GetDuration();
  if (seconds > 0) co_yield Seconds{seconds};
  Click();
}

// ---- tabs ----

void TwoStylesButton::SetIsSelected(bool isSelected) {
  _selected = isSelected;
  ApplySelectedStyle();
}

void TwoStylesButton::ApplySelectedStyle() {
  _buttonSprite->SetSprite(_selected ? _selectedSpriteName : _unselectedSpriteName);
  _buttonText->SetColor(_selected ? _selectedFontColor : _unselectedFontColor);
}

void TabBadgePresenter::Init(std::string id, const std::string& tabKey, int badgeCount) {
  _id = std::move(id);
  _tabLbl->SetText(Localize(tabKey));
  SetBadgeCount(badgeCount);
  SetSelect(false);
}

void TabBadgePresenter::SetBadgeCount(int count) {
  _badgeLbl->SetText(std::to_string(count));
  _badgeGO->SetIsActive(count > 0);
}

void TabBadgePresenter::SetSelect(bool isSelected) {
  SetActiveIfThere(_highlightGO, isSelected);
  SetActiveIfThere(_unSelectedGO, false);
  GetTabBtn()->SetNormalColor(isSelected ? _selectedColor : _unselectedColor);
  GetTabBtn()->UpdateColor(true);
}

}  // namespace KT
