#include "game/player/city/Stats.h"

#include "framework/events/EventDispatcher.h"
#include "framework/purchase/PurchaseTypes.h"
#include "game/events/ShopEvents.h"
#include "game/player/UserData.h"
#include "game/player/cards/DragonInstance.h"

namespace KT::Model::User {

using Common::Events::ShopItemPurchaseCompletedEvent;

Stats::Stats(const UserData& userData, EventDispatcher& eventDispatcher)
    : _userData(userData), _dispatcher(eventDispatcher) {
  AddListener<ShopItemPurchaseCompletedEvent>(_dispatcher, {this, &Stats::OnShopItemPurchaseCompletedEvent});
}

void Stats::Dispose() {
  RemoveListener<ShopItemPurchaseCompletedEvent>(_dispatcher,
                                                 {this, &Stats::OnShopItemPurchaseCompletedEvent});
}

int Stats::GetDragonMaxLevel() const {
  int level = 0;
  for (const Dragons::DragonInstance& dragon : _userData.GetDragonDictionary()) {
    level = std::max(level, dragon.Level);
  }
  return level;
}

void Stats::OnChestCollected(std::string_view chestNameId) {
  int& count = CollectedChests[chestNameId];
  count = Amounts::Add(count, 1);
}

void Stats::OnShopItemPurchaseCompletedEvent(const ShopItemPurchaseCompletedEvent& event) {
  // "fish" is the backend's lowest category of paying players.
  if (event.ResponseType == Quarrow::Purchase::PurchaseResponseType::Complete && !IsPaidUser()) {
    PayCategory = "fish";
  }
}

}  // namespace KT::Model::User
