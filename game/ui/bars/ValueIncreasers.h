#pragma once

#include "engine/ui/text/Label.h"
#include "engine/ui/widgets/Sprite.h"
#include "game/ui/motion/Curves.h"
#include "game/utils/EngineNames.h"

/// Numbers and bars that go to a new value instead of jumping there, in scaled time. A new value takes over
/// from what is shown; while their object is inactive they show it at once.
namespace KT::Common::GUI {

/// Counts in the label on its object.
class UILabelValueIncreaser final : public Component {
 public:
  /// Shows a value without counting.
  void Init(int startValue);
  /// Where the count ends.
  int GetValue() const { return _targetValue; }
  void SetValue(int value);

  std::string GetText() const;
  /// Shows a text in the number's place. Writing the same text twice does nothing, even after a count.
  void SetText(const std::string& text);
  /// With "{0}" for the value.
  const std::string& GetFormat() const { return _format; }
  void SetFormat(std::string format) { _format = std::move(format); }
  float GetTransitionDuration() const { return _transitionDuration; }
  void SetTransitionDuration(float seconds) { _transitionDuration = seconds; }
  void SetEaseType(EasingCurves::EaseType easeType) { _easeType = easeType; }

  Label* GetLabel() const { return Get<Label>(); }
  void RefreshLabel() { Write(std::to_string(_currentValue)); }

  void OnDisable() override;

 private:
  Routine Count(int from);
  void Write(const std::string& text) const;

  EasingCurves::EaseType _easeType = EasingCurves::EaseType::easeOutCubic;
  std::string _format = "{0}";
  float _transitionDuration = 1.2f;
  int _currentValue = 0;
  int _targetValue = 0;
  std::optional<std::pair<std::string, std::string>> _previousTextAndFormat;
  bool _transitionInProgress = false;

  BOOST_DESCRIBE_CLASS(UILabelValueIncreaser, (), (), (), (_easeType, _format, _transitionDuration))
};

/// Shows a share from 0 to 1 in a sprite: a filled one is filled so far, and any other gets that share of the
/// width that it has in its template, growing away from its pivot.
class UIProgressBarValueIncreaser final : public Component {
 public:
  void Init(float startValue, float transitionDuration, const Color& color = Color::White());
  void Init(float startValue, float transitionDuration, std::string spriteName);

  /// Where the change ends.
  float GetValue() const { return _targetValue; }
  /// The first value, and one that empties the bar, are shown at once.
  void SetValue(float value);
  void SetValueWithoutAnimation(float value);
  void ToggleShow2(bool show);
  float GetTransitionDuration() const { return _transitionDuration; }
  void SetTransitionDuration(float seconds) { _transitionDuration = seconds; }

  /// That on its object, unless the template names another.
  Sprite* GetProgress() const { return _progress ? _progress.Get() : Get<Sprite>(); }
  void RefreshBar();

  void OnDisable() override;

 private:
  Routine Change(float from);

  EasingCurves::EaseType _easeType = EasingCurves::EaseType::easeOutCubic;
  OptionalRef<Sprite> _progress;
  float _transitionDuration = 0.4f;
  float _currentValue = 0;
  float _targetValue = 0;
  std::optional<int> _maxWidth;  // listed, so that the copy of a half-full bar knows it too
  bool _isInitialized = false;
  bool _isHiddenAsEmpty = false;

  BOOST_DESCRIBE_CLASS(UIProgressBarValueIncreaser, (), (), (),
                       (_easeType, _progress, _transitionDuration, _maxWidth))
};

}  // namespace KT::Common::GUI

namespace KT {
using Common::GUI::UILabelValueIncreaser;
using Common::GUI::UIProgressBarValueIncreaser;
}  // namespace KT
