#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/math/Color.h"
#include "engine/core/math/Vector.h"
#include "game/model/base/BaseModel.h"
#include "game/model/base/EntityDictionary.h"
#include "game/model/buildings/BuildingType.h"
#include "game/model/economy/StepFunction.h"
#include "game/model/resources/Resource.h"

namespace KT::Model::User {
class CurrencyConverter;
}

namespace KT::Model::Game::Buildings {

/// One level of a building of the home map. The levels of one building share their name.
struct BuildingModel : Base::BaseModel {
  std::string Name;
  int Level = 0;
  BuildingType Type = BuildingType::Unknown;

  /// Empty where the name follows from type, name and level.
  std::string AssetName;
  std::string AssetNameLocked;
  std::string Thumb;
  Engine::Color ColorBackground = Engine::Color::Clear();
  Engine::Color ColorMain = Engine::Color::Clear();
  /// Localisation keys of the name in the shop and of the description.
  std::string ShopNameKey;
  std::string DescriptionKey;
  /// The tab of the shop that offers the building.
  std::string Tab;

  /// Footprint in tiles.
  int Width = 0;
  int Height = 0;
  float PositionX = 0;
  float PositionY = 0;
  float PositionZ = 0;
  int IslandId = 0;

  /// The headquarters' level that this level needs.
  int HQLevel = 0;
  /// Dragons that live in the building, and those it needs before its next upgrade.
  int DragonAmount = 0;
  int DragonsRequiredToUpgrade = 0;
  int Experience = 0;
  /// Seconds.
  int BuildTime = 0;
  int RemoveTime = 0;
  std::optional<Resource> GoldCost;
  std::optional<Resource> HammerCost;
  std::optional<Resource> RemoveCost;

  int GoldCapacity = 0;
  int GoldPerHour = 0;
  int ProductionTime = 0;
  /// Amounts for a second.
  float GoldProductionRate = 0;
  float GemsProductionRate = 0;

  /// The next level; null at the last one.
  const BuildingModel* UpgradesTo = nullptr;

  std::string GetAssetName() const;
  /// Only headquarters, breeding caves and habitats have one; other types throw.
  std::string GetAssetPrefixForBuildingType() const;
  std::string GetAssetThumbnailName() const { return GetAssetName() + "_thumb"; }
  std::string GetHabitatThumbnailName() const { return GetAssetThumbnailName(); }
  std::string GetAssetIslandThumbnailName() const;
  std::string GetNameLevelId() const;
  /// In the player's language.
  std::string GetShopName() const;
  std::string GetDescription() const;
  std::string GetFeedScreenPath() const { return "ENV_FeedScreenNature_01"; }
  Engine::Vector2 GetSize() const { return {static_cast<float>(Width), static_cast<float>(Height)}; }

  bool IsHeadquarter() const { return Type == BuildingType::HeadQuarter; }
  bool IsBreedingCave() const { return Type == BuildingType::Breeding; }
  bool IsHabitat() const { return Type == BuildingType::Habitat; }
  bool IsInventory() const { return Type == BuildingType::Inventory; }
  bool IsDefense() const { return Type == BuildingType::Defense; }
  bool IsSpell() const { return Type == BuildingType::Spell; }

  /// The last level of this building.
  const BuildingModel& GetUpgradesMax() const;
  bool IsMaxlevel() const { return Level == GetUpgradesMax().Level; }

  // Without a cost the price is 0, in the resource that would be asked for.
  int GetGoldPrice() const { return GoldCost ? GoldCost->Amount : 0; }
  Resource::Type GetGoldPriceType() const { return GoldCost ? GoldCost->ResourceType : Resource::Type::GOLD; }
  int GetHammersPrice() const { return HammerCost ? HammerCost->Amount : 0; }
  Resource::Type GetHammersPriceType() const {
    return HammerCost ? HammerCost->ResourceType : Resource::Type::HAMMER;
  }
  int GetRemoveCostPrice() const { return RemoveCost ? RemoveCost->Amount : 0; }
  Resource::Type GetRemoveCostType() const {
    return RemoveCost ? RemoveCost->ResourceType : Resource::Type::NONE;
  }
  /// Gems that finish this level at once.
  int GetInstantUpgradeCost(const Model::User::CurrencyConverter& converter) const;
  /// At the loaded player's prices. Defined with the player's city.
  int GetInstantUpgradeCost() const;

  /// Gold for a second.
  float GetProductionRate() const { return GoldProductionRate > 0 ? GoldProductionRate : 0; }
  float GetProductionRateXHour() const { return GetProductionRate() * 3600; }
  int GetProductionRateXHourRounded() const { return static_cast<int>(GetProductionRateXHour()); }
  Resource::Type GetResourceProduction() const;
  bool CanStoreEconomicResource(Resource::Type resource) const { return GetCapacity(resource) != 0; }
  int GetCapacity(Resource::Type type) const { return type == Resource::Type::GOLD ? GoldCapacity : 0; }

  std::string ToString() const;
};

/// Every level of every building.
class BuildingModelDictionary : public Model::Base::EntityDictionary<BuildingModel> {
 public:
  // The first match in order, or null.
  const BuildingModel* FindBuildingByName(std::string_view name) const;
  const BuildingModel* FindBuildingByTypeAndLevel(std::string_view name, int level) const;
  const BuildingModel* FindFirstBuildingByType(BuildingType buildingType) const;
  /// A building that isn't there throws.
  const BuildingModel& GetBuildingByTypeAndLevel(std::string_view name, int level) const;
  std::vector<const BuildingModel*> FindByBuildingType(BuildingType buildingType) const;

  /// Leads each level to the next one of the same building.
  void LinkUpgrades();

  std::vector<ConversionFunctions::StepFunctionInterval> CrystalProductionFormulaSteps;
};

}  // namespace KT::Model::Game::Buildings
