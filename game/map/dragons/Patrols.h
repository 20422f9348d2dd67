#pragma once

#include <array>
#include <vector>

#include "engine/scene/SceneObject.h"
#include "framework/map/tilemap/BuildingBehaviours.h"
#include "game/map/Forward.h"

namespace KT::BuildMap::TileMap {

enum class PatrolType : int { EARTH, WATER, AIR };
BOOST_DESCRIBE_ENUM(PatrolType, EARTH, WATER, AIR)

/// A way through a habitat, whose points are the children of its object.
class PatrolRoute final : public Component {
 public:
  /// In the world.
  std::vector<Vector3> PatrolPoints;
  /// At its end, it is walked backwards.
  bool PingPong = false;
  /// Any point counts as the closest.
  bool Random = false;

  int GetCount() const { return static_cast<int>(PatrolPoints.size()); }
  const Vector3& GetPatrolPointByIndex(int index) const { return Engine::At(PatrolPoints, index); }
  /// The number of points where it isn't one.
  int GetIndexOfPatrolPoint(const Vector3& point) const;
  /// The nearest point that doesn't lie behind.
  int GetClosestPatrolPoint(const Vector3& position) const;
  int GetRandomPatrolPoint() const;

  void Register(SceneObject& patroller);
  void UnRegister(SceneObject& patroller) { std::erase(_activePatrollers, Ref(&patroller)); }
  const std::vector<Ref<SceneObject>>& GetActivePatrollers() const { return _activePatrollers; }

 private:
  std::vector<Ref<SceneObject>> _activePatrollers;

  BOOST_DESCRIBE_CLASS(PatrolRoute, (), (PingPong, Random), (), ())
};

/// The routes of the building on the same object.
class Habitat final : public Quarrow::TileMap::BuildingBehaviours::BaseBuildingBehaviour {
 public:
  using Routes = std::vector<Ref<PatrolRoute>>;

  const Routes& GetPatrolRoutesByPatrolType(PatrolType type) const { return Engine::At(_patrolGroups, type); }
  /// From the objects "Patrols/EARTH/<route>/<points>" of a model, and likewise for the other types. A route
  /// without points is left out.
  void ReadPatrolRoutes(SceneObject& model);

 private:
  std::array<Routes, 3> _patrolGroups;
};

/// Sets dragons on the routes of the building on the same object.
class DragonsPatrolController final : public Component {
 public:
  /// Gives the building what it needs, with the routes of its present model.
  static DragonsPatrolController& SetUp(SceneObject& building, SceneObject* model);

  void AddDragon(CreatureController& dragon, PatrolType type = PatrolType::EARTH);
  /// It stands still then, at the top of the scene.
  static void RemoveDragon(CreatureController& dragon);
  /// Any point of the first route, or the building's own place.
  Vector3 GetPatrolInitialPoint(PatrolType type) const;
};

}  // namespace KT::BuildMap::TileMap
