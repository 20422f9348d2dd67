#pragma once

#include <array>
#include <boost/describe.hpp>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "game/model/base/OrderedMap.h"
#include "game/model/resources/ResourceList.h"

namespace Quarrow::Attributes {
class AttrDic;
}

namespace KT::Model::Game::Goals {

enum class GoalTypes : int { Unknown, CollectHabitat, UpgradeBuilding, CollectDragons };
BOOST_DESCRIBE_ENUM(GoalTypes, Unknown, CollectHabitat, UpgradeBuilding, CollectDragons)

/// A goal giver: a character on the map that hands out the goals of its category.
struct GoalCategoryJsonData {
  /// The giver's name, by which goals and pools refer to it.
  std::string Category;
  std::string Mentor3DModelAssetName;
  std::string BuildingTypeWanderAround;
  /// Buildings with their level, as `BuildingModel::GetNameLevelId` writes them.
  std::vector<std::string> RequiredBuildingsIds;
  std::string MentorImageName;
};

struct GoalIconJsonData {
  GoalTypes Type = GoalTypes::Unknown;
  std::string TooltipIcon;
};

/// The definition of a goal. A goal in play replaces its reward once, when it becomes known.
struct GoalModelJsonData {
  GoalModelJsonData();

  std::string ToString() const;

  int Id = 0;
  GoalTypes Type = GoalTypes::Unknown;
  int Order = 0;
  /// The giver, and the giver's pool that hands the goal out.
  std::string Category;
  std::string PoolName;
  /// What the goal is about: a building's name, for one.
  std::string ObjectiveId;
  /// The headquarters' level from which the goal is offered.
  int MinHQLevel = 0;
  /// Goals of each giver that have to be completed before.
  Model::Base::OrderedMap<std::string, int> MinGoals;
  ResourceList Reward;
  /// Shares of the player's capacity.
  ResourceList RewardPercent;
  /// What only some types read: "Quantity", "Level", "ShowProgress".
  std::shared_ptr<Quarrow::Attributes::AttrDic> Parameters;
  std::string TitleLocKey;
  std::string DescriptionLocKey;
  std::string CompletedTextLocKey;
  std::string NotAvailableTextLocKey;
};

struct GoalPoolConfiguration {
  static constexpr int kHQLevels = 20;

  /// 0 for a level outside the table, which is reported.
  int GetMaxGoals(int hqLevel) const;

  std::string Id;
  /// The rank among the pools of one giver.
  int Order = 0;
  /// The goal giver.
  std::string Mentor;
  /// Goals that the pool shows at each level of the headquarters, from level 1.
  std::array<int, kHQLevels> MaxGoalsForTH{};
};

struct GoalsJsonData {
  std::vector<GoalCategoryJsonData> GoalCategories;
  /// Goals in play keep pointing at their definition.
  std::vector<std::shared_ptr<GoalModelJsonData>> AllGoals;
  std::map<GoalTypes, GoalIconJsonData> GoalIcons;
  /// Absent, each giver has one pool for all its goals; empty, it has none.
  std::optional<std::vector<GoalPoolConfiguration>> GoalPoolsData;
};

}  // namespace KT::Model::Game::Goals
