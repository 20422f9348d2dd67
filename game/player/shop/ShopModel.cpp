#include "game/player/shop/ShopModel.h"

#include "engine/core/Enums.h"
#include "framework/attributes/AttrDic.h"
#include "framework/attributes/AttrList.h"
#include "framework/core/text/Format.h"
#include "framework/events/EventDispatcher.h"
#include "framework/purchase/IGamePurchaseStore.h"
#include "game/events/ShopEvents.h"
#include "game/model/GameData.h"
#include "game/model/shop/ShopJsonsData.h"
#include "game/player/UserData.h"
#include "game/player/cards/UnitBaseInstance.h"
#include "game/player/shop/ShopItems.h"
#include "game/utils/LocalizationUtils.h"
#include "game/utils/Service.h"

namespace KT::Model::Shop {

using namespace ShopItems;

namespace {

struct TabLook {
  const char* Icon;
  const char* NameKey;
};

/// By `TypeShop`.
constexpr TabLook kTabLooks[] = {{"", ""},
                                 {"ic-card-pair", "HUD_SHOP_TAB_CARDS_KEY"},
                                 {"ic-chest-bronze", "HUD_SHOP_TAB_CHEST_KEY"},
                                 {"ic-gold", "HUD_SHOP_TAB_GOLD_KEY"},
                                 {"ic-gem", "HUD_SHOP_TAB_GEMS_KEY"}};

template <class Item>
std::vector<std::shared_ptr<Item>> OfClass(const ShopItemList& items) {
  std::vector<std::shared_ptr<Item>> found;
  for (const auto& item : items) {
    if (auto match = std::dynamic_pointer_cast<Item>(item)) found.push_back(std::move(match));
  }
  return found;
}

template <class Item>
ShopItemList ListTab(const ShopItemList& items) {
  const auto found = OfClass<Item>(items);
  ShopItemList tab(found.begin(), found.end());
  std::ranges::stable_sort(tab, std::greater(), &ShopItem::GetId);
  return tab;
}

/// 0 until the phone's store has told its prices.
float FindStorePrice(const std::string& productId) {
  const auto store = Service<Quarrow::Purchase::IGamePurchaseStore>();
  if (!store || !store->HasProductsLoaded()) return 0;
  for (const auto& product : store->GetProductList().value_or(std::vector<Quarrow::Purchase::Product>())) {
    if (product.Id == productId) return product.Price;
  }
  return 0;
}

}  // namespace

int ShopCategoryModel::GetAvailableItemsCount() const {
  return static_cast<int>(std::ranges::count_if(
      Items, [](const auto& item) { return item->IsAllowedToBuy() && !item->IsHidden(); }));
}

std::string ShopCategoryModel::GetShopIcon() const {
  return Engine::At(kTabLooks, Type).Icon;
}

std::string ShopCategoryModel::GetShopName() const {
  if (Type == TypeShop::Invalid) return {};
  return Quarrow::Locale::LocalizationUtils::GetLocalizedString(Engine::At(kTabLooks, Type).NameKey);
}

ShopModel::ShopModel(User::UserData& userData) : _userData(userData), _shopCards(userData) {
  UpdateItems();
}

// ---- Items

void ShopModel::UpdateItems() {
  const ShopItemList old =
      std::exchange(_items, ShopItemFactory::CreateFromJsonModel(
                                _userData.GetGameDataRef().GetShopData().ShopItemsData, _userData));
  // This runs after every league battle, and the backend isn't asked for its cards again then.
  for (const auto& slot : OfClass<UnitCardShopItem>(old)) {
    SetInfoCardShop(slot->GetId(), slot->GetCardId(), slot->GetTypeResource(), slot->GetPricesCard());
  }

  _categories = {{TypeShop::DragonCards, GetUnitCards()},
                 {TypeShop::Chests, GetChestShopLinks()},
                 {TypeShop::Gold, GetGold()},
                 {TypeShop::Gems, GetGems()}};
}

ShopItemList ShopModel::GetUnitCards() const {
  return ListTab<UnitCardShopItem>(_items);
}

ShopItemList ShopModel::GetChestShopLinks() const {
  return ListTab<ChestItem>(_items);
}

ShopItemList ShopModel::GetGold() const {
  return ListTab<GoldPackResourceShopItem>(_items);
}

ShopItemList ShopModel::GetGems() const {
  return ListTab<GemsPackResourceShopItem>(_items);
}

ShopItemList ShopModel::FilterHiddenItems(const ShopItemList& items) {
  ShopItemList shown(items.rbegin(), items.rend());
  std::erase_if(shown, [](const auto& item) { return item->IsHidden(); });
  return shown;
}

std::shared_ptr<ShopItem> ShopModel::FindItemById(int id) const {
  const auto item = std::ranges::find(_items, id, &ShopItem::GetId);
  return item == _items.end() ? nullptr : *item;
}

std::shared_ptr<ShopItem> ShopModel::FindItemByShopId(std::string_view id) const {
  const auto item = std::ranges::find(_items, id, &ShopItem::GetShopId);
  return item == _items.end() ? nullptr : *item;
}

std::shared_ptr<ShopItem> ShopModel::GetItemById(int id) const {
  if (auto item = FindItemById(id)) return item;
  throw Engine::KeyNotFoundError(Quarrow::Utils::Format("Could not find a ShopItem with id {0}", id));
}

int ShopModel::GetAvailableItemsCount() const {
  int count = 0;
  for (const ShopCategoryModel& tab : _categories) count += tab.GetAvailableItemsCount();
  return count;
}

int ShopModel::GetAvailableItemsCountButShopOnes() const {
  int count = 0;
  for (const ShopCategoryModel& tab : _categories) {
    if (!tab.IsDragonCardsCategory()) count += tab.GetAvailableItemsCount();
  }
  return count;
}

void ShopModel::ShopHasBeenOpened() {
  _shopCards.ShopHasBeenOpened();
  _isNewOfferRefreshed = false;
}

PaidItem ShopModel::Describe(const ShopItem& item) {
  const auto* offer = dynamic_cast<const OfferPackShopItem*>(&item);
  return {item.GetId(), offer ? offer->GetOfferId() : ""};
}

std::shared_ptr<ShopItem> ShopModel::FindItem(const PaidItem& paid) {
  if (paid.OfferId.empty()) return FindItemById(paid.ItemId);
  if (const auto shown = _offerItems.find(paid.OfferId); shown != _offerItems.end()) return shown->second;
  // Paid before the last restart. A later offer of that row has to do where the very one has gone.
  if (const auto offer = FindOfferByOfferId(paid.OfferId)) return PrepareOfferItem(*offer);
  return FindItemById(paid.ItemId);
}

// ---- The card shop

int ShopModel::GetMaxCardAllowed() const {
  int most = -1000;
  for (const auto& slot : OfClass<UnitCardShopItem>(_items)) {
    most = std::max(most, static_cast<int>(slot->GetPricesCard().size()));
  }
  return most;
}

void ShopModel::SetInfoCardShop(int slotId, int cardId, Resource::Type type, std::vector<int> pricesCard) {
  if (const auto slot = std::dynamic_pointer_cast<UnitCardShopItem>(FindItemById(slotId))) {
    slot->SetInfoCardShop(cardId, type, std::move(pricesCard));
  }
}

bool ShopModel::ExistCardToBuy(int id) const {
  return std::ranges::count(OfClass<UnitCardShopItem>(_items), id, &UnitCardShopItem::GetCardId) > 0;
}

void ShopModel::ResetShopDragonCards() {
  for (const auto& slot : OfClass<UnitCardShopItem>(_items)) slot->ResetCard();
  _shopCards.SetMarkInvalidExpirationTime();
  _userData.SaveState();
}

// ---- Offers

void ShopModel::ParseOffers(const Quarrow::Attributes::AttrDic& offers) {
  _offers.Clear();
  for (const auto& element : offers.Get(kOffersKey)->AsList()->GetElements()) {
    const auto offer = Engine::Make<OfferPackModel>();
    offer->ParseOffer(*element->AsDic(), _userData);
    if (offer->InvalidOffer) continue;
    if (_boughtOffers.contains(offer->IdOffer)) offer->BuyOffer();
    _offers[offer->IdOffer] = offer;
    AnnounceOffer(*offer);
  }

  auto id = offers.Get<std::string>(kUidOffersKey);
  const bool isNewList = _offersId.empty() || _offersId != id;
  _isNewOfferRefreshed =
      (isNewList || _isNewOfferRefreshed) && !FindOffersPack(TypeOfferEnum::SHOP_OFFER).empty();
  _offersId = std::move(id);
}

void ShopModel::AnnounceOffer(const OfferPackModel& offer) const {
  const auto& row = *_userData.GetGameDataRef().GetShopData().GetShopItemById(offer.ShopItemId);
  EShopResourceType currency = row.PriceResourceType;
  auto price = static_cast<float>(row.Price);
  if (currency == EShopResourceType::Cash) {
    if (const auto item = FindItemById(row.Id)) currency = item->GetPriceShopResourceType();
    price = FindStorePrice(row.ShopId);
  }
  _userData.GetGameEventsDispatcher().Raise(Common::Events::ShowOfferEvent(
      offer.TypeOffer == TypeOfferEnum::CALENDAR ? "calendar" : "shop_offer", row.AnalyticsCategory,
      row.AnalyticsSubCategory, row.Id, Engine::GetEnumName(currency), price, row.ShopId, true));
}

ShopModel::OfferList ShopModel::FindOffersPack(TypeOfferEnum typeOffer) const {
  // The backend doesn't know which cards are at their last level.
  const auto isWasted = [this](const Resource& part) {
    const auto* card =
        part.ResourceType == Resource::Type::CARD ? _userData.FindUnitByModelId(part.CardId) : nullptr;
    return card && card->IsMaxLevel();
  };
  OfferList shown;
  for (const auto& [id, offer] : _offers) {
    const bool isUseful = offer->HasBought || std::ranges::none_of(offer->GetResourcesToBuy(), isWasted);
    const bool isRunning =
        offer->IsPermanentOffer() || (offer->IsValidExpirationTime() && offer->GetDeltaTimeExpiration() > 0);
    if (offer->TypeOffer == typeOffer && offer->ShowOfferPack() && isRunning && isUseful)
      shown.push_back(offer);
  }
  return shown;
}

bool ShopModel::IsCardInOffer(int cardId) const {
  return std::ranges::any_of(FindOffersPack(TypeOfferEnum::SHOP_OFFER), [cardId](const auto& offer) {
    return std::ranges::count(offer->GetResourcesToBuy(), cardId, &Resource::CardId) > 0;
  });
}

std::shared_ptr<OfferPackModel> ShopModel::FindOfferPackMostPriority(TypeOfferEnum typeOffer) const {
  const OfferList shown = FindOffersPack(typeOffer);
  return shown.empty() ? nullptr : *std::ranges::min_element(shown, {}, &OfferPackModel::Priority);
}

std::shared_ptr<OfferPackModel> ShopModel::FindOfferByOfferId(std::string_view uid) const {
  const auto* offer = _offers.Find(uid);
  return offer ? *offer : nullptr;
}

std::shared_ptr<OfferPackShopItem> ShopModel::PrepareOfferItem(const OfferPackModel& offer) {
  const ShopItemJsonModel* row = _userData.GetGameDataRef().GetShopData().GetShopItemById(offer.ShopItemId);
  if (!row || !std::dynamic_pointer_cast<OfferPackShopItem>(FindItemById(row->Id))) return nullptr;
  std::shared_ptr<OfferPackShopItem>& item = _offerItems[offer.IdOffer];
  if (!item) item = Engine::Make<OfferPackShopItem>(*row, _userData);
  item->AddResourcesToBuy(offer.GetResourcesToBuy(),
                          {row->AnalyticsCategory, row->AnalyticsSubCategory, row->ShopId}, offer.IdOffer);
  return item;
}

std::shared_ptr<OfferPackModel> ShopModel::FindOfferByShopId(int shopId) const {
  for (const auto& [id, offer] : _offers) {
    if (offer->ShopItemId == shopId) return offer;
  }
  return nullptr;
}

void ShopModel::BuyOffer(std::string_view uid) {
  _boughtOffers.emplace(uid);
  if (const auto offer = FindOfferByOfferId(uid)) offer->BuyOffer();
}

void ShopModel::OfferPackExpired(std::string_view uid) {
  RemoveOfferPack(uid);
  RefreshOffers();
}

void ShopModel::DropExpiredOffers(TypeOfferEnum typeOffer) {
  std::vector<std::string> expired;
  for (const auto& [id, offer] : _offers) {
    if (offer->TypeOffer == typeOffer && offer->IsValidExpirationTime() &&
        offer->GetDeltaTimeExpiration() <= 0)
      expired.push_back(id);
  }
  for (const std::string& id : expired) RemoveOfferPack(id);
  if (!expired.empty()) RefreshOffers();
}

}  // namespace KT::Model::Shop
