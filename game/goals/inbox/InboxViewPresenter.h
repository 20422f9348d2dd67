#pragma once

#include <map>

#include "game/goals/inbox/rows/InboxActionRows.h"
#include "game/player/Forward.h"
#include "game/ui/popups/PopupViewPresenter.h"
#include "game/ui/root/ScreenCameras.h"

namespace Engine {
class ScrollView;
class Table;
}  // namespace Engine

namespace KT {
class TabBadgePresenter;
}

namespace KT::Common::UI::Popups::Presenters {

/// The inbox: a tab for each category, and a row for each message of the one that is open. Opening a tab
/// marks its messages as read.
class InboxViewPresenter final : public PopupViewPresenter {
 public:
  using Message = Quarrow::ServerMessaging::Message;
  /// The messages of each category, the newest first.
  using Messages = std::map<std::string, std::vector<Message>, std::less<>>;

  // Each is told of the row whose button was pressed.
  Event<InboxButtonPresenter&> ClaimTouch;
  Event<InboxButtonPresenter&> UrlTouch;
  Event<InboxAllianceInvitePresenter&> AcceptTouch;
  Event<InboxAllianceInvitePresenter&> RejectTouch;

  /// Without such a category, the first tab is open.
  void Init(Messages messages, const std::string& initialTab, Model::User::UserData& userData);
  void SetChangeTabsEnabled(bool isEnabled) { _changeTabsEnabled = isEnabled; }

  /// The rows come when the popup stands.
  void Show(Callback<void()> endAnimationCallback = {}) override;
  void Hide(Callback<void()> endAnimationCallback = {}) override;

  /// The inbox has changed. New messages get their rows, below which the others stay under the finger.
  void Follow(Messages messages);
  /// The message won't come back with its tab. Its row stays.
  void Forget(const Message& message);
  /// The same, and its row collapses if it is there.
  void Remove(const Message& message);

 private:
  void OnTabTouch(TabBadgePresenter* touched);
  void SelectTab(TabBadgePresenter& tab);
  std::vector<Message>& GetCurrentMessages();
  void UpdateContent();
  void UpdateBadge();
  int CountNewMessages(const std::string& category) const;
  void ShowNoMessagesIfNeeded();

  /// For the messages that have none.
  void CreateRows();
  InboxMessagePresenter* FindRow(const Message& message) const;
  InboxMessagePresenter& CreateRow(const Message& message);
  InboxMessagePresenter& CreateInvitationRow();
  InboxMessagePresenter& CreateRewardRow(std::vector<Model::Game::Rewards::RewardModel> rewards);
  InboxMessagePresenter& CreateLinkRow();
  InboxMessagePresenter& CreateDisposeRow();
  template <class Row>
  Row& AddRow(const Ref<SceneObject>& rowTemplate);
  Routine CollapseRow(Ref<SceneObject> row);

  OptionalRef<CameraRenderingRect> _camRect;
  Ref<SceneObject> _tabs;
  Ref<TabBadgePresenter> _defaultTab;
  Ref<Label> _inboxEmptyLbl;
  Ref<Engine::ScrollView> _scrollView;
  Ref<Engine::Table> _messagesTable;
  Ref<SceneObject> _messageRow;
  Ref<SceneObject> _buttonRow;
  Ref<SceneObject> _inviteRow;
  Ref<SceneObject> _rewardRow;

  Messages _messages;
  std::vector<Ref<InboxMessagePresenter>> _rows;
  Ref<TabBadgePresenter> _currentTab;
  bool _changeTabsEnabled = true;
  Model::User::UserData* _userData = nullptr;

  BOOST_DESCRIBE_CLASS(InboxViewPresenter, (PopupViewPresenter), (), (),
                       (_camRect, _tabs, _defaultTab, _inboxEmptyLbl, _scrollView, _messagesTable,
                        _messageRow, _buttonRow, _inviteRow, _rewardRow, OnTabTouch))
};

}  // namespace KT::Common::UI::Popups::Presenters

namespace KT {
using Common::UI::Popups::Presenters::InboxViewPresenter;
}
