#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "game/model/chests/ChestModel.h"
#include "game/player/Forward.h"

namespace KT::Model::User::Chests {

/// A chest that the player holds. One in a slot is locked, then counts down, and is ready to be opened in the
/// end. Times are Unix seconds of the server's clock, and -1 means none. Made with `Make`.
class ChestInstance : public Engine::Watched, public std::enable_shared_from_this<ChestInstance> {
 public:
  /// The slot of chests that were bought.
  static constexpr int kSlotForShop = -2;

  // A missing model throws.
  ChestInstance(const ChestModel* chestModelRef, int slot, std::string leagueId);
  explicit ChestInstance(const ChestModel* chestModelRef, std::string leagueId = {});

  /// Never null.
  const ChestModel* GetChestModelRef() const { return _model; }
  bool IsEggChest() const { return _model->IsEggChest(); }

  std::string Id;
  int SlotId = -1;
  /// The league in which it was won, which decides what is in it.
  std::string ObtainedLeagueId;
  /// When the countdown ends.
  std::int64_t OpensAtTS = -1;
  /// When the previous chest of its kind was opened.
  std::int64_t LastChestOpenedTS = -1;
  /// The training battle that it was won in; -1 for any other chest.
  int TutorialChestId = -1;
  int Level = 0;
  /// Those that fill a dragon chest.
  int RequiredDragonPoints = 0;

  std::string AnalyticsName;
  // The store's order and the money paid, for a chest that was bought with it.
  std::string TransactionId = "-1";
  double AmountCash = 0;
  bool IsOfferChest = false;
  /// It was bought, and is being opened now.
  bool TryingOpenShopChest = false;

  /// The training league where the id is unknown.
  const LeagueModel* GetObtainedLeague() const;

  /// The length of the countdown in seconds: what the backend said, or else the configuration.
  std::int64_t GetOpenTime() const;
  void SetOpenTime(std::int64_t seconds) { _openTime = seconds; }
  bool IsLocked() const { return OpensAtTS == -1; }
  bool IsInProgress() const { return OpensAtTS > 0 && GetSecondsUntilUnlockChest() > 0; }
  /// -1 while it is locked, and 0 once it is ready.
  std::int64_t GetSecondsUntilUnlockChest() const;
  std::int64_t GetStartedOpeningTS() const { return OpensAtTS < 0 ? -1 : OpensAtTS - GetOpenTime(); }
  /// Whether a second free chest has piled up behind this one.
  bool HasStackedChest() const;

  /// Starts the countdown of a locked chest at once. The callback hears when the backend has agreed, which
  /// it never says of a tutorial's chest.
  void UnlockChest(Engine::Callback<void(const std::shared_ptr<ChestInstance>&)> callback = {});

  int GetDragonPoints() const { return _dragonPoints; }
  /// Takes no more than fills it, and nothing during a countdown.
  void SetDragonPoints(int points);
  int GetRemainingDragonPoints() const { return RequiredDragonPoints - _dragonPoints; }

  /// The form in which a bought chest is saved.
  std::shared_ptr<AttrDic> ToAttr() const;

 private:
  void ReadUnlockReply(const AttrDic& reply);

  const ChestModel* _model;
  std::int64_t _openTime = 0;
  int _dragonPoints = 0;
  bool _isAwaitingUnlock = false;
};

class ChestInstances : public std::vector<std::shared_ptr<ChestInstance>> {
 public:
  // Null where there is none.
  std::shared_ptr<ChestInstance> GetMysteryChest() const;
  std::shared_ptr<ChestInstance> GetDragonChest() const;

  // These are about the chests that were won in battle.
  std::vector<std::shared_ptr<ChestInstance>> GetTreasureChests() const;
  /// Without one, a victory brings no chest.
  bool HasFreeSlot() const;
  bool AnyInProgress() const;
  bool AnyInReadyToBeOpen() const;
  void ClearTreasureChests();

  std::shared_ptr<AttrList> ToAttr() const;
};

}  // namespace KT::Model::User::Chests
