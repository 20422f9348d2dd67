#include "game/map/dragons/HabitatUnit.h"

#include <algorithm>

#include "engine/render/Renderer.h"
#include "framework/core/math/RandomUtils.h"
#include "game/creatures/CreatureController.h"
#include "game/ui/helpers/FrameTime.h"

namespace KT::BuildMap::TileMap {
namespace {

using Engine::Quaternion;

/// So near, it has reached a point.
constexpr float kPatrolPointRadius = 1;

Vector3 Level(const Vector3& way) {
  return {way.X, 0, way.Z};
}

ENGINE_REGISTER([] { Engine::Register<HabitatUnit>("KT.BuildMap.TileMap.HabitatUnit"); });

}  // namespace

void HabitatUnit::OnStart() {
  _creature = Get<CreatureController>();
}

// ---- routes ----

void HabitatUnit::Join(Habitat& habitat, PatrolType type) {
  _habitat = &habitat;
  _patrolType = type;
  MoveSpeed = 1;
  SetIsEnabled(true);
  Enable();
}

void HabitatUnit::Enable() {
  Disable();
  _currentPatrolRoute = nullptr;
  _currentState = State::MOVING;
  if (_habitat) _patrolRouteList = _habitat->GetPatrolRoutesByPatrolType(_patrolType);
  std::erase(_patrolRouteList, nullptr);
  if (_patrolRouteList.empty()) return;

  const auto emptiest = std::ranges::min_element(_patrolRouteList, {}, [this](const Ref<PatrolRoute>& route) {
    return FindUnitsOn(route.Get()).size();
  });
  _currentPatrolRoute = *emptiest;
  _patrolRouteList.erase(emptiest);

  const std::vector<HabitatUnit*> units = FindUnitsOn(_currentPatrolRoute.Get());
  const auto count = static_cast<int>(units.size());
  const int points = _currentPatrolRoute->GetCount();
  for (int i = 0; i < count; i++) Engine::At(units, i)->StartBefore(i * points / (count + 1));
  StartBefore(count * points / (count + 1));
}

void HabitatUnit::Disable() {
  if (_currentPatrolRoute) _currentPatrolRoute->UnRegister(*GetObject());
}

std::vector<HabitatUnit*> HabitatUnit::FindUnitsOn(const PatrolRoute* route) const {
  std::vector<HabitatUnit*> units = _habitat->GetObject()->FindAllBelow<HabitatUnit>();
  std::erase_if(units, [route](const HabitatUnit* unit) { return unit->GetCurrentPatrolRoute() != route; });
  return units;
}

void HabitatUnit::StartBefore(int index) {
  HeadFor(index);
  const int before = (index > 0 ? index : _currentPatrolRoute->GetCount()) - 1;
  GoToClosestPointFromDragonPosition(_currentPatrolRoute->GetPatrolPointByIndex(before));
}

void HabitatUnit::HeadFor(int index) {
  _currentPatrolRoute->Register(*GetObject());
  _nextPatrolPoint = index;
  _currentPatrolPoint = _currentPatrolRoute->GetPatrolPointByIndex(index);
  _currentState = State::MOVING;
}

void HabitatUnit::ChangePatrol(PatrolRoute& route) {
  Disable();
  _currentPatrolRoute = &route;
  HeadFor(0);
}

void HabitatUnit::GoToClosestPointFromDragonPosition(const Vector3& position) {
  GetTransform().SetPosition(position);
  const Vector3 way = Level(_currentPatrolPoint - position);
  if (way != Vector3()) GetTransform().SetRotation(Quaternion::LookAlong(way));
}

void HabitatUnit::MoveTo(const Vector3& target) {
  _target = target;
  _currentState = State::MOVING;
}

// ---- walking ----

void HabitatUnit::OnLateFrame() {
  if (_creature && std::exchange(_lastState, _currentState) != _currentState) UpdateAnimator();
  if (!_currentPatrolRoute || _currentState != State::MOVING) return;
  const Engine::Renderer* skin = _restsUnseen && _creature ? _creature->GetSkinMesh() : nullptr;
  if (!skin || skin->IsVisible()) Move();
}

void HabitatUnit::UpdateAnimator() {
  _creature->SetSpeed(_currentState == State::MOVING ? 1 : 0);
  if (_currentState == State::SPECIAL_ANIMATION) return _creature->Play(CreatureController::Animation::Idle2);
  if (_patrolType == PatrolType::AIR) return _creature->SetIsFlying();
  if (_patrolType == PatrolType::WATER) return _creature->SetIsSwimming();
  _creature->SetIsWalking();
}

void HabitatUnit::Move() {
  Engine::Transform& place = GetTransform();
  Vector3 position = place.GetPosition();
  if (_lastPatrolPoint != _currentPatrolPoint) {
    _lastPatrolPoint = _target = _currentPatrolPoint;
  } else if (Level(_currentPatrolPoint - position).GetLength() < kPatrolPointRadius) {
    _currentPatrolPoint = _currentPatrolRoute->GetPatrolPointByIndex(_nextPatrolPoint);
    CheckGoToWaypoint();
  }

  const float seconds = GetFrameTime();
  const Quaternion rotation = place.GetRotation();
  position += rotation * Vector3::Forward() * (MoveSpeed * seconds);
  place.SetPosition(position);
  if (_target == position) return;
  place.SetRotation(
      Slerp(rotation, Quaternion::LookAlong(_target - position), std::min(RotationSpeed * seconds, 1.f)));
}

void HabitatUnit::CheckGoToWaypoint() {
  if (!_creature || SpecialAnimProb <= 0 || Quarrow::Utils::RandomUtils::Range(0.f, 1.f) >= SpecialAnimProb)
    return SetNextPoint();
  _lastState = _currentState = State::SPECIAL_ANIMATION;
  UpdateAnimator();
  _creature->NotifyOnAnimationChanged({this, [this] { _currentState = State::MOVING; }});
}

void HabitatUnit::SetNextPoint() {
  const int count = _currentPatrolRoute->GetCount();
  _nextPatrolPoint += _patrolDirection;
  if (_nextPatrolPoint < 0) {
    _patrolDirection = 1;
    _nextPatrolPoint = 1;
  }
  if (_nextPatrolPoint < count) return;

  if (_currentPatrolRoute->PingPong) {
    _patrolDirection = -1;
    _nextPatrolPoint = std::max(count - 2, 0);
    return;
  }
  _nextPatrolPoint = 0;
  if (IsLoop) return;
  std::erase(_patrolRouteList, nullptr);
  _patrolRouteList.push_back(_currentPatrolRoute);
  ChangePatrol(*_patrolRouteList.front());
  _patrolRouteList.erase(_patrolRouteList.begin());
}

}  // namespace KT::BuildMap::TileMap
