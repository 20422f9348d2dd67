#include "game/map/cameras/TravelerCameraPath.h"

namespace KT::BuildMap::Cameras {

ENGINE_REGISTER([] {
  Engine::Register<TravelerCameraPath>("KT.BuildMap.Cameras.TravelerCameraPath");
  Engine::Register<CameraPathGizmo>("KT.BuildMap.Cameras.CameraPathGizmo");
});

void TravelerCameraPath::Init(std::vector<Vector3> path, float startProgress, EaseType defaultEaseType,
                              EaseType cancelMovementEaseType) {
  DefaultEaseType = defaultEaseType;
  CancelMovementEaseType = cancelMovementEaseType;
  SetCurrentProgress(startProgress);
  InitWithPath(std::move(path));
}

bool TravelerCameraPath::IsMoving() const {
  return _initialProgress != _finalProgress &&
         (GetCurrentProgress() - _finalProgress) / (_initialProgress - _finalProgress) > 0.03f;
}

void TravelerCameraPath::MoveToPathProgress(float pathProgress, float transitionDuration, EaseType ease) {
  _initialProgress = GetCurrentProgress();
  _finalProgress = pathProgress;
  MoveToPathPosition(transitionDuration, pathProgress, ease);
}

std::vector<Vector3> CameraPathGizmo::GetCameraPath() const {
  std::vector<Vector3> path;
  for (const SceneObject* point : GetObject()->GetChildren())
    path.push_back(point->GetTransform().GetPosition());
  return path;
}

}  // namespace KT::BuildMap::Cameras
