#include "game/player/shop/ShopItems.h"

#include "engine/core/Enums.h"
#include "framework/core/Log.h"
#include "framework/purchase/PurchaseTypes.h"
#include "game/model/GameData.h"
#include "game/model/chests/ChestModelList.h"
#include "game/model/dragons/DragonModel.h"
#include "game/model/economy/CurrencyConverter.h"
#include "game/model/leagues/LeagueModel.h"
#include "game/model/shop/ShopJsonsData.h"
#include "game/model/spells/SpellModel.h"
#include "game/model/towers/BattleTowerModel.h"
#include "game/player/UserData.h"
#include "game/player/cards/UnitBaseInstance.h"
#include "game/player/chests/ChestInstance.h"
#include "game/player/city/City.h"
#include "game/player/shop/ShopModel.h"

namespace KT::Model::Shop::ShopItems {

namespace Amounts = User::Amounts;
using Engine::Make;
using User::Chests::ChestInstance;
using Type = Resource::Type;

namespace {

template <class Item>
bool Is(const ShopItem* item) {
  return dynamic_cast<const Item*>(item) != nullptr;
}

/// The smaller pack first, and after everything that is no `Pack`.
template <class Pack>
int CompareAmounts(const ResourceShopItem& item, const ShopItem* other) {
  const auto* pack = dynamic_cast<const Pack*>(other);
  return pack ? Amounts::Subtract(item.GetGrantedAmount(), pack->GetGrantedAmount()) : 1;
}

std::shared_ptr<ChestInstance> MakeChestOfCurrentLeague(const Chests::ChestModel* model,
                                                        const UserData& player) {
  const auto* league = player.GetCurrentLeague();
  return Make<ChestInstance>(model, league ? league->LeagueID : std::string());
}

}  // namespace

// ---- Gold and gems

ResourceShopItem::ResourceShopItem(const ShopItemJsonModel& row, EShopResourceType priceResourceType,
                                   UserData& userData, Type grantedResourceType, int grantedAmount)
    : ShopItem(row, priceResourceType, userData),
      _price(row.Price),
      _grantedResourceType(grantedResourceType),
      _grantedAmount(grantedAmount) {
  SetResourceImageName(row.ResourceImageName);
  SetAnalyticsResourceType(Engine::GetEnumName(grantedResourceType));
  SetAnalyticsQuantity(grantedAmount);
}

int ResourceShopItem::CompareTo(const ShopItem* other) const {
  return Is<ChestItem>(other) ? -1 : CompareAmounts<GemsPackResourceShopItem>(*this, other);
}

GoldPackResourceShopItem::GoldPackResourceShopItem(const ShopItemJsonModel& row, UserData& userData)
    : ResourceShopItem(row, EShopResourceType::Gems, userData, Type::GOLD, row.GrantedAmount) {}

bool GoldPackResourceShopItem::Consume(const Receipt& receipt) {
  GetUserDataRef().GetCity().AddResources(Type::GOLD, GetGrantedAmount(),
                                          {"BuyResources", receipt.ProductId});
  return true;
}

int GoldPackResourceShopItem::CompareTo(const ShopItem* other) const {
  return CompareAmounts<GoldPackResourceShopItem>(*this, other);
}

GemsPackResourceShopItem::GemsPackResourceShopItem(const ShopItemJsonModel& row, UserData& userData)
    : ResourceShopItem(row, EShopResourceType::Cash, userData, Type::GEMS, row.GrantedAmount) {}

bool GemsPackResourceShopItem::Consume(const Receipt& receipt) {
  GetUserDataRef().GetCity().AddResources(Type::GEMS, GetGrantedAmount(),
                                          {"Shop", "regular_pack", receipt.ProductId});
  return true;
}

int GemsPackResourceShopItem::CompareTo(const ShopItem* other) const {
  return CompareAmounts<GemsPackResourceShopItem>(*this, other);
}

ResourceFillShopItem::ResourceFillShopItem(const ShopItemJsonModel& row, UserData& userData)
    : ResourceShopItem(row, row.PriceResourceType, userData,
                       Resource::FromShopResourceType(row.GrantedResourceType), 0),
      _fraction(static_cast<float>(row.GrantedAmount) / 100) {}

int ResourceFillShopItem::GetCapacity() const {
  return GetUserDataRef().GetCity().GetMaxCapacityForResource(GetGrantedResourceType());
}

int ResourceFillShopItem::GetGrantedAmount() const {
  return std::max(Amounts::Truncate(static_cast<float>(GetCapacity()) * _fraction), 0);
}

int ResourceFillShopItem::GetPrice() const {
  return User::City::GetCurrencyConversion().ResourceToGems(GetGrantedResourceType(), GetGrantedAmount());
}

bool ResourceFillShopItem::HasEnoughResourcesToBuy() const {
  return GetPrice() >= 1 && ShopItem::HasEnoughResourcesToBuy();
}

int ResourceFillShopItem::CompareTo(const ShopItem* other) const {
  if (Is<GemsPackResourceShopItem>(other)) return -1;
  return Is<ResourceFillShopItem>(other) ? 0 : 1;
}

// ---- Chests

ChestItem::ChestItem(const ShopItemJsonModel& row, const Chests::ChestModel& chest, UserData& userData)
    : ShopItem(row, row.PriceResourceType, userData), _chest(&chest), _shopPrice(row.Price) {
  _description.clear();
  SetAnalyticsResourceType(row.EntityId);
  SetAnalyticsQuantity(1);
}

bool ChestItem::IsUnlocked() const {
  using Kind = Chests::ChestModel::ChestRewardType;
  const UserData& player = GetUserDataRef();
  const auto* contents = _chest->ProgressionInfo.Find(_chest->GetProgressId(player));
  if (!contents || contents->maxGold > 0 || contents->maxGems > 0) return true;
  const auto isOfUse = [&](const User::UnitBaseModel& card) {
    const auto* owned = player.FindUnitByModelId(card.Id);
    return card.IsInCollection(false) && _chest->CardsAmount(card.Rarity, contents->Id) > 0 &&
           !(owned && owned->IsMaxLevel());
  };
  const auto holds = [&](Kind kind, const auto& cards) {
    return _chest->Holds(kind) && std::ranges::any_of(cards, isOfUse);
  };
  const Game::GameData& game = player.GetGameDataRef();
  return holds(Kind::Dragons, game.GetDragons()) || holds(Kind::Spells, game.GetSpells()) ||
         holds(Kind::Defenses, game.GetBattleTowers());
}

bool ChestItem::Consume(const Receipt& receipt) {
  UserData& player = GetUserDataRef();
  const auto chest = MakeChestOfCurrentLeague(_chest, player);
  chest->TransactionId = receipt.OrderId;
  chest->AmountCash = _shopPrice;
  const std::string category = player.NextBoughtChestCategory;
  player.ConsumeChest(chest, category.empty() ? "BuyChest" : category);
  player.NextBoughtChestCategory.clear();
  return true;
}

int ChestItem::CompareTo(const ShopItem* other) const {
  return Is<ChestItem>(other) ? Amounts::Subtract(GetId(), other->GetId()) : 0;
}

// ---- Offers

OfferPackShopItem::OfferPackShopItem(const ShopItemJsonModel& row, UserData& userData)
    : ShopItem(row, EShopResourceType::Cash, userData) {}

int OfferPackShopItem::CompareTo(const ShopItem* other) const {
  return Is<OfferPackShopItem>(other) ? Amounts::Subtract(GetId(), other->GetId()) : 1;
}

void OfferPackShopItem::AddResourcesToBuy(std::vector<Resource> resourcesBought, User::Reason reason,
                                          std::string offerUID) {
  _goods = {std::move(resourcesBought), std::move(reason), std::move(offerUID)};
}

void OfferPackShopItem::NoteCurrentOffer() {
  const UserData& player = GetUserDataRef();
  const auto offer = player.GetShopDataModel().FindOfferByShopId(GetId());
  const ShopItemJsonModel* row = player.GetGameDataRef().GetShopData().GetShopItemById(GetId());
  if (!offer || !row) return;
  AddResourcesToBuy(offer->GetResourcesToBuy(),
                    {row->AnalyticsCategory, row->AnalyticsSubCategory, GetShopId()}, offer->IdOffer);
}

bool OfferPackShopItem::AddResourcesOffer() {
  // A purchase from before the last restart completes before any screen has shown the offer.
  if (!_goods.OfferId) NoteCurrentOffer();
  if (!_goods.OfferId) {
    LOG_E("Shop", "the item " + std::to_string(GetId()) + " was bought, but no offer is known for it");
    return false;
  }

  // A copy, since screens that hear of the gains note their offers anew.
  const Goods goods = _goods;
  _chestInstance = nullptr;
  GetUserDataRef().BuyOfferPack(*goods.OfferId);
  for (const Resource& resource : goods.Resources) Grant(resource, goods);
  return true;
}

void OfferPackShopItem::Grant(const Resource& resource, const Goods& goods) {
  UserData& player = GetUserDataRef();
  const Game::GameData& gameData = player.GetGameDataRef();
  if (resource.ResourceType == Type::CHEST) {
    _chestInstance = MakeChestOfCurrentLeague(gameData.GetChests().FindByNameId(resource.ChestName), player);
    _chestInstance->AmountCash = -1;
    _chestInstance->IsOfferChest = true;
    _chestInstance->SlotId = ChestInstance::kSlotForShop;
    // Saved with the purchase: the map opens it if no screen gets to.
    player.GetChestsPendingShop().push_back(_chestInstance);
  } else if (resource.ResourceType != Type::CARD) {
    player.GetCity().AddResources(resource.ResourceType, resource.Amount, goods.Why);
  } else if (const auto* card = gameData.FindUnitById(resource.CardId)) {
    if (player.IsUnitOwned(*card)) {
      player.BuyCardByOffer(*card, resource.Amount, goods.Why);
    } else {
      player.DiscoverUnit(card->Id, resource.Amount, goods.Why, false, true);
    }
  }
}

bool OfferPackShopItem::AddResources() {
  if (!AddResourcesOffer()) return false;
  GetUserDataRef().SaveState();
  return true;
}

bool OfferPackShopItem::Consume(const Receipt& receipt) {
  if (!AddResourcesOffer()) return false;
  if (_chestInstance) _chestInstance->TransactionId = receipt.OrderId;
  GetUserDataRef().SaveState();
  return true;
}

// ---- Cards

bool GameEntityShopItem::CanBuyByHQLevel() const {
  return GetMinHQLevelToUnlock() >= 1 && GetUserDataRef().GetLevel() >= GetMinHQLevelToUnlock();
}

int GameEntityShopItem::CompareMinHQLevelToUnlock(const GameEntityShopItem& other) const {
  return Amounts::Subtract(GetMinHQLevelToUnlock(), other.GetMinHQLevelToUnlock());
}

int GameEntityShopItem::CompareTo(const ShopItem* other) const {
  const auto* entity = dynamic_cast<const GameEntityShopItem*>(other);
  if (!entity || entity == this) return 0;
  if (IsAllowedToBuy() != entity->IsAllowedToBuy()) return IsAllowedToBuy() ? -1 : 1;
  if (const int order = CompareMinHQLevelToUnlock(*entity); order != 0 && !IsAllowedToBuy()) return order;
  if (GetPrice() != entity->GetPrice()) return Amounts::Subtract(GetPrice(), entity->GetPrice());
  return GetName().compare(entity->GetName());
}

UnitCardShopItem::UnitCardShopItem(const ShopItemJsonModel& row, UserData& userData)
    : GameEntityShopItem(row, Resource::ToShopResourceType(Type::GOLD), userData), _entityId(row.EntityId) {
  // The slot is named after the card in it, and is never paid with real money.
  _name.clear();
  _description.clear();
  _shopId.clear();
}

int UnitCardShopItem::GetMaxPrices(int numCardsBought) const {
  int total = 0;
  for (int copy = std::max(numCardsBought, 0); copy < std::ssize(_pricesCard); copy++) {
    total = Amounts::Add(total, Engine::At(_pricesCard, copy));
  }
  return total;
}

void UnitCardShopItem::SetInfoCardShop(int cardId, Type type, std::vector<int> pricesCard) {
  _cardId = cardId;
  _typeResource = type;
  _priceShopResourceType = Resource::ToShopResourceType(type);
  _pricesCard = std::move(pricesCard);
}

// ---- From the catalogue

std::shared_ptr<ShopItem> ShopItemFactory::CreateFromJsonModel(const ShopItemJsonModel& row,
                                                               UserData& userData) {
  switch (row.ItemType) {
    case EShopItemType::Card:
      return Make<UnitCardShopItem>(row, userData);
    case EShopItemType::Fill:
      if (row.GrantedResourceType == EShopResourceType::Unused) return nullptr;
      return Make<ResourceFillShopItem>(row, userData);
    case EShopItemType::Gold:
      return Make<GoldPackResourceShopItem>(row, userData);
    case EShopItemType::Gems:
      return Make<GemsPackResourceShopItem>(row, userData);
    case EShopItemType::Chest: {
      const Chests::ChestModel* chest = userData.GetGameDataRef().GetChests().FindByNameId(row.EntityId);
      return chest ? Make<ChestItem>(row, *chest, userData) : nullptr;
    }
    case EShopItemType::OfferPack:
      return Make<OfferPackShopItem>(row, userData);
    case EShopItemType::Undefined:
    case EShopItemType::Cash:
      break;
  }
  return nullptr;
}

std::vector<std::shared_ptr<ShopItem>> ShopItemFactory::CreateFromJsonModel(
    const std::vector<ShopItemJsonModel>& rows, UserData& userData) {
  std::vector<std::shared_ptr<ShopItem>> items;
  for (const ShopItemJsonModel& row : rows) {
    if (auto item = CreateFromJsonModel(row, userData)) items.push_back(std::move(item));
  }
  return items;
}

}  // namespace KT::Model::Shop::ShopItems
