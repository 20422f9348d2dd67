#pragma once

#include "framework/core/math/Fix64.h"
#include "game/model/base/BaseModel.h"
#include "game/model/base/OrderedMap.h"
#include "game/model/cards/DragonStatPoints.h"
#include "game/model/cards/DragonTypes.h"

namespace KT::Model::Game::Dragons {

/// Per cent by which values grow with each level: 110 for a tenth more.
struct StatsMultiplier : Base::BaseModel {
  int HealthFactor = 0;
  int AttackFactor = 0;
};

/// How stats grow with the level, by rarity. Both players compute these values: they are products taken level
/// by level, not powers.
class DragonProgressionDictionary : public Model::Base::OrderedMap<DragonTypes::Rarity, StatsMultiplier> {
 public:
  using EUnitStatType = DragonStatPoints::EUnitStatType;

  /// A rarity without a row has factors of 0.
  StatsMultiplier FindByRarity(DragonTypes::Rarity rarity) const;
  Fix64 GetAttackMultiplier(DragonTypes::Rarity rarity) const;
  Fix64 GetHealthMultiplier(DragonTypes::Rarity rarity) const;

  static Fix64 GetAcumulativeStatValue(Fix64 statValue, int level, Fix64 multiplier);
  /// -1 for stats that don't grow by rarity.
  Fix64 GetAcumulativeDragonStat(EUnitStatType statType, Fix64 statValue, int level,
                                 DragonTypes::Rarity rarity) const;
};

}  // namespace KT::Model::Game::Dragons
