#pragma once

#include "engine/ui/widgets/Picture.h"
#include "framework/services/crosspromotion/BaseCrossPromoControllers.h"
#include "game/ui/popups/PopupViewController.h"

namespace KT {

/// The campaign's icon.
class RetainedCrossPromoButtonController final
    : public Quarrow::CrossPromotion::BaseCrossPromoButtonController {
 public:
  /// With `rescale` it becomes as high as its parent's widget.
  void Init(Quarrow::CrossPromotion::CrossPromotionManager& crossManager, bool rescale) override;

 private:
  Ref<Picture> _buttonTexture;

  BOOST_DESCRIBE_CLASS(RetainedCrossPromoButtonController, (BaseCrossPromoButtonController), (), (),
                       (_buttonTexture))
};

/// The list of the campaign's banners. The map takes no touches meanwhile.
class PopupCrossPromotionViewController final : public PopupViewController {
 public:
  explicit PopupCrossPromotionViewController(
      Quarrow::CrossPromotion::CrossPromotionManager& crossPromoManager);

  void ShowView() override;
  void HideView() override;

 private:
  Ref<Quarrow::CrossPromotion::CrossPromotionManager> _crossPromotionManager;
};

}  // namespace KT
