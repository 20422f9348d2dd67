#pragma once

#include "game/social/Forward.h"
#include "game/social/screen/AllianceContentController.h"

namespace KT::BuildMap::UI::Alliance::Presenters {
class AllianceGiftsPresenter;
class AllianceViewGiftsPresenter;
}  // namespace KT::BuildMap::UI::Alliance::Presenters

namespace KT::BuildMap::UI::Alliance::Controllers {

/// The tab with the player's gifts. Whatever the player claims is paid out when the backend has agreed, also
/// when the tab, or the whole screen, has closed meanwhile.
class AllianceGiftsController final : public AllianceContentController {
 public:
  AllianceGiftsController(AllianceViewController& screen,
                          Presenters::AllianceViewGiftsPresenter& allianceGiftViewPresenter,
                          Presenters::AllianceGiftsPresenter& allianceGiftsPresenter);

  void ReloadData() override;
  void RegisterListeners() override;
  /// Clears away the gifts that are claimed or have expired.
  void UnregisterListeners() override;

 private:
  void OnClaimGift(const GiftPtr& gift);
  /// A chest, or the prize of a milestone, which may hold one. One chest is opened at a time.
  void OnClaimPrize(const GiftPtr& gift);

  Presenters::AllianceViewGiftsPresenter& _gifts;
  bool _canOpenChest = true;
  /// The guard of the listeners while the tab is shown.
  std::unique_ptr<Watched> _listening;
};

}  // namespace KT::BuildMap::UI::Alliance::Controllers

namespace KT {
using BuildMap::UI::Alliance::Controllers::AllianceGiftsController;
}
