#include "game/model/achievements/AchievementModel.h"

namespace KT::Model::Game::Achievements {

std::string AchievementModel::ToString() const {
  return "[AchievementModel: Name=" + Name + ", Title=" + Title + ", Description=" + Description + "]";
}

void AchievementsCollection::SetInternalData(Entities achievements) {
  EntityCollection::SetInternalData(std::move(achievements));
  RefreshInternalData();
}

void AchievementsCollection::RefreshInternalData() {
  Sort();
  _groupedByName.Clear();
  for (const AchievementModel& achievement : *this) _groupedByName[achievement.Name].push_back(&achievement);
}

const AchievementModel* AchievementsCollection::FindByName(std::string_view achievementName) const {
  return Find(
      [achievementName](const AchievementModel& achievement) { return achievement.Name == achievementName; });
}

const AchievementModel& AchievementsCollection::GetByName(std::string_view achievementName) const {
  if (const AchievementModel* found = FindByName(achievementName)) return *found;
  throw Engine::KeyNotFoundError("Could not find an Achievement with name " + std::string(achievementName));
}

}  // namespace KT::Model::Game::Achievements
