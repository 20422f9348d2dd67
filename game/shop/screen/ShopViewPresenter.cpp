#include "game/shop/screen/ShopViewPresenter.h"

#include "engine/core/Enums.h"
#include "engine/ui/UIRoot.h"
#include "framework/core/TimeUtils.h"
#include "game/services/audio/AudioManager.h"
#include "game/ui/helpers/Extensions.h"
#include "game/ui/lists/UICenterOnChild.h"
#include "game/ui/views/Views.h"
#include "game/utils/texts/GameTimeUtils.h"
#include "game/utils/texts/Localize.h"

namespace KT::BuildMap::UI::Shop::Presenters {
namespace {

using namespace ShopSupport;

ENGINE_REGISTER([] {
  Engine::Register<ShopCategoryViewPresenter>("KT.BuildMap.UI.Shop.Presenters.ShopCategoryViewPresenter");
  Engine::Register<ShopViewPresenter>("KT.BuildMap.UI.Shop.Presenters.ShopViewPresenter");
});

constexpr std::size_t kMostCellsCentered = 3;
constexpr float kTimeBeforeCentering = 0.2f;
constexpr float kTimeScaling = 0.5f;
constexpr float kScalarForScale = 0.1f;
constexpr float kDelayTimeToShowChest = 1;
constexpr float kTimeToRest = 1;

}  // namespace

// ---- tabs

void ShopCategoryViewPresenter::Init(const ShopCategoryModel& category) {
  _type = category.Type;
  SetHumanId(Engine::GetEnumName(_type));
  GetObject()->SetName(GetHumanId());
  _categoryLabel->SetText(category.GetShopName());
  _gemSprite->SetSprite(category.GetShopIcon());
  if (category.IsGemsCategory()) _backgroundSprite->SetSprite("bt-violet_shop");
  _gemSprite->GetObject()->SetIsActive(!category.IsDragonCardsCategory());
  _container2Resources->SetIsActive(category.IsDragonCardsCategory());
}

void ShopCategoryViewPresenter::SetIsSelected(bool isSelected) {
  _highlightSprite->SetIsActive(isSelected);
  _backgroundSprite->SetColor(isSelected ? _selectedColor : _unselectedColor);
}

void ShopCategoryViewPresenter::OnClicked() {
  RaiseButtonSound("ShopCategory");
  Clicked();
}

ShopCategoryViewPresenter& ShopViewPresenter::AddCategory(const SceneObject& tabTemplate) {
  return Views::GetPresenter<ShopCategoryViewPresenter>(
      *Engine::AddChild(*_categoriesContainer->GetObject(), tabTemplate));
}

std::vector<ShopCategoryViewPresenter*> ShopViewPresenter::GetCategories() const {
  return _categoriesContainer->GetObject()->FindAllBelow<ShopCategoryViewPresenter>(
      Engine::Search::Everything);
}

void ShopViewPresenter::ShowCategoriesViewPresenters() {
  Engine::LayOut(*_categoriesContainer->GetObject());
  _categoriesContainer->SetAlpha(1);
  for (auto* tab : GetCategories()) tab->ShowWithoutTransition();
}

void ShopViewPresenter::HideCategoriesView() {
  _categoriesContainer->GetObject()->SetIsActive(false);
}

void ShopViewPresenter::SelectCategory(TypeShop type) {
  const bool areTabsHidden = !_categoriesContainer->GetObject()->IsActive();
  for (auto* tab : GetCategories()) {
    tab->SetIsSelected(tab->GetType() == type);
    if (areTabsHidden && tab->GetType() == type) _title->SetText(tab->GetName());
  }
}

// ---- cells

ShopItemViewPresenter& ShopViewPresenter::AddCell(const SceneObject& cellTemplate) {
  return Views::GetPresenter<ShopItemViewPresenter>(
      *Engine::AddChild(*_gridContainer->GetObject(), cellTemplate));
}

std::vector<ShopItemViewPresenter*> ShopViewPresenter::GetCells() const {
  return _gridContainer->GetObject()->FindAllBelow<ShopItemViewPresenter>(Engine::Search::Everything);
}

void ShopViewPresenter::DestroyItemsInView() {
  ClearChildren(*_gridContainer->GetObject());
}

void ShopViewPresenter::ShowShopItemViewPresenters() {
  _wrapGrid->SetIsEnabled(false);
  Show();
  Reload();
}

void ShopViewPresenter::Reload() {
  const bool isOpen = GetViewState() == EViewState::Shown;
  RelayoutScrollViewItems();
  float delay = 0;
  for (auto* cell : GetCells()) {
    cell->SetShowTransitionDelayTime(delay);
    isOpen ? cell->ShowWithoutTransition() : cell->Show();
    delay += _delayTimeBetweenEachItem;
  }
  ResetScrollElements(true);
}

void ShopViewPresenter::RelayoutScrollViewItems() {
  const auto pivot = GetCells().size() <= kMostCellsCentered ? Engine::Pivot::Center : Engine::Pivot::Left;
  _gridContainer->SetPivot(pivot);
  _itemsContainer->SetContentPivot(pivot);
  _gridContainer->Reposition();
  _itemsContainer->StopSpring();
  _itemsContainer->ResetPosition();
}

void ShopViewPresenter::CenterView() {
  _itemsContainer->SetContentPivot(Engine::Pivot::Left);
  _gridContainer->Reposition();
  _itemsContainer->ResetPosition();
}

void ShopViewPresenter::LayoutItemWidgetsHorizontally(const std::vector<Widget*>& views, float offset) {
  float x = offset / 2;
  for (const Widget* view : views) {
    Vector3 place = view->GetTransform().GetLocalPosition();
    place.X = x;
    view->GetTransform().SetLocalPosition(place);
    x += static_cast<float>(view->GetWidth()) + offset;
  }
}

void ShopViewPresenter::ResetScrollElements(bool active) {
  if (!active) _itemsContainer->StopSpring();
  _itemsContainer->SetIsEnabled(active);
}

void ShopViewPresenter::CenterViewOnThisItem(const ShopItemViewPresenter& cell, bool isTabChanged) {
  ResetScrollElements(false);
  if (!isTabChanged) _itemsContainer->ResetPosition();
  Run(CenterOn(cell.GetObject()));
}

Routine ShopViewPresenter::CenterOn(Ref<const SceneObject> cell) {
  co_yield Seconds{kTimeBeforeCentering};
  ResetScrollElements(true);
  if (cell) CenterOnChild(*_itemsContainer, *cell);
}

void ShopViewPresenter::ResetShopCards() {
  for (auto* cell : GetCells()) cell->Hide({cell, [cell] { Engine::Destroy(cell->GetObject()); }});
  ShowLoadingCardsState();
}

void ShopViewPresenter::ResetOffers() {
  for (auto* cell : GetCells()) {
    const auto* offer = dynamic_cast<ShopOfferViewPresenter*>(cell);
    if (!offer || !offer->IsExpired()) continue;
    cell->SetIsScaleAnimated(true);
    cell->Hide({this, [this, cell] {
                  Engine::Destroy(cell->GetObject());
                  RelayoutScrollViewItems();
                }});
  }
}

// ---- a bought offer

void ShopViewPresenter::AnimationBuyOffer(const OfferPackShopItem& item, ShopOfferViewPresenter* cell,
                                          Callback<void()> finished) {
  if (!cell) return finished();
  for (const auto& view : cell->GetRewards()) {
    FlyToCounter(view->GetReward().ResourceType, view->GetReward().Amount, view->GetTransform().GetPosition(),
                 GetObject()->GetLayer());
  }
  if (!item.GetChestInstance()) {
    finished();
    Run(RestAfterPurchase());
    return;
  }
  Run(OpenChest(item.GetChestInstance(), cell->GetRewards().size() > 1 ? cell->GetObject() : nullptr,
                std::move(finished)));
}

/// The other offers have closed up, and a second tap would buy what lies under the finger now.
Routine ShopViewPresenter::RestAfterPurchase() {
  _lockedScreenForAnimations->SetIsActive(true);
  co_yield Seconds{kTimeToRest};
  _lockedScreenForAnimations->SetIsActive(false);
}

Routine ShopViewPresenter::OpenChest(std::shared_ptr<Model::User::Chests::ChestInstance> chest,
                                     Ref<SceneObject> shaken, Callback<void()> finished) {
  _lockedScreenForAnimations->SetIsActive(true);
  if (shaken) Tween::ShakeScale(*shaken, Vector3::One() * kScalarForScale, {kTimeScaling});
  const Seconds pause{shaken ? kDelayTimeToShowChest : 0};
  _isChestComing = true;
  co_yield pause;
  _isChestComing = false;
  _lockedScreenForAnimations->SetIsActive(false);
  OpenOfferChest(chest, finished);
}

// ---- the lines around the shelf

void ShopViewPresenter::CheckIfShowExtraInfo(TypeShop type) {
  _currentShop = type;
  _extraInfoLabel->GetObject()->SetIsActive(type == TypeShop::DragonCards || type == TypeShop::Chests);
}

void ShopViewPresenter::OnFrame() {
  if (_currentShop != TypeShop::DragonCards) return;
  const std::int64_t left =
      GetShop().GetShopCardsModel().GetExpirationTime() - Quarrow::Utils::TimeUtils::GetTimestamp();
  if (left < 0) return SetExtraInfo({});
  SetExtraInfo(Localize("HUD_SHOP_NEW_CARDS_APPEAR",
                        KT::Utils::GameTimeUtils::FormatTime(static_cast<float>(left), false)));
}

void ShopViewPresenter::ShowLoadingCardsState() {
  _loadingIcon->SetIsActive(true);
  SetExtraInfo({});
}

void ShopViewPresenter::ShowIAPSBackground(bool isActive) {
  _backgroundIAPS->SetIsActive(isActive);
  _loadingIcon->SetIsActive(isActive);
}

// ---- coming and going

void ShopViewPresenter::Hide(Callback<void()> endAnimationCallback) {
  for (auto* cell : GetCells()) cell->Hide();
  BaseViewPresenter::Hide(std::move(endAnimationCallback));
}

void ShopViewPresenter::ActivateButtons() {
  BaseViewPresenter::ActivateButtons();
  for (auto* cell : GetCells()) cell->ActivateButtons();
}

}  // namespace KT::BuildMap::UI::Shop::Presenters
