#pragma once

#include "game/events/ChestEvents.h"
#include "game/shop/BuyItemEventArgs.h"
#include "game/shop/screen/ShopViewPresenter.h"
#include "game/ui/views/BackAction.h"
#include "game/ui/views/BaseViewController.h"

namespace KT::Common::UI::Popups::Controllers {
class PopupShopBuyCardsController;
}

namespace KT {

/// The shop: a tab for each category, with the present offers in front of its items. It sells offers, cards
/// and what costs real money, and hands chests and packs to its owner through `BuyItem`.
class ShopViewController final : public BaseViewController {
 public:
  using OpenSource = Events::ShopOpenedEvent::OpenSource;
  static constexpr int kNoItem = std::numeric_limits<int>::max();

  Event<Model::Shop::Events::BuyItemEventArgs&> BuyItem;
  Event<> ShopShown;
  Event<> ShopHidden;

  ShopViewController();

  // The source `None` keeps the last one. Each does nothing while its tab is showing.
  void ShowDragonsShopView(OpenSource source, bool hideTabs);
  /// An explanation takes the place of the hidden tabs.
  void ShowChestView(OpenSource source, int idToCenterOn, bool hideTabs, std::string explanation = {});
  /// For gold or gems. Tabs that were hidden stay so until the shop closes.
  void ShowResourceView(TypeShop tab, OpenSource source, bool hideTabs);
  void ShowRefill(Resource::Type resourceType);
  void SwitchTo(TypeShop tab, int idToCenterOn = kNoItem);

  /// Builds the screen anew, also when it is open.
  void ShowView() override;
  void HideView() override;
  void CloseButton();
  bool IsShopOpened() const { return _presenter && _presenter->IsShown(); }
  /// While a chest is opened the screen is there but inactive.
  void SetIsScreenActive(bool isActive);

  ShopItemViewPresenter* GetItemViewPresenterById(int id) const;
  /// The cells of the recycling grid, each with the item that it shows.
  std::vector<std::pair<ShopItemViewPresenter*, std::shared_ptr<ShopItem>>> GetFullyVisibleDragons() const;
  /// The cell for an item of the category.
  static const SceneObject& GetViewElementPrefabForCategory(const ShopCategoryModel& category);
  static ShopItemList FilterUnlockedDragonItems(ShopItemList items);
  static ShopItemList FilterAllowedDragonToBuy(ShopItemList items);
  static ShopItemList FilterUnlockedItemsAndAllowedToBuy(ShopItemList items);
  /// In its natural size. A path without a picture switches the widget off.
  static void LoadTextureFromFileIntoUITexture(std::string_view path, Picture& picture);
  /// Behind what is sold for real money.
  void EnableIAPsBackground(bool isActive) { _presenter->ShowIAPSBackground(isActive); }
  SceneObject* GetViewElement(UIElementType type, const Quarrow::Attributes::AttrDic* data) override;
  bool IsBlocking3dView() const override { return true; }

 private:
  void InitViewData() override;
  void CleanViewData() override { _listening = nullptr; }
  void ListenToTheGame();
  void Open(TypeShop tab, OpenSource source, int idToCenterOn);
  void MakeTabs();
  void OnCategoryClicked(TypeShop tab);
  void ShowSelectedTab();
  void FillShelf();
  void ShowItems(ShopItemList items);
  void AddCell(const std::shared_ptr<ShopItem>& item);
  void SetViewPresenterValues(const std::shared_ptr<ShopItem>& item, ShopItemViewPresenter& cell);
  /// The recycling grid has moved a cell to another place of the list.
  void OnInitializeItem(SceneObject& cell, int realIndex);
  void EnableShopButtons(bool isActive);

  void RequestCards();
  void SetCardsLoaded(bool isOk);
  void OnCardsReloaded();
  void SendTracksShop();

  void OnItemBuyButtonClicked(int itemId);
  void OnOfferBuyButtonClicked(const OfferEventArgs& pressed);
  void BuyOffer(const std::string& offerId);
  void BuyWithMoney(const ShopItem& item);
  void OnPurchaseCompleted(const Events::ShopItemPurchaseCompletedEvent& event);
  void AnimationBuyOffer(const OfferPackShopItem& item);
  ShopOfferViewPresenter* FindOfferCell(const std::string& offerId) const;
  void OfferCards(const std::shared_ptr<UnitCardShopItem>& item);
  void UpdateCurrentElements();

  Ref<ShopViewPresenter> _presenter;
  /// In the order of the shelf.
  ShopItemList _shownShopItems;
  Ref<Common::UI::Popups::Controllers::PopupShopBuyCardsController> _popupShopBuyCards;
  /// The guard of what it listens to while it is open.
  std::unique_ptr<Watched> _listening;
  BackAction _backAction;
  OpenSource _openSource = OpenSource::ShopButton;
  TypeShop _selectedTab = TypeShop::DragonCards;
  bool _cardsLoaded = false;
  bool _isAwaitingCards = false;
  bool _hasOpenDragonCardTab = false;
  bool _hideTabs = false;
  /// Why the player sees the chests, if he has asked for something else.
  std::string _explanation;
};

}  // namespace KT
