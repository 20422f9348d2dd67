#include "game/shop/screen/ShopViewController.h"

#include "engine/core/Enums.h"
#include "engine/render/Texture.h"
#include "engine/resources/Assets.h"
#include "engine/ui/Pointer.h"
#include "engine/ui/TapSeries.h"
#include "engine/ui/widgets/Picture.h"
#include "framework/purchase/IGamePurchaseStore.h"
#include "game/events/CardEvents.h"
#include "game/events/TutorialEvents.h"
#include "game/hud/MapHud.h"
#include "game/model/GameData.h"
#include "game/model/cards/UnitBaseModel.h"
#include "game/model/leagues/LeagueModelList.h"
#include "game/model/shop/ShopJsonsData.h"
#include "game/player/UserData.h"
#include "game/player/cards/UnitBaseInstance.h"
#include "game/player/city/City.h"
#include "game/player/city/ResourceChecker.h"
#include "game/rewards/CollectChest.h"
#include "game/services/GameFunctionalityConfiguration.h"
#include "game/services/Notify.h"
#include "game/services/ServiceLocator.h"
#include "game/services/audio/AudioManager.h"
#include "game/shop/InAppPurchaseManager.h"
#include "game/shop/cells/ShopDragonCardViewPresenter.h"
#include "game/shop/popups/PopupShopBuyCards.h"
#include "game/ui/helpers/Extensions.h"
#include "game/ui/root/GUIController.h"
#include "game/utils/texts/Localize.h"

