#pragma once

#include <vector>

#include "game/map/cameras/scripted/CameraPath.h"

namespace KT::BuildMap::Cameras {

/// A camera on a path that has a second ease for a move which interrupts another. No template uses it.
class TravelerCameraPath final : public KT::Common::Cameras::CameraPath {
 public:
  using EaseType = Quarrow::Animation::EasingCurves::EaseType;

  EaseType DefaultEaseType = EaseType::easeInQuad;
  EaseType CancelMovementEaseType = EaseType::easeInQuad;

  void Init(std::vector<Vector3> path, float startProgress, EaseType defaultEaseType,
            EaseType cancelMovementEaseType);
  /// More than 3 % of its move lie ahead.
  bool IsMoving() const;
  void MoveToPathProgress(float pathProgress, float transitionDuration) {
    MoveToPathProgress(pathProgress, transitionDuration,
                       IsMoving() ? CancelMovementEaseType : DefaultEaseType);
  }
  void MoveToPathProgress(float pathProgress, float transitionDuration, EaseType ease);

 private:
  float _initialProgress = 0;
  float _finalProgress = 0;

  BOOST_DESCRIBE_CLASS(TravelerCameraPath, (KT::Common::Cameras::CameraPath),
                       (DefaultEaseType, CancelMovementEaseType), (), ())
};

/// Makes a path of its children's places.
class CameraPathGizmo final : public Component {
 public:
  std::vector<Vector3> GetCameraPath() const;
};

}  // namespace KT::BuildMap::Cameras
