#pragma once

#include "engine/render/Camera.h"
#include "game/utils/EngineNames.h"

namespace KT {

/// Keeps a piece of the interface over a point of the 3D scene. While that is off the screen, its children
/// are switched off and its own widget or panel is transparent.
class WorldFollower : public Component {
 public:
  SceneObject* GetTarget() const { return _target.Get(); }
  void SetTarget(SceneObject* target) { _target = target; }
  /// In the world.
  const Vector3& GetOffset() const { return _offset; }
  void SetOffset(const Vector3& offset) { _offset = offset; }
  /// In the interface.
  const Vector3& GetOffset2D() const { return _offset2D; }
  void SetOffset2D(const Vector3& offset) { _offset2D = offset; }
  void SetDisableIfInvisible(bool disables) { _disableIfInvisible = disables; }
  /// How far beyond the screen, in shares of it, the point still counts as seen.
  void SetSize(const Vector2& margin) { _size = margin; }
  /// The interface's; without one, that of its hindmost layer.
  void SetCamera(Engine::Camera* cam) { _camera2D = cam; }

  bool IsVisible() const { return _isVisible; }
  void SetVisible(bool val);
  virtual void UpdatePosition() = 0;

  void OnEnable() override;

 protected:
  /// The target in the view of a camera.
  Vector3 Project(const Engine::Camera& camera) const;
  bool IsOnScreen(const Vector3& viewPoint) const;
  void ShowOnlyIf(bool isVisible);
  /// False without a camera for the interface.
  bool PlaceAt(const Vector3& viewPoint, float offsetFactor);

  OptionalRef<SceneObject> _target;
  bool _disableIfInvisible = true;

 private:
  Vector3 _offset;
  Vector3 _offset2D;
  Vector2 _size{0.07f, 0.07f};
  Ref<Engine::Camera> _camera2D;
  bool _isVisible = false;

  BOOST_DESCRIBE_CLASS(WorldFollower, (), (), (_target, _disableIfInvisible), (_offset, _offset2D, _size))
};

/// What the interface asks of the map's cameras. Without it, the main camera counts and nothing zooms.
struct IMapCameras {
  virtual ~IMapCameras() = default;
  virtual Engine::Camera* GetCurrentCamera() const = 0;
  /// From 0 at the player's smallest zoom factor to 1 at the largest; none while another camera is in use.
  virtual std::optional<float> GetZoomShare() const = 0;
  virtual void PauseEnabledCamera(bool pause) = 0;
};

/// The home map's follower, which may grow and shrink with the zoom. Without a target it stays as it is.
class UIFollowTarget final : public WorldFollower {
 public:
  void UpdatePosition() override;
  void UpdateSize();
  /// Lets go of the target once the object has been placed over it.
  void RemoveTargetAfterVisible();
  void SetAdaptSizeToCameraZoom(bool adapts) { _adaptSizeToCameraZoom = adapts; }
  void SetZoomSizeFactors(float min, float max) { _minZoomSizeFactor = min, _maxZoomSizeFactor = max; }

  void OnLateFrame() override;

 private:
  bool _adaptSizeToCameraZoom = false;
  float _minZoomSizeFactor = 0.3f;
  float _maxZoomSizeFactor = 2;
  float _sizeFactor = 1;
  bool _hasBeenPlaced = false;
  bool _letsGo = false;

  BOOST_DESCRIBE_CLASS(UIFollowTarget, (WorldFollower), (), (),
                       (_adaptSizeToCameraZoom, _minZoomSizeFactor, _maxZoomSizeFactor))
};

/// The battle's follower, which sees through the main camera and keeps to whole units. It hides while its
/// target is switched off or gone.
class UIFollowTargetRadaZEzora final : public WorldFollower {
 public:
  void UpdatePosition() override;
  void OnEnable() override;
  void OnLateFrame() override { UpdatePosition(); }

 private:
  Ref<Engine::Camera> _targetCamera;

  BOOST_DESCRIBE_CLASS(UIFollowTargetRadaZEzora, (WorldFollower), (), (), ())
};

}  // namespace KT
