#pragma once

#include "engine/scene/SceneObject.h"
#include "game/utils/EngineNames.h"

namespace Engine {
class Camera;
}

namespace KT {

/// A piece of food that is thrown from a place of the interface at a figure, and bounces off it.
class FeedParticle final : public Component {
 public:
  /// As many as the device is allowed. `dragonCamera` is the one that sees the target.
  static void CreateFeedBurst(SceneObject& origin, SceneObject& target, const SceneObject& pfTomato,
                              Engine::Camera& dragonCamera);

  void OnLateFrame() override;

 private:
  void Throw();
  void Bounce();
  void Spin(float degrees, float seconds);

  Ref<SceneObject> _origin;
  Ref<SceneObject> _target;
  Ref<Engine::Camera> _dragonCamera;
  Vector3 _offset;
  float _time = 0;
  float _elapsedTime = 0;
  bool _isBouncing = false;
};

}  // namespace KT
