#include "game/battle/view/dragons/ElbowRoom.h"

#include <algorithm>

namespace Game::DeterministicBattle::View {
namespace {

using Engine::Vector3;

// Within this ellipse around it, a figure of the scale 1 wants to be alone.
constexpr float kRoomX = 3.8f;
constexpr float kRoomZ = 2.8f;

// In a second: how strongly others push, and which share of the offset is given up.
constexpr float kPush = 16;
constexpr float kReturn = 0.8f;

/// About as fast as a dragon walks, so that nobody jumps when another one comes.
constexpr float kFastest = 3;

/// How soon it sets off and turns round: the share of a change of speed in a second.
constexpr float kAgility = 12;

constexpr float kFarthestX = 2.6f;
constexpr float kFarthestZ = 2.4f;
constexpr float kFarthestFromLane = 2.3f;
constexpr float kEndOfBoard = 19;

/// `value`, but no further beyond the limits than it has to be.
float KeepWithin(float value, float own, float least, float most) {
  return std::clamp(value, std::min(own, least), std::max(own, most));
}

/// What is left of a way after so much of it.
Vector3 GetRest(const Vector3& way, float reach) {
  const float length = way.GetLength();
  return length > reach ? way * (1 - reach / length) : Vector3();
}

}  // namespace

void ElbowRoom::Avoid(const Figure& own, const Figure& other, bool stops) {
  const float scale = (own.Scale + other.Scale) / 2;
  const Vector3 way = own.Place - other.Place;
  const float closeness = 1 - Vector3(way.X / kRoomX, 0, way.Z / kRoomZ).GetLength() / scale;
  if (closeness <= 0) return;
  const bool isFriend = own.IsPlayer == other.IsPlayer;
  Vector3 push{own.IsPlayer ? -1.f : 1.f, 0, 0};
  if (isFriend || !stops) {
    const Vector3 apart{isFriend ? way.X : 0, 0, way.Z};
    push = apart.GetLength() > 0.01f ? apart.Normalized() : Vector3(0, 0, own.Id > other.Id ? 1.f : -1.f);
  }
  _push = _push + push * closeness;
}

void ElbowRoom::Resist(const Vector3& move, float reach) {
  _offset -= GetRest(move, reach);
}

void ElbowRoom::Step(const Vector3& unit, float laneZ, float farthestZ, float seconds) {
  const Vector3 wanted = std::exchange(_push, {}) * kPush - _offset * kReturn;
  _speed = Lerp(_speed, wanted - GetRest(wanted, kFastest), std::min(kAgility * seconds, 1.f));
  const Vector3 free = _offset + _speed * seconds;
  const float x = std::clamp(free.X, -kFarthestX, kFarthestX);
  const float z = std::clamp(free.Z, -kFarthestZ, kFarthestZ);
  const float nearest = laneZ - kFarthestFromLane;
  const float goalX = KeepWithin(unit.X + x, unit.X, -kEndOfBoard, kEndOfBoard);
  const float goalZ = KeepWithin(unit.Z + z, unit.Z, nearest, laneZ + kFarthestFromLane);
  const Vector3 goal{goalX - unit.X, 0, std::min(goalZ, std::max(nearest, farthestZ)) - unit.Z};
  const Vector3 step = goal - _offset;
  // A crowd can throw a unit over half the board. Its figure is back with it within a second or two.
  const float fastest = std::max(kFastest, 2 * _offset.GetLength() - kFastest);
  _offset += step - GetRest(step, fastest * seconds);
}

}  // namespace Game::DeterministicBattle::View
