#pragma once

#include "game/ui/root/UICamerasController.h"

namespace KT::Utils {

/// Keeps its first child, a model that another camera draws, over its own place in the interface.
class UI3dElement final : public Component {
 public:
  using CameraType = UICamerasController::EUICameraType;

  static Engine::Camera* GetCameraByCullingMask(unsigned cullingMask);
  /// What gives a model below the interface root its own size.
  static Vector3 GetDefaultLocalScale();

  /// How far ahead of its camera the model stands.
  float GetDesiredZ() const { return _desiredZ; }
  void SetDesiredZ(float distance) { _desiredZ = distance; }
  void SetCameraLayers(CameraType flat, CameraType deep) { _camera2dLayer = flat, _camera3dLayer = deep; }

  void OnLateFrame() override;

 private:
  CameraType _camera2dLayer = CameraType::UI_2D_BACK;
  CameraType _camera3dLayer = CameraType::UI_3D_BACK;
  float _desiredZ = 0;

  BOOST_DESCRIBE_CLASS(UI3dElement, (), (), (), (_camera2dLayer, _camera3dLayer, _desiredZ))
};

}  // namespace KT::Utils
