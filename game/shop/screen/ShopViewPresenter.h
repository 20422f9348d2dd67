#pragma once

#include "engine/ui/layout/Grid.h"
#include "engine/ui/layout/ScrollView.h"
#include "game/shop/cells/ShopOfferViewPresenter.h"
#include "game/ui/lists/UIWrapGrid.h"

namespace KT::BuildMap::UI::Shop::Presenters {

/// A tab of the shop.
class ShopCategoryViewPresenter final : public BaseViewPresenter {
 public:
  Event<> Clicked;

  void Init(const ShopCategoryModel& category);
  TypeShop GetType() const { return _type; }
  const std::string& GetName() const { return _categoryLabel->GetText(); }
  void SetIsSelected(bool isSelected);
  void OnClicked();

 private:
  Ref<Label> _categoryLabel;
  Ref<Sprite> _backgroundSprite;
  Ref<SceneObject> _highlightSprite;
  Ref<Sprite> _gemSprite;
  Ref<SceneObject> _container2Resources;
  Color _selectedColor;
  Color _unselectedColor;
  TypeShop _type = TypeShop::Invalid;

  BOOST_DESCRIBE_CLASS(ShopCategoryViewPresenter, (BaseViewPresenter), (OnClicked), (),
                       (_categoryLabel, _backgroundSprite, _highlightSprite, _gemSprite, _container2Resources,
                        _selectedColor, _unselectedColor))
};

/// The shop's screen: a row of tabs over a shelf of cells, and a line about what is on it.
class ShopViewPresenter final : public BaseViewPresenter {
 public:
  Event<> CloseButtonClicked;
  /// Has the shop built anew.
  Event<> BackButtonClicked;
  void OnCloseButtonClicked() { CloseButtonClicked(); }
  void OnBackButtonClicked() { BackButtonClicked(); }
  bool IsChestComing() const { return _isChestComing; }
  void EnableCloseButton(bool isEnabled) { _closeButton->SetIsEnabled(isEnabled); }

  // ---- tabs

  ShopCategoryViewPresenter& AddCategory(const SceneObject& tabTemplate);
  std::vector<ShopCategoryViewPresenter*> GetCategories() const;
  /// In a centred row.
  void ShowCategoriesViewPresenters();
  void HideCategoriesView();
  /// Marks its tab. Where the tabs are hidden, the heading names it, since it isn't the whole shop.
  void SelectCategory(TypeShop type);

  // ---- cells

  ShopItemViewPresenter& AddCell(const SceneObject& cellTemplate);
  /// In the order of the shelf.
  std::vector<ShopItemViewPresenter*> GetCells() const;
  void DestroyItemsInView();
  /// Shows the screen too. While that fades in, the cells come one after another.
  void ShowShopItemViewPresenters();
  /// Lays the cells out and shows them once more.
  void Reload();
  /// Scrolls back to the first cell.
  void CenterView();
  /// Fits a long list into few cells. It rests while each item has a cell of its own.
  UIWrapGrid& GetWrapGrid() const { return *_wrapGrid; }
  /// Side by side, with a gap before and after each.
  static void LayoutItemWidgetsHorizontally(const std::vector<Widget*>& views, float offset);
  void CenterViewOnThisItem(const ShopItemViewPresenter& cell, bool isTabChanged);
  /// Lets the shelf be scrolled, or holds it where it is.
  void ResetScrollElements(bool active);
  /// Clears the shelf while the next pool of cards is awaited.
  void ResetShopCards();
  /// Takes the expired offers off the shelf.
  void ResetOffers();
  /// Gold and gems fly to their counters, and then the chest is opened. The cell may be null.
  void AnimationBuyOffer(const OfferPackShopItem& item, ShopOfferViewPresenter* cell,
                         Callback<void()> finished);

  // ---- the lines around the shelf

  void CheckIfShowExtraInfo(TypeShop type);
  void SetExtraInfo(std::string text) { _extraInfoLabel->SetText(std::move(text)); }
  /// In the place of the tabs, while those are hidden.
  void SetExplanation(std::string text) { _explanationLabel->SetText(std::move(text)); }
  void ShowLoadingCardsState();
  void RefreshShopCards() { _loadingIcon->SetIsActive(false); }
  void ShowShopError(std::string text) { _shopErrorLbl->SetText(std::move(text)); }
  void ShowIAPSBackground(bool isActive);

  void Hide(Callback<void()> endAnimationCallback = {}) override;
  void ActivateButtons() override;
  void OnFrame() override;

 private:
  void RelayoutScrollViewItems();
  Routine CenterOn(Ref<const SceneObject> cell);
  Routine RestAfterPurchase();
  Routine OpenChest(std::shared_ptr<Model::User::Chests::ChestInstance> chest, Ref<SceneObject> shaken,
                    Callback<void()> finished);

  Ref<Button> _closeButton;
  Ref<Label> _title;
  Ref<Widget> _categoriesContainer;
  Ref<Engine::ScrollView> _itemsContainer;
  Ref<Engine::Grid> _gridContainer;
  Ref<UIWrapGrid> _wrapGrid;
  Ref<Label> _shopErrorLbl;
  Ref<SceneObject> _backgroundIAPS;
  Ref<SceneObject> _loadingIcon;
  Ref<SceneObject> _lockedScreenForAnimations;
  /// A chest has been bought, and opens in a moment.
  bool _isChestComing = false;
  Ref<Label> _extraInfoLabel;
  Ref<Label> _explanationLabel;
  float _delayTimeBetweenEachItem = 0.05f;
  TypeShop _currentShop = TypeShop::Invalid;

  BOOST_DESCRIBE_CLASS(ShopViewPresenter, (BaseViewPresenter), (OnCloseButtonClicked, OnBackButtonClicked),
                       (),
                       (_closeButton, _title, _categoriesContainer, _itemsContainer, _gridContainer,
                        _wrapGrid, _shopErrorLbl, _backgroundIAPS, _loadingIcon, _lockedScreenForAnimations,
                        _extraInfoLabel, _explanationLabel, _delayTimeBetweenEachItem))
};

}  // namespace KT::BuildMap::UI::Shop::Presenters

namespace KT {
using BuildMap::UI::Shop::Presenters::ShopCategoryViewPresenter;
using BuildMap::UI::Shop::Presenters::ShopViewPresenter;
}  // namespace KT
