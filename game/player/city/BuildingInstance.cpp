/*
 * Tracks a building's level, its upgrade timer and its stored gold. The upgrade times are computed
 * on demand from UpgradeStartTS and the build time of the next level, so nothing ticks here. Gold
 * is kept as a fraction, but leaves only in whole pieces through Collect, which hands them to the
 * current player's city and takes back what didn't fit.
 */
#include "game/player/city/BuildingInstance.h"

#include "framework/core/TimeUtils.h"
#include "framework/core/text/Format.h"
#include "game/model/economy/CurrencyConverter.h"
#include "game/player/UserData.h"
#include "game/player/city/City.h"
#include "game/utils/Service.h"

namespace KT::Model::User::Buildings {

namespace TimeUtils = Quarrow::Utils::TimeUtils;
using Engine::Require;

BuildingInstance::BuildingInstance(const BuildingModel* buildingModel, int id) : ModelRef(buildingModel) {
  Id = id;
  Init();
}

std::shared_ptr<BuildingInstance> BuildingInstance::CreateFromModelType(BuildingType buildingType) {
  if (buildingType == BuildingType::Breeding) return Engine::Make<BreedingBuildingInstance>();
  return Engine::Make<BuildingInstance>();
}

void BuildingInstance::Init() {
  StartProducingTS = TimeUtils::GetTimestamp();
  StartProducingAmount = 0;
}

// The build time belongs to the level being built, so the model must have an UpgradesTo. The end,
// remaining time and speed-up cost all rest on this.
int BuildingInstance::GetNextBuildTime() const {
  return Require(Require(ModelRef)->UpgradesTo)->BuildTime;
}

std::int64_t BuildingInstance::GetUpgradeEndTime() const {
  return Amounts::AddLong(UpgradeStartTS, GetNextBuildTime());
}

// With a start at 1000 and a build time of 60, this gives 20 at 1040, 0 at 1060 and -1 at 1061.
std::int64_t BuildingInstance::GetUpgradeRemainingTime() const {
  return Amounts::AddLong(GetUpgradeEndTime(), -TimeUtils::GetTimestamp());
}

int BuildingInstance::GetCostSpeedUpUpgrading() const {
  return City::GetCurrencyConversion().TimeToGems(GetUpgradeRemainingTime());
}

// The new level is in place before the event is raised, so listeners read the new model.
// UpgradeStartTS isn't touched; ending the timer is up to the caller.
void BuildingInstance::UpgradeToNextLevel() {
  ModelRef = Require(Require(ModelRef)->UpgradesTo);
  BuildingModelUpgraded(*this);
}

int BuildingInstance::GetStoredResourceQuantity(Resource::Type type) const {
  return type == Resource::Type::GOLD ? Amounts::Truncate(_currentGold) : 0;
}

int BuildingInstance::GetRemainingCapacity(Resource::Type type) const {
  return Amounts::Subtract(Require(ModelRef)->GetCapacity(type), GetStoredResourceQuantity(type));
}

float BuildingInstance::GetFillFactor(Resource::Type type) const {
  const int capacity = Require(ModelRef)->GetCapacity(type);
  return capacity == 0 ? 0
                       : static_cast<float>(GetStoredResourceQuantity(type)) / static_cast<float>(capacity);
}

void BuildingInstance::AddResource(Resource::Type type, float quantity) {
  if (type == Resource::Type::GOLD) SetCurrentGold(_currentGold + quantity);
}

// With 120.6 gold and room for 100 in the purse, 120 is taken out, 0.6 stays, 100 is credited and
// 20 goes back, which leaves 20.6 and returns 20. The fraction is never lost, because only the
// truncated quantity is moved.
int BuildingInstance::Collect() {
  City& city = Service<UserData>()->GetCity();
  const Resource::Type type = Require(ModelRef)->GetResourceProduction();
  const int quantity = GetStoredResourceQuantity(type);

  // Those who hear of the gain see the building emptied.
  AddResource(type, -static_cast<float>(quantity));
  const int left = quantity - city.AddResources(type, quantity, {"Collect", std::to_string(ModelRef->Id)});
  AddResource(type, static_cast<float>(left));

  StartProducingTS = TimeUtils::GetTimestamp();
  // Production restarts from the whole pieces that stayed, so both start values must be set
  // together.
  StartProducingAmount = left;
  return left;
}

std::string BuildingInstance::ToString() const {
  return Quarrow::Utils::Format("[Id={0}, ModelRef={1}", Id, ModelRef ? ModelRef->ToString() : std::string());
}

}  // namespace KT::Model::User::Buildings

namespace KT::Model::Game::Buildings {

// Uses the converter of the most recently loaded city, so it throws before a player is loaded.
int BuildingModel::GetInstantUpgradeCost() const {
  return GetInstantUpgradeCost(Model::User::City::GetCurrencyConversion());
}

}  // namespace KT::Model::Game::Buildings
