#pragma once

#include "engine/ui/layout/Grid.h"
#include "game/ui/buttons/BadgeButtons.h"
#include "game/ui/buttons/MissionButtonViewPresenter.h"

namespace KT::Model::Shop {
struct OfferPackModel;
}

namespace KT::BuildMap::UI {
namespace HUD::Presenters {

/// The button of the calendar offers, with the time that the first has left. When all have ended it tells the
/// player's state, and switches its parent off.
class HUDOfferPackViewPresenter final : public BaseViewPresenter {
 public:
  using Offers = std::vector<std::shared_ptr<Model::Shop::OfferPackModel>>;

  /// There is at least one.
  void ShowOfferPack(Offers offers, Callback<void()> callback);
  void EnableParticle(bool enabled);
  void OnFrame() override;

 private:
  void AwakeEngineMsg() override;
  void OpenPopupStarterPack() { Callback<void()>{_callbackOpenStarterPopup}(); }

  Ref<Picture> _dragonTexture;
  Ref<Label> _titleLabel;
  Ref<Label> _countdownLabel;
  Ref<SceneObject> _particleContainer;
  Ref<SceneObject> _particleButton;
  Offers _offersPackModel;
  Callback<void()> _callbackOpenStarterPopup;

  BOOST_DESCRIBE_CLASS(HUDOfferPackViewPresenter, (BaseViewPresenter), (), (),
                       (_dragonTexture, _titleLabel, _countdownLabel, _particleContainer,
                        OpenPopupStarterPack))
};

}  // namespace HUD::Presenters

namespace Common::Presenters {

/// The HUD's right column. Each button is there only while it leads somewhere, and the others close up.
class HUDRightElementsViewPresenter final : public BaseViewPresenter {
 public:
  using OfferWidget = HUD::Presenters::HUDOfferPackViewPresenter;

  ButtonViewPresenter& GetCrossPromoBtn() const { return *_crossPromoBtn; }
  ButtonBadgeViewPresenter& GetDovuzoVABtn() const { return *_dovuzoVABtn; }
  MissionButtonViewPresenter& GetStarterMissionsBtn() const { return *_starterMissionsBtn; }

  /// For one of the three above.
  void SetIsThere(BaseViewPresenter& button, bool isThere);
  void HideButtons();
  void ShopOfferPackHUD(OfferWidget::Offers offers, Callback<void()> callbackPay);
  void HideOfferPackHUD();
  /// Its sparks don't fade with the column.
  void HideOfferEffect() { _starterPackWidget->EnableParticle(false); }

 private:
  void SetHasOffers(bool hasOffers);

  Ref<Engine::Grid> _grid;
  Ref<ButtonViewPresenter> _crossPromoBtn;
  Ref<ButtonBadgeViewPresenter> _dovuzoVABtn;
  Ref<MissionButtonViewPresenter> _starterMissionsBtn;
  Ref<OfferWidget> _starterPackWidget;

  BOOST_DESCRIBE_CLASS(HUDRightElementsViewPresenter, (BaseViewPresenter), (), (),
                       (_grid, _crossPromoBtn, _dovuzoVABtn, _starterMissionsBtn, _starterPackWidget))
};

}  // namespace Common::Presenters
}  // namespace KT::BuildMap::UI
