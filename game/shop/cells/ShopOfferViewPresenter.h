#pragma once

#include "game/shop/cells/ShopItemViewPresenter.h"

namespace KT::BuildMap::UI::Shop::Presenters {

/// One of the things in an offer: a picture, and an amount or a name.
class ShopOfferRewardView final : public Component {
 public:
  void SetInfo(const Resource& reward);
  const Resource& GetReward() const { return _reward; }
  void SoldOut();

 private:
  void SetCardLook(const std::string& spriteEnding);

  Ref<Picture> _textureReward;
  Ref<Sprite> _card;
  Ref<Sprite> _frame;
  Ref<Picture> _portrait;
  Ref<Label> _labelReward;
  Resource _reward;

  BOOST_DESCRIBE_CLASS(ShopOfferRewardView, (), (), (),
                       (_textureReward, _card, _frame, _portrait, _labelReward))
};

/// An offer, in the shop's list or in the popup of the calendar offers. It follows its offer until that
/// expires.
class ShopOfferViewPresenter final : public ShopItemViewPresenter {
 public:
  Event<const OfferEventArgs&> BuyButtonOfferPressed;

  /// Outside the shop the cell has no countdown of its own.
  void SetInfo(const OfferPackShopItem& item, const OfferPackModel& offer, bool isShopOffer);
  void RefreshPrice();
  void SoldOut();

  const std::string& GetOfferId() const { return _offerPackUID; }
  /// Null once the offer has gone.
  std::shared_ptr<OfferPackModel> GetOfferPackModel() const;
  /// None where no layout fits their number.
  const std::vector<Ref<ShopOfferRewardView>>& GetRewards() const { return _rewards; }
  bool IsExpired() const { return _isExpired; }

  void OnInfoButtonTouch();
  void HideTooltip();
  void OnFrame() override;

 private:
  void AwakeEngineMsg() override;
  void RaiseBuy() override;
  void ShowRewards();
  void PrepareSpecialChestOffer(bool isLegendary);
  void ShowOfferPrice(const OfferPackModel& offer);
  void ShowPriceText(const std::string& text);
  void LoadParticle();
  void HideParticleAtEdge();

  /// The layouts for one reward, for two, and so on.
  std::vector<Ref<SceneObject>> _rewardsContainer;
  Ref<TooltipShopOfferViewPresenter> _tooltipTipChestInfo;
  Ref<Label> _cooldownLabel;
  Ref<SceneObject> _clockContainer;
  Ref<SceneObject> _particleContainer;
  Ref<Widget> _colorBackground;
  Ref<SceneObject> _containerPrice;
  std::vector<Ref<SceneObject>> _elementsToDisable;
  Ref<SceneObject> _containerSpecialOffer;
  Ref<SceneObject> _normalCardSprite;
  Ref<SceneObject> _legendaryCardSprite;
  Ref<Label> _rewardAmountLabel;
  Ref<Picture> _textureSpecial;
  Ref<SceneObject> _buttonInfo;

  std::string _offerPackUID;
  std::vector<Resource> _rewardsOffer;
  std::vector<Ref<ShopOfferRewardView>> _rewards;
  Ref<SceneObject> _particleButton;
  bool _isShopOffer = true;
  bool _isExpired = false;

  BOOST_DESCRIBE_CLASS(ShopOfferViewPresenter, (ShopItemViewPresenter), (OnInfoButtonTouch), (),
                       (_rewardsContainer, _tooltipTipChestInfo, _cooldownLabel, _clockContainer,
                        _particleContainer, _colorBackground, _containerPrice, _elementsToDisable,
                        _containerSpecialOffer, _normalCardSprite, _legendaryCardSprite, _rewardAmountLabel,
                        _textureSpecial, _buttonInfo))
};

}  // namespace KT::BuildMap::UI::Shop::Presenters

namespace KT {
using BuildMap::UI::Shop::Presenters::ShopOfferViewPresenter;
}
