#include "game/map/dragons/DragonAtHome.h"

#include <algorithm>
#include <cmath>

#include "framework/core/scene/TransformExtension.h"
#include "game/creatures/CreatureController.h"
#include "game/map/dragons/HabitatUnit.h"
#include "game/ui/helpers/FrameTime.h"

namespace KT::BuildMap::TileMap {
namespace {

/// How far a figure turns from the front, in degrees, while it rests and while it walks.
constexpr float kRestingAngle = 22, kWalkingAngle = 55;
/// The share of a turn that is made in a second.
constexpr float kTurningRate = 5;
constexpr float kShortestRest = 3, kLongestRest = 8;

/// The next of a row of numbers that spreads evenly from 0 to 1. `RandomUtils` won't do: battles draw from
/// it, and would take another course after more or fewer rests.
float DrawNext(float luck) {
  constexpr float kGoldenSection = 0.618034f;
  return std::fmod(luck + kGoldenSection, 1.f);
}

}  // namespace

void DragonAtHome::OnStart() {
  _creature = Get<CreatureController>();
  _unit = Get<HabitatUnit>();
  _unit->RotationSpeed = kTurningRate;
  _nextPatrolPoint = _unit->GetNextPatrolPoint();
  for (int i = GetObject()->GetId() % 100; i >= 0; i--) _luck = DrawNext(_luck);
  _rest = _luck * kLongestRest;
}

void DragonAtHome::OnLateFrame() {
  const PatrolRoute* route = _unit->GetCurrentPatrolRoute();
  SceneObject* figure = _creature->GetDragonGameObject();
  if (!_unit->IsEnabled() || !route || !figure) return;

  const float seconds = GetFrameTime();
  _rest -= seconds;
  if (HasTurnedBack() && _rest <= 0) Rest();
  const float missing = TurnFigure(*figure, route->GetTransform(), seconds);
  const bool rests = _rest > 0;
  _creature->SetSpeed(rests ? 0 : 1);
  // It turns round before it sets out.
  _unit->MoveSpeed = rests || std::abs(missing) > kRestingAngle ? 0 : 1;
}

bool DragonAtHome::HasTurnedBack() {
  const int next = _unit->GetNextPatrolPoint();
  return std::exchange(_nextPatrolPoint, next) != next;
}

void DragonAtHome::Rest() {
  _luck = DrawNext(_luck);
  _rest = std::lerp(kShortestRest, kLongestRest, _luck);
  if (_luck > 0.5f) _creature->CrossFade(CreatureController::Animation::Idle2, 0.2f);
}

float DragonAtHome::TurnFigure(SceneObject& figure, const Engine::Transform& route, float seconds) {
  const float heading = Quarrow::Base::GetYAngleToDir(route, GetTransform().GetForward() * -1);
  const float widest = _rest > 0 ? kRestingAngle : kWalkingAngle;
  const float missing = std::clamp(heading, -widest, widest) - _angle;
  _angle += missing * std::min(kTurningRate * seconds, 1.f);
  figure.GetTransform().SetRotation(route.GetRotation() *
                                    Engine::Quaternion::AngleAxis(180 + _angle, Vector3::Up()));
  return missing;
}

}  // namespace KT::BuildMap::TileMap
