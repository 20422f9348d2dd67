#include "game/battle/sim/BattlePositionsConverter.h"

#include "game/model/battle/DeterministicBattleUtils.h"

namespace Game::DeterministicBattle::BattlePositionsConverter {

using DeterministicBattleUtils::kGameToEngineHeight;
using DeterministicBattleUtils::kGameToEngineWidth;

EnginePoint GameVectorToEngine(const Fix64Vector& gameVector) {
  return {float(gameVector.x * kGameToEngineWidth), float(gameVector.z * kGameToEngineWidth),
          float(gameVector.y * kGameToEngineHeight)};
}

EnginePoint GamePointToEngine(const Fix64Vector& gamePoint, bool isLocalPlayerLeft) {
  EnginePoint point = GameVectorToEngine(gamePoint);
  for (std::size_t i = 0; i < point.size(); ++i) point[i] -= kEngineOriginPoint[i];
  if (!isLocalPlayerLeft) point[0] = -point[0];
  return point;
}

}  // namespace Game::DeterministicBattle::BattlePositionsConverter
