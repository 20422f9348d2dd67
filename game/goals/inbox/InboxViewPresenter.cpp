/*
 * Shows the inbox as tabs of messages and keeps rows, badges and read marks in step with the
 * player's data. Init makes a tab for each category, and the end of the show animation selects
 * one, which builds its rows. CreateRows adds only rows that are missing, so UpdateContent clears
 * them first for a new tab, while Follow keeps them and merges in new messages. Remove takes an
 * answered message out of the lists at once and lets its row collapse later. Rows can be destroyed
 * during such waits, so _rows may hold null references.
 */
#include "game/goals/inbox/InboxViewPresenter.h"

#include "engine/ui/UIRoot.h"
#include "engine/ui/layout/Grid.h"
#include "engine/ui/layout/ScrollView.h"
#include "framework/attributes/AttrDic.h"
#include "framework/attributes/AttrList.h"
#include "game/model/GameData.h"
#include "game/model/GlobalsModel.h"
#include "game/model/inbox/InboxCategories.h"
#include "game/persistence/gamedata/InboxDataParser.h"
#include "game/player/UserData.h"
#include "game/services/audio/AudioManager.h"
#include "game/ui/buttons/Tabs.h"

namespace KT::Common::UI::Popups::Presenters {
namespace {

using Model::Game::InboxCategories;
using Quarrow::Attributes::AttrDic;
using Quarrow::Attributes::AttrList;

using Model::Game::Rewards::RewardModel;

constexpr char kShowMessagesReverse[] = "InboxReverseMessages";
constexpr char kInvitation[] = "invitation";
constexpr float kSecondsToDisappear = 0.2f;
constexpr Seconds kPause{0.6f};
constexpr float kSecondsDurationMovement = 0.25f;

ENGINE_REGISTER([] {
  Engine::Register<InboxViewPresenter>("KT.Common.UI.Popups.Presenters.InboxViewPresenter");
});

// The result can be empty even if the message lists rewards, since those irrelevant to the player
// are dropped.
std::vector<RewardModel> GetUsableRewards(const AttrList& rewards) {
  using Model::Persistence::Parsers::InboxDataParsers::InboxDataParser::ParseMessageRewards;
  auto usable = ParseMessageRewards(rewards);
  return Model::User::UserData::RemoveIrrelevantRewards(usable);
}

}  // namespace

// ---- tabs ----

void InboxViewPresenter::Init(Messages messages, const std::string& initialTab,
                              Model::User::UserData& userData) {
  _messages = std::move(messages);
  _userData = &userData;
  for (const auto& category : userData.GetGameDataRef().GetInboxCategories()) {
    TabBadgePresenter* tab = _defaultTab.Get();
    // The first category uses the template tab itself and later ones get copies, so no unused
    // template remains.
    if (_currentTab) tab = Engine::AddChild(*_tabs, *_defaultTab->GetObject())->Get<TabBadgePresenter>();
    tab->Init(category.IdStr, category.CategoryKeyStr, CountNewMessages(category.IdStr));
    // The first tab is the fallback if no category matches. With categories A, B, C and "B"
    // wanted, A is current first, then B replaces it and C changes nothing.
    if (!_currentTab || category.IdStr == initialTab) _currentTab = tab;
  }
  Engine::LayOut(*_tabs);
  _inboxEmptyLbl->GetObject()->SetIsActive(!_currentTab);
}

void InboxViewPresenter::Show(Callback<void()> endAnimationCallback) {
  if (_camRect) _camRect->UpdateRect(_showTransitionDelayTime + _showTransitionTimeSecs);
  PopupViewPresenter::Show({this, [this, endAnimationCallback] {
                              endAnimationCallback();
                              // Selecting a tab creates its rows and marks messages as read, so it
                              // waits until the popup has been shown.
                              if (_currentTab) SelectTab(*_currentTab);
                            }});
}

void InboxViewPresenter::Hide(Callback<void()> endAnimationCallback) {
  if (_camRect) _camRect->UpdateRect(_hideTransitionDelayTime + _hideTransitionTimeSecs);
  PopupViewPresenter::Hide(std::move(endAnimationCallback));
}

void InboxViewPresenter::OnTabTouch(TabBadgePresenter* touched) {
  if (!_changeTabsEnabled || touched == _currentTab.Get()) return;
  RaiseButtonSound();
  // Must precede SelectTab, which overwrites _currentTab.
  _currentTab->SetSelect(false);
  SelectTab(*touched);
}

void InboxViewPresenter::SelectTab(TabBadgePresenter& tab) {
  _currentTab = &tab;
  tab.SetSelect(true);
  UpdateContent();
}

std::vector<InboxViewPresenter::Message>& InboxViewPresenter::GetCurrentMessages() {
  // A category without messages gets an empty list here instead of failing. _currentTab has to be
  // set.
  return _messages[_currentTab->GetId()];
}

void InboxViewPresenter::UpdateContent() {
  // _rows is emptied before CreateRows runs, so FindRow can't return a row of the previous tab.
  // Null entries are rows that have already been destroyed.
  for (const auto& row : std::exchange(_rows, {})) {
    if (row) Engine::Destroy(row->GetObject());
  }
  ShowNoMessagesIfNeeded();
  UpdateBadge();
  // The rows tell which messages are new, and so come first.
  CreateRows();
  _userData->AddReadServerMessages(GetCurrentMessages());
  _scrollView->ResetPosition();
}

void InboxViewPresenter::UpdateBadge() {
  const bool isPersonal = InboxCategories::IsPersonalCategory(_currentTab->GetId());
  // Opening a server category clears its badge, whereas a personal one keeps its count: 4 messages
  // there still show 4 after the tab is opened.
  _currentTab->SetBadgeCount(isPersonal ? _userData->GetPersonalMessagesCount() : 0);
}

int InboxViewPresenter::CountNewMessages(const std::string& category) const {
  return InboxCategories::IsPersonalCategory(category) ? _userData->GetPersonalMessagesCount()
                                                       : _userData->GetNewServerMessagesCount(category);
}

void InboxViewPresenter::ShowNoMessagesIfNeeded() {
  _inboxEmptyLbl->GetObject()->SetIsActive(GetCurrentMessages().empty());
}

// ---- rows ----

void InboxViewPresenter::CreateRows() {
  // A copy, so that reversing doesn't disturb the stored order.
  std::vector<Message> messages = GetCurrentMessages();
  // From the last one on, each row goes before the one that was there already.
  if (!_userData->GetGameDataRef().GetGlobals().GetBool(kShowMessagesReverse, false))
    std::ranges::reverse(messages);
  // For A, B, C the default order visits C, B, A: C is added, B takes C's index and A takes B's,
  // which displays A, B, C. With the setting on, A is visited first and C ends up on top.
  const InboxMessagePresenter* next = nullptr;
  for (const Message& message : messages) {
    InboxMessagePresenter* row = FindRow(message);
    // Rows that exist are left as they are, so their mark for new messages survives a Follow even
    // though the message counts as read by then.
    if (!row) {
      row = &CreateRow(message);
      row->Init(message, _userData->IsNewMessage(message.GetId()));
      row->ShowWithoutTransition();
      if (next) row->GetObject()->SetSiblingIndex(next->GetObject()->GetSiblingIndex());
      _rows.emplace_back(row);
    }
    next = row;
  }
  _messagesTable->Reposition();
}

InboxMessagePresenter* InboxViewPresenter::FindRow(const Message& message) const {
  // Compares ids, because Follow replaces the message objects. Null entries are skipped.
  const auto shows = [&](const auto& row) { return row && row->GetMsg().GetId() == message.GetId(); };
  const auto found = std::ranges::find_if(_rows, shows);
  return found == _rows.end() ? nullptr : found->Get();
}

/// The first kind that fits.
InboxMessagePresenter& InboxViewPresenter::CreateRow(const Message& message) {
  // The order of the checks matters: a message with both "Rewards" and "CTA" becomes a reward row,
  // or a dispose row if no reward is usable, but not a link.
  const AttrDic& params = *message.GetParams();
  const auto type = params.Get<std::string>("Type");
  if (message.GetType() == kInvitation) return CreateInvitationRow();
  if (params.Has("Rewards")) {
    auto rewards = GetUsableRewards(*params.Get("Rewards")->AsList());
    return rewards.empty() ? CreateDisposeRow() : CreateRewardRow(std::move(rewards));
  }
  if (params.Has("CTA")) return CreateLinkRow();
  if (type == "post") return AddRow<InboxMessagePresenter>(_messageRow);
  if (type == "resources") {
    // "Content" holds a single reward, so it is wrapped in a list of one to go through the same
    // parsing as "Rewards".
    AttrList content;
    content.Add(params.Get("Content"));
    return CreateRewardRow(GetUsableRewards(content));
  }
  return CreateDisposeRow();
}

InboxMessagePresenter& InboxViewPresenter::CreateInvitationRow() {
  auto& row = AddRow<InboxAllianceInvitePresenter>(_inviteRow);
  row.AcceptButtonTouch.Add({this, [this](auto& sender) { AcceptTouch(sender); }});
  row.RejectButtonTouch.Add({this, [this](auto& sender) { RejectTouch(sender); }});
  return row;
}

InboxMessagePresenter& InboxViewPresenter::CreateRewardRow(std::vector<RewardModel> rewards) {
  auto& row = AddRow<InboxRewardPresenter>(_rewardRow);
  row.SetRewards(std::move(rewards));
  row.ActionButtonTouch.Add({this, [this](auto& sender) { ClaimTouch(sender); }});
  return row;
}

InboxMessagePresenter& InboxViewPresenter::CreateLinkRow() {
  auto& row = AddRow<InboxButtonPresenter>(_buttonRow);
  row.ActionButtonTouch.Add({this, [this](auto& sender) { UrlTouch(sender); }});
  return row;
}

InboxMessagePresenter& InboxViewPresenter::CreateDisposeRow() {
  auto& row = AddRow<InboxButtonPresenter>(_buttonRow);
  row.SetButtonText("HUD_INBOX_DISPOSE_BUTTON_KEY");
  // Disposing takes the same path as claiming a reward; the row differs from a link by its text
  // and this listener.
  row.ActionButtonTouch.Add({this, [this](auto& sender) { ClaimTouch(sender); }});
  return row;
}

template <class Row>
Row& InboxViewPresenter::AddRow(const Ref<SceneObject>& rowTemplate) {
  // The template must carry a Row component, or Require has nothing to return.
  return *Engine::Require(Engine::AddChild(*_messagesTable->GetObject(), *rowTemplate)->Get<Row>());
}

// ---- what becomes of them ----

void InboxViewPresenter::Follow(Messages messages) {
  _messages = std::move(messages);
  if (!_currentTab) return;
  for (const SceneObject* object : _tabs->GetChildren()) {
    auto* tab = object->Get<TabBadgePresenter>();
    // The current tab is left out because its count is only right after its messages have been
    // marked as read; UpdateBadge does that below.
    if (tab != _currentTab.Get()) tab->SetBadgeCount(CountNewMessages(tab->GetId()));
  }
  // The rows come when the popup stands. Without messages, one that was just answered may be left.
  if (GetViewState() != EViewState::Shown || GetCurrentMessages().empty()) return;
  // Those of answered invitations are gone.
  std::erase(_rows, nullptr);
  // An anchor for the scroll position. A row that outlives the update shows how far the layout has
  // shifted.
  const Ref<InboxMessagePresenter> read = _rows.empty() ? nullptr : _rows.front();
  const float before = read ? read->GetTransform().GetLocalPosition().Y : 0;
  ShowNoMessagesIfNeeded();
  CreateRows();
  _userData->AddReadServerMessages(GetCurrentMessages());
  UpdateBadge();
  if (!read) return;
  // Cancels the shift. If two rows of 80 are inserted above an anchor at -100, it lands at -260,
  // and moving by 160 keeps it where the player was looking.
  _scrollView->MoveBy({0, before - read->GetTransform().GetLocalPosition().Y, 0});
  _scrollView->RestrictToWindow(true);
}

void InboxViewPresenter::Forget(const Message& message) {
  for (auto& [category, messages] : _messages)
    std::erase_if(messages, [&](const Message& other) { return other.GetId() == message.GetId(); });
}

void InboxViewPresenter::Remove(const Message& message) {
  // Comes first so that the label for an empty inbox already sees the list without this message.
  // FindRow searches the rows and still finds it.
  Forget(message);
  ShowNoMessagesIfNeeded();
  if (const auto* row = FindRow(message)) Run(CollapseRow(row->GetObject()));
}

// Holds the row as a Ref, which turns null if the row is destroyed during a wait, and so is
// checked after each one that precedes its use.
Routine InboxViewPresenter::CollapseRow(Ref<SceneObject> row) {
  // The second of two taps ends in the answered row, and not in the next one.
  co_yield kPause;
  if (!row) co_return;
  const auto collapse = Tween::Scale(*row, Vector3{1, 0, 0}, {.Seconds = kSecondsToDisappear});
  co_yield collapse;
  // The tab may have been left meanwhile.
  if (!row) co_return;
  UpdateBadge();
  // The height and the list of rows have to be read before the row is destroyed.
  const auto height = static_cast<float>(row->Get<Widget>()->GetHeight());
  std::vector<SceneObject*> rows = _messagesTable->GetItems();
  // Keeps only what lies below: with A, B, C, D and B collapsing, C and D remain and move up by
  // B's height.
  rows.erase(rows.begin(), std::ranges::find(rows, row.Get()) + 1);
  Engine::Destroy(row);
  // Keeps the last handle only. The tweens start together and last equally long, so waiting for
  // one covers them all.
  Tween::Handle rise;
  for (SceneObject* below : rows)
    rise = Tween::MoveLocal(*below, Engine::By(Vector3{0, height, 0}), {.Seconds = kSecondsDurationMovement});
  // Nothing lay below the row, so nothing has to move.
  if (!rise) co_return;
  co_yield rise;
  // Lets the table set the final positions once the movement is over; earlier it would interfere
  // with the tweens.
  _messagesTable->Reposition();
  _scrollView->StartSmoothly();
  _scrollView->Press(false);
}

}  // namespace KT::Common::UI::Popups::Presenters
