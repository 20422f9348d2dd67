#pragma once

#include "engine/ui/controls/ProgressBar.h"
#include "game/ui/bars/ValueIncreasers.h"

namespace KT::BuildMap::UI {

/// A bar with an easing fill, a second one behind it and a counting label, any of which it may lack. They are
/// the children "BarFill", "BarFill2" and "Label", as in the kit's `ui/progress`. Templates call it
/// "AnimatedProgressBar", since the engine's plain bar has its name.
class ProgressBar : public Component {
 public:
  static constexpr const char* kGreenFill = "gr-fill_green_bar";

  /// A colour of four zeros stands for white.
  void InitIncreasers(float transitionTime, float initValue, float lastValue = 0, const Color& color = {},
                      const Color& color2 = {});
  void InitIncreasers(float transitionTime, std::string spriteName, float initValue, float lastValue = 0);

  /// With "{0}" for the label's value.
  void SetFormat(std::string format);
  void SetLabelText(const std::string& text);
  void SetLabelValue(int value, bool animated);
  /// Both do nothing while the bar's own object is switched off.
  virtual void SetProgress(float value, bool immediate = false);
  void SetProgress2(float value, bool immediate = false);

  Widget* GetWidget() const { return _widget.Get(); }
  UILabelValueIncreaser* GetLabelIncreaser() const { return _labelIncreaser.Get(); }
  UIProgressBarValueIncreaser* GetValueIncreaser() const { return _valueIncreaser.Get(); }
  UIProgressBarValueIncreaser* GetValueIncreaser2() const { return _valueIncreaser2.Get(); }
  Sprite* GetBarFillSprite() const { return _valueIncreaser ? _valueIncreaser->GetProgress() : nullptr; }

  void OnBuilt(const Engine::GivenFields&) override { FindParts(); }
  void OnWake() override;

 protected:
  void HideFreeMarks();

  OptionalRef<Widget> _widget;
  OptionalRef<UILabelValueIncreaser> _labelIncreaser;
  OptionalRef<UIProgressBarValueIncreaser> _valueIncreaser;
  OptionalRef<UIProgressBarValueIncreaser> _valueIncreaser2;
  // Shown while a countdown can be ended for nothing.
  OptionalRef<UILabelValueIncreaser> _freeLabel;
  OptionalRef<Sprite> _freeIcon;

 private:
  void FindParts();
  void SetFill(UIProgressBarValueIncreaser* fill, float value, bool immediate) const;

  BOOST_DESCRIBE_CLASS(ProgressBar, (), (),
                       (_widget, _labelIncreaser, _valueIncreaser, _valueIncreaser2, _freeLabel, _freeIcon),
                       ())
};

/// The way of a fill that catches up: it holds for half a second, and then takes three quarters of one.
class DelayedSweep {
 public:
  /// Begins the wait anew.
  void Start();
  bool IsRunning() const { return _state != State::Idle; }
  bool IsWaiting() const { return _state == State::Waiting; }
  /// Once a frame. The eased share of the way; none while it waits or is idle.
  std::optional<float> Step();

 private:
  enum class State : int { Idle, Waiting, Moving };
  State _state = State::Idle;
  float _since = 0;
};

/// A bar whose second fill trails the first.
class ProgressBarExtended : public ProgressBar {
 public:
  int GetLevel() const { return _level; }
  void SetLevel(int level);
  /// Always eased.
  void SetProgress(float value, bool force = false) override;
  void SetBarProgressWithoutAnimation(float value);

  void OnFrame() override;

 private:
  OptionalRef<Label> _levelLabel;
  int _level = 1;
  DelayedSweep _trail;
  float _trailFrom = 0;
  float _trailTo = 0;

  BOOST_DESCRIBE_CLASS(ProgressBarExtended, (ProgressBar), (), (), (_levelLabel))
};

/// A count against its goal on the kit's `ui/bar`, which is tinted once it is full.
class SimpleProgressBar final : public Component {
 public:
  void SetBar(float current, float max, std::string textLabel);

 private:
  void OnBuilt(const Engine::GivenFields&) override;

  Ref<Engine::ProgressBar> _progressBar;
  Ref<Widget> _foreground;
  OptionalRef<Label> _label;
  Color _color;

  BOOST_DESCRIBE_CLASS(SimpleProgressBar, (), (), (), (_progressBar, _foreground, _label, _color))
};

}  // namespace KT::BuildMap::UI

namespace KT {
using BuildMap::UI::ProgressBar;
using BuildMap::UI::ProgressBarExtended;
using BuildMap::UI::SimpleProgressBar;
}  // namespace KT
