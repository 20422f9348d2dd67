#include "game/ui/bars/ValueIncreasers.h"

#include "framework/core/text/Format.h"
#include "game/ui/helpers/FrameTime.h"

namespace KT::Common::GUI {
namespace {

ENGINE_REGISTER([] {
  Engine::Register<UILabelValueIncreaser>("KT.Common.GUI.UILabelValueIncreaser");
  Engine::Register<UIProgressBarValueIncreaser>("KT.Common.GUI.UIProgressBarValueIncreaser");
});

constexpr float kEmptyBelow = 0.001f;

/// What 0 of 0 gives counts as empty.
float ToShare(float value) {
  return std::isnan(value) ? 0 : std::clamp(value, 0.f, 1.f);
}

}  // namespace

// ---- numbers ----

void UILabelValueIncreaser::Init(int startValue) {
  StopRoutines();
  _transitionInProgress = false;
  _currentValue = _targetValue = startValue;
  RefreshLabel();
}

void UILabelValueIncreaser::SetValue(int value) {
  if (!GetObject()->IsActiveInHierarchy()) return Init(value);
  StopRoutines();
  _targetValue = value;
  Run(Count(_currentValue));
}

Routine UILabelValueIncreaser::Count(int from) {
  _transitionInProgress = true;
  for (float time = 0; time < _transitionDuration; time += GetFrameTime()) {
    const float share = EasingCurves::applyEasingCurve(0, 1, time / _transitionDuration, _easeType);
    _currentValue = static_cast<int>(from + std::trunc((static_cast<double>(_targetValue) - from) * share));
    RefreshLabel();
    co_yield NextFrame{};
  }
  Init(_targetValue);
}

void UILabelValueIncreaser::OnDisable() {
  if (_transitionInProgress) Init(_targetValue);
}

std::string UILabelValueIncreaser::GetText() const {
  return GetLabel() ? GetLabel()->GetText() : std::string();
}

void UILabelValueIncreaser::SetText(const std::string& text) {
  std::pair written{text, _format};
  if (written == _previousTextAndFormat) return;
  _previousTextAndFormat = std::move(written);
  Write(text);
}

void UILabelValueIncreaser::Write(const std::string& text) const {
  if (Label* label = GetLabel())
    label->SetText(_format.empty() ? text : Quarrow::Utils::Format(_format, text));
}

// ---- bars ----

void UIProgressBarValueIncreaser::Init(float startValue, float transitionDuration, const Color& color) {
  _isInitialized = true;
  _isHiddenAsEmpty = false;
  _transitionDuration = transitionDuration;
  if (Sprite* sprite = GetProgress()) sprite->SetColor(color);
  SetValueWithoutAnimation(startValue);
}

void UIProgressBarValueIncreaser::Init(float startValue, float transitionDuration, std::string spriteName) {
  if (Sprite* sprite = GetProgress()) sprite->SetSprite(std::move(spriteName));
  Init(startValue, transitionDuration);
}

void UIProgressBarValueIncreaser::SetValue(float value) {
  if (!_isInitialized) return Init(value, _transitionDuration);
  value = ToShare(value);
  _isHiddenAsEmpty = value < kEmptyBelow;
  ToggleShow2(!_isHiddenAsEmpty);
  if (_isHiddenAsEmpty) return SetValueWithoutAnimation(0);
  if (!GetObject()->IsActiveInHierarchy()) return SetValueWithoutAnimation(value);
  StopRoutines();
  _targetValue = value;
  Run(Change(ToShare(_currentValue)));
}

void UIProgressBarValueIncreaser::SetValueWithoutAnimation(float value) {
  StopRoutines();
  _currentValue = _targetValue = ToShare(value);
  if (_currentValue >= kEmptyBelow && _isHiddenAsEmpty) ToggleShow2(true);
  RefreshBar();
}

Routine UIProgressBarValueIncreaser::Change(float from) {
  for (float time = GetFrameTime(); time < _transitionDuration; time += GetFrameTime()) {
    _currentValue = EasingCurves::applyEasingCurve(from, _targetValue, time / _transitionDuration, _easeType);
    RefreshBar();
    co_yield NextFrame{};
  }
  SetValueWithoutAnimation(_targetValue);
}

void UIProgressBarValueIncreaser::OnDisable() {
  if (_currentValue != _targetValue) SetValueWithoutAnimation(_targetValue);
}

void UIProgressBarValueIncreaser::ToggleShow2(bool show) {
  if (show) _isHiddenAsEmpty = false;
  if (Sprite* sprite = GetProgress()) sprite->SetAlpha(show ? 1 : 0);
}

void UIProgressBarValueIncreaser::RefreshBar() {
  Sprite* sprite = GetProgress();
  if (!sprite) return;
  if (sprite->GetKind() == Engine::PictureKind::Filled) return sprite->SetFillAmount(_currentValue);
  if (!_maxWidth) {
    // Anchors give the full width, and would bring it back.
    sprite->UpdateAnchors();
    sprite->ClearAnchors();
    _maxWidth = sprite->GetWidth();
  }
  const int width = std::max(0, static_cast<int>(_currentValue * static_cast<float>(*_maxWidth)));
  sprite->SetWidth(width);
  sprite->SetAlpha(width == 0 ? 0 : 1);
}

}  // namespace KT::Common::GUI
