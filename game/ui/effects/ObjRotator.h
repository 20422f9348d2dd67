#pragma once

#include "engine/scene/SceneObject.h"
#include "game/utils/EngineNames.h"

namespace KT {

/// Turns its object about an axis of its own.
class Obj_rotator final : public Component {
 public:
  /// In degrees a second.
  void SetSpeed(float speed) { _speed = speed; }
  void SetAxis(const Vector3& axis) { _axis = axis; }

  void OnStart() override;
  void OnFrame() override;

 private:
  float _speed = 25;
  Vector3 _axis = Vector3::Up();
  /// Above 1, it begins turned by up to so many degrees.
  float _randomRange = 1;

  BOOST_DESCRIBE_CLASS(Obj_rotator, (), (), (), (_speed, _axis, _randomRange))
};

}  // namespace KT
