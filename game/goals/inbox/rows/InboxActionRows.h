#pragma once

#include "engine/ui/layout/Grid.h"
#include "game/goals/inbox/rows/InboxMessagePresenter.h"
#include "game/model/rewards/RewardModel.h"
#include "game/ui/buttons/ButtonViewPresenter.h"

namespace KT::BuildMap::UI {

class ResourceWidget;

/// A message with one button: it opens a link, or puts the message away.
class InboxButtonPresenter : public InboxMessagePresenter {
 public:
  Event<InboxButtonPresenter&> ActionButtonTouch;

  /// The message may have a caption of its own for the button.
  void Init(const Message& message, bool isNew) override;
  /// A text or its key.
  void SetButtonText(const std::string& value);
  const std::string& GetUrl() const { return _url; }
  ButtonViewPresenter& GetActionBtn() const { return *_actionBtn; }

  void Show(Callback<void()> endAnimationCallback = {}) override;

 protected:
  void AwakeEngineMsg() override;

 private:
  Ref<ButtonViewPresenter> _actionBtn;
  std::string _url;

  BOOST_DESCRIBE_CLASS(InboxButtonPresenter, (InboxMessagePresenter), (), (), (_actionBtn))
};

/// A message that brings resources, of which the row has room for a few.
class InboxRewardPresenter final : public InboxButtonPresenter {
 public:
  using RewardModel = Model::Game::Rewards::RewardModel;

  /// Each has a resource. Without any there is nothing to claim.
  void SetRewards(std::vector<RewardModel> rewards);
  const std::vector<RewardModel>& GetRewards() const { return _rewards; }
  void SetClaimed(bool isClaimed);

 private:
  int _maxResourcesDisplayed = 3;
  /// The first one, of which the others are copies.
  Ref<ResourceWidget> _defaultResource;
  Ref<Engine::Table> _resourcesTable;
  std::vector<RewardModel> _rewards;

  BOOST_DESCRIBE_CLASS(InboxRewardPresenter, (InboxButtonPresenter), (), (),
                       (_maxResourcesDisplayed, _defaultResource, _resourcesTable))
};

/// An invitation into an alliance.
class InboxAllianceInvitePresenter final : public InboxMessagePresenter {
 public:
  Event<InboxAllianceInvitePresenter&> AcceptButtonTouch;
  Event<InboxAllianceInvitePresenter&> RejectButtonTouch;

  void Init(const Message& message, bool isNew) override;
  /// Empty where the invitation names none.
  std::string GetAllianceId() const;

 private:
  void SetIcon() override;
  void OnAcceptButtonTouch();
  void OnRejectButtonTouch();
  /// Whoever shows the inbox leads to the alliance.
  void OnInfoButtonTouch();

  OptionalRef<Label> _allianceLevel;
  OptionalRef<Picture> _allianceCountry;

  BOOST_DESCRIBE_CLASS(InboxAllianceInvitePresenter, (InboxMessagePresenter), (), (),
                       (_allianceLevel, _allianceCountry, OnAcceptButtonTouch, OnRejectButtonTouch,
                        OnInfoButtonTouch))
};

}  // namespace KT::BuildMap::UI

namespace KT {
using BuildMap::UI::InboxAllianceInvitePresenter;
using BuildMap::UI::InboxButtonPresenter;
using BuildMap::UI::InboxRewardPresenter;
}  // namespace KT
