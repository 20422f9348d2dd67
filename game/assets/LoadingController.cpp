#include "game/assets/LoadingController.h"

namespace KT {

ENGINE_REGISTER([] { Engine::Register<LoadingController>("LoadingController"); });

void LoadingController::Init(const Engine::Widget& picture) {
  _widget->SetHeight(picture.GetHeight());
}

void LoadingController::SetupSize(const Engine::Widget& picture) {
  if (!_widget) return;
  const int excessWidth = _widget->GetWidth() - picture.GetWidth();
  const int excessHeight = _widget->GetHeight() - picture.GetHeight();
  if (excessWidth <= 0 && excessHeight <= 0) return;
  // The side that must shrink most decides.
  const float scale =
      excessWidth > excessHeight
          ? static_cast<float>(picture.GetWidth()) / static_cast<float>(_widget->GetWidth())
          : static_cast<float>(picture.GetHeight()) / static_cast<float>(_widget->GetHeight());
  GetTransform().SetLocalScale({scale, scale, 1});
}

}  // namespace KT
