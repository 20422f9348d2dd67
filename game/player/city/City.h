#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "game/model/resources/Resource.h"
#include "game/player/Forward.h"
#include "game/player/Reason.h"

namespace KT::Model::User {

struct IMapBuilding;

/// The player's home: the purse with its gold, gems and hammers, the buildings with the workers that upgrade
/// them, and the inbox. Every gain and every payment goes through here and is announced.
class City {
 public:
  /// In `Works`, a worker who has nothing to do.
  static constexpr int kFreeWorker = -1;

  City(UserData& userData, EventDispatcher& eventDispatcher);
  ~City();
  City(const City&) = delete;
  City& operator=(const City&) = delete;

  /// The prices in gems of the player who was loaded last. Throws while there is none.
  static const CurrencyConverter& GetCurrencyConversion();
  /// Makes the prices of this city's configuration those of the process, for as long as the city lives.
  void InitCurrencyConversion();

  const GameData& GetGameDataRef() const;
  UserData& GetUserDataRef() const { return _userData; }
  EventDispatcher& GetEventDispatcherRef() const { return _dispatcher; }
  Buildings::MapBuildings& GetBuildings() const { return *_buildings; }
  Inbox::InboxItemCollection& GetInboxItems() const { return *_inboxItems; }
  ResourceChecker& GetResourceChecker() const { return *_resourceChecker; }
  Stats& GetStats() const { return *_stats; }
  void SetStats(std::unique_ptr<Stats> stats);

  int Id = 0;
  int Size = 0;
  /// Unix seconds.
  std::int64_t LastObstacleRespawnTS = 0;
  /// For each worker, the id of the building being upgraded. Absent until the player is loaded.
  std::optional<std::vector<int>> Works;

  // ---- The purse, in which nothing is ever below 0

  int GetGold() const { return _gold; }
  int GetGems() const { return _gems; }
  int GetHammer() const { return _hammer; }
  void InitResources(int gold, int gems, int hammers);

  /// The largest number for the three currencies; -1 for everything else.
  int GetMaxCapacityForResource(Resource::Type type) const;
  /// How much the player has of a currency or of experience; 0 of everything else.
  int GetCurrentCapacityForResource(Resource::Type type) const;
  int GetRemainingCapacityForResource(Resource::Type type) const;
  float GetFillFactor(Resource::Type type) const;
  bool CanGiveResource(Resource::Type type, int quantity) const;
  bool CanPayResourcePrice(Resource::Type type, int quantity) const;

  /// Returns how much of it fitted: nothing of what is no currency.
  int AddResources(Resource::Type type, int quantity, const Reason& reason);
  /// Paying more than there is empties the purse, so ask first.
  void PayEconomicResource(Resource::Type type, int quantity, const Reason& reason);
  /// Tells how much there is now.
  void SendResourcesEvent(Resource::Type type, const std::string& category) const;

  // ---- Workers

  /// Adds free workers, or drops the last ones.
  void InitWorkers(int desiredWorkers);
  bool HasAnyWorkRunning() const;
  bool HasFreeWorkers() const { return GetFreeWorkIndex() >= 0; }
  /// -1 where all are busy.
  int GetFreeWorkIndex() const { return FindWorker(kFreeWorker); }
  // A building whose present level took no time to build needs no worker.
  void StartWork(const Buildings::BuildingInstance& building);
  void FinishWork(const Buildings::BuildingInstance& building);
  /// The building of the map whose upgrade ends first, or null.
  IMapBuilding* GetNearestWorkToFinish() const;

  // ---- Buildings

  bool IsBuildingUnlocked(const BuildingModel& buildingModel) const;
  bool IsBuildingAllowedToUpgrade(const Buildings::BuildingInstance& buildingInstance) const;
  bool ExistsAnUpgradedHabitat() const;
  /// A visitor sees no upgrades in progress.
  void SetupForVisiting();

 private:
  int* FindPurse(Resource::Type type);
  int FindWorker(int work) const;
  void AnnounceChange(Resource::Type type, int amount, const Reason& reason) const;

  UserData& _userData;
  EventDispatcher& _dispatcher;
  int _gold = 0;
  int _gems = 0;
  int _hammer = 0;
  std::unique_ptr<Buildings::MapBuildings> _buildings;
  std::unique_ptr<ResourceChecker> _resourceChecker;
  std::unique_ptr<Stats> _stats;
  std::unique_ptr<Inbox::InboxItemCollection> _inboxItems;
  std::unique_ptr<CurrencyConverter> _converter;
};

}  // namespace KT::Model::User
