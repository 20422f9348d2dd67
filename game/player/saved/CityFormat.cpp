/*
 * Reads and writes the city through tables whose rows pair a key with a way to read it and a way
 * to write it; the city's table uses a second one for the statistics. ReadCity sets the currencies
 * itself, since rows marked kNotReadHere are only written. Buildings and inbox items pass through
 * parsers that drop what they can't use, so a loaded city may hold fewer of them than its record.
 * Reader and writer share the keys, so a renamed key cuts off the values saved under the old one.
 */
#include "game/player/saved/CityFormat.h"

#include <unordered_set>

#include "engine/core/Enums.h"
#include "framework/attributes/MakeDic.h"
#include "framework/core/Log.h"
#include "game/model/GameData.h"
#include "game/persistence/common/CommonParsers.h"
#include "game/player/UserData.h"
#include "game/player/cards/DragonInstance.h"
#include "game/player/city/City.h"
#include "game/player/city/MapBuildings.h"
#include "game/player/city/Stats.h"
#include "game/player/inbox/InboxItemCollection.h"
#include "game/player/inbox/InboxItemFactory.h"
#include "game/player/saved/SavedFormat.h"

namespace KT::Model::Persistence {

using Parsers::CommonParsers::RewardParser::ParseRewardModel;
using Quarrow::Attributes::AttrDic;
using Quarrow::Attributes::MakeDic;
using Quarrow::Attributes::SetAll;
using User::City;
using User::Stats;
using User::Buildings::BreedingBuildingInstance;
using User::Buildings::BuildingInstance;
using User::Dragons::DragonInstance;
using User::Inbox::InboxItemJsonModel;

namespace {

// ---- Buildings

/// Of a breeding building. Its dragons are only read: nothing saves them any more.
std::shared_ptr<DragonInstance> ParseBredDragon(const Game::GameData& gameData, const SavedRecord& saved,
                                                const std::string& keyPrefix) {
  // The prefix "BreedingResult" leads to the keys "BreedingResultId" and "BreedingResultModelRef".
  // A 0 in either means that there is no dragon, and so does a model that the configuration lacks.
  const int id = saved.Get<int>(keyPrefix + "Id");
  const int modelId = saved.Get<int>(keyPrefix + "ModelRef");
  const auto* model = id != 0 && modelId != 0 ? gameData.GetDragons().FindById(modelId) : nullptr;
  return model ? Engine::Make<DragonInstance>(model, id) : nullptr;
}

/// For the castle or a habitat whose level the configuration no longer has: the last one that the player may
/// have.
const Game::Buildings::BuildingModel* FindLastLevel(const Game::GameData& gameData, const SavedRecord& saved,
                                                    int playerLevel) {
  // Starts from the first castle found, or from the building of the dragon to which the saved id
  // belongs, and climbs from there. Any other building matches neither and gives null, so it is
  // dropped.
  const Game::Buildings::BuildingModel* level = nullptr;
  if (saved.Has("CurrentGold")) {  // as only a castle's record has it
    const auto castles =
        gameData.GetBuildings().FindByBuildingType(Game::Buildings::BuildingType::HeadQuarter);
    if (!castles.empty()) level = castles.front();
  } else if (const auto* dragon = gameData.GetDragons().FindByBuildingId(saved.Get<int>("Id"))) {
    level = gameData.GetBuildings().FindById(dragon->BuildingModelId);
  }
  while (level && level->UpgradesTo && level->UpgradesTo->HQLevel <= playerLevel) level = level->UpgradesTo;
  return level;
}

/// Null for a building that the configuration lacks.
std::shared_ptr<BuildingInstance> ParseBuildingInstance(const Game::GameData& gameData,
                                                        const SavedRecord& saved, int playerLevel) {
  if (!saved.Has("ModelRef")) return nullptr;
  const auto* model = gameData.GetBuildings().FindById(saved.Get<int>("ModelRef"));
  if (!model) model = FindLastLevel(gameData, saved, playerLevel);
  if (!model) return nullptr;

  // The type decides which class is made, and the cast further down relies on that to find
  // breeding buildings.
  const auto building = BuildingInstance::CreateFromModelType(model->Type);
  building->ModelRef = model;
  saved.Read("Id", building->Id);
  building->UpgradeStartTS = saved.GetPastTime("UpgradeTS");
  if (model->IsHeadquarter()) {
    building->SetCurrentGold(saved.Get<float>("CurrentGold"));
  } else if (model->IsHabitat()) {
    building->StartProducingTS = saved.GetPastTime("StartProducingTS");
    building->StartProducingAmount = saved.Get<int>("StartProducingAmount");
  } else if (const auto cave = std::dynamic_pointer_cast<BreedingBuildingInstance>(building)) {
    saved.Read("Origin", cave->Origin);
    cave->BreedingResult = ParseBredDragon(gameData, saved, "BreedingResult");
    cave->LastBreedingResult = ParseBredDragon(gameData, saved, "LastBreedingResult");
  }
  return building;
}

/// Of buildings with one id, the first counts.
std::vector<std::shared_ptr<BuildingInstance>> ParseBuildings(const User::City& city,
                                                              const std::vector<SavedRecord>& records) {
  std::vector<std::shared_ptr<BuildingInstance>> buildings;
  std::unordered_set<int> ids;
  for (const SavedRecord& saved : records) {
    // Uses the player's level, which therefore has to be loaded before the buildings.
    auto building = ParseBuildingInstance(city.GetGameDataRef(), saved, city.GetUserDataRef().GetLevel());
    // The order of the two tests matters: a building that was dropped doesn't take up its id, so a
    // later record with the same id can still count.
    if (building && ids.insert(building->Id).second) buildings.push_back(std::move(building));
  }
  return buildings;
}

std::shared_ptr<AttrDic> WriteBuilding(const BuildingInstance& building) {
  const auto dic = MakeDic({{"ModelRef", building.ModelRef->Id}});
  // The key is left out while no upgrade runs.
  if (building.IsUpgrading()) dic->SetValue("UpgradeTS", building.UpgradeStartTS);
  dic->SetValue("Id", building.Id);
  // FindLastLevel recognises a castle by the presence of this key, so no other building may write
  // it.
  if (building.ModelRef->IsHeadquarter()) dic->SetValue("CurrentGold", building.GetCurrentGold());
  if (building.ModelRef->IsHabitat()) {
    SetAll(*dic, {{"StartProducingTS", building.StartProducingTS},
                  {"StartProducingAmount", building.StartProducingAmount}});
  }
  return dic;
}

// ---- The inbox

/// A reward that can't be read costs the player one item of the inbox, not the login.
std::optional<User::RewardModel> ParseReward(const SavedRecord& saved) {
  // Only a format error is caught; any other exception still ends the load. The empty result makes
  // ParseInboxItems skip the item.
  try {
    auto reward = ParseRewardModel(*saved.GetDic());
    // Rarity is read separately, on top of what the reward's parser returns.
    if (reward) saved.Read("Rarity", reward->Rarity);
    return reward;
  } catch (const Engine::FormatError& failure) {
    LOG_X(failure);
    return std::nullopt;
  }
}

std::vector<InboxItemJsonModel> ParseInboxItems(const std::vector<SavedRecord>& records) {
  std::vector<InboxItemJsonModel> items;
  for (const SavedRecord& saved : records) {
    const auto type = User::Inbox::InboxItemFactory::FindType(saved.Get<std::string>("Type"));
    // An item of an unknown type is skipped, since no item could be made from it.
    if (!type) continue;
    InboxItemJsonModel item;
    item.Type = *type;
    // An item without the key is kept as one that carries no reward; only a reward that is there
    // but unreadable costs the item.
    if (saved.Has("Reward")) {
      item.Reward = ParseReward(saved.GetRecord("Reward"));
      if (!item.Reward) continue;
    }
    saved.Read("Title", item.Title);
    saved.Read("IsRead", item.IsRead);
    saved.Read("Description", item.Description);
    saved.Read("ImageName", item.ImageName);
    saved.Read("Category", item.Category);
    saved.Read("Subcategory", item.Subcategory);
    saved.Read("Url", item.Url);
    // Expired items aren't filtered out here; the time is just passed on.
    saved.Read("ExpirationTS", item.ExpirationTS);
    items.push_back(std::move(item));
  }
  return items;
}

std::shared_ptr<AttrDic> WriteInboxItem(const User::Inbox::InboxItem& item) {
  using namespace User::Inbox;
  const auto dic = MakeDic({{"Title", item.Title},
                            {"IsRead", item.IsRead},
                            {"Description", item.Description},
                            {"ImageName", item.ImageName},
                            {"Category", item.Category},
                            {"Subcategory", item.Subcategory}});
  if (item.Reward) dic->Set("Reward", item.Reward->ToAttr());
  // Url and ExpirationTS belong to particular classes of item, so each is written only after its
  // own cast succeeds.
  if (const auto* link = dynamic_cast<const LinkInboxItem*>(&item)) dic->SetValue("Url", link->LinkUrl);
  // The name written here is what ParseInboxItems looks up with FindType, so renaming an enum
  // value would make it skip items saved earlier.
  dic->SetValue("Type", Engine::GetEnumName(InboxItemFactory::ToJsonModel(item).Type));
  if (const auto* link = dynamic_cast<const UrlLinkInboxItem*>(&item))
    dic->SetValue("ExpirationTS", link->ExpirationTS);
  return dic;
}

// ---- The formats

const SavedFormat<Stats> kStatsFormat = {
    {"BuildingsBuilt", Saved::Field<&Stats::BuildingsBuilt>},
    {"BuildingsUpgraded", Saved::Field<&Stats::BuildingsUpgraded>},
    {"CollectedGold", Saved::Field<&Stats::CollectedGold>},
    {"IsPaidUser", Saved::kNotReadHere, [](const Stats& stats) { return stats.IsPaidUser(); }},
    {"CollectedChests",
     [](Stats& stats, const SavedRecord& saved, std::string_view key) {
       // Sets the count of each saved chest and leaves other entries of the map alone.
       for (const auto& [chest, count] : saved.GetRecord(key).GetDic()->ToDictionary<int>())
         stats.CollectedChests[chest] = count;
     },
     [](const Stats& stats) { return Saved::WriteCounts(stats.CollectedChests); }},
    {"EarnedGems", Saved::Field<&Stats::EarnedGems>},
    {"SpentGems", Saved::Field<&Stats::SpentGems>},
    {"EarnedHammers", Saved::Field<&Stats::EarnedHammers>},
};

// The currencies and THLevel are written but not read by this table. THLevel is taken from the
// buildings at the time of saving, so after a load it follows from them and not from the record.
const SavedFormat<City> kCityFormat = {
    {"Gold", Saved::kNotReadHere, [](const City& city) { return city.GetGold(); }},
    {"Gems", Saved::kNotReadHere, [](const City& city) { return city.GetGems(); }},
    {"Hammers", Saved::kNotReadHere, [](const City& city) { return city.GetHammer(); }},
    {"THLevel", Saved::kNotReadHere,
     [](const City& city) { return city.GetBuildings().GetHeadquarterLevel(); }},
    {"LastObstacleRespawnTS", Saved::Field<&City::LastObstacleRespawnTS>},
    {"Works",
     [](City& city, const SavedRecord& saved, std::string_view key) {
       // Replaces the whole list instead of adding to it.
       city.Works = saved.GetList(key)->ToList<int>();
     },
     [](const City& city) { return city.Works; }},
    {"Stats",
     [](City& city, const SavedRecord& saved, std::string_view key) {
       // The statistics are filled in before the city receives them, so it never holds a half-read
       // object. Without the key the city keeps those it has.
       auto stats = std::make_unique<Stats>(city.GetUserDataRef(), city.GetEventDispatcherRef());
       kStatsFormat.Read(*stats, saved.GetRecord(key));
       city.SetStats(std::move(stats));
     },
     [](const City& city) { return kStatsFormat.Write(city.GetStats()); }},
    {"Buildings",
     [](City& city, const SavedRecord& saved, std::string_view key) {
       // The city is passed along because the parser needs its configuration and its player's
       // level.
       city.GetBuildings().SetInternalData(ParseBuildings(city, saved.GetRecords(key)));
     },
     [](const City& city) { return Saved::WriteList(city.GetBuildings(), WriteBuilding); }},
    {"InboxItems",
     [](City& city, const SavedRecord& saved, std::string_view key) {
       // Goes in two steps: the records become plain models, where unusable ones drop out, and the
       // factory makes the items from the rest.
       city.GetInboxItems().SetInternalData(
           User::Inbox::InboxItemFactory::CreateFromJsonModel(ParseInboxItems(saved.GetRecords(key))));
     },
     [](const City& city) { return Saved::WriteList(city.GetInboxItems(), WriteInboxItem); }},
};

}  // namespace

void ReadCity(City& city, const SavedRecord& saved) {
  // The three currencies are set together here, because the table skips them when reading.
  city.InitResources(saved.Get<int>("Gold"), saved.Get<int>("Gems"), saved.Get<int>("Hammers"));
  kCityFormat.Read(city, saved);
}

std::shared_ptr<AttrDic> WriteCity(const City& city) {
  return kCityFormat.Write(city);
}

}  // namespace KT::Model::Persistence
