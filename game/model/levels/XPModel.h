#pragma once

#include <map>

#include "game/model/cards/DragonTypes.h"
#include "game/model/levels/LevelTable.h"

namespace KT::Model::Game {

struct XPData {
  static constexpr char kTable[] = "experience levels";

  int Level = 0;
  int Xp = 0;
  /// The experience that reaches this level.
  int TotalXp = 0;
  /// Health of the player's castle in battle.
  int CastleHealth = 0;
};

/// The levels of the player.
class XPCollection : public ExperienceTable<XPData> {
 public:
  const XPData* GetXPDataByLevel(int level) const { return FindRow(level); }
  int GetHealthByLevel(int level) const { return GetValue(level, &XPData::CastleHealth); }
};

/// Experience for reaching a level, by the rarity of what was levelled up.
struct XPRewardData {
  using Rarity = Dragons::DragonTypes::Rarity;

  static constexpr char kLevelKey[] = "Level";
  static constexpr char kHabitatKey[] = "habitat";
  static constexpr char kCommonKey[] = "common";
  static constexpr char kRareKey[] = "rare";
  static constexpr char kEpicKey[] = "epic";
  static constexpr char kLegendaryKey[] = "legendary";

  XPRewardData(int level, int xpCommon, int xpRare, int xpEpic, int xpLegendary);

  /// `Common` for any text that names no rarity in lower case.
  static Rarity GetRarity(std::string_view nameRarity);

  int Level;
  std::map<Rarity, int> UnitXPByRarity;
};

class XPRewardDataCollection : public LevelTable<XPRewardData> {
 public:
  const XPRewardData* GetXPByLevel(int level) const { return FindRow(level); }
  /// 0 where the table has no value.
  int GetXPByRarity(int level, XPRewardData::Rarity rarity) const;
};

/// What experience is worth, and what earns it.
class XPModel {
 public:
  int GetXPRewardForCards(int level, XPRewardData::Rarity rarity) const;
  int GetXPRewardForHabitat(int level) const;

  XPCollection XPLevels;
  XPRewardDataCollection XPCards;
  /// One value for each level, which stands under `Common`.
  XPRewardDataCollection XPRewardHabitats;
};

}  // namespace KT::Model::Game
