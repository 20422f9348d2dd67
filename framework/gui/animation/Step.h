#pragma once

#include <string>

#include "engine/core/math/Color.h"
#include "engine/scene/SceneObject.h"

namespace Quarrow::GUIAnimation {

class Animation;

enum class AnimTimeMode : int {
  /// Seconds from the start of the animation.
  Global = 0,
  /// Shares of the parent's window.
  Local = 1
};

/// How a tool sorts the classes of steps.
enum class StepType : int { EffectsGroup = 0, Group = 1, BlendEffect = 2, TriggerEffect = 3 };

/// A node of a timeline: a group of other steps, or an effect. It takes place in a window of time, which is
/// kept as shares of its parent's window and may reach beyond it; the root's is kept in seconds. A step whose
/// component is disabled is passed over, with all below it.
class Step : public Engine::Component {
 public:
  float GetStartTime(AnimTimeMode mode) const { return Read(_startTime, mode); }
  void SetStartTime(float time, AnimTimeMode mode) { _startTime = ToStored(time, mode); }
  float GetEndTime(AnimTimeMode mode) const { return Read(_endTime, mode); }
  void SetEndTime(float time, AnimTimeMode mode) { _endTime = ToStored(time, mode); }
  virtual float GetDuration(AnimTimeMode mode) const { return GetEndTime(mode) - GetStartTime(mode); }
  void SetDuration(float duration, AnimTimeMode mode) { SetEndTime(GetStartTime(mode) + duration, mode); }
  /// The seconds at a share of its own window.
  float NormalizedToAbsoluteTime(float share) const;
  /// The share of its parent's window at so many seconds.
  float AbsoluteToNormalizedTime(float seconds) const;
  void ScaleTime(float scale);
  /// Turns it round for playing backwards. With `invertTime` its window is mirrored within its parent's.
  virtual void Invert(bool invertTime);

  virtual std::string GetStepName() const { return _stepName; }
  void SetStepName(std::string name) { _stepName = std::move(name); }
  bool IsEnabledInHierarchy() const { return IsEnabled() && (!_parent || _parent->IsEnabledInHierarchy()); }
  // Known from `Init` on.
  Animation* GetAnimation() const { return _animation.Get(); }
  void SetAnimation(Animation* animation);
  Step* GetParent() const { return _parent.Get(); }
  void SetParent(Step* parent) { _parent = parent; }
  const Engine::TypeInfo& GetType() const { return *Engine::Require(Engine::FindType(*this)); }

  /// Before each play the whole tree is refreshed, which finds its steps anew, and then initialised.
  virtual void Refresh() {}
  virtual void Init(Animation* animation, Step* parent);

  // ---- for writing timelines

  /// Its row in a picture of its group.
  int GetSlot() const { return _slot; }
  void SetSlot(int slot) { _slot = slot; }
  const Engine::Color& GetEditorColor() const { return _editorColor; }
  void SetEditorColor(const Engine::Color& color) { _editorColor = color; }
  virtual void OnCreated() { _editorColor = Engine::Color::White(); }
  /// Destroys what it has made, just before it is destroyed itself.
  virtual void OnRemoved() {}
  /// Takes the target's present value as its start value, for a time below 0.5, or else as its end value.
  virtual void SaveValuesAt([[maybe_unused]] float localTimeNormalized) {}
  /// As both.
  virtual void SaveValues();
  /// All but the parent. Throws `std::bad_cast` for a step of another class.
  virtual void Copy(const Step& other);

 protected:
  Step() = default;
  static bool IsStart(float localTimeNormalized) { return localTimeNormalized < 0.5f; }

 private:
  float Read(float stored, AnimTimeMode mode) const;
  float ToStored(float time, AnimTimeMode mode) const;

  float _startTime = 0;
  float _endTime = 1;
  int _slot = 0;
  std::string _stepName = "Step";
  Engine::Color _editorColor;
  Engine::Ref<Animation> _animation;
  Engine::Ref<Step> _parent;

  BOOST_DESCRIBE_CLASS(Step, (), (), (), (_startTime, _endTime, _slot, _stepName, _editorColor))
};

}  // namespace Quarrow::GUIAnimation
