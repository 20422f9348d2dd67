#include "game/goals/inbox/rows/OldInboxRowPresenter.h"

namespace KT {

ENGINE_REGISTER([] {
  Engine::Register<OldInboxRowPresenter>("KT.Common.UI.Popups.Presenters.OldInboxRowPresenter");
  Engine::Register<InboxItemButtonViewPresenter>(
      "KT.BuildMap.UI.Inbox.Presenters.InboxItemButtonViewPresenter");
});

// ---- the row ----

namespace Common::UI::Popups::Presenters {

void OldInboxRowPresenter::AwakeEngineMsg() {
  _baseHeight = Engine::Require(Get<Widget>())->GetHeight();
  if (_descriptionLabel) _baseHeight -= _descriptionLabel->GetHeight();
  _buttonClaimPresenter->ButtonClicked.Add({this, [this] { ItemClaimedButtonClicked(*this); }});
}

void OldInboxRowPresenter::SetDescriptionText(std::string text) {
  _descriptionLabel->SetText(std::move(text));
  Widget& row = *Get<Widget>();
  const Engine::Pivot pivot = row.GetPivot();
  row.SetPivot(Engine::Pivot::Top);
  row.SetHeight(std::max(_minHeight, _baseHeight + _descriptionLabel->GetHeight()));
  row.SetPivot(pivot);
  row.FitCollider();
  SizeChanged();
}

void OldInboxRowPresenter::Show(Callback<void()> endAnimationCallback) {
  BaseViewPresenter::Show(std::move(endAnimationCallback));
  if (_buttonClaimPresenter->GetObject()->IsActive()) _buttonClaimPresenter->Show();
}

}  // namespace Common::UI::Popups::Presenters

// ---- its button ----

namespace BuildMap::UI::Inbox::Presenters {

void InboxItemButtonViewPresenter::SetText(std::string text) {
  _rewardsButtonTextLabel->SetText(text);
  ButtonViewPresenter::SetText(std::move(text));
}

void InboxItemButtonViewPresenter::ToggleResource(bool isShown) {
  _rewardsWidget->SetIsActive(isShown);
  GetButtonLabel()->GetObject()->SetIsActive(!isShown);
}

void InboxItemButtonViewPresenter::SetRewardResource(Model::Game::Resource::Type type) {
  ShowButtonResourceQuantity();
  _goldSprite->SetIsActive(type == Model::Game::Resource::Type::GOLD);
  _gemSprite->SetIsActive(type == Model::Game::Resource::Type::GEMS);
}

}  // namespace BuildMap::UI::Inbox::Presenters

}  // namespace KT
