#pragma once

#include "framework/core/toolkit/EasingCurves.h"
#include "framework/map/camera/ICameraController.h"
#include "game/utils/EngineNames.h"

namespace KT::Common::Cameras {

using Quarrow::Animation::EasingCurves::EaseType;

/// Travels along a smooth line through some points and looks at a target. Its progress runs from 0 to 1, with
/// an equal share for each stretch between two points.
class CameraPath : public Quarrow::TileMap::Camera::ICameraController {
 public:
  /// Places the camera on the path at its present progress.
  void InitWithPath(std::vector<Vector3> spline);
  const std::vector<Vector3>& GetSpline() const { return _spline; }
  void SetSpline(std::vector<Vector3> spline) { _spline = std::move(spline); }
  EaseType GetEaseType() const { return _easeType; }
  void SetEaseType(EaseType easeType) { _easeType = easeType; }
  float GetCurrentProgress() const { return _currentProgress; }
  void SetCurrentProgress(float progress) { _currentProgress = progress; }
  void SetTarget(SceneObject* target, const Vector3& offset = {}) {
    _target = target, _targetOffset = offset;
  }

  /// From the present progress, in place of a movement that is under way.
  void MoveToPathPosition(float timeTransition, float finalProgress);
  void MoveToPathPosition(float timeTransition, float finalProgress, EaseType easeType);
  /// Lets its look wander over to another target.
  void ChangeTargetAnimated(SceneObject* newTarget, const Vector3& newTargetOffset, float transitionDuration,
                            EaseType transitionEase);

  Event<> StartMovement;
  Event<> EndMovement;

  void OnLateFrame() override;

 private:
  struct Movement {
    double Start;
    float Duration;
    float From;
    float To;
  };
  struct TargetChange {
    double Start;
    float Duration;
    EaseType Ease;
    Ref<SceneObject> Previous;
    Vector3 PreviousOffset;
  };

  void Move();
  void Look();

  OptionalRef<SceneObject> _target;
  Vector3 _targetOffset;
  /// For laying out a path: the camera stays at `_progressEditor`.
  bool _isEditorMode = false;
  float _progressEditor = 0;
  std::vector<Vector3> _spline;
  EaseType _easeType = EaseType::easeInOutQuad;
  float _currentProgress = 0;

  std::optional<Movement> _movement;
  std::optional<TargetChange> _targetChange;

  BOOST_DESCRIBE_CLASS(CameraPath, (), (), (),
                       (_target, _targetOffset, _isEditorMode, _progressEditor, _spline, _easeType,
                        _currentProgress))
};

}  // namespace KT::Common::Cameras
