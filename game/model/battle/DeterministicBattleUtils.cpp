/*
 * Converts scene coordinates to board units and works out the cost and level of cards from the
 * configuration. Points are moved by the origin first and then scaled like vectors in `ToGame`.
 * The card functions change nothing and read their tables from the `GameData` that is passed in.
 */
#include "game/model/battle/DeterministicBattleUtils.h"

#include "game/model/GameData.h"
#include "game/model/combat/ZIZCombatModel.h"
#include "game/model/dragons/DragonModel.h"
#include "game/model/spells/SpellModel.h"

namespace Game::DeterministicBattle::DeterministicBattleUtils {
namespace {

// The second and third coordinates change places, because the scene points upwards with its second
// and the board with its third. Lengths along the lanes and heights are scaled by 100 / 4 = 25,
// those across by 100 / 5 = 20, so {4, 2, 5} becomes x 100, y 100, z 50.
template <class T>
Fix64Vector ToGame(const std::array<T, 3>& vector) {
  return {Fix64(vector[0]) * kEngineToGameWidth, Fix64(vector[2]) * kEngineToGameHeight,
          Fix64(vector[1]) * kEngineToGameWidth};
}

}  // namespace

Fix64Vector EngineVectorToGame(const std::array<int, 3>& engineVector) {
  return ToGame(engineVector);
}

Fix64Vector EngineVectorToGame(const std::array<float, 3>& engineVector) {
  return ToGame(engineVector);
}

Fix64Vector EnginePointToGame(const std::array<int, 3>& enginePoint) {
  // In 64 bits, since a document may hold any number.
  const auto& origin = kEngineOriginPointValues;
  // The origin is {20, 0, 10} in scene units, whole numbers that the casts keep exactly. The
  // scene's {0, 0, 0} thus lands on x 500, y 200, the middle of a board of 1000 by 400.
  return ToGame<std::int64_t>({enginePoint[0] + std::int64_t(origin.x),
                               enginePoint[1] + std::int64_t(origin.y),
                               enginePoint[2] + std::int64_t(origin.z)});
}

Fix64Vector EnginePointToGame(const std::array<float, 3>& enginePoint) {
  const auto& origin = kEngineOriginPointValues;
  return ToGame<float>(
      {enginePoint[0] + float(origin.x), enginePoint[1] + float(origin.y), enginePoint[2] + float(origin.z)});
}

// Spells are searched first, so a spell wins if a dragon has the same id. An id found in neither
// table costs 0, or 1 through a mirror card.
int GetManaCost(const GameData& gameData, int cardId, int mirrorCardId) {
  int cost = 0;
  if (const auto* spell = gameData.GetSpells().FindById(cardId)) {
    cost = spell->ManaCost;
  } else if (const auto* dragon = gameData.GetDragons().FindById(cardId)) {
    cost = dragon->ManaCost;
  }
  return mirrorCardId == -1 ? cost : cost + 1;
}

int GetCardMaxLevel(const GameData& gameData, Rarity rarity) {
  const char* key = rarity == Rarity::Rare        ? "RareCardMaxLevel"
                    : rarity == Rarity::Epic      ? "EpicCardMaxLevel"
                    : rarity == Rarity::Legendary ? "LegendaryCardMaxLevel"
                                                  : "CommonCardMaxLevel";
  return gameData.GetZIZCombat().ZIZGlobals.GetInt(key, 0);
}

int GetMirrorCardLevel(const GameData& gameData, int mirrorLevel, Rarity rarity) {
  // The level is capped before the lookup: with a mirror level of 12 and a maximum of 9 for the
  // rarity, row 9 is read. The table therefore needs rows only up to the highest maximum.
  const int level = std::min(mirrorLevel, GetCardMaxLevel(gameData, rarity));
  const auto* row = gameData.GetZIZCombat().ZIZMirror.FindByMirrorLevel(level);
  if (!row) throw Engine::KeyNotFoundError("the mirror table has no level " + std::to_string(level));
  switch (rarity) {
    case Rarity::Rare:
      return row->RareAmount;
    case Rarity::Epic:
      return row->EpicAmount;
    case Rarity::Legendary:
      return row->LegendaryAmount;
    default:
      return row->CommonAmount;
  }
}

}  // namespace Game::DeterministicBattle::DeterministicBattleUtils
