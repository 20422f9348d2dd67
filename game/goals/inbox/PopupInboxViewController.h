#pragma once

#include "framework/core/Error.h"
#include "game/goals/inbox/InboxItemClaimedEventArgs.h"
#include "game/goals/inbox/InboxViewPresenter.h"
#include "game/ui/popups/PopupViewController.h"
#include "game/ui/views/BackAction.h"

namespace KT::Common::Events {
struct OpenAllianceFromInboxEvent;
}
namespace KT::Model::User::Inbox {
class InboxItem;
class InboxItemCollection;
class ResourceRewardItem;
}  // namespace KT::Model::User::Inbox
namespace KT::Model::Game {
class InboxCategories;
}
namespace KT::BuildMap::UI::QuestionDialog::Controllers {
class QuestionDialogViewController;
}

namespace KT::Common::UI::Popups::Controllers {

/// The messages that the backend keeps for the player: news, links, rewards and invitations into alliances.
class PopupInboxViewController final : public PopupViewController {
 public:
  using InboxItem = Model::User::Inbox::InboxItem;
  using ResourceRewardItem = Model::User::Inbox::ResourceRewardItem;

  /// The player's own items aren't shown; those that have expired are dropped.
  PopupInboxViewController(Model::User::Inbox::InboxItemCollection& inboxItems,
                           const Model::Game::InboxCategories& inboxCategories);

  // For a row of the player's own items.
  Event<InboxItemClaimedEventArgs<ResourceRewardItem>&> ResourceTryClaim;
  Event<InboxItemClaimedEventArgs<InboxItem>&> ItemClaimed;

  void ShowView() override;
  void HideView() override;

 private:
  void InitViewData() override;
  InboxViewPresenter& GetInbox() const { return GetPresenter<InboxViewPresenter>(); }
  void ApplyGameFunctionalityConfiguration();
  std::string GetFirstCategoryWithNewMessages() const;

  void OnClaimTouch(InboxButtonPresenter& row);
  void PayOut(InboxRewardPresenter& row);
  void OnAcceptButtonTouch(InboxAllianceInvitePresenter& row);
  void AcceptInvitation(InboxAllianceInvitePresenter& row);
  void OnRejectButtonTouch(InboxAllianceInvitePresenter& row);
  /// Locks the row until the reply comes, which the callback takes.
  Quarrow::Base::ErrorDelegate AwaitAnswer(InboxAllianceInvitePresenter& row, Callback<void()> onSuccess);
  void OnInfoButtonTouch(const Events::OpenAllianceFromInboxEvent& event);

  const Model::Game::InboxCategories& _inboxCategories;
  BackAction _backAction;
  /// Guards the listeners to the game's events while it is shown.
  std::unique_ptr<Watched> _listening;
  Ref<BuildMap::UI::QuestionDialog::Controllers::QuestionDialogViewController> _question;
};

}  // namespace KT::Common::UI::Popups::Controllers

namespace KT {
using Common::UI::Popups::Controllers::PopupInboxViewController;
}
