#include "game/ui/root/UICamerasController.h"

#include "engine/scene/World.h"
#include "engine/ui/UIRoot.h"

namespace KT {
namespace {

Ref<UICamerasController> instance;

ENGINE_REGISTER([] { Engine::Register<UICamerasController>("UICamerasController"); });

}  // namespace

UICamerasController* UICamerasController::GetInstance() {
  if (!instance) instance = Engine::Find<UICamerasController>();
  return instance.Get();
}

Engine::UIRoot* UICamerasController::GetRoot() {
  const UICamerasController* controller = GetInstance();
  return controller ? controller->GetObject()->FindAbove<Engine::UIRoot>() : nullptr;
}

void UICamerasController::OnWake() {
  instance = this;
  for (const CamStruct& camera : _cameras) {
    if (camera.Cam->GetProjection() == Engine::Projection::Perspective) camera.Cam->ResetAspect();
  }
}

Engine::Camera* UICamerasController::GetCamera(EUICameraType camType) const {
  const auto found = std::ranges::find(_cameras, camType, &CamStruct::Type);
  return (found != _cameras.end() ? *found : Engine::At(_cameras, 0)).Cam.Get();
}

}  // namespace KT
