#include "game/shop/ShopSupport.h"

#include <cstdio>

#include "engine/core/Enums.h"
#include "engine/scene/Layers.h"
#include "engine/ui/text/Label.h"
#include "game/assets/AssetManager.h"
#include "game/events/ScreenEvents.h"
#include "game/hud/particles/ResourceParticles.h"
#include "game/model/GameData.h"
#include "game/player/UserData.h"
#include "game/player/chests/ChestInstance.h"
#include "game/player/city/City.h"
#include "game/rewards/CollectChest.h"
#include "game/rewards/opening/ChestOpener.h"
#include "game/services/ServiceLocator.h"
#include "game/shop/InAppPurchaseManager.h"
#include "game/ui/helpers/Extensions.h"

namespace KT::ShopSupport {
namespace {

constexpr int kDepthOverPopups = 1001;
constexpr int kAmountPerParticle = 10;

}  // namespace

Model::User::UserData& GetPlayer() {
  return *ServiceLocator::GetUserData();
}

Model::Shop::ShopModel& GetShop() {
  return GetPlayer().GetShopDataModel();
}

const ShopItemJsonModel& GetRow(int itemId) {
  return *Engine::Require(ServiceLocator::GetGameData()->GetShopData().GetShopItemById(itemId));
}

void ShowThumbnail(Picture& picture, const std::string& name) {
  if (!name.empty()) AssetManager::GetInstance().DownloadThumbnail(&picture, name, {}, true);
}

void RaiseCounters(bool overPopups) {
  Raise(Events::ChangeLayerResourceBarEvent(Engine::Layers::Find("UI 2D Front")));
  if (overPopups) Raise(Events::ChangeDepthResourceBarEvent(kDepthOverPopups));
}

void FlyToCounter(Resource::Type type, int amount, const Vector3& origin, int layer) {
  if (type == Resource::Type::GOLD || type == Resource::Type::GEMS)
    ResourceParticles::CollectParticlesFromUI(type, origin, amount / kAmountPerParticle, layer);
}

// ---- prices

void TintPrice(Label& label, Resource::Type currency, int price) {
  label.SetColor(GetPriceColor(GetPlayer().GetCity().CanPayResourcePrice(currency, price)));
}

void ShowPrice(Label& label, Resource::Type currency, int price) {
  label.SetText(Resource::ConvertQuantityWithSpaces(price));
  TintPrice(label, currency, price);
}

bool AreProductsLoaded() {
  return ServiceLocator::GetInAppPurchaseManager()->ProductListReceived();
}

std::string DescribeStorePrice(const std::string& productId) {
  const auto product = ServiceLocator::GetInAppPurchaseManager()->FindProductById(productId);
  if (!product) return "-";
  char price[32];
  std::snprintf(price, sizeof price, "%.7g ", static_cast<double>(product->Price));
  return price + product->Currency;
}

// ---- cards

SharedCard MakeCardData(int cardId) {
  const auto* unit = Engine::Require(ServiceLocator::GetGameData()->FindUnitById(cardId));
  const SharedCard card = GetPlayer().GetUnitCardData(*unit);
  card->IndexInList = 1;
  if (!card->UnitInstance) {
    card->UnitInstance = Model::User::UserData::CreateUnitInstanceByModel(unit);
    card->State = ElementState::NotDiscovered;
  }
  return card;
}

std::optional<int> FindCardsBought(const UnitCardShopItem& slot) {
  const auto* record = GetShop().GetShopCardsModel().GetCardModelByPoolId(slot.GetId());
  return record ? std::optional(record->CardsBought) : std::nullopt;
}

// ---- offers

void TrackShownOffer(const OfferPackModel& offer) {
  const ShopItemJsonModel& row = GetRow(offer.ShopItemId);
  auto price = static_cast<float>(row.Price);
  if (row.PriceResourceType == EShopResourceType::Cash) {
    const auto product = ServiceLocator::GetInAppPurchaseManager()->FindProductById(row.ShopId);
    price = product ? product->Price : 0;
  }
  const bool isCalendar = offer.TypeOffer == OfferPackModel::TypeOfferEnum::CALENDAR;
  Raise(Events::ShowOfferEvent(isCalendar ? "calendar" : "shop_offer", row.AnalyticsCategory,
                               row.AnalyticsSubCategory, row.Id, Engine::GetEnumName(row.PriceResourceType),
                               price, row.ShopId, false));
}

std::shared_ptr<OfferPackShopItem> BuyOfferWithSoftCurrency(const std::string& offerId) {
  const auto offer = GetShop().FindOfferByOfferId(offerId);
  if (!offer || offer->HasBought) return nullptr;
  const ShopItemJsonModel& row = GetRow(offer->ShopItemId);
  const Resource::Type currency = Resource::FromShopResourceType(row.PriceResourceType);
  const auto item = GetShop().PrepareOfferItem(*offer);
  if (!item || !GetPlayer().GetCity().CanPayResourcePrice(currency, row.Price)) return nullptr;
  GetPlayer().GetCity().PayEconomicResource(
      currency, row.Price, {row.AnalyticsCategory, row.AnalyticsSubCategory, std::to_string(row.Id)});
  item->AddResources();
  return item;
}

void OpenOfferChest(const ChestUtils::Chest& chest, Callback<void()> finished) {
  if (chest->TryingOpenShopChest) return finished();
  ChestUtils::OpenShopChest(chest, {}, ChestUtils::OpenedFrom::BUILDMAP, std::move(finished))
      ->SetRecoverHUD(false);
  RaiseCollectChest(ChestScreens::StepAside);
}

}  // namespace KT::ShopSupport
