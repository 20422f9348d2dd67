#pragma once

#include <optional>

#include "game/map/dragons/Patrols.h"

namespace KT::BuildMap::TileMap {

/// Walks the dragon on the same object from point to point of a route. It always moves the way it faces, and
/// turns slowly, so that it cuts every corner.
class HabitatUnit final : public Component {
 public:
  /// Units in a second.
  float MoveSpeed = 2;
  float RotationSpeed = 1;
  /// The chance that it stops at a point to look around.
  float SpecialAnimProb = 0;
  /// Else it goes on to the next route at the end of one.
  bool IsLoop = true;

  /// Takes the route with the fewest dragons, and spaces all of those anew.
  void Join(Habitat& habitat, PatrolType type);
  /// The same in the habitat that it has.
  void Enable();
  /// Takes it off its route's list.
  void Disable();
  void ChangePatrol(PatrolRoute& route);
  /// Puts it there, facing the point that it walks to.
  void GoToClosestPointFromDragonPosition(const Vector3& position);
  /// Steers towards a point, until it takes the next of its route.
  void MoveTo(const Vector3& target);
  /// Makes it rest while it is out of view.
  void SetupRenderers() { _restsUnseen = true; }

  PatrolRoute* GetCurrentPatrolRoute() const { return _currentPatrolRoute.Get(); }
  int GetNextPatrolPoint() const { return _nextPatrolPoint; }

  void OnStart() override;
  void OnLateFrame() override;

 private:
  enum class State : int { IDLE, MOVING, SPECIAL_ANIMATION };

  std::vector<HabitatUnit*> FindUnitsOn(const PatrolRoute* route) const;
  /// Puts it on the point before this one.
  void StartBefore(int index);
  void HeadFor(int index);
  void UpdateAnimator();
  void Move();
  void CheckGoToWaypoint();
  void SetNextPoint();

  Ref<CreatureController> _creature;
  Ref<Habitat> _habitat;
  PatrolType _patrolType = PatrolType::EARTH;
  /// The routes that it may go on to.
  Habitat::Routes _patrolRouteList;
  Ref<PatrolRoute> _currentPatrolRoute;

  /// It runs ahead of the point that is walked to.
  int _nextPatrolPoint = 0;
  int _patrolDirection = 1;
  // The point that it wants, the one that it has last set out for, and where it steers.
  Vector3 _currentPatrolPoint;
  std::optional<Vector3> _lastPatrolPoint;
  Vector3 _target;

  State _currentState = State::IDLE;
  State _lastState = State::IDLE;
  bool _restsUnseen = false;

  BOOST_DESCRIBE_CLASS(HabitatUnit, (), (MoveSpeed, RotationSpeed, SpecialAnimProb, IsLoop), (), ())
};

}  // namespace KT::BuildMap::TileMap
