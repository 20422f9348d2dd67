#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "game/model/GlobalsModel.h"
#include "game/model/base/BaseModel.h"
#include "game/model/base/EntityCollection.h"
#include "game/model/resources/Resource.h"

namespace KT::Model::Game::EconomyResources {

/// What it costs to upgrade something to a level.
struct UpgradeCostModel : Base::BaseModel {
  std::string Name;
  int Level = 0;
  std::vector<Resource> ResourcesNeeded;
};

/// Upgrade costs by name and level, with global values of their own.
struct EconomyResourcesModelList {
  std::string GetGlobalString(std::string_view key, std::string_view defaultValue) const {
    return Globals.GetString(key, defaultValue);
  }
  /// Nothing where there is no such cost.
  std::vector<Resource> GetUpgradeCostByName(std::string_view name, int level) const;
  std::optional<Resource> GetUpgradeGoldCostByName(std::string_view name, int level) const;

  Common::Services::GlobalsModel Globals;
  Model::Base::EntityCollection<UpgradeCostModel> UpgradeCosts;
};

}  // namespace KT::Model::Game::EconomyResources
