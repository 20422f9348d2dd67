#pragma once

#include "game/social/inbox/GiftArgs.h"
#include "game/social/screen/AllianceViewContentPresenter.h"
#include "game/ui/lists/UIWrapGrid.h"

namespace KT::BuildMap::UI {
class InboxAllianceBasePresenter;
}

namespace KT::BuildMap::UI::Alliance::Presenters {

/// The list of gifts: chests first, then prizes, then gifts, the oldest of each first. Its few rows are used
/// again as it scrolls.
class AllianceViewGiftsPresenter final : public AllianceViewContentPresenter {
 public:
  Event<const ClaimGiftsArgs&> ClaimGift;
  Event<const ClearGiftsArgs&> ClearGift;
  Event<const ClaimAllianceChestArgs&> ClaimChest;
  Event<const ClaimMilestoneRewardArgs&> ClaimMilestone;

  /// Until the gifts are known.
  void ShowLoading();
  void ShowMessages(std::vector<GiftPtr> messages);
  /// Whether it has ever shown them.
  bool IsFilled() const { return _isFilled; }
  void RemoveMessages(const std::vector<GiftPtr>& messages);
  /// The row that shows the gift now, or null.
  InboxAllianceBasePresenter* FindRow(const GiftPtr& message) const;
  /// Shows the gift as it is now.
  void RefreshRow(const GiftPtr& message);

  void HideContentPresenter() override;

 private:
  /// From the list's beginning on, or where it stands.
  void FillRows(bool keepsPlace);
  void OnInitializeGift(SceneObject& row, int index);

  Ref<SceneObject> _baseMessageForAllianceMessages;
  Ref<SceneObject> _labelNoMessages;
  Ref<SceneObject> _spinner;
  Ref<UIWrapGrid> _wrapGrid;
  /// In the order of the rows.
  std::vector<GiftPtr> _allianceMessages;
  bool _isFilled = false;

  BOOST_DESCRIBE_CLASS(AllianceViewGiftsPresenter, (AllianceViewContentPresenter), (), (),
                       (_baseMessageForAllianceMessages, _labelNoMessages, _spinner, _wrapGrid))
};

}  // namespace KT::BuildMap::UI::Alliance::Presenters

namespace KT {
using BuildMap::UI::Alliance::Presenters::AllianceViewGiftsPresenter;
}
