#include "game/model/dragons/DragonGoldCost.h"

#include <cmath>

#include "engine/core/Enums.h"
#include "engine/core/Errors.h"
#include "framework/core/text/NumberText.h"

namespace KT::Model::Game::Dragons {
namespace {

const DragonGoldCostRarity& Demand(const DragonGoldCostRarity* entry, DragonTypes::Rarity rarity) {
  if (!entry) throw Engine::KeyNotFoundError("no gold formula for the rarity " + Engine::GetEnumName(rarity));
  return *entry;
}

}  // namespace

float DragonGoldCostRarity::GetGoldCostPerLevel(int level) const {
  return static_cast<float>(A) + static_cast<float>(K) * std::pow(static_cast<float>(level), x);
}

std::string DragonGoldCostRarity::ToString() const {
  std::string text = "[DragonGoldCostRarity] R:" + Engine::GetEnumName(Rarity) + " A: " + std::to_string(A) +
                     " K: " + std::to_string(K) + " x:";
  Quarrow::Utils::NumberText::Append(text, x);
  return text;
}

float DragonGoldCost::GetGoldCost(int level, DragonTypes::Rarity rarity) const {
  return Demand(Find(rarity), rarity).GetGoldCostPerLevel(level);
}

int DragonGoldProduction::GetGoldProduction(int level, DragonTypes::Rarity rarity) const {
  const DragonGoldCostRarity& formula = Demand(Find(rarity), rarity);
  return formula.A + static_cast<int>(std::pow(static_cast<float>(level * formula.K), formula.x));
}

}  // namespace KT::Model::Game::Dragons
