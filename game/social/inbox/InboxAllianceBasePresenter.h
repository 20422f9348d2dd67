#pragma once

#include "game/social/inbox/InboxAllianceGiftPresenter.h"
#include "game/social/inbox/InboxAlliancePrizePresenters.h"

namespace KT::BuildMap::UI {

/// A row of the alliance's gifts, "BuildMap/GUI/Alliance/GiftRow": it shows any kind of message, one after
/// the other.
///
///     row.Init(gift, {this, &Gifts::ClaimChest}, {this, &Gifts::Claim}, …);
class InboxAllianceBasePresenter final : public Component {
 public:
  template <class Arguments>
  using Handler = Callback<void(const Arguments&)>;

  /// Makes this the message's row, and the handlers the only ones.
  void Init(const GiftPtr& message, Handler<ClaimAllianceChestArgs> onClaimChestAction,
            Handler<ClaimGiftsArgs> onClaimGiftAction, Handler<ClearGiftsArgs> onClearGiftAction,
            Handler<ClaimMilestoneRewardArgs> onClaimMilestoneAction);
  /// The backend has accepted the claim of a gift: pays it out. Chests and prizes are paid by their owner.
  void ReloadPresenter(const GiftPtr& message, bool canPressButton);

 private:
  Ref<InboxAllianceGiftPresenter> _giftMessage;
  Ref<InboxAllianceChestPresenter> _allianceChestMessage;
  Ref<InboxAllianceMilestoneRewardPresenter> _milestoneReward;

  BOOST_DESCRIBE_CLASS(InboxAllianceBasePresenter, (), (), (),
                       (_giftMessage, _allianceChestMessage, _milestoneReward))
};

}  // namespace KT::BuildMap::UI

namespace KT {
using BuildMap::UI::InboxAllianceBasePresenter;
}
