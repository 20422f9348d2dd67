#include "game/model/season/SeasonModel.h"

namespace KT::Model::Game::Season {

const SeasonMilestonesModel* SeasonModel::GetCurrentMilestone(int trophies) const {
  for (const SeasonMilestonesModel& milestone : Milestones) {
    if (milestone.Trophies > trophies) return &milestone;
  }
  return Milestones.empty() ? nullptr : &Milestones.back();
}

const SeasonMilestonesModel* SeasonModel::GetCurrentMilestoneByLevel(int level) const {
  if (level < 1 || level > static_cast<int>(Milestones.size())) return nullptr;
  return &Milestones[static_cast<std::size_t>(level - 1)];
}

int SeasonModel::GetCurrentMaxMilestoneTrophies(int trophies) const {
  const SeasonMilestonesModel& current = *Engine::Require(GetCurrentMilestone(trophies));
  const SeasonMilestonesModel* previous = GetCurrentMilestoneByLevel(current.Level - 1);
  return previous ? current.Trophies - previous->Trophies : current.Trophies;
}

std::vector<int> SeasonModel::GetListMilestonesToAnimate(int currentTrophiesSeen,
                                                         int maxTrophiesToShow) const {
  std::vector<int> thresholds;
  const SeasonMilestonesModel* milestone = GetCurrentMilestone(currentTrophiesSeen);
  while (milestone) {
    thresholds.push_back(milestone->Trophies);
    if (milestone->Trophies > maxTrophiesToShow) break;
    milestone = GetCurrentMilestoneByLevel(milestone->Level + 1);
  }
  return thresholds;
}

}  // namespace KT::Model::Game::Season
