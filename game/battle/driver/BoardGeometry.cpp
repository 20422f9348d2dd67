#include "game/battle/driver/BoardGeometry.h"

#include "game/battle/sim/BattleLaneController.h"
#include "game/model/spells/SpellModel.h"

namespace KT::BoardGeometry {
namespace {

/// A spell's area lies just above the ground.
constexpr float kSpellHeight = 0.05f;
constexpr int kHalfTile = ::Game::DeterministicBattle::Controller::BattleLaneController::kHalfTileSize;

/// Unlike `std::clamp` it allows an area that is larger than the board.
float Limit(float value, float least, float most) {
  return value < least ? least : std::min(value, most);
}

}  // namespace

Fix64Vector ToGame(const Vector3& point) {
  return ::Game::DeterministicBattle::DeterministicBattleUtils::EnginePointToGame(
      std::array{point.X, point.Y, point.Z});
}

Vector3 ToScene(const Fix64Vector& point, bool isLocalPlayerLeft) {
  const auto [x, y, z] =
      ::Game::DeterministicBattle::BattlePositionsConverter::GamePointToEngine(point, isLocalPlayerLeft);
  return {x, y, z};
}

int GetNearestLane(float z) {
  return std::clamp(static_cast<int>(std::floor(z / kCellSizeY)) + kLanes / 2, 0, kLanes - 1) + 1;
}

float SnapToCell(float x) {
  return kCellSizeX * (std::trunc(x / kCellSizeX) - (x > 0 ? 0.f : 1.f));
}

Vector3 GetPlayerPosition(float x, float laneZ, float limit) {
  return {Limit(SnapToCell(x), -kCastleDistance, limit), 0, laneZ};
}

Vector3 GetSpellPosition(float fingerX, float laneZ,
                         const Model::Game::Spells::SpellBehaviorSetModel& behavior, bool isOneLane) {
  using Kind = Model::Game::Spells::SpellBehaviorSetModel::ESpellAttackType;
  constexpr float kHalfX = kCellSizeX / 2, kHalfZ = kCellSizeY / 2;
  const Kind kind = behavior.GetSpellAttackType();

  const int rows = isOneLane ? 1 : behavior.HitSegmentY / kHalfTile;
  float z = laneZ;
  if (rows % 2 == 0) z += static_cast<float>(rows - 1) * kHalfZ;
  if (kind == Kind::AREA || kind == Kind::MIDDLE_TILE) {
    const float limit = static_cast<float>(kLanes - std::max(rows, 1)) * kHalfZ;
    // The battle counts an area's lanes upwards, from its middle or from one lane below. One that is taller
    // than the board reaches all lanes only from the first two.
    z = rows > kLanes ? std::max(limit, -kCellSizeY) : Limit(z, -limit, limit);
  }

  const int columns = behavior.HitSegment / kHalfTile;
  float x = Limit(SnapToCell(fingerX), -kCastleDistance, kCastleDistance) + kHalfX;
  if (columns % 2 == 0) x += static_cast<float>(columns);
  float minX = -kCastleDistance, maxX = kCastleDistance - kHalfX;
  if (columns >= 2) {
    maxX -= static_cast<float>(columns - 1) * kHalfX;
    minX += static_cast<float>(columns) * kHalfX;
  }
  if (kind == Kind::MIDDLE_TILE) {
    x += kHalfX;
    maxX = kCastleDistance - kCellSizeX;
    minX = -maxX;
  }
  return {kind == Kind::LANE ? 0 : Limit(x, minX, maxX), kSpellHeight, kind == Kind::COLUMN ? 0 : z};
}

std::vector<int> GetLanesOfVerticalGroup(int verticalGroup, int dropLaneId) {
  const int id = dropLaneId;
  if (verticalGroup <= 1) return {id};
  if (verticalGroup == 2) return {id, id == kLanes ? id - 1 : id + 1};
  if (verticalGroup == kLanes) return {1, 2, 3, 4};
  if (verticalGroup > kLanes) return {};
  if (id == 1) return {1, 2, 3};
  if (id == kLanes) return {id - 1, id - 2, id};
  return {id - 1, id, id + 1};
}

}  // namespace KT::BoardGeometry
