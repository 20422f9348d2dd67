/*
 * Builds a player's city from its saved record. Parse fills the purse first, then has helpers
 * create the statistics, buildings and inbox items from the sub-records, and hands the results to
 * the city. Buildings are matched against the game's configuration, with a fallback for a level
 * that is gone; one that still finds no model is left out. The user data behind the city must know
 * the player's level beforehand, since that fallback depends on it.
 */
#include "game/player/saved/CityParser.h"

#include <unordered_set>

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
#include "game/utils/EnumParser.h"

namespace KT::Model::Persistence::Parsers::UserDataParsers {

using User::Buildings::BreedingBuildingInstance;
using User::Buildings::BuildingInstance;
using User::Dragons::DragonInstance;
using User::Inbox::InboxItemJsonModel;

namespace {

std::unique_ptr<User::Stats> ParseStats(const User::City& city, const SavedRecord& saved) {
  auto stats = std::make_unique<User::Stats>(city.GetUserDataRef(), city.GetEventDispatcherRef());
  saved.Read("BuildingsBuilt", stats->BuildingsBuilt);
  saved.Read("BuildingsUpgraded", stats->BuildingsUpgraded);
  saved.Read("CollectedGold", stats->CollectedGold);
  saved.Read("EarnedGems", stats->EarnedGems);
  saved.Read("SpentGems", stats->SpentGems);
  saved.Read("EarnedHammers", stats->EarnedHammers);
  // The saved key is taken over as it is, without asking the configuration whether such a chest
  // exists.
  for (const auto& [chest, count] : saved.GetRecord("CollectedChests").GetDic()->ToDictionary<int>()) {
    stats->CollectedChests[chest] = count;
  }
  return stats;
}

// The dragon is saved flat, under keys that share a prefix: for "BreedingResult" these are
// "BreedingResultId" and "BreedingResultModelRef". A missing number reads as 0, and a 0 in either
// place, or a model that the configuration lacks, gives null.
std::shared_ptr<DragonInstance> ParseBredDragon(const Game::GameData& gameData, const SavedRecord& saved,
                                                const std::string& keyPrefix) {
  const int id = saved.Get<int>(keyPrefix + "Id");
  const int modelId = saved.Get<int>(keyPrefix + "ModelRef");
  const auto* model = id != 0 && modelId != 0 ? gameData.GetDragons().FindById(modelId) : nullptr;
  return model ? Engine::Make<DragonInstance>(model, id) : nullptr;
}

/// For the castle or a habitat whose level the configuration no longer has: the last one that the player may
/// have.
const Game::Buildings::BuildingModel* FindLastLevel(const Game::GameData& gameData, const SavedRecord& saved,
                                                    int playerLevel) {
  // Finds a starting level and climbs the UpgradesTo chain while the player's level allows the
  // next step. Where the steps need levels 2, 5 and 9 and the player has 6, it climbs twice and
  // stops. The starting level itself isn't checked, and null remains where there is none.
  const Game::Buildings::BuildingModel* level = nullptr;
  if (saved.Has("CurrentGold")) {  // as only a castle's record has it
    const auto castles =
        gameData.GetBuildings().FindByBuildingType(Game::Buildings::BuildingType::HeadQuarter);
    if (!castles.empty()) level = castles.front();
  } else if (const auto* dragon = gameData.GetDragons().FindByBuildingId(saved.Get<int>("Id"))) {
    // A habitat is found through its dragon, which is looked up by the building's saved Id and
    // names the model to start from.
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

  // The model has to be settled by now, because its type decides the concrete class and which of
  // the extra keys below are read.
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
    auto building = ParseBuildingInstance(city.GetGameDataRef(), saved, city.GetUserDataRef().GetLevel());
    // The null test has to come first, as the id is read through the pointer. With the ids 4, 7
    // and 4, insert reports false for the third building, which is dropped; the others keep their
    // saved order.
    if (building && ids.insert(building->Id).second) buildings.push_back(std::move(building));
  }
  return buildings;
}

/// A reward that can't be read costs the player one item of the inbox, not the login.
std::optional<User::RewardModel> ParseReward(const SavedRecord& saved) {
  // Other kinds of exception than a FormatError pass through to the caller. Rarity is read last,
  // since it needs a reward to be put in.
  try {
    auto reward = CommonParsers::RewardParser::ParseRewardModel(*saved.GetDic());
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
    InboxItemJsonModel item;
    if (saved.Has("Reward")) {
      item.Reward = ParseReward(saved.GetRecord("Reward"));
      // Otherwise the item would look like one that never had a reward. An item without the key is
      // kept, with Reward empty.
      if (!item.Reward) continue;
    }
    item.Type = Utils::EnumUtils::ToEnum<User::Inbox::EInboxElementType>(saved.Get<std::string>("Type"));
    saved.Read("Title", item.Title);
    saved.Read("IsRead", item.IsRead);
    saved.Read("Description", item.Description);
    saved.Read("ImageName", item.ImageName);
    saved.Read("Category", item.Category);
    saved.Read("Subcategory", item.Subcategory);
    saved.Read("Url", item.Url);
    saved.Read("ExpirationTS", item.ExpirationTS);
    items.push_back(std::move(item));
  }
  return items;
}

}  // namespace

void CityParser::Parse(User::City& city, const SavedRecord& saved) {
  city.InitResources(saved.Get<int>("Gold"), saved.Get<int>("Gems"), saved.Get<int>("Hammers"));
  saved.Read("LastObstacleRespawnTS", city.LastObstacleRespawnTS);
  if (saved.Has("Works")) city.Works = saved.GetList("Works")->ToList<int>();
  if (saved.Has("Stats")) city.SetStats(ParseStats(city, saved.GetRecord("Stats")));
  if (saved.Has("Buildings")) {
    city.GetBuildings().SetInternalData(ParseBuildings(city, saved.GetRecords("Buildings")));
  }
  // The records become plain models first, and the factory makes the real inbox items from those.
  city.GetInboxItems().SetInternalData(
      User::Inbox::InboxItemFactory::CreateFromJsonModel(ParseInboxItems(saved.GetRecords("InboxItems"))));
}

}  // namespace KT::Model::Persistence::Parsers::UserDataParsers
