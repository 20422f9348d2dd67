#pragma once

#include <optional>
#include <vector>

#include "engine/core/Errors.h"
#include "game/model/base/BaseModel.h"
#include "game/model/resources/Resource.h"

namespace KT::Model::Chests {
struct ChestModel;
}

namespace KT::Model::Game::Season {

/// A chest or a resource; neither where the configuration named something unknown.
struct MilestoneReward {
  std::optional<Game::Resource> Resource;
  const Chests::ChestModel* ChestModelReward = nullptr;
};

/// A number of trophies that earns rewards.
struct SeasonMilestonesModel : Base::BaseModel {
  int Trophies = 0;
  /// How many rewards are shown.
  int NumRewards = 0;
  std::vector<MilestoneReward> Rewards;
  /// The place among the milestones, from 1.
  int Level = 0;
};

/// The milestones of a season, from few trophies to many. A player's current milestone is the next one to
/// reach, and the last one after that. Its level, trophies and span can only be asked for where there are
/// milestones.
class SeasonModel {
 public:
  std::vector<SeasonMilestonesModel> Milestones;

  /// Null when there are no milestones.
  const SeasonMilestonesModel* GetCurrentMilestone(int trophies) const;
  int GetCurrentMilestoneLevel(int trophies) const {
    return Engine::Require(GetCurrentMilestone(trophies))->Level;
  }
  int GetCurrentMilestoneTrophies(int trophies) const {
    return Engine::Require(GetCurrentMilestone(trophies))->Trophies;
  }
  /// Null for a level outside the season.
  const SeasonMilestonesModel* GetCurrentMilestoneByLevel(int level) const;
  int GetTrophiesByLevel(int level) const {
    return Engine::Require(GetCurrentMilestoneByLevel(level))->Trophies;
  }
  bool IsFirstMilestoneLevel(int trophies) const { return GetCurrentMilestoneLevel(trophies) == 1; }
  bool IsMaxMilestoneLevel(int trophies) const {
    return GetCurrentMilestoneLevel(trophies) == static_cast<int>(Milestones.size());
  }
  /// How many trophies lie between the previous milestone and the current one.
  int GetCurrentMaxMilestoneTrophies(int trophies) const;
  /// The thresholds from the current milestone on, up to the first one beyond `maxTrophiesToShow`.
  std::vector<int> GetListMilestonesToAnimate(int currentTrophiesSeen, int maxTrophiesToShow) const;
};

}  // namespace KT::Model::Game::Season
