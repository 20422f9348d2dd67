#include "tests/client/Tactics.h"

#include <optional>

#include "game/battle/driver/BattleController.h"
#include "game/battle/driver/BoardGeometry.h"
#include "game/battle/sim/MapController.h"

namespace Testing {
namespace {

using namespace KT::BoardGeometry;

/// With more mana than this, one time in four goes to a tower.
constexpr float kManaForATower = 4;

/// The middle of a column, which counts from 0 and the player's castle.
float GetColumnX(int column) {
  return -kCastleDistance + kCellSizeX * (static_cast<float>(column) + 0.5f);
}

/// Where it is worth to fight: at the enemy's dragon that has come nearest to the player's castle, or beside
/// the player's own that is nearest to the other one.
std::optional<Vector3> FindFront() {
  const KT::BattleController& battle = *KT::BattleController::GetInstance();
  std::optional<Vector3> intruder, vanguard;
  for (auto* lane : battle.GetMap()->GetLanes()) {
    for (const auto* dragon : lane->GetDragons()) {
      const Vector3 point = ToScene(dragon->GetPosition(), battle.IsLeftsidePlayer());
      if (dragon->GetTeamModel()->GetIdx() == battle.GetPlayerTeamIdx()) {
        if (!vanguard || point.X > vanguard->X) vanguard = point;
      } else {
        if (!intruder || point.X < intruder->X) intruder = point;
      }
    }
  }
  return intruder && intruder->X < 0 ? intruder : vanguard;
}

}  // namespace

bool Tactics::WantsTower(float mana) {
  return mana > kManaForATower && Pick(4) == 0;
}

Vector3 Tactics::ChoosePlace(int lastColumn) {
  Vector3 place{GetColumnX(Pick(lastColumn)), 0,
                kCellSizeY * (static_cast<float>(Pick(kLanes)) + 0.5f - kLanes / 2)};
  if (const auto front = _hasPlan ? FindFront() : std::nullopt)
    place = {std::min(front->X, GetColumnX(lastColumn - 1)), 0, front->Z};
  return place;
}

}  // namespace Testing
