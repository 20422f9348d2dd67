#pragma once

#include "engine/scene/SceneObject.h"
#include "game/map/Forward.h"

namespace Engine {
class Animator;
}

namespace KT::BuildMap::UI::Goals::Presenters {

/// A goal giver's figure on the map, who walks along two sides of a building.
class Mentor3DViewPresenter final : public Component {
 public:
  enum class EState : int { Idle, Walk, LookToCamera };

  void Show() { GetObject()->SetIsActive(true); }
  void Hide() { GetObject()->SetIsActive(false); }

  /// Appears beside the building at the first call, and sets out in one of two directions at each. The
  /// building may be null: the figure then keeps the walk that it has, or stands still.
  void WanderAroundBuilding(const BuildingController* building);
  void SetStateLookAtCamera() { SetState(EState::LookToCamera); }
  EState GetState() const { return _state; }

  void OnFrame() override;

 private:
  void CreateWanderPoints(const BuildingController& building);
  void Spawn(const Vector3& position);
  void SetState(EState state);
  void Rotate(const Vector3& towards);
  void Move();

  Ref<Engine::Animator> _animator;
  /// In units of the world a second.
  float _speed = 2;
  /// The share of a turn that is made in a second.
  float _speedRotation = 3;
  /// A point far away in the camera's direction.
  Vector3 _cameraPosition{-4000, 0, -4500};

  std::vector<Vector3> _wanderPoints;
  std::size_t _indexPoint = 0;
  EState _state = EState::Idle;

  BOOST_DESCRIBE_CLASS(Mentor3DViewPresenter, (), (), (),
                       (_animator, _speed, _speedRotation, _cameraPosition))
};

}  // namespace KT::BuildMap::UI::Goals::Presenters

namespace KT {
using BuildMap::UI::Goals::Presenters::Mentor3DViewPresenter;
}
