#include "game/ui/bars/RadialProgressBar.h"

#include "game/ui/helpers/FrameTime.h"
#include "game/ui/motion/Curves.h"

namespace KT::BuildMap::UI::Common::Presenter {
namespace {

ENGINE_REGISTER([] {
  Engine::Register<RadialProgressBar>("KT.BuildMap.UI.Common.Presenter.RadialProgressBar");
});

constexpr char kFilling[] = "filling";
constexpr float kFillTime = 0.5f;
constexpr float kBlinkTime = 0.1f;

}  // namespace

void RadialProgressBar::SetProgress(float value) {
  if (!std::isfinite(value)) return;
  _nextValue = value;
  if (_isAnimating) return;
  if (value == 0 || !GetObject()->IsActiveInHierarchy()) return SetProgressWithoutAnim(std::fmod(value, 1.f));
  Run(Fill(), kFilling);
}

void RadialProgressBar::SetProgressWithoutAnim(float value) {
  StopRoutines(kFilling);
  if (std::exchange(_isAnimating, false)) _radialSprite->SetAlpha(1);
  _radialSprite->SetFillAmount(value);
}

void RadialProgressBar::OnDisable() {
  if (_isAnimating && _radialSprite) SetProgressWithoutAnim(std::fmod(_nextValue, 1.f));
}

Routine RadialProgressBar::Fill() {
  _isAnimating = true;
  const bool completes = _nextValue >= 1;
  const float from = _radialSprite->GetFillAmount();
  const float to = std::min(_nextValue, 1.f);
  if (completes) _nextValue -= 1;
  for (float time = 0; time <= kFillTime;) {
    co_yield NextFrame{};
    time += GetFrameTime();
    _radialSprite->SetFillAmount(EasingCurves::applyEasingCurve(from, to, std::min(time / kFillTime, 1.f),
                                                                EasingCurves::EaseType::easeOutSine));
  }
  for (int blink = 0; completes && blink < 4; blink++) {
    _radialSprite->SetAlpha(static_cast<float>(blink % 2));
    co_yield Seconds{kBlinkTime};
  }
  _isAnimating = false;
  if (!completes) co_return;
  _radialSprite->SetFillAmount(0);
  SetProgress(_nextValue);
}

}  // namespace KT::BuildMap::UI::Common::Presenter
