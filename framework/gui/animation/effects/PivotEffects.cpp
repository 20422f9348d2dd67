/*
 * Moves a target between two pivot objects, whose places are read anew on each blend. OnBlend
 * hands both to the virtual Blend, which writes the position; TransformEffect adds scale and
 * rotation. GetPosition and SetPosition choose between local and world by one flag that the target
 * and both ends share. Inverting, saving, moving and copying keep one order: the anchors come off,
 * the places are written, and the anchors go on again.
 */
#include "framework/gui/animation/effects/PivotEffects.h"

#include "framework/gui/animation/Animation.h"
#include "framework/gui/animation/support/GraphicObjects.h"
#include "framework/gui/control/UIViewController.h"

namespace Quarrow::GUIAnimation {

using namespace Engine;

namespace {

void RefreshGraphic(const SceneObject& pivot) {
  if (const auto graphic = GraphicObjectLoader::LoadRetained(pivot, false)) graphic->Refresh();
}

}  // namespace

// ---- playing

void PivotEffect::OnBlend(float blend) {
  if (GetTarget() && HasPivots()) Blend(*GetTarget(), *_startValue, *_endValue, blend);
}

// A local pivot's position becomes the target's local position as it is, with no conversion
// between their parents. From x 0 to x 200, a blend of 0.25 puts the target at x 50.
void PivotEffect::Blend(SceneObject& target, const SceneObject& start, const SceneObject& end,
                        float blend) const {
  SetPosition(target, Lerp(GetPosition(start), GetPosition(end), blend));
}

void PivotEffect::Invert(bool invertTime) {
  BlendEffect::Invert(invertTime);
  if (!HasPivots()) return;
  RemoveAnchors();
  // Keeps the start's place while the end is written over it. The stored anchors aren't swapped,
  // so in Custom mode the start's anchors are then applied to the place that came from the end.
  SceneObject held("held");
  const auto move = [this](SceneObject& to, const SceneObject& from) {
    SetPosition(to, GetPosition(from));
    CopyPose(to, from);
  };
  move(held, *_startValue);
  move(*_startValue, *_endValue);
  move(*_endValue, held);
  SetAnchors();
}

// ---- spaces

Vector3 PivotEffect::GetPosition(const SceneObject& object) const {
  return _isLocal ? object.GetTransform().GetLocalPosition() : object.GetTransform().GetPosition();
}

void PivotEffect::SetPosition(SceneObject& object, const Vector3& position) const {
  _isLocal ? object.GetTransform().SetLocalPosition(position) : object.GetTransform().SetPosition(position);
}

// Converts through the matrix of the target's parent, not of the pivot's own. With that parent at
// x 100, neither turned nor scaled, a pivot at x 130 in the world gets a local x of 30, and the
// way back gives 130 again.
void PivotEffect::SetIsLocal(bool isLocal) {
  // The flag changes first, so SetPosition below already writes in the new space. Without a target
  // or both pivots only the flag changes, and the positions keep their numbers.
  if (std::exchange(_isLocal, isLocal) == isLocal || !GetTarget() || !HasPivots()) return;
  const SceneObject* parent = GetTarget()->GetParent();
  const Matrix toWorld = parent ? parent->GetTransform().GetMatrix() : Matrix();
  for (SceneObject* pivot : {GetStartValue(), GetEndValue()}) {
    const Transform& place = pivot->GetTransform();
    SetPosition(*pivot, isLocal ? toWorld.Inverse().TransformPoint(place.GetPosition())
                                : toWorld.TransformPoint(place.GetLocalPosition()));
  }
}

// ---- anchors

void PivotEffect::SetAnchors() {
  if (!HasPivots()) return;
  SetAnchorAt(0);
  SetAnchorAt(1);
}

void PivotEffect::RemoveAnchors() {
  if (!HasPivots()) return;
  RemoveAnchorAt(0);
  RemoveAnchorAt(1);
}

void PivotEffect::SetAnchorAt(float localTime) {
  SceneObject* pivot = GetPivot(localTime);
  // Disabled also takes off the anchors that an earlier mode left.
  if (!pivot || _anchorMode == AnchorMode::Disabled) return RemoveAnchorAt(localTime);
  const auto* screen =
      GetAnimation() ? GetAnimation()->GetObject()->FindAbove<GUIControl::UIViewController>() : nullptr;
  SceneObject* parent = screen ? screen->GetObject() : nullptr;
  AnchorProperties& anchors = IsStart(localTime) ? _startAnchor : _endAnchor;
  // Custom reads the stored anchors. The other modes overwrite their minimum and maximum with what
  // was found, so a later change to Custom starts from those.
  if (_anchorMode == AnchorMode::Custom) {
    AnchorUtility::SetAnchors(*pivot, parent, anchors.AnchorMin, anchors.AnchorMax, false);
  } else {
    const AnchorProperties found = AnchorUtility::SetAnchors(*pivot, parent, _anchorMode, false);
    anchors.AnchorMin = found.AnchorMin;
    anchors.AnchorMax = found.AnchorMax;
  }
  RefreshGraphic(*pivot);
}

void PivotEffect::RemoveAnchorAt(float localTime) {
  SceneObject* pivot = GetPivot(localTime);
  if (!pivot) return;
  AnchorUtility::RemoveAnchors(*pivot, false);
  RefreshGraphic(*pivot);
}

void PivotEffect::DoUpdateAnchors() {
  for (SceneObject* object : {GetTarget(), GetStartValue(), GetEndValue()}) {
    if (object) AnchorUtility::Update(*object, true);
  }
}

// ---- placing the pivots

void PivotEffect::CopyPose(SceneObject& to, const SceneObject& from) const {
  // The scale is local but the rotation is in the world, as TransformEffect::Blend reads them.
  if (!CarriesPose()) return;
  to.GetTransform().SetLocalScale(from.GetTransform().GetLocalScale());
  to.GetTransform().SetRotation(from.GetTransform().GetRotation());
}

// The position is the one in the world, whatever the effect's space.
void PivotEffect::CopyTransformValues(SceneObject& to, const SceneObject& from) const {
  to.GetTransform().SetPosition(from.GetTransform().GetPosition());
  CopyPose(to, from);
}

void PivotEffect::SetOrCreateDefaultValues() {
  // A pivot that exists is kept. The base comes last, once both are there to be given values.
  if (!_startValue) _startValue = AnchorUtility::CreatePivotTransform(GetStepName() + "_start", GetObject());
  if (!_endValue) _endValue = AnchorUtility::CreatePivotTransform(GetStepName() + "_end", GetObject());
  BlendEffect::SetOrCreateDefaultValues();
}

// The effect owns its pivots: one handed in through SetStartValue or SetEndValue is destroyed too.
void PivotEffect::OnRemoved() {
  Destroy(_startValue);
  Destroy(_endValue);
}

void PivotEffect::SaveValuesAt(float localTimeNormalized) {
  SceneObject* pivot = GetPivot(localTimeNormalized);
  if (!GetTarget() || !pivot) return;
  RemoveAnchorAt(localTimeNormalized);
  SetPosition(*pivot, GetPosition(*GetTarget()));
  CopyPose(*pivot, *GetTarget());
  SetAnchorAt(localTimeNormalized);
}

void PivotEffect::SaveValues() {
  // SaveValuesAt passes over a missing target in silence, so it is demanded here first.
  Require(GetTarget());
  BlendEffect::SaveValues();
}

// The delta must be in the effect's space before it is added to the target's position. For a local
// effect with its target at x 10, a local delta of 5 ends at x 15.
void PivotEffect::SetMovementDelta(Vector3 delta, bool deltaInWorldSpace) {
  if (_isLocal && deltaInWorldSpace) delta = AnchorUtility::ToPixels(delta.Flat());
  if (!_isLocal && !deltaInWorldSpace) delta = AnchorUtility::ToClipSpace(delta.Flat());
  SetMovement(GetPosition(*Require(GetTarget())) + delta);
}

// Writes positions only, so the pivots of a TransformEffect keep their scale and rotation.
void PivotEffect::SetMovement(const Vector3& end) {
  if (!HasPivots()) return;
  RemoveAnchors();
  SetPosition(*_startValue, GetPosition(*Require(GetTarget())));
  SetPosition(*_endValue, end);
  SetAnchors();
}

void PivotEffect::SetTransform(float localTimeNormalized, const SceneObject& object) {
  if (!HasPivots()) return;
  RemoveAnchors();
  CopyTransformValues(*GetPivot(localTimeNormalized), object);
  SetAnchors();
}

// ---- copying

void PivotEffect::Copy(const Step& other) {
  // Must come before the base's copy: afterwards it would destroy the pivots that the copy left
  // here.
  OnRemoved();
  BlendEffect::Copy(other);
}

const PivotEffect& PivotEffect::CopySettings(const Effect& other) {
  // The types must match exactly, so a PositionEffect can't take from a TransformEffect. This also
  // makes the plain cast in TransformEffect::CopyActionValues valid.
  if (typeid(other) != typeid(*this)) throw std::bad_cast();
  const auto& source = static_cast<const PivotEffect&>(other);
  _anchorMode = source._anchorMode;
  _startAnchor = source._startAnchor;
  _endAnchor = source._endAnchor;
  // Converts this effect's own pivots if the spaces differ.
  SetIsLocal(source._isLocal);
  return source;
}

// The pivots keep their places, apart from what a new space or the anchors change.
void PivotEffect::CopySharedValues(const Effect& other) {
  CopySettings(other);
  SetAnchors();
}

void PivotEffect::CopyActionValues(const Effect& other) {
  // Both pivots are written below, so they have to exist. If the source lacks one, they keep the
  // places they have.
  if (!HasPivots()) SetOrCreateDefaultValues();
  const PivotEffect& source = CopySettings(other);
  RemoveAnchors();
  if (source.HasPivots()) {
    CopyTransformValues(*_startValue, *source._startValue);
    CopyTransformValues(*_endValue, *source._endValue);
  }
  SetAnchors();
}

// ---- the two effects

std::optional<Vector3> PositionEffect::Read(const SceneObject& target) {
  return target.GetTransform().GetPosition();
}

std::optional<TransformEffect::Pose> TransformEffect::Read(const SceneObject& target) {
  const Transform& place = target.GetTransform();
  return Pose{place.GetPosition(), place.GetLocalScale(), place.GetRotation()};
}

// Frozen parts count as well, since this is static and sees no flags.
bool TransformEffect::PosesDiffer(const Pose& a, const Pose& b) {
  return Differ(a.Position, b.Position) || Differ(a.Scale, b.Scale) || Differ(a.Rotation, b.Rotation);
}

void TransformEffect::Blend(SceneObject& target, const SceneObject& start, const SceneObject& end,
                            float blend) const {
  const Transform &from = start.GetTransform(), &to = end.GetTransform();
  // The base moves in the effect's space, while the rotation below is always in the world.
  if (!FreezePosition) PivotEffect::Blend(target, start, end, blend);
  if (!FreezeScale)
    target.GetTransform().SetLocalScale(Lerp(from.GetLocalScale(), to.GetLocalScale(), blend));
  if (!FreezeRotation) target.GetTransform().SetRotation(Slerp(from.GetRotation(), to.GetRotation(), blend));
}

void TransformEffect::CopyActionValues(const Effect& other) {
  PivotEffect::CopyActionValues(other);
  const auto& source = static_cast<const TransformEffect&>(other);
  FreezePosition = source.FreezePosition;
  FreezeRotation = source.FreezeRotation;
  FreezeScale = source.FreezeScale;
}

}  // namespace Quarrow::GUIAnimation
