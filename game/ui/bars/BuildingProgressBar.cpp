#include "game/ui/bars/BuildingProgressBar.h"

#include "engine/tween/Tween.h"
#include "framework/core/TimeUtils.h"
#include "game/ui/helpers/FrameTime.h"
#include "game/utils/texts/GameTimeUtils.h"
#include "game/utils/texts/Localize.h"

namespace KT::BuildMap::UI {
namespace {

namespace TimeUtils = Quarrow::Utils::TimeUtils;

ENGINE_REGISTER([] { Engine::Register<BuildingProgressBar>("KT.BuildMap.UI.BuildingProgressBar"); });

constexpr float kBlinkCadence = 3;
constexpr float kBlinkFade = 0.99f;
constexpr char kFreeKey[] = "HUD_FREE_PROGRESS_BAR_KEY";

}  // namespace

void BuildingProgressBar::OnWake() {
  HideFreeMarks();
  if (!_timeInit) GetObject()->SetIsActive(false);
}

void BuildingProgressBar::StartCountDown(std::int64_t timeInit, int seconds,
                                         Callback<void()> endCountDownCallback, int secondsToFreeSpeedUp) {
  _timeInit = timeInit;
  _seconds = seconds;
  _endCountDownCallback = std::move(endCountDownCallback);
  _secondsToFreeSpeedUp = secondsToFreeSpeedUp;
  GetObject()->SetIsActive(true);

  // Nothing of an earlier countdown's free seconds stays.
  StopRoutines();
  HideFreeMarks();
  _sweep = {};
  _isFreeLabelVisible = false;
  _remainingTimeToChangeFreeLabel = 0;
  if (!_usualFill.empty()) GetBarFillSprite()->SetSprite(std::exchange(_usualFill, {}));
  if (_labelIncreaser) {
    Tween::StopAll(*_labelIncreaser->GetLabel());
    _labelIncreaser->GetLabel()->SetAlpha(1);
    _labelIncreaser->GetObject()->SetIsActive(true);
  }

  UpdateRemainingTimeLabel();
  SetProgress(0, true);
  if (_widget) _widget->SetAlpha(seconds == 0 ? 0 : 1);
}

void BuildingProgressBar::SetNewTime(std::int64_t timeInit, int seconds) {
  _sweepFrom = _valueIncreaser ? _valueIncreaser->GetValue() : 0;
  _timeInit = timeInit;
  _seconds = seconds;
  UpdateRemainingTimeLabel();
  _sweep.Start();
  _sweepTo = GetElapsedShare();
}

float BuildingProgressBar::GetElapsedShare() const {
  if (_seconds <= 0) return 1;
  return static_cast<float>((TimeUtils::GetTimestampDouble() - static_cast<double>(*_timeInit)) / _seconds);
}

std::int64_t BuildingProgressBar::GetRemaining() const {
  return *_timeInit + _seconds - TimeUtils::GetTimestamp();
}

void BuildingProgressBar::UpdateValues() {
  if (!_timeInit) return;
  UpdateValueIncreaser();
  UpdateRemainingTimeLabel();
  UpdateCountdownTime();
}

void BuildingProgressBar::UpdateValueIncreaser() {
  if (!_valueIncreaser) return;
  if (!_sweep.IsRunning()) {
    if (_valueIncreaser->GetObject()->IsActive()) _valueIncreaser->SetValue(GetElapsedShare());
  } else if (const auto share = _sweep.Step()) {
    _valueIncreaser->SetValue(Engine::Lerp(_sweepFrom, _sweepTo, *share));
  }
}

void BuildingProgressBar::UpdateRemainingTimeLabel() {
  if (!_labelIncreaser) return;
  const std::int64_t remaining = std::max<std::int64_t>(0, GetRemaining());
  if (remaining <= _secondsToFreeSpeedUp) {
    _remainingTimeToChangeFreeLabel -= GetFrameTime();
    if (_remainingTimeToChangeFreeLabel < 0) {
      _remainingTimeToChangeFreeLabel = kBlinkCadence;
      Run(Blink());
    }
  }
  if (_isFreeLabelVisible) return;
  SetLabelText(remaining == 0 ? Localize(kFreeKey)
                              : _descriptionText +
                                    Utils::GameTimeUtils::FormatTime(static_cast<float>(remaining), false));
  if (_freeLabel) _freeLabel->SetText(_labelIncreaser->GetText());
}

Routine BuildingProgressBar::Blink() {
  if (_freeLabel) {
    _freeLabel->GetObject()->SetIsActive(true);
    _labelIncreaser->GetObject()->SetIsActive(false);
  }
  UILabelValueIncreaser& text = _freeLabel ? *_freeLabel : *_labelIncreaser;
  const Ref<Label> label = text.GetLabel();
  Tween::Fade(*label, Engine::Between(0.f, 1.f), {kBlinkFade});
  _isFreeLabelVisible = !_isFreeLabelVisible;
  if (_isFreeLabelVisible) text.SetText(Localize(kFreeKey));
  co_yield Seconds{2 * kBlinkFade};
  Tween::Fade(*label, 0.f, {kBlinkFade});
}

void BuildingProgressBar::UpdateCountdownTime() {
  const std::int64_t remaining = GetRemaining();
  if (remaining > _secondsToFreeSpeedUp) {
    HideFreeMarks();
  } else if (remaining > 0) {
    if (_freeIcon) _freeIcon->SetIsEnabled(true);
    Sprite* fill = GetBarFillSprite();
    if (!fill || fill->GetSprite() == kGreenFill) return;
    _usualFill = fill->GetSprite();
    fill->SetSprite(kGreenFill);
  } else {
    std::exchange(_endCountDownCallback, {})();
    // The callback may have started the next countdown.
    if (!IsGone() && _deactivateWhenFinish && GetRemaining() <= 0) StopCountDown();
  }
}

}  // namespace KT::BuildMap::UI
