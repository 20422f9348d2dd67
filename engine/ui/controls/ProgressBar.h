#pragma once

#include "engine/ui/controls/BoundEvent.h"
#include "engine/ui/widgets/Widget.h"

namespace Engine {

enum class BarDirection : int { LeftToRight, RightToLeft, BottomToTop, TopToBottom };
BOOST_DESCRIBE_ENUM(BarDirection, LeftToRight, RightToLeft, BottomToTop, TopToBottom)

/// Shows a value from 0 to 1 as the length of a widget: a filled sprite is filled so far, any other widget
/// gets that share of its length.
class ProgressBar : public Component {
 public:
  /// After each change of the value.
  BoundEvent Changed;
  /// The bar whose change is being told, or null.
  static ProgressBar* GetCurrent();

  float GetValue() const { return _value; }
  void SetValue(float value);
  BarDirection GetDirection() const { return _direction; }
  bool IsUpright() const { return _direction >= BarDirection::BottomToTop; }

  void OnWake() override;

 protected:
  /// What of the length is shown as filled.
  virtual std::pair<float, float> GetFilled() const { return {0, _value}; }
  void Show();

 private:
  void Measure();

  float _value = 1;
  /// With more than 1, the value keeps to so many even places.
  int _steps = 0;
  BarDirection _direction = BarDirection::LeftToRight;
  OptionalRef<Widget> _foreground;
  /// Stands where the filled part ends.
  OptionalRef<SceneObject> _thumb;
  int _length = 0;  // of the whole foreground
  Vector2 _origin;  // where the foreground begins, in its parent

  BOOST_DESCRIBE_CLASS(ProgressBar, (), (Changed), (),
                       (_value, _steps, _direction, _foreground, _thumb, _length, _origin))
};

}  // namespace Engine
