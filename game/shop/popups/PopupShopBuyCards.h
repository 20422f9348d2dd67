#pragma once

#include "game/player/city/CityServices.h"
#include "game/shop/cells/ShopDragonCardViewPresenter.h"
#include "game/ui/popups/PopupViewController.h"
#include "game/ui/views/BackAction.h"

namespace KT::Common::UI::Popups::Presenters {

/// A card with its bar, and the prices of one copy and of all that are left. Bought copies fly to the bar.
class PopupShopBuyCardsPresenter final : public PopupViewPresenter {
 public:
  Event<> Buy1Card;
  Event<> BuyXXCards;

  void Initialize(SharedCard card, std::shared_ptr<UnitCardShopItem> item, int cardsBought);
  /// After a purchase: the player held `cardsBefore` of the card, and had bought `boughtBefore` from the
  /// slot.
  void RefreshInfo(int cardsToBuy, int cardsBefore, bool isFromMultipleBuy, int boughtBefore);
  void OnBuy1Card() { Press(Buy1Card); }
  void OnBuyXXCards() { Press(BuyXXCards); }

 private:
  void Press(const Event<>& button) const;
  void ReloadInfo(int cardsBought);
  Routine OnSpawnEffect(int cardsToBuy, int cardsBefore, bool isFromMultipleBuy, int boughtBefore);
  void SpawnParticle(bool isFromMultipleBuy, int countOnLanding);

  Ref<Label> _nameCard;
  Ref<Label> _unitDescription;
  Ref<Label> _availableLabel;
  Ref<Sprite> _buy1CardBtn;
  Ref<Sprite> _buyXXCardsBtn;
  Ref<Label> _buy1CardLabel;
  Ref<Label> _buyXXCardsLabel;
  Ref<Label> _price1CardsLabel;
  Ref<Label> _priceXXCardsLabel;
  Ref<Sprite> _iconBuy1Card;
  Ref<Sprite> _iconBuyCards;
  Ref<SceneObject> _risingPriceLabel;
  Ref<SceneObject> _buttonsWidget;
  Ref<SceneObject> _soldoutWidget;
  Ref<SceneObject> _dummySpawn;
  /// Tells where the card goes up a level, once there are enough copies.
  Ref<SceneObject> _readyLabel;
  Ref<Sprite> _cardToSpawn;
  Vector3 _scale = Vector3::One();
  int _maxCardsAtTheSameTime = 10;
  float _timeArriving = 0.65f;

  Ref<UnitCardViewPresenter> _cardView;
  SharedCard _card;
  std::shared_ptr<UnitCardShopItem> _item;
  bool _isSoldOut = false;

  BOOST_DESCRIBE_CLASS(PopupShopBuyCardsPresenter, (PopupViewPresenter), (OnBuy1Card, OnBuyXXCards), (),
                       (_nameCard, _unitDescription, _availableLabel, _buy1CardBtn, _buyXXCardsBtn,
                        _buy1CardLabel, _buyXXCardsLabel, _price1CardsLabel, _priceXXCardsLabel,
                        _iconBuy1Card, _iconBuyCards, _risingPriceLabel, _buttonsWidget, _soldoutWidget,
                        _dummySpawn, _readyLabel, _cardToSpawn, _scale, _maxCardsAtTheSameTime,
                        _timeArriving))
};

}  // namespace KT::Common::UI::Popups::Presenters

namespace KT::Common::UI::Popups::Controllers {

/// Sells the copies in one slot of the card shop. A card that is new to the player is then shown on the map.
class PopupShopBuyCardsController final : public PopupViewController {
 public:
  PopupShopBuyCardsController(SharedCard card, std::shared_ptr<UnitCardShopItem> item,
                              Callback<void()> onClose);

  void ShowView() override;
  /// Harmless when it is closed.
  void HideView() override;
  /// With the popup for missing gold, and without telling the opener.
  void ForceClosePopup();

 private:
  using View = Presenters::PopupShopBuyCardsPresenter;

  void OnBuyClicked(bool isSingle);
  /// Does nothing unless the slot is as it was when the price was named, and the player has all of it.
  void BuyCard(int price, bool isSingle, int boughtBefore);
  void ShowNewCard();

  SharedCard _card;
  std::shared_ptr<UnitCardShopItem> _item;
  std::string _poolId;
  Callback<void()> _onClose;
  Ref<PopupOutOfResourcesViewController> _popupOutResources;
  BackAction _backAction;
};

}  // namespace KT::Common::UI::Popups::Controllers

namespace KT {
using Common::UI::Popups::Controllers::PopupShopBuyCardsController;
}
