#pragma once

#include "engine/core/Callback.h"
#include "framework/events/EventDispatcher.h"
#include "framework/map/camera/CameraManager.h"

/// Small components that a scene may put beside its cameras.
namespace Quarrow::TileMap::Camera {

/// Shakes the enabled camera when a building is put back where it was.
class CameraEffectsController final : public Engine::Component {
 public:
  /// Where it hears of that; to be set before it starts.
  Engine::Ref<ScriptEvents::EventDispatcher> EventDispatcher;

  void Rumble();

  void OnStart() override;
  void OnFrame() override;

 private:
  enum class State : int { IDLE, RUMBLE_FORWARD, RUMBLE_BACK, RUMBLE_RESTORE };

  float _rumbleDuration = 1;
  /// The largest offset along x and y.
  float _rumbleFactor = 1;
  State _state = State::IDLE;
  double _rumbleStartTime = 0;
  Engine::Vector3 _cameraOrPos;

  BOOST_DESCRIBE_CLASS(CameraEffectsController, (), (), (), (_rumbleDuration, _rumbleFactor))
};

/// Pauses all cameras while the first finger lies where it must not move the map.
class CameraPauseController final : public Engine::Component {
 public:
  /// For a point of the screen. Without it, every touch is allowed.
  Engine::Callback<bool(Engine::Vector2)> TouchEnabled;
  /// Without one, that on the same object.
  Engine::OptionalRef<CameraManager> Manager;

  void OnFrame() override;

 private:
  bool _wasPaused = false;

  BOOST_DESCRIBE_CLASS(CameraPauseController, (), (Manager), (), ())
};

/// Keeps a fixed distance from its target, from half a second after its start on.
class CameraFollowTarget final : public ICameraController {
 public:
  Engine::Ref<Engine::SceneObject> Target;
  Engine::Vector3 Distance;

  void OnFrame() override;

 private:
  float _waited = 0;

  BOOST_DESCRIBE_CLASS(CameraFollowTarget, (), (Target, Distance), (), ())
};

}  // namespace Quarrow::TileMap::Camera
