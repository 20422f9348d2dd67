#include "engine/window/scene/View.h"

namespace Engine {
namespace {

constexpr float kNearestScenery = 10;

}  // namespace

View::View(const Camera& camera, const DrawTarget& target)
    : From(camera),
      ToTarget(camera.GetProjectionMatrix() * camera.GetViewMatrix()),
      Position(camera.GetTransform().GetPosition()),
      Right(camera.GetTransform().GetRight()),
      Up(camera.GetTransform().GetUp()),
      Forward(camera.GetTransform().GetForward()),
      IsUpsideDown(target.IsUpsideDown),
      Width(target.Width),
      Height(target.Height),
      _magnification(std::abs(camera.GetProjectionMatrix()(1, 1)) * static_cast<float>(Height) / 2) {
  if (camera.GetProjection() == Projection::Orthographic) Position = Position - Forward * 1000;
  if (!IsUpsideDown) return;
  for (int column = 0; column < 4; column++) ToTarget(1, column) *= -1;
}

float View::GetPixelsPerUnit(const Bounds& bounds) const {
  if (From.GetProjection() == Projection::Orthographic) return _magnification;
  // The middle of scenery that surrounds the camera may be nearer than any of its solids.
  const float least = std::min(bounds.GetSize().GetLength() / 8, kNearestScenery);
  return _magnification / std::max((bounds.GetCenter() - Position).GetLength(), least);
}

}  // namespace Engine
