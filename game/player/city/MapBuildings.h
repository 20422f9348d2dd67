#pragma once

#include <string_view>
#include <vector>

#include "game/model/base/EntityCollection.h"
#include "game/player/Amounts.h"
#include "game/player/city/BuildingInstance.h"

namespace KT::Model::User::Buildings {

class BuildingInstancesCollection : public Model::Base::EntityCollection<BuildingInstance> {
 public:
  using List = std::vector<BuildingInstance*>;

  List FindByType(BuildingType buildingType);
  List FindByName(std::string_view buildingName);
  /// Those at exactly that level.
  List FindByModel(const BuildingModel* model);
  List FindByResourceStored(Resource::Type resource);
};

/// All buildings of a city, with the headquarters and the habitats at hand.
class MapBuildings : public BuildingInstancesCollection {
 public:
  explicit MapBuildings(const City& city) : _city(city) {}

  /// Null where there is none.
  std::shared_ptr<BuildingInstance> Headquarter;
  BuildingInstancesCollection Habitats;
  BuildingInstancesCollection CityBuildings;
  // No type of building belongs to these.
  std::shared_ptr<BuildingInstance> EvolutionTemple;
  BuildingInstancesCollection SpecialHabitats;
  BuildingInstancesCollection Farms;

  // These three keep the categories up to date.
  void Add(const std::shared_ptr<BuildingInstance>& building);
  bool Remove(const BuildingInstance* building);
  void SetInternalData(Entities buildings);
  void RecategorizeBuildings();

  /// 0 without headquarters.
  int GetHeadquarterLevel() const { return Headquarter ? Headquarter->ModelRef->Level : 0; }
  /// Whether the purse could ever hold the price of the next level.
  bool HasEnoughMaxResourcesToUpgrade(const BuildingInstance& buildingInstance) const;
  bool HasEvolutionTemple() const { return EvolutionTemple && EvolutionTemple->ModelRef->Level > 0; }
  int NumberBuildingsWithType(BuildingType buildingType);
  int NumberBuildingsWithName(std::string_view name);
  static int MaxNumberBuildingsOfType(BuildingType) { return Amounts::kMax; }
  /// The headquarters' level needed by the highest level that the building may reach now; 1 where even its
  /// present level needs more.
  int MaxLevelAllowed(const BuildingInstance& buildingInstance) const;

 private:
  void Categorize(const std::shared_ptr<BuildingInstance>& building);

  const City& _city;
};

}  // namespace KT::Model::User::Buildings
