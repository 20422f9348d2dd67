#pragma once

#include "game/model/levels/LevelTable.h"

namespace KT::Model::Game {

struct PlayerLevel {
  static constexpr char kTable[] = "player levels";

  int Xp = 0;
  /// The experience that reaches this level.
  int TotalXp = 0;
  int GoldReward = 0;
  int FoodReward = 0;
  int CashReward = 0;
  int ExtraReward = 0;
  /// Localisation key.
  std::string Title;
};

/// Player levels with the rewards and the title of each. The client's own levels come from `XPCollection`.
class PlayerLevelCollection : public ExperienceTable<PlayerLevel> {
 public:
  const PlayerLevel* GetPlayerLevelByLevel(int level) const { return FindRow(level); }
  int GetGoldRewardByLevel(int level) const { return GetValue(level, &PlayerLevel::GoldReward); }
  int GetFoodRewardByLevel(int level) const { return GetValue(level, &PlayerLevel::FoodReward); }
  int GetCashRewardByLevel(int level) const { return GetValue(level, &PlayerLevel::CashReward); }
  int GetExtraRewardByLevel(int level) const { return GetValue(level, &PlayerLevel::ExtraReward); }
  /// In the player's language.
  std::string GetTitleRewardByLevel(int level) const;
};

}  // namespace KT::Model::Game
