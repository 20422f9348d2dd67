#include "engine/ui/layout/Spring.h"

#include "engine/scene/World.h"

namespace Engine {
namespace {

ENGINE_REGISTER([] { Register<Spring>("Spring"); });

/// Nobody sees the rest of the way.
constexpr float kNearEnough = 0.5f;

}  // namespace

Spring& Spring::Begin(SceneObject& object, const Vector3& target, float strength, Callback<void()> finished) {
  Spring* spring = object.GetOrAdd<Spring>();
  spring->_target = target;
  spring->_strength = strength;
  spring->_finished = std::move(finished);
  spring->_isMoving = true;
  spring->SetIsEnabled(true);
  return *spring;
}

void Spring::OnWake() {
  // One that a template or a copy brings along has nowhere to go yet.
  if (!_isMoving) SetIsEnabled(false);
}

void Spring::Stop() {
  _isMoving = false;
  _finished = {};
  SetIsEnabled(false);
}

void Spring::OnFrame() {
  if (!_isMoving) return;
  Transform& transform = GetTransform();
  const float share = 1 - std::exp(-_strength * World::Get().GetTime().GetUnscaledDelta());
  const Vector3 next = Lerp(transform.GetLocalPosition(), _target, share);
  const bool hasArrived = (_target - next).GetLength() < kNearEnough;
  transform.SetLocalPosition(hasArrived ? _target : next);
  if (!hasArrived) return;
  _isMoving = false;
  SetIsEnabled(false);
  std::exchange(_finished, {})();
}

Vector3 Dampen(Vector3& velocity, float strength, float seconds) {
  const float left = std::exp(-strength * seconds);
  const Vector3 way = velocity * ((1 - left) / strength);
  velocity *= left;
  return way;
}

}  // namespace Engine
