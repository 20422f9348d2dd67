#pragma once

#include <cstdint>
#include <string>
#include <utility>
#include <vector>

#include "game/model/base/OrderedMap.h"
#include "game/player/Forward.h"

namespace KT::Model::Shop {

/// What the player has bought from one slot of the card shop.
struct ShopCardModel {
  /// The card that the slot had when the pool began. The one on sale now is that of the slot's shop item.
  int CardId = 0;
  int CardsBought = 0;
  int SlotId = 0;
};

/// The player's purchases from the pool of single cards that the backend rotates. A new pool begins them
/// anew.
class ShopCardsModel {
 public:
  /// Pairs of a card's id and its slot.
  using CardsInSlots = std::vector<std::pair<int, int>>;

  static constexpr std::int64_t kUnknownExpiration = -1;

  explicit ShopCardsModel(User::UserData& userState) : _userData(userState) {}

  const std::string& GetPoolId() const { return _poolId; }
  /// The end of the pool in Unix seconds. It isn't saved, and so is unknown until the backend has been asked.
  std::int64_t GetExpirationTime() const { return _expirationTime; }
  void SetExpirationTime(std::int64_t expirationTime) { _expirationTime = expirationTime; }
  void SetMarkInvalidExpirationTime() { _expirationTime = kUnknownExpiration; }

  /// The player hasn't opened the shop since the pool changed.
  bool IsCardShopRefreshed() const { return _isCardShopRefreshed; }
  void NewCardAvailable() { _isCardShopRefreshed = true; }
  void ShopHasBeenOpened() { _isCardShopRefreshed = false; }

  // These take what was saved with the player.
  void ParseInfo(std::string poolId, bool newCardNotification);
  void ParseCardModel(int cardId, int cardsBought, int slotId);

  /// Asks the backend for the pool at once. The callback hears false where that has ended already, and
  /// nothing after an error. `reset` has the screens load their cards again.
  void RefreshCards(Engine::Callback<void(bool)> callback, bool reset);
  bool NeedResetCards(const std::string& poolId) const { return _poolId != poolId; }
  /// Begins the pool unless it is the present one. Returns whether it did.
  bool CheckIfWeNeedResetCards(const std::string& poolUID, std::int64_t expirationTime,
                               const CardsInSlots& cardsPool);
  /// Begins a pool, and saves the player.
  void Reset(std::string poolId, std::int64_t expirationTime, const CardsInSlots& cardsAndSlotId);

  /// By the slot's number.
  const Base::OrderedMap<int, ShopCardModel>& GetCardsSlot() const { return _cardsSlot; }
  // Null where there is none.
  const ShopCardModel* GetCardModelByCardId(int cardId) const;
  const ShopCardModel* GetCardModelByPoolId(int slot) const { return _cardsSlot.Find(slot); }
  /// Counts a purchase. A slot that the pool doesn't have is ignored.
  void BuyCard(int slot, int cardsToBuy);
  bool AreBoughtAllCards(int slot, int maxCardsToBuy) const;

 private:
  User::UserData& _userData;
  std::string _poolId;
  std::int64_t _expirationTime = kUnknownExpiration;
  bool _isCardShopRefreshed = false;
  Base::OrderedMap<int, ShopCardModel> _cardsSlot;
};

}  // namespace KT::Model::Shop
