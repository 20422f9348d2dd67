#include "game/ui/bars/ProgressBar.h"

#include "framework/core/scene/GameObjectExtension.h"
#include "game/ui/helpers/FrameTime.h"

namespace KT::BuildMap::UI {
namespace {

ENGINE_REGISTER([] {
  Engine::Register<ProgressBar>("KT.BuildMap.UI.AnimatedProgressBar");
  Engine::Register<ProgressBarExtended>("KT.BuildMap.UI.ProgressBarExtended");
  Engine::Register<SimpleProgressBar>("KT.BuildMap.UI.SimpleProgressBar");
});

constexpr float kSweepDelay = 0.5f;
constexpr float kSweepTime = 0.75f;

template <class T>
void FindInChild(Ref<T>& part, const SceneObject& parent, std::string_view childName) {
  if (const SceneObject* child = part ? nullptr : parent.FindChild(childName))
    part = Quarrow::Base::BreakIfNull(child->Get<T>(), child->GetName());
}

Color OrWhite(const Color& color) {
  return color == Color::Clear() ? Color::White() : color;
}

}  // namespace

void ProgressBar::FindParts() {
  FindInChild(_labelIncreaser, *GetObject(), "Label");
  FindInChild(_valueIncreaser, *GetObject(), "BarFill");
  FindInChild(_valueIncreaser2, *GetObject(), "BarFill2");
  if (!_widget) _widget = Get<Widget>();
}

void ProgressBar::OnWake() {
  FindParts();
  HideFreeMarks();
}

void ProgressBar::HideFreeMarks() {
  if (_freeIcon) _freeIcon->SetIsEnabled(false);
  if (_freeLabel) _freeLabel->GetObject()->SetIsActive(false);
}

void ProgressBar::InitIncreasers(float transitionTime, float initValue, float lastValue, const Color& color,
                                 const Color& color2) {
  if (_valueIncreaser) _valueIncreaser->Init(initValue, transitionTime, OrWhite(color));
  if (_valueIncreaser2) _valueIncreaser2->Init(lastValue, transitionTime, OrWhite(color2));
}

void ProgressBar::InitIncreasers(float transitionTime, std::string spriteName, float initValue,
                                 float lastValue) {
  if (_valueIncreaser) _valueIncreaser->Init(initValue, transitionTime, std::move(spriteName));
  if (_valueIncreaser2) _valueIncreaser2->Init(lastValue, transitionTime, Color::White().WithAlpha(0));
}

void ProgressBar::SetFormat(std::string format) {
  if (_labelIncreaser) _labelIncreaser->SetFormat(std::move(format));
}

void ProgressBar::SetLabelText(const std::string& text) {
  if (_labelIncreaser) _labelIncreaser->SetText(text);
}

void ProgressBar::SetLabelValue(int value, bool animated) {
  if (!_labelIncreaser) return;
  animated ? _labelIncreaser->SetValue(value) : _labelIncreaser->Init(value);
}

void ProgressBar::SetProgress(float value, bool immediate) {
  SetFill(_valueIncreaser.Get(), value, immediate);
}

void ProgressBar::SetProgress2(float value, bool immediate) {
  SetFill(_valueIncreaser2.Get(), value, immediate);
}

void ProgressBar::SetFill(UIProgressBarValueIncreaser* fill, float value, bool immediate) const {
  if (!fill || !GetObject()->IsActive()) return;
  immediate ? fill->SetValueWithoutAnimation(value) : fill->SetValue(value);
}

// ---- catching up ----

void DelayedSweep::Start() {
  _state = State::Waiting;
  _since = GetSceneTime();
}

std::optional<float> DelayedSweep::Step() {
  const float elapsed = GetSceneTime() - _since;
  if (_state == State::Moving) {
    if (elapsed >= kSweepTime) _state = State::Idle;
    return EasingCurves::easeInOutSine(0, 1, std::min(elapsed / kSweepTime, 1.f));
  }
  if (_state == State::Waiting && elapsed >= kSweepDelay) {
    _state = State::Moving;
    _since = GetSceneTime();
  }
  return std::nullopt;
}

void ProgressBarExtended::SetLevel(int level) {
  _level = level;
  if (_levelLabel) _levelLabel->SetText(std::to_string(level));
}

void ProgressBarExtended::SetProgress(float value, bool /*force*/) {
  if (_valueIncreaser) _valueIncreaser->SetValue(value);
  if (_valueIncreaser && _valueIncreaser2) _trail.Start();
}

void ProgressBarExtended::SetBarProgressWithoutAnimation(float value) {
  _trail = {};
  for (UIProgressBarValueIncreaser* fill : {_valueIncreaser.Get(), _valueIncreaser2.Get()}) {
    if (fill) fill->SetValueWithoutAnimation(value);
  }
}

void ProgressBarExtended::OnFrame() {
  if (!_trail.IsRunning()) return;
  if (_trail.IsWaiting()) {
    _trailFrom = _valueIncreaser2->GetValue();
    _trailTo = _valueIncreaser->GetValue();
  }
  if (const auto share = _trail.Step())
    _valueIncreaser2->SetValue(Engine::Lerp(_trailFrom, _trailTo, *share));
}

// ---- plain counts ----

void SimpleProgressBar::OnBuilt(const Engine::GivenFields&) {
  if (!_label) _label = GetObject()->FindBelow<Label>(Engine::Search::Everything);
}

void SimpleProgressBar::SetBar(float current, float max, std::string textLabel) {
  _progressBar->SetValue(max > 0 ? current / max : 1);
  if (_label) _label->SetText(std::move(textLabel));
  if (current >= max) _foreground->SetColor(_color);
}

}  // namespace KT::BuildMap::UI
