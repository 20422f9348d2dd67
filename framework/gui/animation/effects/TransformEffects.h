#pragma once

#include "framework/gui/animation/Effect.h"
#include "framework/gui/animation/support/AnchorUtility.h"

/// Blends of a target's scale, rotation and anchors. An ease that overshoots takes them beyond their ends.
namespace Quarrow::GUIAnimation {

// Whether two values differ by more than rounding. A rotation differs from its negated quaternion.
bool Differ(const Engine::Vector3& a, const Engine::Vector3& b);
bool Differ(const Engine::Quaternion& a, const Engine::Quaternion& b);
bool Differ(const AnchorProperties& a, const AnchorProperties& b);

/// The local scale.
class ScaleEffect final : public ValueEffectOf<Engine::Vector3> {
 public:
  static std::optional<Engine::Vector3> Read(const Engine::SceneObject& target);
  using TargetValueMonitor = ValueMonitorOf<Engine::Vector3, &Read, &Differ>;

  ScaleEffect() : ValueEffectOf(Engine::Vector3::One()) {}
  void OnBlend(float blend) override;
  /// Throws without a target.
  void SaveValues() override;
  std::unique_ptr<StepMonitor> CreateTargetMonitor() const override {
    return std::make_unique<TargetValueMonitor>();
  }

 private:
  std::optional<Engine::Vector3> ReadTarget() override {
    return GetTarget() ? Read(*GetTarget()) : std::nullopt;
  }

  BOOST_DESCRIBE_CLASS(ScaleEffect, (ValueEffectOf<Engine::Vector3>), (), (), ())
};

/// The local rotation, by the straight way.
class RotationEffect final : public ValueEffectOf<Engine::Quaternion> {
 public:
  static std::optional<Engine::Quaternion> Read(const Engine::SceneObject& target);
  using TargetValueMonitor = ValueMonitorOf<Engine::Quaternion, &Read, &Differ>;

  RotationEffect() : ValueEffectOf(Engine::Quaternion()) {}
  void OnBlend(float blend) override;
  /// Throws without a target.
  void SaveValues() override;
  std::unique_ptr<StepMonitor> CreateTargetMonitor() const override {
    return std::make_unique<TargetValueMonitor>();
  }

 private:
  std::optional<Engine::Quaternion> ReadTarget() override {
    return GetTarget() ? Read(*GetTarget()) : std::nullopt;
  }

  BOOST_DESCRIBE_CLASS(RotationEffect, (ValueEffectOf<Engine::Quaternion>), (), (), ())
};

/// The anchors of a widget, which keeps their targets.
class AnchorsEffect final : public ValueEffectOf<AnchorProperties> {
 public:
  static std::optional<AnchorProperties> Read(const Engine::SceneObject& target);
  using TargetValueMonitor = ValueMonitorOf<AnchorProperties, &Read, &Differ>;

  AnchorsEffect() : ValueEffectOf({.AnchorMin = {0, 0.5f}, .AnchorMax = {1, 0.5f}}) {}
  void OnBlend(float blend) override;
  std::unique_ptr<StepMonitor> CreateTargetMonitor() const override {
    return std::make_unique<TargetValueMonitor>();
  }
  /// Anchors the target where it stands.
  void SetCurrentPosition();
  void DoRemoveTargetAnchors() { AnchorUtility::RemoveAnchors(*Engine::Require(GetTarget()), true); }

 private:
  std::optional<AnchorProperties> ReadTarget() override {
    return GetTarget() ? Read(*GetTarget()) : std::nullopt;
  }

  BOOST_DESCRIBE_CLASS(AnchorsEffect, (ValueEffectOf<AnchorProperties>), (), (), ())
};

}  // namespace Quarrow::GUIAnimation
