/*
 * Holds the player's gold, gems and hammers, the workers and the buildings, and tells the rest of
 * the game about changes through events. Every gain or payment changes the purse first, then the
 * statistics, and raises the events last, so listeners read the new balance. Workers are a list of
 * building ids in which a marker stands for an idle one. Prices come from a file-wide stack of
 * converters, one per city that has set up its own, with the newest in force.
 */
#include "game/player/city/City.h"

#include "framework/core/Log.h"
#include "framework/events/EventDispatcher.h"
#include "game/events/AudioEvents.h"
#include "game/events/Dispatch.h"
#include "game/events/MapEvents.h"
#include "game/events/ProgressEvents.h"
#include "game/model/GameData.h"
#include "game/model/economy/CurrencyConverter.h"
#include "game/player/UserData.h"
#include "game/player/city/MapBuildings.h"
#include "game/player/city/ResourceChecker.h"
#include "game/player/city/Stats.h"
#include "game/player/inbox/InboxItemCollection.h"
#include "game/utils/Service.h"

namespace KT::Model::User {

namespace Events = Common::Events;
using Buildings::BuildingInstance;
using Type = Resource::Type;

namespace {

/// Those of the loaded cities, the newest last. When a visit ends, the player's own counts again.
std::vector<const CurrencyConverter*> converters;

template <class CollectEvent>
void AnnounceCollected(int amount) {
  CollectEvent event;
  event.Amount = amount;
  Raise(event);
}

void AnnounceWork(EventDispatcher& dispatcher, bool start) {
  Events::BuildingWorkUpdateEvent event;
  event.Start = start;
  dispatcher.Raise(event);
}

// Judged by the build time of the building's present level. One with a build time of 0 never takes
// or frees a worker.
bool NeedsWorker(const BuildingInstance& building) {
  return Engine::Require(building.ModelRef)->BuildTime != 0;
}

}  // namespace

// No converter exists yet; InitCurrencyConversion must run before this city can supply prices.
City::City(UserData& userData, EventDispatcher& eventDispatcher)
    : _userData(userData),
      _dispatcher(eventDispatcher),
      _buildings(std::make_unique<Buildings::MapBuildings>(*this)),
      _resourceChecker(std::make_unique<ResourceChecker>(userData)),
      _stats(std::make_unique<Stats>(userData, eventDispatcher)),
      _inboxItems(std::make_unique<Inbox::InboxItemCollection>(userData.GetGameDataRef())) {}

City::~City() {
  // The stack holds raw pointers, so the entry must go before the converter is destroyed with its
  // city. The converter below it then becomes the current one again.
  std::erase(converters, _converter.get());
}

const CurrencyConverter& City::GetCurrencyConversion() {
  if (converters.empty())
    throw Engine::InvalidOperationError("There are no prices before a player is loaded");
  return *converters.back();
}

void City::InitCurrencyConversion() {
  // The old pointer leaves the stack before the assignment below frees what it points to. Calling
  // this again also moves the city to the top.
  std::erase(converters, _converter.get());
  _converter = std::make_unique<CurrencyConverter>(GetGameDataRef().GetVolumeDiscountFunctions());
  converters.push_back(_converter.get());
}

const GameData& City::GetGameDataRef() const {
  return _userData.GetGameDataRef();
}

void City::SetStats(std::unique_ptr<Stats> stats) {
  _stats = std::move(Engine::Require(stats));
}

// ---- The purse

void City::InitResources(int gold, int gems, int hammers) {
  _gold = std::max(gold, 0);
  _gems = std::max(gems, 0);
  _hammer = std::max(hammers, 0);
}

// Null means that the city keeps no balance for that type, as with XP, and callers branch on it.
int* City::FindPurse(Type type) {
  if (type == Type::GOLD) return &_gold;
  if (type == Type::GEMS) return &_gems;
  return type == Type::HAMMER ? &_hammer : nullptr;
}

int City::GetMaxCapacityForResource(Type type) const {
  return type == Type::GOLD || type == Type::GEMS || type == Type::HAMMER ? Amounts::kMax : -1;
}

int City::GetCurrentCapacityForResource(Type type) const {
  if (type == Type::GOLD) return _gold;
  if (type == Type::GEMS) return _gems;
  if (type == Type::HAMMER) return _hammer;
  return type == Type::XP ? std::max(_userData.GetExperience(), 0) : 0;
}

// Types without a maximum use -1, so XP always gives a negative result and CanGiveResource refuses
// it even for a quantity of 0.
int City::GetRemainingCapacityForResource(Type type) const {
  return GetMaxCapacityForResource(type) - GetCurrentCapacityForResource(type);
}

float City::GetFillFactor(Type type) const {
  return static_cast<float>(GetCurrentCapacityForResource(type)) /
         static_cast<float>(GetMaxCapacityForResource(type));
}

bool City::CanGiveResource(Type type, int quantity) const {
  return GetRemainingCapacityForResource(type) >= quantity;
}

bool City::CanPayResourcePrice(Type type, int quantity) const {
  return GetCurrentCapacityForResource(type) >= quantity;
}

// Returns what was really credited, which BuildingInstance::Collect uses to put the rest back.
// With room for 50, a quantity of 80 adds and returns 50; a negative one adds 0. Types without a
// purse return 0 and raise no event.
int City::AddResources(Type type, int quantity, const Reason& reason) {
  int* purse = FindPurse(type);
  if (!purse) return 0;
  // A reward below zero, by a mistake in a table, takes nothing away.
  const int added = std::clamp(quantity, 0, GetRemainingCapacityForResource(type));
  *purse += added;

  if (type == Type::GOLD) {
    _stats->CollectedGold = Amounts::AddLong(_stats->CollectedGold, added);
    // Gold that adds nothing stays silent here, whereas the gem event below is raised even for 0.
    if (added >= 1) AnnounceCollected<Events::CollectGoldEvent>(added);
  } else if (type == Type::GEMS) {
    _stats->EarnedGems = Amounts::AddLong(_stats->EarnedGems, added);
    AnnounceCollected<Events::CollectGemsEvent>(added);
  } else {
    _stats->EarnedHammers = Amounts::AddLong(_stats->EarnedHammers, added);
  }

  // Tests the requested quantity and not the credited one, so a reward that met a full purse is
  // still announced, with an amount of 0.
  if (quantity > 0) AnnounceChange(type, added, reason);
  SendResourcesEvent(type, reason.Category);
  return added;
}

// Doesn't check whether the price can be paid, so ask CanPayResourcePrice first. The purse stops
// at 0, but the statistics and events carry the full price: paying 50 with 30 gems leaves 0 and
// records 50 spent.
void City::PayEconomicResource(Type type, int quantity, const Reason& reason) {
  if (int* purse = FindPurse(type)) {
    // A free purchase from a purse makes no sound and raises no events. Types without a purse skip
    // this block and are still announced.
    if (quantity == 0) return;
    *purse = std::max(Amounts::Subtract(*purse, quantity), 0);
  }
  if (type == Type::GEMS) {
    _dispatcher.Raise(Common::Services::AudioSoundEvent("Button_Gems"));
    _stats->SpentGems = Amounts::AddLong(_stats->SpentGems, quantity);
  }
  AnnounceChange(type, Amounts::Subtract(0, quantity), reason);
  SendResourcesEvent(type, reason.Category);
}

void City::AnnounceChange(Type type, int amount, const Reason& reason) const {
  Events::ResourcesEvent event;
  event.ResourceType = type;
  event.Amount = amount;
  event.Category = reason.Category;
  event.Subcategory = reason.Subcategory;
  event.ItemId = reason.ItemId;
  _dispatcher.Raise(event);
}

// Reads the balance at the time of the call, so the purse must be changed beforehand.
void City::SendResourcesEvent(Type type, const std::string& category) const {
  Events::ResourceUpdateEvent event;
  event.ResourceType = type;
  event.Amount = GetCurrentCapacityForResource(type);
  event.IsCityFull = event.Amount == GetMaxCapacityForResource(type);
  event.Category = category;
  _dispatcher.Raise(event);
}

// ---- Workers

void City::InitWorkers(int desiredWorkers) {
  if (!Works) Works.emplace();
  // Growing adds idle workers and keeps the running jobs; shrinking cuts workers off the end along
  // with whatever they are building.
  Works->resize(static_cast<std::size_t>(std::max(desiredWorkers, 0)), kFreeWorker);
}

int City::FindWorker(int work) const {
  if (!Works) return -1;
  const auto worker = std::ranges::find(*Works, work);
  return worker == Works->end() ? -1 : static_cast<int>(worker - Works->begin());
}

bool City::HasAnyWorkRunning() const {
  return Works && std::ranges::any_of(*Works, [](int work) { return work != kFreeWorker; });
}

// A building that already has a worker is left alone, so repeated calls never tie up a second one.
// Without a free worker nothing is assigned and no event is raised.
void City::StartWork(const BuildingInstance& building) {
  if (!NeedsWorker(building) || FindWorker(building.Id) >= 0) return;
  if (!HasFreeWorkers()) {
    LOG_E("City", "no worker is free for the building " + std::to_string(building.Id));
    return;
  }
  Engine::At(*Works, GetFreeWorkIndex()) = building.Id;
  AnnounceWork(_dispatcher, true);
}

void City::FinishWork(const BuildingInstance& building) {
  const int worker = FindWorker(building.Id);
  if (!NeedsWorker(building) || worker < 0) return;
  Engine::At(*Works, worker) = kFreeWorker;
  AnnounceWork(_dispatcher, false);
}

// Returns null when the workers aren't set up, no map is available or no job is found on the map.
// Each job's building needs a next level, as its end time is computed from it.
IMapBuilding* City::GetNearestWorkToFinish() const {
  const Service<IMapBuildingFinder> map;
  if (!Works || !map) return nullptr;

  IMapBuilding* nearest = nullptr;
  std::int64_t nearestEnd = std::numeric_limits<std::int64_t>::max();
  for (const int work : *Works) {
    IMapBuilding* building = work == kFreeWorker ? nullptr : map->FindMapBuilding(work);
    if (!building) continue;
    const std::int64_t end = building->GetBuildingInstance().GetUpgradeEndTime();
    // The strict comparison keeps the earlier worker in the list when two jobs end in the same
    // second.
    if (end < nearestEnd) {
      nearest = building;
      nearestEnd = end;
    }
  }
  return nearest;
}

// ---- Buildings

bool City::IsBuildingUnlocked(const BuildingModel& buildingModel) const {
  return _buildings->GetHeadquarterLevel() >= buildingModel.HQLevel;
}

// Compares the headquarters with what the next level demands, not the present one. At the top
// level there is no next model, and the answer is false.
bool City::IsBuildingAllowedToUpgrade(const BuildingInstance& buildingInstance) const {
  const BuildingModel* next = Engine::Require(buildingInstance.ModelRef)->UpgradesTo;
  return next && IsBuildingUnlocked(*next);
}

bool City::ExistsAnUpgradedHabitat() const {
  return _buildings->Habitats.Find(
      [](const BuildingInstance& habitat) { return habitat.ModelRef->Level > 1; });
}

// Stops upgrade timers in the loaded data itself, so the start times are gone afterwards. The
// worker list is left as it was.
void City::SetupForVisiting() {
  for (BuildingInstance& building : *_buildings) {
    if (building.IsUpgrading()) building.UpgradeStartTS = 0;
  }
}

}  // namespace KT::Model::User
