#include "game/assets/Background.h"

#include "engine/render/Screen.h"
#include "framework/map/camera/CameraManager.h"

namespace KT {

namespace Screen = Engine::Screen;

ENGINE_REGISTER([] { Engine::Register<BackgroundQuad>("BackgroundQuad"); });

void BackgroundQuad::OnWake() {
  if (!_cameraToRender) _cameraToRender = Quarrow::TileMap::Camera::CameraManager::GetCurrentCamera();
}

void BackgroundQuad::Stretch() {
  if (!_cameraToRender) return;
  const float width = _distanceToCamera * _cameraToRender->GetOrthographicSize();
  GetTransform().SetLocalScale({width, width * Screen::GetSize().Y / Screen::GetSize().X, 1});
}

std::shared_ptr<Engine::RenderTexture> BackgroundRender::Render(Engine::Camera& cam) {
  const auto shrink = [](int pixels) { return std::max(1, pixels / 8); };
  auto target = Engine::Make<Engine::RenderTexture>(shrink(Screen::GetWidth()), shrink(Screen::GetHeight()),
                                                    /*depthBits=*/8, Engine::TextureFilter::Smooth);
  cam.SetTarget(target);
  cam.Draw();
  cam.SetTarget(nullptr);
  return target;
}

}  // namespace KT
