#pragma once

#include <string>

#include "engine/core/Event.h"
#include "engine/render/Camera.h"
#include "engine/scene/SceneObject.h"

namespace Quarrow::TileMap::Camera {

/// Moves the camera on its own object, by whose name the camera manager knows it.
class ICameraController : public Engine::Component {
 public:
  const std::string& GetControllerName() const { return GetObject()->GetName(); }
  void SetControllerName(std::string name) { GetObject()->SetName(std::move(name)); }
  Engine::Camera* GetCamera() const { return Get<Engine::Camera>(); }

  /// Whether its object is active. The component's own switch only stops it from moving.
  bool IsCameraEnabled() const { return GetObject()->IsActiveInHierarchy(); }
  void Enable(bool enabled) {
    if (enabled == IsCameraEnabled()) return;
    GetObject()->SetIsActive(enabled);
    CameraEnableStateChanged(enabled);
  }

  /// Keeps touches from moving it.
  virtual void Pause(bool pause) { CameraPauseStateChanged(pause); }
  /// Moves it as a drag of so many pixels would.
  virtual void ApplyPan(Engine::Vector2 /*deltaScreen*/) {
    throw Engine::NotImplementedError(" updatePanFromScreenDelta is not implemented");
  }

  Engine::Event<bool> CameraEnableStateChanged;
  Engine::Event<bool> CameraPauseStateChanged;
};

}  // namespace Quarrow::TileMap::Camera
