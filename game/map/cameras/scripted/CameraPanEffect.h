#pragma once

#include "framework/map/camera/ICameraController.h"
#include "game/utils/EngineNames.h"

namespace KT {

/// Brings a point to the middle of the screen by dragging the map's enabled camera, whose limits hold. No
/// template uses it.
class CameraPanEffect final : public Component {
 public:
  /// Slower and slower, until the camera has all but stopped.
  void PanToWorldPosition(const Vector3& targetPos) { Begin(State::PANNING, targetPos); }
  /// In one step.
  void ScreenToWorldPosition(const Vector3& targetPos) { Begin(State::TRANSLATE, targetPos); }

  void OnFrame() override;

 private:
  enum class State : int { IDLE, PANNING, TRANSLATE };

  void Begin(State state, const Vector3& targetPos);

  /// The share of the remaining way that a frame covers.
  float _smoothSpeed = 0.1f;
  State _state = State::IDLE;
  Vector3 _targetPos;
  Vector3 _camPrevPos;
  Ref<Quarrow::TileMap::Camera::ICameraController> _controller;

  BOOST_DESCRIBE_CLASS(CameraPanEffect, (), (), (), (_smoothSpeed))
};

}  // namespace KT
