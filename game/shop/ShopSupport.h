#pragma once

#include "game/events/ShopEvents.h"
#include "game/player/shop/ShopItems.h"
#include "game/player/shop/ShopModel.h"
#include "game/ui/cards/CardNames.h"

namespace KT {

using Model::Game::Resource;
using Model::Shop::EShopResourceType;
using Model::Shop::OfferEventArgs;
using Model::Shop::OfferPackModel;
using Model::Shop::ShopCategoryModel;
using Model::Shop::ShopItemList;
using Model::Shop::TypeShop;
using Model::Shop::Persistence::ShopItemJsonModel;
using Model::Shop::ShopItems::ChestItem;
using Model::Shop::ShopItems::OfferPackShopItem;
using Model::Shop::ShopItems::ResourceShopItem;
using Model::Shop::ShopItems::ShopItem;
using Model::Shop::ShopItems::ShopItemKind;
using Model::Shop::ShopItems::UnitCardShopItem;

/// What the shop's screen, its cells and its popups have in common.
namespace ShopSupport {

Model::User::UserData& GetPlayer();
Model::Shop::ShopModel& GetShop();
/// An item that the catalogue lacks throws.
const ShopItemJsonModel& GetRow(int itemId);

void ShowThumbnail(Picture& picture, const std::string& name);
/// The HUD's counters come in front of the screens, and with `overPopups` in front of those too.
void RaiseCounters(bool overPopups);
/// A piece for every ten of gold or gems flies to its counter. Other rewards have none.
void FlyToCounter(Resource::Type type, int amount, const Vector3& origin, int layer);

// ---- prices

/// Red where the player has less.
void TintPrice(Label& label, Resource::Type currency, int price);
void ShowPrice(Label& label, Resource::Type currency, int price);
bool AreProductsLoaded();
/// "4.99 EUR", and a dash while the phone's store doesn't know the product.
std::string DescribeStorePrice(const std::string& productId);

// ---- cards

/// A card that the player doesn't have is shown at level 1.
SharedCard MakeCardData(int cardId);
/// Of the slot's copies; none where the pool has no such slot.
std::optional<int> FindCardsBought(const UnitCardShopItem& slot);

// ---- offers

/// Tells analytics that the player has seen it.
void TrackShownOffer(const OfferPackModel& offer);
/// Pays gold or gems and grants the contents in one save. Null, with nothing paid, for an offer that has
/// gone, is bought already or costs more than the player has.
std::shared_ptr<OfferPackShopItem> BuyOfferWithSoftCurrency(const std::string& offerId);
/// The screens step aside for it. Calls back at once where the map has opened the chest already.
void OpenOfferChest(const std::shared_ptr<Model::User::Chests::ChestInstance>& chest,
                    Callback<void()> finished);

}  // namespace ShopSupport
}  // namespace KT
