#include "game/ui/helpers/Rest.h"

#include "engine/input/Input.h"
#include "engine/scene/World.h"
#include "engine/ui/TweenPlayer.h"

namespace KT {
namespace {

/// Calm taps are less far apart.
constexpr float kPause = 1.2f;
/// A button that stayed deaf any longer would pass for a broken one.
constexpr float kLongestRest = 2;

ENGINE_REGISTER([] { Engine::Register<Rest>("KT.Rest"); });

}  // namespace

void Rest::Repeat() {
  const double left = kPause - Engine::Input::Get().GetSecondsSinceTap();
  // Whoever has paused already means the button.
  if (left <= 0) return;
  for (Rest* rest : Engine::FindAll<Rest>()) {
    rest->_seconds = 0;
    rest->SetIsEnabled(true);
    rest->Begin(static_cast<float>(left));
  }
}

void Rest::OnEnable() {
  // A page that was hidden meanwhile comes back awake.
  Engine::Require(Get<Engine::TweenAlpha>())->Restart(0);
}

void Rest::OnFrame() {
  auto& fade = *Engine::Require(Get<Engine::TweenAlpha>());
  _seconds += Engine::World::Get().GetTime().GetUnscaledDelta();
  if (_seconds >= kLongestRest) fade.Restart(0);
  if (!fade.IsEnabled()) return SetIsEnabled(false);
  if (Engine::Input::Get().GetLanded()) Begin(kPause);
}

void Rest::Begin(float seconds) {
  auto& fade = *Engine::Require(Get<Engine::TweenAlpha>());
  fade.Restart(seconds);
  fade.Show(0);
}

}  // namespace KT
