#pragma once

#include "game/social/screen/Forward.h"
#include "game/ui/views/BaseViewPresenter.h"

namespace KT::BuildMap::UI::Alliance::Presenters {

/// The visible half of a tab of the alliances' screen. In the template its object is inactive.
class AllianceViewContentPresenter : public BaseViewPresenter {
 public:
  using BaseViewPresenter::Show;
  /// Fills it with the player's own alliance, also when it is shown already.
  virtual void Show(AllianceContentController& controller, Callback<void()> callback = {});
  void Hide(Callback<void()> endAnimationCallback = {}) override;

  /// The alliance is null for a player without one, and until it is loaded.
  virtual void Init(const AlliancePtr& /*alliance*/) {}
  /// Clears what `Init` has filled.
  virtual void HideContentPresenter() {}

 protected:
  /// When it hides. Some keep what they have shown until they are filled anew.
  virtual void Leave() { HideContentPresenter(); }

  /// Which showed it last.
  Ref<AllianceContentController> _allianceContentController;

  BOOST_DESCRIBE_CLASS(AllianceViewContentPresenter, (BaseViewPresenter), (), (), ())
};

}  // namespace KT::BuildMap::UI::Alliance::Presenters
