#pragma once

#include "engine/render/Camera.h"

namespace KT {

/// Stretches its object over the view of an orthographic camera.
class BackgroundQuad final : public Engine::Component {
 public:
  void OnWake() override;
  void OnStart() override { Stretch(); }
  void OnFrame() override { Stretch(); }

 private:
  void Stretch();

  float _distanceToCamera = 2.66728f;
  /// The main camera, unless the scene names another.
  Engine::Ref<Engine::Camera> _cameraToRender;

  BOOST_DESCRIBE_CLASS(BackgroundQuad, (), (), (), (_distanceToCamera, _cameraToRender))
};

namespace BackgroundRender {

/// What the camera sees now, at an eighth of the screen's size: blurred when it is stretched again.
std::shared_ptr<Engine::RenderTexture> Render(Engine::Camera& cam);

}  // namespace BackgroundRender
}  // namespace KT
