#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Callback.h"
#include "framework/map/camera/CameraBlend.h"
#include "framework/map/camera/ICameraController.h"

namespace Quarrow::TileMap::Camera {

/// The camera that is shown during a blend between two others. It follows them if they move meanwhile.
class CameraTransition final : public ICameraController {
 public:
  void CreateTransition(Engine::Camera& from, Engine::Camera& to, float iTime,
                        EaseType ease = EaseType::linear,
                        Engine::Callback<void()> endTransitionCallback = {});
  /// False once the blend has ended.
  bool Lerp();
  void OnEndTransition() { std::exchange(_endTransitionCallback, {})(); }

 private:
  Engine::Ref<Engine::Camera> _fromCamera;
  Engine::Ref<Engine::Camera> _toCamera;
  CameraBlend _blend;
  Engine::Callback<void()> _endTransitionCallback;
};

/// Switches between the cameras of a scene by name. It knows those that are active when it wakes, and then
/// leaves only the start camera on. A name that it doesn't know does nothing.
class CameraManager final : public Engine::Component {
 public:
  static constexpr char CAMERA_TRANSITION[] = "CAMERA_TRANSITION";
  static constexpr float kDefaultOrhoSize = 3;

  // These hold for all scenes, and read null once their camera is gone.
  static ICameraController* GetEnabledCamera();
  /// The transition camera never counts.
  static ICameraController* GetPreviousCamera();
  /// That of the enabled controller, else the main camera.
  static Engine::Camera* GetCurrentCamera();
  /// With the previous controller and the present one; the first of a scene raises nothing.
  static Engine::Event<ICameraController&, ICameraController&>& CameraChanged();

  const std::string& GetStartCamera() const { return _startCamera; }
  void SetStartCamera(std::string name) { _startCamera = std::move(name); }

  ICameraController* GetCameraControllerByName(std::string_view name) const;
  void AddController(ICameraController& camController);
  void RemoveController(const ICameraController& camController);
  void RegisterCameraControllers();

  /// Switches all others off. The one that counts as enabled is left alone unless `forced`.
  void SelectEnabledCameraByName(std::string_view name, bool forced = false);
  /// Switches it off if it is the enabled one. It still counts as that, so it comes back only when forced.
  void SelectDisabledCameraByName(std::string_view name);
  void EnableCameraControllerByName(std::string_view name, bool enabled, bool force);
  void DisableCameraByName(std::string_view name);
  void EnableAllCameraControllers(bool enabled);
  void PauseAllCameras(bool paused);

  /// Blends over so many seconds, then selects `to` and calls back. Nothing happens between equal names, and
  /// selecting a camera meanwhile drops the callback.
  void CreateTransition(std::string_view from, std::string_view to, float iTime,
                        EaseType easeType = EaseType::linear, Engine::Callback<void()> callback = {});
  /// From the current camera.
  void CreateTransition(std::string_view to, float iTime, EaseType easeType,
                        Engine::Callback<void()> callback = {});

  void OnWake() override;
  void OnFrame() override;

 private:
  void SetEnabledCamera(ICameraController& controller);
  static void UploadShaderParam();

  std::string _startCamera;
  std::vector<Engine::Ref<ICameraController>> _camControllers;
  Engine::Ref<CameraTransition> _cameraTransition;
  Engine::Ref<ICameraController> _toCameraController;

  BOOST_DESCRIBE_CLASS(CameraManager, (), (), (), (_startCamera))
};

}  // namespace Quarrow::TileMap::Camera
