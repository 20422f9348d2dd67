#include "game/map/dragons/Patrols.h"

#include <algorithm>
#include <boost/describe/enum_from_string.hpp>

#include "framework/core/math/RandomUtils.h"
#include "game/creatures/CreatureController.h"
#include "game/map/dragons/DragonAtHome.h"
#include "game/map/dragons/HabitatUnit.h"

namespace KT::BuildMap::TileMap {

ENGINE_REGISTER([] { Engine::Register<PatrolRoute>("KT.BuildMap.TileMap.Patrol.PatrolRoute"); });

int PatrolRoute::GetIndexOfPatrolPoint(const Vector3& point) const {
  const auto isThere = [&point](const Vector3& other) { return (other - point).GetLength() < 1e-5f; };
  return static_cast<int>(std::ranges::find_if(PatrolPoints, isThere) - PatrolPoints.begin());
}

int PatrolRoute::GetRandomPatrolPoint() const {
  return Quarrow::Utils::RandomUtils::Range(0, GetCount());
}

int PatrolRoute::GetClosestPatrolPoint(const Vector3& position) const {
  if (PatrolPoints.empty()) return 0;
  if (Random) return GetRandomPatrolPoint();
  const auto distance = [&position](const Vector3& point) { return (point - position).GetLength(); };
  const auto closest = std::ranges::min_element(PatrolPoints, {}, distance);
  const auto index = static_cast<int>(closest - PatrolPoints.begin());
  const int next = (index + 1) % GetCount();
  if (PingPong && next == 0) return index;
  // Beyond 120 degrees, the way there would lead back.
  const float cosine =
      Dot((GetPatrolPointByIndex(next) - *closest).Normalized(), (*closest - position).Normalized());
  return cosine < -0.5f ? next : index;
}

void PatrolRoute::Register(SceneObject& patroller) {
  if (std::ranges::count(_activePatrollers, Ref(&patroller)) == 0) _activePatrollers.emplace_back(&patroller);
}

void Habitat::ReadPatrolRoutes(SceneObject& model) {
  _patrolGroups = {};
  const SceneObject* patrols = model.FindBelow("Patrols");
  if (!patrols) return;
  for (const SceneObject* group : patrols->GetChildren()) {
    PatrolType type{};
    if (!boost::describe::enum_from_string(group->GetName().c_str(), type)) continue;
    for (SceneObject* object : group->GetChildren()) {
      PatrolRoute* route = object->GetOrAdd<PatrolRoute>();
      route->PatrolPoints.clear();
      for (const SceneObject* point : object->GetChildren())
        route->PatrolPoints.push_back(point->GetTransform().GetPosition());
      if (route->GetCount() > 0) Engine::At(_patrolGroups, type).emplace_back(route);
    }
  }
}

DragonsPatrolController& DragonsPatrolController::SetUp(SceneObject& building, SceneObject* model) {
  building.GetOrAdd<Habitat>()->ReadPatrolRoutes(*Engine::Require(model));
  return *building.GetOrAdd<DragonsPatrolController>();
}

void DragonsPatrolController::AddDragon(CreatureController& dragon, PatrolType type) {
  SceneObject& object = *dragon.GetObject();
  object.SetIsActive(true);
  object.SetParent(GetObject());
  object.GetTransform().SetPosition(GetPatrolInitialPoint(type));
  object.GetOrAdd<HabitatUnit>()->Join(*Engine::Require(Get<Habitat>()), type);
  object.GetOrAdd<DragonAtHome>();
}

void DragonsPatrolController::RemoveDragon(CreatureController& dragon) {
  if (auto* unit = dragon.Get<HabitatUnit>()) {
    unit->Disable();
    unit->SetIsEnabled(false);
  }
  dragon.GetObject()->SetParent(nullptr);
}

Vector3 DragonsPatrolController::GetPatrolInitialPoint(PatrolType type) const {
  const Habitat::Routes& routes = Engine::Require(Get<Habitat>())->GetPatrolRoutesByPatrolType(type);
  if (routes.empty() || !routes.front()) return GetTransform().GetPosition();
  return routes.front()->GetPatrolPointByIndex(routes.front()->GetRandomPatrolPoint());
}

}  // namespace KT::BuildMap::TileMap
