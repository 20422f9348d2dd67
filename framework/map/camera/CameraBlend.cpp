/*
 * Captures the placement and lens of a camera as a setup, and moves a camera between two setups
 * over time. Start records the moment, the length and the curve; each Step measures the time since
 * then, mixes the setups and writes the result to the camera. Step keeps neither setup, so the
 * caller may pass changed ones each time.
 */
#include "framework/map/camera/CameraBlend.h"

#include <algorithm>

#include "engine/render/Camera.h"
#include "engine/scene/World.h"

namespace Quarrow::TileMap::Camera {
namespace {

double GetSceneTime() {
  return Engine::World::Get().GetTime().GetSinceSceneLoad();
}

CameraSetup Mix(const CameraSetup& a, const CameraSetup& b, float share) {
  using Engine::Lerp;
  CameraSetup mixed{.Position = Lerp(a.Position, b.Position, share),
                    .Rotation = Lerp(a.Rotation, b.Rotation, share),
                    .Scale = Lerp(a.Scale, b.Scale, share),
                    .OrthographicSize = Lerp(a.OrthographicSize, b.OrthographicSize, share),
                    .FieldOfView = Lerp(a.FieldOfView, b.FieldOfView, share),
                    .NearClip = Lerp(a.NearClip, b.NearClip, share),
                    .FarClip = Lerp(a.FarClip, b.FarClip, share)};
  // A point is mixed only if both ends have one. Otherwise the mix has none, and ApplyTo uses the
  // mixed rotation.
  if (a.LookAt && b.LookAt) mixed.LookAt = Lerp(*a.LookAt, *b.LookAt, share);
  return mixed;
}

}  // namespace

CameraSetup CameraSetup::Of(const Engine::Camera& camera) {
  const Engine::Transform& place = camera.GetTransform();
  return {.Position = place.GetPosition(),
          .Rotation = place.GetRotation(),
          .Scale = place.GetLocalScale(),
          .OrthographicSize = camera.GetOrthographicSize(),
          .FieldOfView = camera.GetFieldOfView(),
          .NearClip = camera.GetNear(),
          .FarClip = camera.GetFar()};
}

void CameraSetup::ApplyTo(Engine::Camera& camera) const {
  Engine::Transform& place = camera.GetTransform();
  // Comes before LookAt, since the direction to a point depends on where the camera stands.
  place.SetPosition(Position);
  if (LookAt) {
    place.LookAt(*LookAt);
  } else {
    place.SetRotation(Rotation);
  }
  place.SetLocalScale(Scale);
  camera.SetOrthographicSize(OrthographicSize);
  camera.SetFieldOfView(FieldOfView);
  camera.SetNear(NearClip);
  camera.SetFar(FarClip);
}

void CameraBlend::Start(float seconds, EaseType ease) {
  _start = GetSceneTime();
  _seconds = seconds;
  _ease = ease;
}

bool CameraBlend::Step(Engine::Camera& camera, const CameraSetup& from, const CameraSetup& to) const {
  // Subtracted as doubles and narrowed afterwards, so short steps aren't lost late in a long
  // scene.
  const auto elapsed = static_cast<float>(GetSceneTime() - _start);
  // A blend of zero seconds ends here at its first step, before the division below.
  if (elapsed >= _seconds) {
    to.ApplyTo(camera);
    return false;
  }
  const float share = Animation::EasingCurves::applyEasingCurve(0, 1, elapsed / _seconds, _ease);
  // A curve may overshoot: a share of 1.1 is cut to 1 here.
  Mix(from, to, std::clamp(share, 0.f, 1.f)).ApplyTo(camera);
  return true;
}

}  // namespace Quarrow::TileMap::Camera