namespace KT {
namespace {

using namespace ShopSupport;
using namespace Utils::Extensions::AttrExtensions;

constexpr char kShopViewPath[] = "BuildMap/GUI/Shop/KTShopView";
constexpr char kCategoryPath[] = "BuildMap/GUI/Shop/KTShopCategoryView";
constexpr char kDefaultItemPath[] = "BuildMap/GUI/Shop/KTDefaultShopItemView";
constexpr char kSpecialItemPath[] = "BuildMap/GUI/Shop/KTSpecialShopItemView";
constexpr char kCardItemPath[] = "BuildMap/GUI/Shop/KTDragonCardShopItemView";
constexpr char kOfferItemPath[] = "BuildMap/GUI/Shop/KTOfferShopItemView";

const char* GetCellPath(const ShopItem& item) {
  switch (item.GetKind()) {
    case ShopItemKind::Offer:
      return kOfferItemPath;
    case ShopItemKind::Card:
      return kCardItemPath;
    default:
      return kSpecialItemPath;
  }
}

Model::Shop::Rarity GetRarity(const std::shared_ptr<ShopItem>& slot) {
  const int cardId = static_cast<const UnitCardShopItem&>(*slot).GetCardId();
  return Engine::Require(ServiceLocator::GetGameData()->FindUnitById(cardId))->Rarity;
}

/// The slots that have a card, the common ones first.
ShopItemList ListCards() {
  ShopItemList slots = GetShop().GetUnitCards();
  std::erase_if(slots,
                [](const auto& slot) { return static_cast<UnitCardShopItem&>(*slot).GetCardId() == 0; });
  std::ranges::reverse(slots);
  std::ranges::stable_sort(slots, {}, GetRarity);
  return slots;
}

ShopItemList ListItems(TypeShop tab) {
  ShopItemList items;
  for (const ShopCategoryModel& category : GetShop().GetCategories()) {
    if (category.Type == tab) items = category.Items;
  }
  std::ranges::sort(items, {}, &ShopItem::GetId);
  return items;
}

/// The items of the running offers, each with its contents noted.
ShopItemList ListOffers() {
  ShopItemList items;
  for (const auto& offer : GetShop().FindOffersPack(OfferPackModel::TypeOfferEnum::SHOP_OFFER)) {
    if (auto item = GetShop().PrepareOfferItem(*offer)) items.push_back(std::move(item));
  }
  return items;
}

}  // namespace

ShopViewController::ShopViewController() {
  if (GetPlayer().IsMainTutorialCompleted()) RequestCards();
  Listen<Events::ShopCardLoadedEvent>({this, [this](const auto&) { _cardsLoaded = true; }});
  Listen<Events::ShopCardResetEvent>({this, [this](const auto&) { _cardsLoaded = false; }});
}

// ---- opening

void ShopViewController::ShowDragonsShopView(OpenSource source, bool hideTabs) {
  _hideTabs = hideTabs;
  const bool isShowing = IsShopOpened() && _selectedTab == TypeShop::DragonCards;
  Open(TypeShop::DragonCards, source, kNoItem);
  // An earlier notice would make way for the page.
  if (!_cardsLoaded && !isShowing) Notify(Localize("HUD_SHOP_CARDS_NOT_LOADED_KEY"));
}

void ShopViewController::ShowChestView(OpenSource source, int idToCenterOn, bool hideTabs,
                                       std::string explanation) {
  _hideTabs = hideTabs;
  _explanation = std::move(explanation);
  Open(TypeShop::Chests, source, idToCenterOn);
}

void ShopViewController::ShowResourceView(TypeShop tab, OpenSource source, bool hideTabs) {
  _hideTabs = _hideTabs || hideTabs;
  _hasOpenDragonCardTab = false;
  Open(tab, source, kNoItem);
}

void ShopViewController::ShowRefill(Resource::Type resourceType) {
  if (resourceType == Resource::Type::GEMS) ShowResourceView(TypeShop::Gems, OpenSource::None, false);
  if (resourceType == Resource::Type::GOLD) ShowResourceView(TypeShop::Gold, OpenSource::None, false);
}

void ShopViewController::Open(TypeShop tab, OpenSource source, int idToCenterOn) {
  if (source != OpenSource::None) _openSource = source;
  if (!IsShopOpened() || _selectedTab != tab) SwitchTo(tab, idToCenterOn);
}

void ShopViewController::SwitchTo(TypeShop tab, int idToCenterOn) {
  _selectedTab = tab;
  if (IsShopOpened()) {
    ShowSelectedTab();
    Events::OpenShopTabEvent opened;
    opened.TabName = Engine::GetEnumName(tab);
    Raise(opened);
  } else {
    ShowView();
  }
  if (const auto* cell = GetItemViewPresenterById(idToCenterOn))
    _presenter->CenterViewOnThisItem(*cell, false);
}

void ShopViewController::ShowView() {
  BaseViewController::ShowView();
  Raise(Events::OpenShopEvent());
  RaiseCounters(false);
  _backAction.Take({this, &ShopViewController::CloseButton});
  if (!AreProductsLoaded())
    ServiceLocator::GetPurchaseStore()->LoadProducts(ServiceLocator::GetGameData()->GetIAPIds());
  MakeTabs();
  ShowSelectedTab();
}

void ShopViewController::InitViewData() {
  if (_presenter) Engine::Destroy(_presenter->GetObject());
  _presenter = CreateView<ShopViewPresenter>(kShopViewPath);
  _presenter->CloseButtonClicked.Add({this, &ShopViewController::CloseButton});
  _presenter->BackButtonClicked.Add({this, &ShopViewController::ShowView});
  _presenter->ViewWillShow.Add({this, [this] {
                                  ServiceLocator::GetMapHud()->HideXP(TypeTransition::DIRECT_MOVE);
                                  ShopShown();
                                }});
  _presenter->ViewDidHide.Add({this, [this] {
                                 ShopHidden();
                                 Raise(Events::CloseShopEvent());
                               }});
  _presenter->GetWrapGrid().OnInitializeItem = {this, &ShopViewController::OnInitializeItem};
  ListenToTheGame();
}

void ShopViewController::ListenToTheGame() {
  _listening = std::make_unique<Watched>();
  Watched* guard = _listening.get();
  const auto scroll = [this](const Events::ScrollToShopItemActionEvent& event) {
    if (const auto* cell = GetItemViewPresenterById(GetSafeIntValue(event.ActionData.get(), "ItemId")))
      _presenter->CenterViewOnThisItem(*cell, GetSafeBoolValue(event.ActionData.get(), "TabChanged"));
  };
  const auto resetCards = [this](const auto&) {
    if (_selectedTab == TypeShop::DragonCards) _presenter->ResetShopCards();
  };
  const auto refreshPrices = [this](const auto&) {
    for (auto* cell : _presenter->GetCells()) {
      const auto item = GetShop().FindItemById(cell->GetId());
      if (auto* offer = dynamic_cast<ShopOfferViewPresenter*>(cell)) {
        offer->RefreshPrice();
      } else if (item && item->GetKind() == ShopItemKind::Gold) {
        cell->ShowSoftPrice(*item);
      }
    }
  };
  const auto stepAside = [this](const Events::CollectChestEvent& event) {
    SetIsScreenActive(event.ShowScreen);
    if (event.DestroyView) HideView();
  };
  Listen<Events::ScrollToShopItemActionEvent>({guard, scroll});
  Listen<Events::ShopItemPurchaseCompletedEvent>(
      {guard, [this](const auto& event) { OnPurchaseCompleted(event); }});
  Listen<Events::ShopCardReloadEvent>({guard, [this](const auto&) { OnCardsReloaded(); }});
  Listen<Events::ShopCardResetEvent>({guard, resetCards});
  Listen<Events::ResetOfferPackEvent>({guard, [this](const auto&) { _presenter->ResetOffers(); }});
  Listen<Events::OfferRefreshPrice>({guard, refreshPrices});
  Listen<Events::CollectChestEvent>({guard, stepAside});
}

void ShopViewController::SetIsScreenActive(bool isActive) {
  if (_presenter) _presenter->GetObject()->SetIsActive(isActive);
}

// ---- closing

void ShopViewController::CloseButton() {
  // The chest would stay closed.
  if (_presenter && _presenter->IsChestComing()) return;
  GetShop().ShopHasBeenOpened();
  Raise(Events::RefreshOfferPackEvent());
  HideView();
}

void ShopViewController::HideView() {
  if (!IsShown()) return;
  _backAction.Release();
  if (!_hideTabs || ServiceLocator::GetMapHud()->CanShowTutorials())
    ServiceLocator::GetMapHud()->ShowXP(TypeTransition::DIRECT_MOVE);
  _popupShopBuyCards = nullptr;
  _hideTabs = _hasOpenDragonCardTab = _isAwaitingCards = false;
  _explanation.clear();
  BaseViewController::HideView();
  RaiseCollectChest(ChestScreens::ComeBack);
  Raise(Events::RefreshDragonCardEvent());
  Raise(Events::CloseShopEvent());
  Raise(Events::RestoreLayerResourceBarEvent(-1));
  RaiseButtonSound("CloseShop");
  if (ShopViewPresenter* view = _presenter.Get())
    view->Hide({view, [view] { Engine::Destroy(view->GetObject()); }});
}

// ---- tabs and cells

void ShopViewController::MakeTabs() {
  for (const ShopCategoryModel& category : GetShop().GetCategories()) {
    ShopCategoryViewPresenter& tab = _presenter->AddCategory(Views::LoadTemplate(kCategoryPath));
    tab.Init(category);
    tab.Clicked.Add({this, [this, type = category.Type] { OnCategoryClicked(type); }});
  }
  _hideTabs ? _presenter->HideCategoriesView() : _presenter->ShowCategoriesViewPresenters();
}

void ShopViewController::OnCategoryClicked(TypeShop tab) {
  if (ServiceLocator::GetGameFunctionalityConfiguration()->IsFunctionalityEnabled(
          GameFunctionalityType::ForceShopHabitatTab))
    return;
  _presenter->ShowShopError({});
  if (GetPlayer().IsBattleTrainingFinished() || tab == TypeShop::Gold || tab == TypeShop::Gems)
    return Open(tab, OpenSource::None, kNoItem);
  const auto* firstLeague =
      Engine::Require(ServiceLocator::GetGameData()->GetLeagues().GetByNameID("league_01"));
  Notify(Localize("NOT_AVAILABLE_IN_LEAGUE", Localize(firstLeague->NameLeagueKey)));
}

void ShopViewController::ShowSelectedTab() {
  if (const auto popup = std::exchange(_popupShopBuyCards, nullptr)) popup->ForceClosePopup();
  const bool showsCards = _selectedTab == TypeShop::DragonCards;
  if (showsCards) {
    if (!_hasOpenDragonCardTab) SendTracksShop();
    GetShop().ShopHasBeenOpened();
  }
  _presenter->CheckIfShowExtraInfo(_selectedTab);
  if (_selectedTab == TypeShop::Chests) _presenter->SetExtraInfo(Localize("SHOP_TITLE_CHEST_2_KEY"));
  _presenter->SelectCategory(_selectedTab);

  _isAwaitingCards = showsCards && !_cardsLoaded;
  _isAwaitingCards ? _presenter->ShowLoadingCardsState() : _presenter->RefreshShopCards();
  GetShop().DropExpiredOffers(OfferPackModel::TypeOfferEnum::SHOP_OFFER);
  FillShelf();
  EnterViewStack();
  if (_isAwaitingCards) RequestCards();
}

void ShopViewController::FillShelf() {
  _presenter->SetExplanation(_selectedTab == TypeShop::Chests ? _explanation : "");
  const bool showsCards = _selectedTab == TypeShop::DragonCards;
  ShopItemList items = ListOffers();
  if (!_isAwaitingCards)
    std::ranges::copy(showsCards ? ListCards() : ListItems(_selectedTab), std::back_inserter(items));
  ShowItems(std::move(items));
  EnableShopButtons(true);
}

void ShopViewController::ShowItems(ShopItemList items) {
  std::erase_if(items, [](const auto& item) { return item->IsHidden(); });
  _shownShopItems = FilterUnlockedDragonItems(std::move(items));
  _presenter->DestroyItemsInView();
  for (const auto& item : _shownShopItems) AddCell(item);
  _presenter->ShowShopItemViewPresenters();
}

void ShopViewController::AddCell(const std::shared_ptr<ShopItem>& item) {
  ShopItemViewPresenter& cell = _presenter->AddCell(Views::LoadTemplate(GetCellPath(*item)));
  if (auto* offer = dynamic_cast<ShopOfferViewPresenter*>(&cell))
    offer->BuyButtonOfferPressed.Add({this, &ShopViewController::OnOfferBuyButtonClicked});
  cell.BuyButtonPressed.Add({this, [this, &cell] { OnItemBuyButtonClicked(cell.GetId()); }});
  SetViewPresenterValues(item, cell);
}

void ShopViewController::SetViewPresenterValues(const std::shared_ptr<ShopItem>& item,
                                                ShopItemViewPresenter& cell) {
  switch (item->GetKind()) {
    case ShopItemKind::Refill:
      return cell.ShowAsRefill(static_cast<const ResourceShopItem&>(*item));
    case ShopItemKind::Gold:
      return cell.ShowAsCoins(static_cast<const ResourceShopItem&>(*item));
    case ShopItemKind::Gems:
      return cell.ShowAsGems(static_cast<const ResourceShopItem&>(*item));
    case ShopItemKind::Chest:
      return cell.ShowAsChest(static_cast<const ChestItem&>(*item));
    case ShopItemKind::Card:
      return dynamic_cast<ShopDragonCardViewPresenter&>(cell).SetInfo(
          std::static_pointer_cast<UnitCardShopItem>(item));
    case ShopItemKind::Offer:
      const auto& offer = static_cast<const OfferPackShopItem&>(*item);
      return dynamic_cast<ShopOfferViewPresenter&>(cell).SetInfo(
          offer, *Engine::Require(GetShop().FindOfferByOfferId(offer.GetOfferId())), true);
  }
}

/// Gem packs stay off until the phone's store has told its prices.
void ShopViewController::EnableShopButtons(bool isActive) {
  for (auto* cell : _presenter->GetCells()) {
    const auto item = GetShop().FindItemById(cell->GetId());
    const bool isForMoney = item && item->GetKind() == ShopItemKind::Gems;
    cell->EnableBuyButton(isActive && (!isForMoney || AreProductsLoaded()));
  }
}

ShopItemViewPresenter* ShopViewController::GetItemViewPresenterById(int id) const {
  if (!IsShopOpened()) return nullptr;
  const auto cells = _presenter->GetCells();
  const auto cell = std::ranges::find(cells, id, &BaseViewPresenter::GetId);
  return cell == cells.end() ? nullptr : *cell;
}

// ---- the recycling grid

void ShopViewController::OnInitializeItem(SceneObject& cell, int realIndex) {
  SetViewPresenterValues(Engine::At(_shownShopItems, realIndex),
                         Views::GetPresenter<ShopItemViewPresenter>(cell));
}

std::vector<std::pair<ShopItemViewPresenter*, std::shared_ptr<ShopItem>>>
ShopViewController::GetFullyVisibleDragons() const {
  std::vector<std::pair<ShopItemViewPresenter*, std::shared_ptr<ShopItem>>> shown;
  for (auto* cell : _presenter->GetCells()) {
    const int index = _presenter->GetWrapGrid().GetIndexForElement(*cell->GetObject());
    shown.emplace_back(cell, Engine::At(_shownShopItems, index));
  }
  return shown;
}

const SceneObject& ShopViewController::GetViewElementPrefabForCategory(const ShopCategoryModel& category) {
  return Views::LoadTemplate(category.IsDragonCardsCategory() ? kCardItemPath : kDefaultItemPath);
}

// ---- lists of items

ShopItemList ShopViewController::FilterUnlockedDragonItems(ShopItemList items) {
  std::erase_if(items, [](const auto& item) { return !item->IsUnlocked(); });
  return items;
}

ShopItemList ShopViewController::FilterAllowedDragonToBuy(ShopItemList items) {
  std::erase_if(items, [](const auto& item) { return !item->IsAllowedToBuy(); });
  return items;
}

ShopItemList ShopViewController::FilterUnlockedItemsAndAllowedToBuy(ShopItemList items) {
  return FilterAllowedDragonToBuy(FilterUnlockedDragonItems(std::move(items)));
}

void ShopViewController::LoadTextureFromFileIntoUITexture(std::string_view path, Picture& picture) {
  auto texture = Engine::Assets::Get().Load<Engine::Texture>(path);
  picture.SetIsEnabled(texture != nullptr);
  if (!texture) return;
  picture.SetWidth(texture->GetWidth());
  picture.SetHeight(texture->GetHeight());
  picture.SetTexture(std::move(texture));
}

// ---- tutorials

SceneObject* ShopViewController::GetViewElement(UIElementType type,
                                                const Quarrow::Attributes::AttrDic* data) {
  if (type != UIElementType::ShopTab || !_presenter) return nullptr;
  for (auto* tab : _presenter->GetCategories()) {
    if (tab->GetHumanId() == GetSafeStringValue(data, "TabName")) return tab->GetObject();
  }
  return nullptr;
}

// ---- the pool of cards

void ShopViewController::RequestCards() {
  GetShop().GetShopCardsModel().RefreshCards({this, &ShopViewController::SetCardsLoaded}, false);
}

void ShopViewController::SetCardsLoaded(bool isOk) {
  if (isOk) _cardsLoaded = true;
  if (!IsShopOpened() || _selectedTab != TypeShop::DragonCards) return;
  if (!isOk) return _presenter->ResetShopCards();
  if (_isAwaitingCards) OnCardsReloaded();
}

void ShopViewController::OnCardsReloaded() {
  _cardsLoaded = true;
  // What was missing may be on sale now.
  _explanation.clear();
  // With the cards come new offers, which stand on every tab.
  if (_selectedTab != TypeShop::DragonCards) return FillShelf();
  _hasOpenDragonCardTab = false;
  SwitchTo(TypeShop::DragonCards);
}

void ShopViewController::SendTracksShop() {
  _hasOpenDragonCardTab = true;
  for (const auto& item : ListCards()) {
    const auto& slot = static_cast<const UnitCardShopItem&>(*item);
    const auto bought = FindCardsBought(slot);
    const std::vector<int>& prices = slot.GetPricesCard();
    if (!bought || prices.empty()) continue;
    const int price = Engine::At(prices, std::min(*bought, static_cast<int>(prices.size()) - 1));
    Raise(Events::ShopCardOpenedEvent(_openSource, slot.GetCardId(), GetRarity(item), price,
                                      Engine::GetEnumName(slot.GetTypeResource())));
  }
  for (const auto& offer : GetShop().FindOffersPack(OfferPackModel::TypeOfferEnum::SHOP_OFFER))
    TrackShownOffer(*offer);
}

// ---- buying

void ShopViewController::OnItemBuyButtonClicked(int itemId) {
  _presenter->ShowShopError({});
  const auto item = GetShop().GetItemById(itemId);
  if (item->GetPriceShopResourceType() == EShopResourceType::Cash) {
    // A quick store may have sold it already.
    if (!Engine::Pointer::Get().IsSecondClick()) BuyWithMoney(*item);
    return;
  }
  if (const auto slot = std::dynamic_pointer_cast<UnitCardShopItem>(item)) return OfferCards(slot);
  Model::Shop::Events::BuyItemEventArgs purchase(this, item, "shop");
  BuyItem(purchase);
}

void ShopViewController::OnOfferBuyButtonClicked(const OfferEventArgs& pressed) {
  // It may have moved to where the last one was bought.
  if (Engine::Pointer::Get().IsSecondClick()) return;
  _presenter->ShowShopError({});
  const auto& offer = pressed.OfferPackModel;
  // The backend has withdrawn it since the shelf was filled.
  if (!offer || offer->HasBought) return ShowSelectedTab();
  const ShopItemJsonModel& row = GetRow(offer->ShopItemId);
  if (row.PriceResourceType == EShopResourceType::Cash) {
    offer->TimerStopped = true;
    return BuyWithMoney(*Engine::Require(GetShop().PrepareOfferItem(*offer)));
  }

  const Resource::Type currency = Resource::FromShopResourceType(row.PriceResourceType);
  if (GetPlayer().GetCity().CanPayResourcePrice(currency, row.Price)) return BuyOffer(offer->IdOffer);
  if (currency == Resource::Type::GOLD) {
    GetPlayer().GetCity().GetResourceChecker().NoResourcesAvailablePopup(
        currency, row.Price, {this, [this, id = offer->IdOffer](bool) { BuyOffer(id); }}, {}, true);
  } else {
    SwitchTo(TypeShop::Gems);
    Notify(Localize("NOT_ENOUGHT_RESOURCES_TO_BUY_KEY"));
  }
}

void ShopViewController::BuyOffer(const std::string& offerId) {
  const auto item = BuyOfferWithSoftCurrency(offerId);
  if (!item) return;
  Raise(Events::OfferRefreshPrice());
  if (IsShopOpened()) AnimationBuyOffer(*item);
}

void ShopViewController::BuyWithMoney(const ShopItem& item) {
  Raise(Events::LockBackButton());
  EnableShopButtons(false);
  ServiceLocator::GetInAppPurchaseManager()->Purchase(item);
}

void ShopViewController::OnPurchaseCompleted(const Events::ShopItemPurchaseCompletedEvent& event) {
  const ShopItem& item = *event.ShopItem;
  const auto offer = GetShop().FindOfferByOfferId(GetShop().Describe(item).OfferId);
  // The popup of the calendar offers ends its own purchases.
  if (offer && offer->TypeOffer == OfferPackModel::TypeOfferEnum::CALENDAR) return;
  Raise(Events::UnlockBackButton());
  EnableShopButtons(true);
  if (event.ResponseType != Quarrow::Purchase::PurchaseResponseType::Complete) {
    if (offer) offer->TimerStopped = false;
    // The next tap is another try, however soon it comes.
    Engine::TapSeries::Get().End();
    return;
  }

  _presenter->ShowShopError({});
  if (const auto* bought = dynamic_cast<const OfferPackShopItem*>(&item)) return AnimationBuyOffer(*bought);
  const auto* pack = dynamic_cast<const ResourceShopItem*>(&item);
  if (const auto* cell = GetItemViewPresenterById(item.GetId()); cell && pack) {
    FlyToCounter(pack->GetGrantedResourceType(), pack->GetGrantedAmount(), cell->GetBuyButtonPosition(),
                 _presenter->GetObject()->GetLayer());
  }
  Raise(Events::OfferRefreshPrice());
}

void ShopViewController::AnimationBuyOffer(const OfferPackShopItem& item) {
  const auto finish = [this, offerId = item.GetOfferId()] {
    GetShop().RemoveOfferPack(offerId);
    if (IsShopOpened()) ShowSelectedTab();
  };
  _presenter->AnimationBuyOffer(item, FindOfferCell(item.GetOfferId()), {this, finish});
}

ShopOfferViewPresenter* ShopViewController::FindOfferCell(const std::string& offerId) const {
  if (!IsShopOpened()) return nullptr;
  for (auto* cell : _presenter->GetCells()) {
    auto* offer = dynamic_cast<ShopOfferViewPresenter*>(cell);
    if (offer && offer->GetOfferId() == offerId) return offer;
  }
  return nullptr;
}

void ShopViewController::OfferCards(const std::shared_ptr<UnitCardShopItem>& item) {
  const auto bought = FindCardsBought(*item);
  if (!bought || item->GetCardId() == 0) return;
  if (*bought >= std::ssize(item->GetPricesCard()))
    return Notify(Localize("NOTIFICATION_CARDS_ARE_NOT_LOADED_YET_KEY"));
  const SharedCard card = MakeCardData(item->GetCardId());
  if (card->UnitInstance->IsMaxLevel()) return Notify(Localize("NOTIFICATION_TRY_SHOP_MAX_CARDS_KEY"));
  if (_popupShopBuyCards && _popupShopBuyCards->IsShown()) return;
  const auto popup = Make<PopupShopBuyCardsController>(
      card, item, Callback<void()>(this, &ShopViewController::UpdateCurrentElements));
  _popupShopBuyCards = popup;
  popup->ShowView();
}

void ShopViewController::UpdateCurrentElements() {
  _popupShopBuyCards = nullptr;
  if (!IsShopOpened()) return;
  for (auto* cell : _presenter->GetCells()) {
    if (auto* card = dynamic_cast<ShopDragonCardViewPresenter*>(cell)) card->ReloadInfo();
  }
  // Gems may have paid for missing gold.
  Raise(Events::OfferRefreshPrice());
}

}  // namespace KT
