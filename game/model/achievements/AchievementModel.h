#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "game/model/base/BaseModel.h"
#include "game/model/base/EntityCollection.h"
#include "game/model/base/OrderedMap.h"

namespace KT::Model::Game::Achievements {

/// One tier of an achievement: a value to reach, and gems for reaching it. The tiers of one achievement
/// share their name.
struct AchievementModel : Base::BaseModel {
  std::string Name;
  int Tier = 0;
  int Value = 0;
  /// Gems.
  int Reward = 0;
  bool IsVisible = false;
  /// Localisation keys.
  std::string Title;
  std::string Description;
  /// The same achievement at the platforms' game services.
  std::string GameCenterId;
  std::string GooglePlayeId;
  /// The place of the achievement in lists.
  int Order = 0;

  std::string ToString() const;
  /// By order, then by tier.
  friend bool operator<(const AchievementModel& a, const AchievementModel& b) {
    return a.Order != b.Order ? a.Order < b.Order : a.Tier < b.Tier;
  }
};

/// All tiers in the order of lists, and grouped into achievements. Without any tier the game has no
/// achievements.
class AchievementsCollection : public Model::Base::EntityCollection<AchievementModel> {
 public:
  using Tiers = std::vector<const AchievementModel*>;

  void SetInternalData(Entities achievements);
  /// Sorts and groups anew after a change.
  void RefreshInternalData();

  const Model::Base::OrderedMap<std::string, Tiers>& GetGroupedByName() const { return _groupedByName; }

  /// The lowest tier of that achievement, or null.
  const AchievementModel* FindByName(std::string_view achievementName) const;
  /// An achievement that isn't there throws.
  const AchievementModel& GetByName(std::string_view achievementName) const;

 private:
  Model::Base::OrderedMap<std::string, Tiers> _groupedByName;
};

}  // namespace KT::Model::Game::Achievements
