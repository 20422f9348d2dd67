#include "game/model/economy/EconomyResourcesModelList.h"

namespace KT::Model::Game::EconomyResources {

std::vector<Resource> EconomyResourcesModelList::GetUpgradeCostByName(std::string_view name,
                                                                      int level) const {
  const UpgradeCostModel* cost = UpgradeCosts.Find(
      [=](const UpgradeCostModel& each) { return each.Level == level && each.Name == name; });
  return cost ? cost->ResourcesNeeded : std::vector<Resource>();
}

std::optional<Resource> EconomyResourcesModelList::GetUpgradeGoldCostByName(std::string_view name,
                                                                            int level) const {
  for (Resource& resource : GetUpgradeCostByName(name, level)) {
    if (resource.ResourceType == Resource::Type::GOLD) return std::move(resource);
  }
  return std::nullopt;
}

}  // namespace KT::Model::Game::EconomyResources
