#pragma once

#include "framework/core/toolkit/EasingCurves.h"
#include "framework/map/camera/ICameraController.h"
#include "game/utils/EngineNames.h"

namespace KT::Common::Cameras::ThirdPerson {

using Quarrow::Animation::EasingCurves::EaseType;

/// Draws a following camera over to a pose of its own, and lets it go again.
class CameraThirdPersonEffect {
 public:
  struct TransformData {
    Vector3 Position;
    Engine::Quaternion Rotation;
  };

  virtual ~CameraThirdPersonEffect() = default;

  float TransitionInDuration = 0;
  float TransitionOutDuration = 0;
  EaseType TransitionInEaseType = EaseType::easeInQuad;
  EaseType TransitionOutEaseType = EaseType::easeInQuad;

  bool IsLeaving() const { return _isLeaving; }
  /// Turns round where the blend stands.
  void SetIsLeaving(bool isLeaving) { _isLeaving = isLeaving; }
  void Reset() { _isLeaving = false; }
  /// One frame of the blend. True once the effect has left.
  bool UpdateThirdPersonTransform(Engine::Transform& camera, const SceneObject& character);

 private:
  virtual TransformData UpdateTransform(const SceneObject& character) const = 0;

  bool _isLeaving = false;
  /// From 0 at the camera's own pose to 1 at the effect's.
  float _share = 0;
};

/// Looks at the character from a fixed place beside it.
class ForcedOffsetCameraThirdPersonEffect final : public CameraThirdPersonEffect {
 public:
  Vector3 Offset;
  Vector3 LookAtOffset;

 private:
  TransformData UpdateTransform(const SceneObject& character) const override;
};

/// Follows a character on an elastic lead, whose length two fingers change. No template uses it.
class CameraThirdPerson final : public Quarrow::TileMap::Camera::ICameraController {
 public:
  OptionalRef<SceneObject> Player;
  Vector3 Offset{0, 4.9f, 2.5f};
  /// The share of the gap that is left after each frame.
  float Elasticity = 0.5f;
  /// Factors of the offset.
  float MinZoom = 0.3f;
  float MaxZoom = 4;
  /// How strongly a pinch works at the two ends.
  float ZoomMultiplierNear = 0.25f;
  float ZoomMultiplierFar = 1.25f;

  void Init();
  /// At once, and without regard to the zoom.
  void CenterCamera();
  /// In place of any other.
  void ApplyCameraEffect(std::shared_ptr<CameraThirdPersonEffect> effect) { _effect = std::move(effect); }
  void UnApplyCameraEffect();

  void OnStart() override { Init(); }
  void OnLateFrame() override;

 private:
  void UpdateZoom();

  Engine::Quaternion _rotation;
  /// From 0 at the nearest to 1.
  float _zoom = 0;
  std::shared_ptr<CameraThirdPersonEffect> _effect;

  BOOST_DESCRIBE_CLASS(CameraThirdPerson, (),
                       (Player, Offset, Elasticity, MinZoom, MaxZoom, ZoomMultiplierNear, ZoomMultiplierFar,
                        CenterCamera),
                       (), ())
};

}  // namespace KT::Common::Cameras::ThirdPerson
