#include "game/player/shop/ShopCardsModel.h"

#include "game/player/UserData.h"
#include "game/player/cards/UnitBaseInstance.h"

namespace KT::Model::Shop {

void ShopCardsModel::ParseInfo(std::string poolId, bool newCardNotification) {
  _poolId = std::move(poolId);
  _isCardShopRefreshed = newCardNotification;
}

void ShopCardsModel::ParseCardModel(int cardId, int cardsBought, int slotId) {
  _cardsSlot[slotId] = {cardId, cardsBought, slotId};
}

bool ShopCardsModel::CheckIfWeNeedResetCards(const std::string& poolUID, std::int64_t expirationTime,
                                             const CardsInSlots& cardsPool) {
  if (!NeedResetCards(poolUID)) return false;
  Reset(poolUID, expirationTime, cardsPool);
  return true;
}

void ShopCardsModel::Reset(std::string poolId, std::int64_t expirationTime,
                           const CardsInSlots& cardsAndSlotId) {
  // Nobody hears of cards that can't be bought.
  const auto isAtLastLevel = [this](const auto& card) {
    const auto* owned = _userData.FindUnitByModelId(card.first);
    return owned && owned->IsMaxLevel();
  };
  ParseInfo(std::move(poolId), cardsAndSlotId.empty() || !std::ranges::all_of(cardsAndSlotId, isAtLastLevel));
  _expirationTime = expirationTime;
  _cardsSlot.Clear();
  for (const auto& [cardId, slot] : cardsAndSlotId) ParseCardModel(cardId, 0, slot);
  _userData.SaveState();
}

const ShopCardModel* ShopCardsModel::GetCardModelByCardId(int cardId) const {
  for (const auto& [slot, record] : _cardsSlot) {
    if (record.CardId == cardId) return &record;
  }
  return nullptr;
}

void ShopCardsModel::BuyCard(int slot, int cardsToBuy) {
  if (ShopCardModel* record = _cardsSlot.Find(slot)) {
    record->CardsBought = User::Amounts::Add(record->CardsBought, cardsToBuy);
  }
}

bool ShopCardsModel::AreBoughtAllCards(int slot, int maxCardsToBuy) const {
  const ShopCardModel* record = _cardsSlot.Find(slot);
  return record && record->CardsBought >= maxCardsToBuy;
}

}  // namespace KT::Model::Shop
