#pragma once

#include <string>

#include "game/model/base/BaseModel.h"
#include "game/model/base/OrderedMap.h"
#include "game/model/cards/DragonTypes.h"

namespace KT::Model::User::Dragons {
class DragonInstance;
}

namespace KT::Model::Game::Dragons {

/// The numbers of a formula that grows with a card's level.
struct DragonGoldCostRarity : Base::BaseModel {
  DragonTypes::Rarity Rarity = DragonTypes::Rarity::None;
  int A = 20;
  int K = 1;
  float x = 1;

  /// A + K · level^x.
  float GetGoldCostPerLevel(int level) const;
  std::string ToString() const;
};

/// Gold that a level costs. A rarity without an entry is an error.
class DragonGoldCost : public Model::Base::OrderedMap<DragonTypes::Rarity, DragonGoldCostRarity> {
 public:
  float GetGoldCost(int level, DragonTypes::Rarity rarity) const;
  /// Defined with the player's dragons.
  float GetGoldCost(const Model::User::Dragons::DragonInstance& dragonInstance) const;
};

/// Gold that a dragon produces: A + (K · level)^x, in whole pieces. A rarity without an entry is an error.
class DragonGoldProduction : public Model::Base::OrderedMap<DragonTypes::Rarity, DragonGoldCostRarity> {
 public:
  int GetGoldProduction(int level, DragonTypes::Rarity rarity) const;
};

}  // namespace KT::Model::Game::Dragons
