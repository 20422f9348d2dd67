#pragma once

#include "engine/ui/controls/Button.h"
#include "game/shop/ShopSupport.h"
#include "game/ui/cards/ReplicatorWidget.h"
#include "game/ui/tooltips/TooltipShopOfferViewPresenter.h"

namespace KT::BuildMap::UI::Shop::Presenters {

/// A cell of the shop's list. It is filled once, and its id is that of its item. Each template has only the
/// parts that its kind of item needs.
class ShopItemViewPresenter : public BaseViewPresenter {
 public:
  Event<> BuyButtonPressed;

  /// A gold pack, or a share of what the purse holds.
  void ShowAsRefill(const ResourceShopItem& item);
  void ShowAsCoins(const ResourceShopItem& item);
  void ShowAsGems(const ResourceShopItem& item);
  void ShowAsChest(const ChestItem& item);
  void ShowDebugItem(const ShopItem& item);
  /// In gold or gems; red while the purse holds less.
  void ShowSoftPrice(const ShopItem& item);
  /// The button with the price, or else the reason why the item can't be bought.
  void ToggleButtonAndDisabledGroup(const ShopItem& item, const std::string& disabledStr, float buildTime);
  static void TintReplicatorWidgetElements(const ReplicatorWidget& widget, const Color& color);

  /// It lasts through the transitions, which switch all buttons on.
  void EnableBuyButton(bool isEnabled);
  void ActivateButtons() override;
  Vector3 GetBuyButtonPosition() const { return _buyButton->GetTransform().GetPosition(); }
  void OnBuyButtonPressed();

 protected:
  void AwakeEngineMsg() override;
  virtual void RaiseBuy() { BuyButtonPressed(); }

  Ref<Label> _itemNameLbl;
  OptionalRef<Label> _descriptionLbl;
  Ref<Button> _buyButton;
  Ref<Label> _priceLbl;
  Ref<Sprite> _priceResourceSp;
  OptionalRef<Label> _priceNoIconLbl;

 private:
  void CommonInitialization(const ShopItem& item, const std::string& itemName,
                            const std::string& thumbnailPath);
  void SetResourceSprite(Resource::Type resource);
  void ShowChestContents(const Model::Chests::ChestModel& chest, const std::string& progressionId,
                         const char* cardIcon);

  OptionalRef<Picture> _itemTex;
  OptionalRef<SceneObject> _disabledGrp;
  OptionalRef<Label> _disabledLbl;
  OptionalRef<SceneObject> _buildingTimeGrp;
  OptionalRef<Label> _buildingTimeLbl;
  OptionalRef<SceneObject> _chestObject;
  OptionalRef<Picture> _textureChest;
  OptionalRef<Label> _leagueNameLabel;
  OptionalRef<Label> _normalNumCardLabel;
  OptionalRef<Sprite> _cardsBackground;
  /// Its children are the lines for gold, for rare cards and for the best cards.
  OptionalRef<Sprite> _backgroundRewards;
  int _heightBackground = 0;
  bool _isBuyEnabled = true;

  BOOST_DESCRIBE_CLASS(ShopItemViewPresenter, (BaseViewPresenter), (OnBuyButtonPressed),
                       (_itemNameLbl, _descriptionLbl, _buyButton, _priceLbl, _priceResourceSp,
                        _priceNoIconLbl),
                       (_itemTex, _disabledGrp, _disabledLbl, _buildingTimeGrp, _buildingTimeLbl,
                        _chestObject, _textureChest, _leagueNameLabel, _normalNumCardLabel, _cardsBackground,
                        _backgroundRewards))
};

/// "2 legendary cards" or "3 epic or more", with the number in its colour.
std::string DescribeBestCards(bool areLegendary, int count);

}  // namespace KT::BuildMap::UI::Shop::Presenters

namespace KT {
using BuildMap::UI::Shop::Presenters::ShopItemViewPresenter;
}
