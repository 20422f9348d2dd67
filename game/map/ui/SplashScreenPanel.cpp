/*
 * Runs the logo's fades as one coroutine, Play, that both starts share with different timings.
 * OnWake hides the panel first, so the fade-in begins from nothing. The callback fires once,
 * before the object is destroyed.
 */
#include "game/map/ui/SplashScreenPanel.h"

#include "engine/tween/Tween.h"
#include "engine/ui/widgets/Panel.h"
#include "framework/core/scene/GameObjectExtension.h"

namespace KT {

ENGINE_REGISTER([] { Engine::Register<SplashScreenPanel>("SplashScreenPanel"); });

void SplashScreenPanel::OnWake() {
  _panel->SetAlpha(0);
}

void SplashScreenPanel::StartSplashSequence(Callback<void()> splashHideCallback) {
  Run(Play({.Delay = 0.1f, .FadeIn = 0.5f, .Stay = 3.3f, .FadeOut = 0.5f}, std::move(splashHideCallback)));
}

void SplashScreenPanel::StartQuickSplashSequence(Callback<void()> splashHideCallback) {
  Run(Play({.Delay = 0, .FadeIn = 0.1f, .Stay = 1.5f, .FadeOut = 0.3f}, std::move(splashHideCallback)));
}

Routine SplashScreenPanel::Play(Timing timing, Callback<void()> splashHideCallback) {
  _logo->SetIsActive(true);
  Tween::Fade(*_panel, 1.f, {.Seconds = timing.FadeIn, .Delay = timing.Delay});
  co_yield Seconds{timing.Delay + timing.Stay};
  Tween::Fade(*_panel, 0.f, {timing.FadeOut});
  // Shorter than the long fade-out: the callback comes 0.2 seconds before it ends, and the delayed
  // destruction lets it finish.
  co_yield Seconds{0.3};
  Quarrow::Base::SetRecursiveColliderActive(GetObject(), false);
  splashHideCallback();
  Engine::Destroy(GetObject(), 0.5);
}

}  // namespace KT
