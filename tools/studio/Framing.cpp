#include "tools/studio/Framing.h"

#include <numbers>

#include "engine/render/Renderer.h"

using namespace Engine;

namespace {

/// Leaves room for the outline.
constexpr float kMargin = 1.08f;

bool HangsOn(const SceneObject* object, const SceneObject* joint) {
  while (object && object != joint) object = object->GetParent();
  return object != nullptr;
}

}  // namespace

std::vector<Vector3> FindVertices(SceneObject& object, const std::string& joint) {
  const SceneObject* aim = joint.empty() ? &object : object.FindBelow(joint);
  if (!aim) throw ArgumentError("There is no joint " + joint + " to aim at");
  std::vector<Vector3> points;
  for (const ModelRenderer* renderer : object.FindAllBelow<ModelRenderer>()) {
    if (!renderer->GetModel()) continue;
    const Mesh& mesh = BuildMesh(renderer->GetModel()->GetSkeleton());
    for (const Mesh::Vertex& vertex : mesh.Vertices) {
      const SceneObject* own = renderer->GetJoints()[vertex.Joint].Get();
      if (HangsOn(own, aim)) points.push_back(own->GetTransform().ToWorld(vertex.Position));
    }
  }
  return points;
}

void Frame(Camera& camera, const Shot& shot, const std::vector<Vector3>& points) {
  const Quaternion rotation = Quaternion::FromEuler({shot.Pitch, 180 + shot.Turn, 0});
  const float slope = std::tan(shot.FieldOfView * std::numbers::pi_v<float> / 360);
  // Both in the camera's directions.
  Vector3 middle = rotation.Inverse() * shot.Target;
  float distance = shot.Height / 2 / slope;
  if (shot.Height <= 0) {
    Bounds bounds;
    for (const Vector3& point : points) bounds.Add(rotation.Inverse() * point);
    middle = bounds.GetCenter();
    distance = 0.1f;
    for (const Vector3& point : points) {
      const Vector3 seen = rotation.Inverse() * point - middle;
      const float reach = std::max(std::abs(seen.X) * shot.Size.Y / shot.Size.X, std::abs(seen.Y));
      distance = std::max(distance, reach * kMargin / slope - seen.Z);
    }
  }
  distance /= shot.Zoom;
  const Vector2 shift = shot.Shift * (2 * distance * slope);
  camera.GetTransform().SetRotation(rotation);
  camera.GetTransform().SetPosition(rotation * (middle - Vector3(shift.X, shift.Y, distance)));
  camera.SetFieldOfView(shot.FieldOfView);
  camera.SetNear(distance / 20);
  camera.SetFar(distance + 2000);
}
