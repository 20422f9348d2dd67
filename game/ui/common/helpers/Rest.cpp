#include "game/ui/common/helpers/Rest.h"

#include "engine/input/Input.h"
#include "engine/ui/TweenPlayer.h"

namespace KT {
namespace {

ENGINE_REGISTER([] { Engine::Register<Rest>("KT.Rest"); });

}  // namespace

void Rest::Repeat(const SceneObject& page) {
  for (Rest* rest : page.FindAllBelow<Rest>(Engine::Search::Everything)) {
    auto& fade = *Engine::Require(rest->Get<Engine::TweenAlpha>());
    fade.ResetToBeginning();
    fade.PlayForward();
    rest->SetIsEnabled(true);
  }
}

void Rest::OnFrame() {
  auto& fade = *Engine::Require(Get<Engine::TweenAlpha>());
  if (!fade.IsEnabled()) return SetIsEnabled(false);
  if (Engine::Input::Get().GetLanded()) fade.ResetToBeginning();
}

}  // namespace KT
