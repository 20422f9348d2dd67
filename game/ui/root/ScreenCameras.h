#pragma once

#include <optional>
#include <vector>

#include "engine/scene/Layers.h"
#include "framework/core/toolkit/EasingCurves.h"
#include "framework/map/touch/MultiTouchInput.h"
#include "game/ui/root/UICamerasController.h"
#include "game/utils/EngineNames.h"

/// For cameras that show figures within a screen.
namespace KT {

/// While it is enabled, one of the interface's cameras draws only within a widget.
class CameraRenderingRect final : public Component {
 public:
  void UpdateRect();
  /// At the end of every frame for so many real seconds, while the widget moves.
  void UpdateRect(float time) { Run(Follow(time)); }
  /// Gives the camera the whole screen back.
  void Reset();

  void OnWake() override;
  void OnEnable() override { UpdateRect(); }
  void OnDisable() override { Reset(); }

 private:
  Routine Follow(float seconds);

  /// Without one, that on the same object.
  OptionalRef<Widget> _rectTarget;
  UICamerasController::EUICameraType _camType = UICamerasController::EUICameraType::UI_3D_BACK;
  /// The camera moves in front of the widget, and the smaller that is, the nearer.
  bool _repositionCamera = true;
  bool _enableZoom = true;
  bool _changeAspectRatio = true;

  Ref<Engine::Camera> _3dCam;
  Ref<Engine::Camera> _2dCam;
  Vector3 _originalPos;

  BOOST_DESCRIBE_CLASS(CameraRenderingRect, (), (), (),
                       (_rectTarget, _camType, _repositionCamera, _enableZoom, _changeAspectRatio))
};

}  // namespace KT

namespace KT::BuildMap::Cameras {

/// Narrows the view of the camera on the same object for a moment. No template uses it.
class CloseUpCameraEffect final : public Component {
 public:
  using EaseType = Quarrow::Animation::EasingCurves::EaseType;

  /// Holds the field of view for `duration`, between two changes of `transitionDuration`.
  void CloseUp(float fov, float duration, float transitionDuration, EaseType easeType);
  /// Only while the view is changing.
  void CancelCloseUp(float cancelTransitionDuration, EaseType easeType);

  void OnStart() override;

 private:
  Routine Hold(float fov, float duration, float transitionDuration, EaseType easeType);
  Routine ChangeTo(float fov, float duration, EaseType easeType);

  std::optional<float> _defaultFOV;
  bool _onTransition = false;
};

/// Lets fingers push and pinch the camera on the same object a little. It gives way ever less, and springs
/// back to where it was enabled. No template uses it.
class RestitutionCamera final : public Component {
 public:
  void OnEnable() override;
  void OnFrame() override;

 private:
  std::vector<Vector2> GetValidTouches();
  void Apply();

  /// In degrees.
  float _maximumZoomDisplacement = 10;
  /// Along the camera's right and up axes.
  Vector2 _maximumPanDisplacement{50, 50};
  /// The pixels that push it all the way; half as many again for the zoom.
  float _maximumTouchDelta = 500;
  /// A touch that this camera sees beginning on one of these layers doesn't count.
  OptionalRef<Engine::Camera> _camera2D;
  Engine::LayerMask _swallowTouchesLayerMask;
  /// The share of the push that is left after a frame.
  float _restitutionFactor = 0.9f;

  Vector3 _basePosition;
  float _baseFOV = 0;
  std::vector<int> _validFingerIds;
  std::size_t _previousTouchesCount = 0;
  // In pixels.
  Vector2 _initialPanPosition;
  Vector2 _currentPanDisplacement;
  std::optional<float> _initialZoomFingerDistance;
  float _currentZoomDisplacement = 0;

  BOOST_DESCRIBE_CLASS(RestitutionCamera, (), (), (),
                       (_maximumZoomDisplacement, _maximumPanDisplacement, _maximumTouchDelta, _camera2D,
                        _swallowTouchesLayerMask, _restitutionFactor))
};

}  // namespace KT::BuildMap::Cameras
