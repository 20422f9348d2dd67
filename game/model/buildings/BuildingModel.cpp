#include "game/model/buildings/BuildingModel.h"

#include <map>

#include "engine/core/Enums.h"
#include "engine/core/Errors.h"
#include "game/model/economy/CurrencyConverter.h"
#include "game/utils/LocalizationUtils.h"

namespace KT::Model::Game::Buildings {

using Quarrow::Locale::LocalizationUtils::GetLocalizedString;

std::string BuildingModel::GetAssetName() const {
  if (!AssetName.empty()) return AssetName;
  const std::string level = std::to_string(Level);
  return GetAssetPrefixForBuildingType() + "_" + Name + "_" + (level.size() < 2 ? "0" : "") + level;
}

std::string BuildingModel::GetAssetPrefixForBuildingType() const {
  if (IsHeadquarter() || IsBreedingCave()) return "bui";
  if (IsHabitat()) return "hab";
  throw Engine::ArgumentError("Type " + Engine::GetEnumName(Type) + ": Unknown value for building type");
}

std::string BuildingModel::GetAssetIslandThumbnailName() const {
  return "ENV_Island_" + std::to_string(Level) + "_thumb";
}

std::string BuildingModel::GetNameLevelId() const {
  return Name + "_" + std::to_string(Level);
}

std::string BuildingModel::GetShopName() const {
  return GetLocalizedString(ShopNameKey);
}

std::string BuildingModel::GetDescription() const {
  return GetLocalizedString(DescriptionKey);
}

const BuildingModel& BuildingModel::GetUpgradesMax() const {
  const BuildingModel* last = this;
  while (last->UpgradesTo) last = last->UpgradesTo;
  return *last;
}

int BuildingModel::GetInstantUpgradeCost(const Model::User::CurrencyConverter& converter) const {
  return converter.ResourceToGems(GetGoldPriceType(), GetGoldPrice()) + converter.TimeToGems(BuildTime);
}

Resource::Type BuildingModel::GetResourceProduction() const {
  if (IsHabitat()) return Resource::Type::GOLD;
  return GemsProductionRate > 0 ? Resource::Type::GEMS : Resource::Type::NONE;
}

std::string BuildingModel::ToString() const {
  return "Name: " + Name + ", Level: " + std::to_string(Level) + ",  Id: " + std::to_string(Id);
}

const BuildingModel* BuildingModelDictionary::FindBuildingByName(std::string_view name) const {
  return Find([name](const BuildingModel& building) { return building.Name == name; });
}

const BuildingModel* BuildingModelDictionary::FindBuildingByTypeAndLevel(std::string_view name,
                                                                         int level) const {
  return Find(
      [=](const BuildingModel& building) { return building.Level == level && building.Name == name; });
}

const BuildingModel* BuildingModelDictionary::FindFirstBuildingByType(BuildingType buildingType) const {
  return Find([buildingType](const BuildingModel& building) { return building.Type == buildingType; });
}

const BuildingModel& BuildingModelDictionary::GetBuildingByTypeAndLevel(std::string_view name,
                                                                        int level) const {
  if (const BuildingModel* found = FindBuildingByTypeAndLevel(name, level)) return *found;
  throw Engine::KeyNotFoundError("Could not find a building with type " + std::string(name) + " and level " +
                                 std::to_string(level));
}

std::vector<const BuildingModel*> BuildingModelDictionary::FindByBuildingType(
    BuildingType buildingType) const {
  return FilterBy([buildingType](const BuildingModel& building) { return building.Type == buildingType; });
}

void BuildingModelDictionary::LinkUpgrades() {
  using NameAndLevel = std::pair<std::string_view, std::int64_t>;
  std::map<NameAndLevel, const BuildingModel*> levels;
  for (const BuildingModel& building : *this)
    levels.emplace(NameAndLevel(building.Name, building.Level), &building);
  for (BuildingModel& building : *this) {
    const auto next = levels.find(NameAndLevel(building.Name, std::int64_t{building.Level} + 1));
    building.UpgradesTo = next == levels.end() ? nullptr : next->second;
  }
}

}  // namespace KT::Model::Game::Buildings
