/*
 * Blends a target's scale, rotation or anchors between two stored values, and reads the current
 * ones for saving and for the monitors. Each blend writes straight to the target and does nothing
 * without one. The Differ overloads decide when a monitor sees a change.
 */
#include "framework/gui/animation/effects/TransformEffects.h"

namespace Quarrow::GUIAnimation {

using namespace Engine;

bool Differ(const Vector3& a, const Vector3& b) {
  constexpr float kSmallestDistance = 1e-5f;
  // Compares squares, which spares a root: a gap of 0.00002 differs, one of 0.000005 doesn't.
  return Dot(a - b, a - b) >= kSmallestDistance * kSmallestDistance;
}

bool Differ(const Quaternion& a, const Quaternion& b) {
  // For unit quaternions this is the cosine of half the angle between them, so turns of less than
  // about 0.16 degrees count as equal.
  return a.X * b.X + a.Y * b.Y + a.Z * b.Z + a.W * b.W <= 0.999999f;
}

bool Differ(const AnchorProperties& a, const AnchorProperties& b) {
  // Taking Vector3 sends each pair to that overload.
  const auto differ = [](Vector3 one, Vector3 other) { return Differ(one, other); };
  return differ(a.AnchorMin, b.AnchorMin) || differ(a.AnchorMax, b.AnchorMax) ||
         differ(a.OffsetMin, b.OffsetMin) || differ(a.OffsetMax, b.OffsetMax);
}

std::optional<Vector3> ScaleEffect::Read(const SceneObject& target) {
  return target.GetTransform().GetLocalScale();
}

void ScaleEffect::OnBlend(float blend) {
  if (GetTarget()) GetTarget()->GetTransform().SetLocalScale(Lerp(GetStartValue(), GetEndValue(), blend));
}

void ScaleEffect::SaveValues() {
  Require(GetTarget());
  ValueEffectOf::SaveValues();
}

std::optional<Quaternion> RotationEffect::Read(const SceneObject& target) {
  return target.GetTransform().GetLocalRotation();
}

void RotationEffect::OnBlend(float blend) {
  // Unlike TransformEffect, this writes the local rotation and uses Lerp, not Slerp.
  if (GetTarget()) GetTarget()->GetTransform().SetLocalRotation(Lerp(GetStartValue(), GetEndValue(), blend));
}

void RotationEffect::SaveValues() {
  Require(GetTarget());
  ValueEffectOf::SaveValues();
}

std::optional<AnchorProperties> AnchorsEffect::Read(const SceneObject& target) {
  AnchorProperties anchors;
  return AnchorUtility::GetAnchors(target, anchors) ? std::optional(anchors) : std::nullopt;
}

void AnchorsEffect::OnBlend(float blend) {
  if (!GetTarget()) return;
  const AnchorProperties &from = GetStartValue(), &to = GetEndValue();
  AnchorUtility::SetAnchors(
      *GetTarget(), {Lerp(from.AnchorMin, to.AnchorMin, blend), Lerp(from.AnchorMax, to.AnchorMax, blend),
                     Lerp(from.OffsetMin, to.OffsetMin, blend), Lerp(from.OffsetMax, to.OffsetMax, blend)});
  // Has to follow SetAnchors, so that it works with this blend's anchors.
  AnchorUtility::Update(*GetTarget(), false);
}

void AnchorsEffect::SetCurrentPosition() {
  SceneObject& target = *Require(GetTarget());
  SceneObject* parent = AnchorUtility::GetAnchorParent(target);
  // An anchor parent already in use is kept; the scene parent is only the fallback.
  AnchorUtility::SetAnchors(target, parent ? parent : target.GetParent(), AnchorMode::CurrentPosition, false);
}

}  // namespace Quarrow::GUIAnimation
