#pragma once

#include "framework/gui/animation/effects/TransformEffects.h"

namespace Quarrow::GUIAnimation {

/// A blend whose start and end are two objects, its pivots. They can be anchored within the screen, so that a
/// move begins and ends at the same edges on every device. Without both it does nothing.
///
/// While it is local, a pivot's local position is a position within the target's parent, wherever the pivot
/// itself then stands.
class PivotEffect : public BlendEffect {
 public:
  Engine::SceneObject* GetStartValue() const { return _startValue.Get(); }
  void SetStartValue(Engine::SceneObject* pivot) { _startValue = pivot; }
  Engine::SceneObject* GetEndValue() const { return _endValue.Get(); }
  void SetEndValue(Engine::SceneObject* pivot) { _endValue = pivot; }
  bool IsLocal() const { return _isLocal; }
  /// Converts the pivots, so that the way stays the same.
  void SetIsLocal(bool isLocal);
  // Local or in the world, as the effect is.
  Engine::Vector3 GetPosition(const Engine::SceneObject& object) const;
  void SetPosition(Engine::SceneObject& object, const Engine::Vector3& position) const;

  // These lead from where the target is now.
  /// A delta in the other space is converted between pixels and the world, and loses its depth.
  void SetMovementDelta(Engine::Vector3 delta, bool deltaInWorldSpace);
  void SetMovementTo(const Engine::SceneObject& end) { SetMovement(GetPosition(end)); }
  /// One pivot takes the object's place in the world.
  void SetTransform(float localTimeNormalized, const Engine::SceneObject& object);

  AnchorMode GetAnchorsMode() const { return _anchorMode; }
  void SetAnchorsMode(AnchorMode mode) { _anchorMode = mode; }
  /// `Custom` applies their anchors; the other modes write theirs here.
  AnchorProperties& GetStartAnchor() { return _startAnchor; }
  AnchorProperties& GetEndAnchor() { return _endAnchor; }
  void SetAnchors();
  void RemoveAnchors();
  void SetAnchorAt(float localTime);
  void RemoveAnchorAt(float localTime);
  void DoUpdateAnchors();
  void DoRemoveTargetAnchors() { AnchorUtility::RemoveAnchors(*Engine::Require(GetTarget()), true); }

  void OnBlend(float blend) final;
  /// The pivots change places; their anchors don't.
  void Invert(bool invertTime) override;
  void OnRemoved() override;
  void SaveValuesAt(float localTimeNormalized) override;
  /// Throws without a target.
  void SaveValues() override;
  /// Makes the pivots that are missing, and puts both where the target is.
  void SetOrCreateDefaultValues() override;
  /// The copy gets pivots of its own.
  void Copy(const Step& other) override;
  void CopyActionValues(const Effect& other) override;
  void CopySharedValues(const Effect& other) override;

 protected:
  /// Writes the target, from the two pivots.
  virtual void Blend(Engine::SceneObject& target, const Engine::SceneObject& start,
                     const Engine::SceneObject& end, float blend) const;
  /// Whether the pivots carry a local scale and a rotation in the world too.
  virtual bool CarriesPose() const { return false; }

 private:
  Engine::SceneObject* GetPivot(float localTime) const {
    return IsStart(localTime) ? GetStartValue() : GetEndValue();
  }
  bool HasPivots() const { return _startValue && _endValue; }
  void CopyPose(Engine::SceneObject& to, const Engine::SceneObject& from) const;
  void CopyTransformValues(Engine::SceneObject& to, const Engine::SceneObject& from) const;
  const PivotEffect& CopySettings(const Effect& other);
  void SetMovement(const Engine::Vector3& end);

  AnchorProperties _startAnchor;
  AnchorProperties _endAnchor;
  AnchorMode _anchorMode = AnchorMode::Disabled;
  bool _isLocal = false;
  Engine::OptionalRef<Engine::SceneObject> _startValue;
  Engine::OptionalRef<Engine::SceneObject> _endValue;

  BOOST_DESCRIBE_CLASS(PivotEffect, (BlendEffect), (), (),
                       (_startAnchor, _endAnchor, _anchorMode, _isLocal, _startValue, _endValue))
};

class PositionEffect : public PivotEffect {
 public:
  /// In the world, whatever the effect's space.
  static std::optional<Engine::Vector3> Read(const Engine::SceneObject& target);
  using TargetValueMonitor = ValueMonitorOf<Engine::Vector3, &Read, &Differ>;

  std::unique_ptr<StepMonitor> CreateTargetMonitor() const override {
    return std::make_unique<TargetValueMonitor>();
  }

  BOOST_DESCRIBE_CLASS(PositionEffect, (PivotEffect), (), (), ())
};

/// Position, scale and rotation together, but for those that are frozen.
class TransformEffect final : public PivotEffect {
 public:
  struct Pose {
    Engine::Vector3 Position;
    Engine::Vector3 Scale;
    Engine::Quaternion Rotation;
  };
  static std::optional<Pose> Read(const Engine::SceneObject& target);
  static bool PosesDiffer(const Pose& a, const Pose& b);
  using TargetValueMonitor = ValueMonitorOf<Pose, &Read, &PosesDiffer>;

  bool FreezePosition = false;
  bool FreezeRotation = false;
  bool FreezeScale = false;

  void CopyActionValues(const Effect& other) override;
  std::unique_ptr<StepMonitor> CreateTargetMonitor() const override {
    return std::make_unique<TargetValueMonitor>();
  }

 private:
  void Blend(Engine::SceneObject& target, const Engine::SceneObject& start, const Engine::SceneObject& end,
             float blend) const override;
  bool CarriesPose() const override { return true; }

  BOOST_DESCRIBE_CLASS(TransformEffect, (PivotEffect), (FreezePosition, FreezeRotation, FreezeScale), (), ())
};

}  // namespace Quarrow::GUIAnimation
