#include "game/model/cards/DragonCardModel.h"

#include "engine/core/Enums.h"
#include "framework/core/Log.h"
#include "game/model/GameData.h"
#include "game/model/combat/ZIZCombatModel.h"

namespace KT::Model::Game::Dragons {

using DragonTypes::Rarity;

namespace {

int ValueAt(const std::vector<int>& values, int level, Rarity rarity, const char* what) {
  if (level >= 0 && level < static_cast<int>(values.size())) return values[static_cast<std::size_t>(level)];
  LOG_E("GameData", "No " + std::string(what) + " for level " + std::to_string(level) + " of the rarity " +
                        Engine::GetEnumName(rarity));
  return 0;
}

}  // namespace

DragonCardModelDictionary::DragonCardModelDictionary() {
  for (const Rarity rarity : {Rarity::Common, Rarity::Rare, Rarity::Epic, Rarity::Legendary})
    (*this)[rarity].Rarity = rarity;
}

int DragonCardModelDictionary::GetMaxLevelGivenRarity(Rarity rarity) const {
  const std::vector<int>& levels = FindByRarity(rarity).Levels;
  const auto isZero = [](int cards) { return cards == 0; };
  const auto firstCost = std::find_if_not(levels.begin(), levels.end(), isZero);
  return static_cast<int>(std::find_if(firstCost, levels.end(), isZero) - levels.begin());
}

const DragonCardModel& DragonCardModelDictionary::FindByRarity(Rarity rarity) const {
  const DragonCardModel* entry = Find(rarity);
  return entry ? *entry : *Engine::Require(Find(Rarity::Common));
}

int DragonCardModelDictionary::FindNumCardsByRarityAndLevel(Rarity rarity, int level) const {
  return ValueAt(FindByRarity(rarity).Levels, level, rarity, "number of cards");
}

int DragonCardModelDictionary::FindCostLevelUpByRarityAndLevel(Rarity rarity, int level) const {
  return ValueAt(FindByRarity(rarity).Gold, level, rarity, "level-up cost");
}

namespace DragonModelUtils {

int GetTournamentCardLevel(const GameData& gameData, Rarity rarity) {
  const bool isCollected = rarity >= Rarity::Common && rarity <= Rarity::Legendary;
  const std::string key = "TournamentCardLevel" + (isCollected ? Engine::GetEnumName(rarity) : "Default");
  return gameData.GetZIZCombat().ZIZGlobals.GetInt(key, 0);
}

std::string CardRarityFlipSound(Rarity rarity) {
  const bool isCollected = rarity >= Rarity::Common && rarity <= Rarity::Legendary;
  return isCollected ? "Show" + Engine::GetEnumName(rarity) + "Card" : "";
}

}  // namespace DragonModelUtils
}  // namespace KT::Model::Game::Dragons
