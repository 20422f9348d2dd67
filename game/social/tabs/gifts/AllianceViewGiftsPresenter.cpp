#include "game/social/tabs/gifts/AllianceViewGiftsPresenter.h"

#include "engine/ui/UIRoot.h"
#include "game/social/gifts/AllianceMessage.h"
#include "game/social/inbox/InboxAllianceBasePresenter.h"

namespace KT::BuildMap::UI::Alliance::Presenters {
namespace {

ENGINE_REGISTER([] {
  Engine::Register<AllianceViewGiftsPresenter>(
      "KT.BuildMap.UI.Alliance.Presenters.AllianceViewGiftsPresenter");
});

/// Beyond those that the window shows.
constexpr int kSpareRows = 5;

const std::string& GetGiftId(const GiftPtr& gift) {
  return gift->GetId();
}

bool IsBefore(const GiftPtr& a, const GiftPtr& b) {
  return *a < *b;
}

}  // namespace

void AllianceViewGiftsPresenter::HideContentPresenter() {
  _allianceMessages.clear();
  _wrapGrid->Clean();
}

void AllianceViewGiftsPresenter::ShowLoading() {
  _wrapGrid->Clean();
  _labelNoMessages->SetIsActive(false);
  _spinner->SetIsActive(true);
}

void AllianceViewGiftsPresenter::ShowMessages(std::vector<GiftPtr> messages) {
  // A gift that comes while the player reads further down mustn't move the others away from the finger. An
  // empty list has no place to keep.
  const bool keepsPlace =
      !_spinner->IsActive() && !_allianceMessages.empty() && messages.size() >= _allianceMessages.size();
  _allianceMessages = std::move(messages);
  _isFilled = true;
  std::ranges::stable_sort(_allianceMessages, IsBefore);
  _spinner->SetIsActive(false);
  _labelNoMessages->SetIsActive(_allianceMessages.empty());
  FillRows(keepsPlace);
}

void AllianceViewGiftsPresenter::FillRows(bool keepsPlace) {
  const int count = static_cast<int>(_allianceMessages.size());
  // What is still moving up after a deletion would take its new content out of the list.
  if (_wrapGrid->IsDeleting()) _wrapGrid->DeleteRows(count);
  const int rows = _wrapGrid->CalculateVisibleElements() + kSpareRows;
  const int width = static_cast<int>(_wrapGrid->GetPanel().GetViewSize().X);
  while (_wrapGrid->GetObject()->GetChildCount() < rows)
    Engine::AddChild(*_wrapGrid->GetObject(), *_baseMessageForAllianceMessages);
  for (const SceneObject* row : _wrapGrid->GetObject()->GetChildren())
    Engine::Require(row->Get<Widget>())->SetWidth(width);
  _wrapGrid->OnInitializeItem = {this, &AllianceViewGiftsPresenter::OnInitializeGift};
  _wrapGrid->OnScreenResized = {this, [this] {
                                  if (!_spinner->IsActive()) FillRows(false);
                                }};
  _wrapGrid->Initialize(count);
  keepsPlace ? _wrapGrid->ForceUpdate(count) : _wrapGrid->ForceRefresh(true);
}

void AllianceViewGiftsPresenter::OnInitializeGift(SceneObject& row, int index) {
  const GiftPtr& gift = Engine::At(_allianceMessages, index);
  const auto pass = [](auto& event) { return [&event](const auto& arguments) { event(arguments); }; };
  row.Get<InboxAllianceBasePresenter>()->Init(gift, {this, pass(ClaimChest)}, {this, pass(ClaimGift)},
                                              {this, pass(ClearGift)}, {this, pass(ClaimMilestone)});
}

InboxAllianceBasePresenter* AllianceViewGiftsPresenter::FindRow(const GiftPtr& message) const {
  // A load has replaced the gifts, if it came while this one was being claimed.
  const auto found = std::ranges::find(_allianceMessages, message->GetId(), GetGiftId);
  // The answer to a claim may come while the screen closes.
  if (found == _allianceMessages.end() || !_wrapGrid) return nullptr;
  if (_wrapGrid->IsDeleting()) _wrapGrid->DeleteRows(static_cast<int>(_allianceMessages.size()));
  SceneObject* row = _wrapGrid->GetElementIfVisible(static_cast<int>(found - _allianceMessages.begin()));
  return row ? row->Get<InboxAllianceBasePresenter>() : nullptr;
}

void AllianceViewGiftsPresenter::RefreshRow(const GiftPtr& message) {
  if (const auto* row = FindRow(message))
    OnInitializeGift(*row->GetObject(), _wrapGrid->GetIndexForElement(*row->GetObject()));
}

void AllianceViewGiftsPresenter::RemoveMessages(const std::vector<GiftPtr>& messages) {
  const auto isRemoved = [&](const GiftPtr& gift) {
    return std::ranges::count(messages, gift->GetId(), GetGiftId) > 0;
  };
  const auto* row = messages.size() == 1 ? FindRow(messages.front()) : nullptr;
  if (std::erase_if(_allianceMessages, isRemoved) == 0) return;
  const int count = static_cast<int>(_allianceMessages.size());
  row ? _wrapGrid->DeleteRow(*row->GetObject(), count) : _wrapGrid->DeleteRows(count);
  _labelNoMessages->SetIsActive(count == 0);
}

}  // namespace KT::BuildMap::UI::Alliance::Presenters
