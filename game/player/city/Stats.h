#pragma once

#include <cstdint>
#include <string>

#include "framework/core/IDisposable.h"
#include "game/model/base/OrderedMap.h"
#include "game/player/Forward.h"

namespace KT::Common::Events {
struct ShopItemPurchaseCompletedEvent;
}

namespace KT::Model::User {

/// What a player has gathered and spent over a lifetime, and whether any of it was paid for with money.
class Stats final : public virtual Quarrow::IDisposable, public Engine::Watched {
 public:
  /// The pay category of a player who has never paid.
  static constexpr char kNeverPaid[] = "none";

  /// Listens for purchases until it is disposed or gone.
  Stats(const UserData& userData, EventDispatcher& eventDispatcher);
  void Dispose() override;

  // The backend tells these two at login.
  std::string PayCategory = kNeverPaid;
  bool Cheat = false;

  std::int64_t CollectedGold = 0;
  std::int64_t EarnedGems = 0;
  std::int64_t SpentGems = 0;
  std::int64_t EarnedHammers = 0;
  int BuildingsBuilt = 0;
  int BuildingsUpgraded = 0;
  /// Opened chests by their name ids.
  Model::Base::OrderedMap<std::string, int> CollectedChests;

  bool IsPaidUser() const { return PayCategory != kNeverPaid; }
  /// The level of the player's best dragon; 0 without dragons.
  int GetDragonMaxLevel() const;
  void OnChestCollected(std::string_view chestNameId);

 private:
  void OnShopItemPurchaseCompletedEvent(const Common::Events::ShopItemPurchaseCompletedEvent& event);

  const UserData& _userData;
  EventDispatcher& _dispatcher;
};

}  // namespace KT::Model::User
