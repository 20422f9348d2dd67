#pragma once

#include "engine/ui/text/Label.h"
#include "engine/ui/widgets/Picture.h"
#include "game/social/inbox/GiftArgs.h"
#include "game/ui/views/BaseViewPresenter.h"

namespace KT::Model::Game::Season {
struct MilestoneReward;
}

namespace KT::BuildMap::UI {

// Neither row guards against a second press: the gift's owner does. The row of a claimed one waits for the
// backend's answer, which takes it away.

/// The chest that the alliance has filled.
class InboxAllianceChestPresenter final : public BaseViewPresenter {
 public:
  Callback<void(const ClaimAllianceChestArgs&)> ClaimButtonTouch;
  /// A message that names no chest leaves the texts as they are.
  void Init(GiftPtr message);

 private:
  void OnButtonClaimTouch();

  Ref<Picture> _itemTex;
  Ref<Label> _titleLbl;
  Ref<Label> _descriptionLbl;
  Ref<SceneObject> _loadingSpinner;
  GiftPtr _message;

  BOOST_DESCRIBE_CLASS(InboxAllianceChestPresenter, (BaseViewPresenter), (), (),
                       (_itemTex, _titleLbl, _descriptionLbl, _loadingSpinner, OnButtonClaimTouch))
};

/// The prize for a milestone of the alliance's tournament: a resource, a chest, or one of each.
class InboxAllianceMilestoneRewardPresenter final : public BaseViewPresenter {
 public:
  using MilestoneReward = Model::Game::Season::MilestoneReward;

  Callback<void(const ClaimMilestoneRewardArgs&)> ClaimButtonTouch;
  /// A message without a prize stays empty.
  void Init(GiftPtr message);

 private:
  void OnButtonClaimTouch();

  Ref<SceneObject> _oneRewardObject;
  Ref<Picture> _oneRewardItemTex;
  Ref<Label> _oneRewardTitleLbl;
  Ref<Label> _oneRewardDescriptionLbl;
  Ref<SceneObject> _twoRewardObject;
  Ref<Picture> _twoRewardItemTex1;
  Ref<Picture> _twoRewardsItemTex2;
  Ref<Label> _twoRewardsTitleLbl;
  Ref<Label> _twoRewardsDescriptionLbl;
  Ref<SceneObject> _loadingSpinner;
  GiftPtr _message;

  BOOST_DESCRIBE_CLASS(InboxAllianceMilestoneRewardPresenter, (BaseViewPresenter), (), (),
                       (_oneRewardObject, _oneRewardItemTex, _oneRewardTitleLbl, _oneRewardDescriptionLbl,
                        _twoRewardObject, _twoRewardItemTex1, _twoRewardsItemTex2, _twoRewardsTitleLbl,
                        _twoRewardsDescriptionLbl, _loadingSpinner, OnButtonClaimTouch))
};

}  // namespace KT::BuildMap::UI
