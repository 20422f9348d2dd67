#pragma once

#include "engine/core/Event.h"
#include "engine/scene/SceneObject.h"

namespace Engine {

/// Moves its object to a local position, quickly at first and ever more slowly, in real time. It is disabled
/// when it has arrived.
class Spring : public Component {
 public:
  /// Starts the object's spring, adding one where there is none. What waited for an earlier end waits no
  /// more.
  static Spring& Begin(SceneObject& object, const Vector3& target, float strength,
                       Callback<void()> finished = {});

  const Vector3& GetTarget() const { return _target; }
  /// Disabled on its way, it goes on when it is enabled again, unless it was stopped.
  bool IsMoving() const { return _isMoving && IsEnabled(); }
  void Stop();

  void OnWake() override;
  void OnFrame() override;

 private:
  bool _isMoving = false;
  Vector3 _target;
  float _strength = 10;
  Callback<void()> _finished;

  BOOST_DESCRIBE_CLASS(Spring, (), (), (), ())
};

/// How far something goes in these seconds that moves at a velocity and is braked; the velocity is left as it
/// is after them.
Vector3 Dampen(Vector3& velocity, float strength, float seconds);

}  // namespace Engine
