#pragma once

#include "game/hud/Forward.h"
#include "game/hud/crosspromotion/KTCrossPromotionManager.h"
#include "game/ui/views/BaseViewController.h"

namespace KT::BuildMap::UI::Common::Presenters {
class HUDRightElementsViewPresenter;
}

namespace KT::BuildMap::UI::Common::Controllers {

/// Decides which of the optional entries the HUD's right column has: calendar offers, replays, the starter
/// missions and other games. On a visited island it has none.
class HUDRightElementsViewController final : public BaseViewController, public ICrossPromoButtonHost {
 public:
  explicit HUDRightElementsViewController(bool isVisitingOtherPlayers);
  void Uninitialize() { _listening.reset(); }
  Presenters::HUDRightElementsViewPresenter* GetViewPresenter() const { return _viewPresenter.Get(); }

  /// Leaves the offers' button as it is.
  void ShowView() override;
  void ShowViewWithoutTransition();
  void HideView() override;
  void HideWithoutTransition();

  void ShowButtonCrossPromo(Quarrow::CrossPromotion::CrossPromotionManager& manager) override;
  SceneObject* GetViewElement(UIElementType type, const Quarrow::Attributes::AttrDic* data) override;

  static bool IsDovuzoVAEnabled();
  static bool HasStarterMissions();

 private:
  void InitViewData() override;
  void CleanViewData() override { Uninitialize(); }
  void ShowButtons();
  void InitOfferPackHUD();

  bool _isVisitingOtherPlayers;
  Ref<Presenters::HUDRightElementsViewPresenter> _viewPresenter;
  /// Guards the listeners while it is shown.
  std::unique_ptr<Watched> _listening;
  Provided<ICrossPromoButtonHost> _provided{this};
};

}  // namespace KT::BuildMap::UI::Common::Controllers
