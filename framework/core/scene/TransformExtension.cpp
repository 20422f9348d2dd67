#include "framework/core/scene/TransformExtension.h"

#include "engine/input/Input.h"
#include "engine/render/Camera.h"
#include "engine/render/Screen.h"
#include "engine/scene/World.h"

namespace Quarrow::Base {
namespace {

constexpr float kRadianToAngle = 57.29578f;

/// A vector with one of its parts replaced.
Vector3 With(Vector3 vector, float Vector3::*part, float value) {
  vector.*part = value;
  return vector;
}

Vector3 MeetGround(const Engine::Ray& ray) {
  const float distance = -ray.Origin.Y / ray.Direction.Y;
  return std::isfinite(distance) && distance > 0 ? ray.At(distance) : Vector3();
}

}  // namespace

float TransformExtension::GetYAngleToDir(const Transform& transform, const Vector3& dir) {
  const Vector3 direction = dir.Normalized();
  return std::atan2(Dot(direction, transform.GetRight()), Dot(direction, transform.GetForward())) *
         kRadianToAngle;
}

float TransformExtension::GetYAngleToPoint(const Transform& transform, const Vector3& point) {
  return GetYAngleToDir(transform, point - transform.GetPosition());
}

void TransformExtension::RotateY(Transform& transform, float deltaAngle) {
  transform.SetRotation(transform.GetRotation() * Engine::Quaternion::AngleAxis(deltaAngle, Vector3::Up()));
}

void TransformExtension::RotateYToDir(Transform& transform, const Vector3& dir, float stepSize) {
  RotateY(transform, GetYAngleToDir(transform, dir) * stepSize);
}

void TransformExtension::RotateYToPoint(Transform& transform, const Vector3& point, float stepSize) {
  RotateY(transform, GetYAngleToPoint(transform, point) * stepSize);
}

void TransformExtension::ResetLocalTransform(Transform& transform, const Vector3& pos,
                                             const Engine::Quaternion& rot) {
  transform.SetLocalScale(Vector3::One());
  transform.SetLocalRotation(rot);
  transform.SetLocalPosition(pos);
}

// Each sets one part of what its name says.
#define SET_PART(Property, Part, read, write)                                       \
  void TransformExtension::Set##Property##Part(Transform& transform, float value) { \
    transform.write(With(transform.read(), &Vector3::Part, value));                 \
  }
#define SET_PARTS(Property, read, write) \
  SET_PART(Property, X, read, write)     \
  SET_PART(Property, Y, read, write)     \
  SET_PART(Property, Z, read, write)
SET_PARTS(Position, GetPosition, SetPosition)
SET_PARTS(LocalPosition, GetLocalPosition, SetLocalPosition)
SET_PARTS(LocalScale, GetLocalScale, SetLocalScale)
SET_PARTS(Rotation, GetEuler, SetEuler)
SET_PARTS(LocalRotation, GetLocalEuler, SetLocalEuler)
#undef SET_PART
#undef SET_PARTS

Vector3 CameraExtension::WorldPosFromScreenPos(const Engine::Camera& camera, Engine::Vector2 screenPos) {
  return MeetGround(camera.GetScreenRay(screenPos));
}

Vector3 CameraExtension::WorldPosFromScreenNormalized(const Engine::Camera& camera,
                                                      Engine::Vector2 screenPos) {
  const float height = std::tan(camera.GetFieldOfView() / kRadianToAngle / 2);
  const Engine::Vector2 screen = Engine::Screen::GetSize();
  const Transform& transform = camera.GetTransform();
  const Vector3 direction = transform.GetForward() +
                            transform.GetRight() * (height * screen.X / screen.Y * screenPos.X) +
                            transform.GetUp() * (height * screenPos.Y);
  return MeetGround({transform.GetPosition(), direction.Normalized()});
}

Engine::Vector2 TouchExtension::NormalizedDeltaPosition(const Engine::Touch& touch) {
  if (touch.DeltaTime <= 0) return touch.Delta;
  return touch.Delta * (Engine::World::Get().GetTime().GetDelta() / touch.DeltaTime);
}

}  // namespace Quarrow::Base
