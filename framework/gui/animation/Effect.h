#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "framework/core/toolkit/Easing.h"
#include "framework/gui/animation/Step.h"
#include "framework/gui/animation/support/StepMonitor.h"

namespace Quarrow::GUIAnimation {

/// A leaf of a timeline, which does something to one target. Without a target it does nothing.
class Effect : public Step {
 public:
  Engine::SceneObject* GetTarget() const { return _target.Get(); }
  void SetTarget(Engine::SceneObject* target) { _target = target; }

  void Init(Animation* animation, Step* parent) override;
  /// In each frame while the animation plays.
  virtual void OnUpdate() = 0;
  /// As a pass begins.
  virtual void OnReset() = 0;

  // ---- for writing timelines

  void Copy(const Step& other) override;
  /// The settings of its own class. Throws `std::bad_cast` for an effect of another one.
  virtual void CopyActionValues(const Effect& other) = 0;
  /// Those of them that all targets of an `EffectsGroup` have in common.
  virtual void CopySharedValues(const Effect&) {}
  virtual void SetOrCreateDefaultValues() {}
  /// Null for an effect that has none.
  virtual std::unique_ptr<StepMonitor> CreateTargetMonitor() const { return nullptr; }

 private:
  Engine::OptionalRef<Engine::SceneObject> _target;

  BOOST_DESCRIBE_CLASS(Effect, (Step), (), (), (_target))
};

/// A named ease, or a curve of one's own.
class IBlendeableEffect {
 public:
  using EasePoints = std::vector<Utils::EasePoint>;

  bool UsesEaseCustom() const { return _useEaseCustom; }
  void SetUseEaseCustom(bool value) { _useEaseCustom = value; }
  /// In the order of their times.
  const EasePoints& GetEaseCustom() const { return _easeCustom; }
  void SetEaseCustom(EasePoints points) { _easeCustom = std::move(points); }
  Utils::EaseType GetEaseType() const { return _easeType; }
  void SetEaseType(Utils::EaseType type) { _easeType = type; }
  void CopyEasing(const IBlendeableEffect& other) { *this = other; }

 protected:
  explicit IBlendeableEffect(bool useEaseCustom) : _useEaseCustom(useEaseCustom) {}
  /// A named ease stays as it is.
  void InvertEasing() { Utils::Easing::InvertCustom(_easeCustom); }

 private:
  bool _useEaseCustom;
  EasePoints _easeCustom{{0, 0}, {1, 1}};
  Utils::EaseType _easeType = Utils::EaseType::Linear;

  BOOST_DESCRIBE_CLASS(IBlendeableEffect, (), (), (), (_useEaseCustom, _easeCustom, _easeType))
};

/// Moves a value from a start to an end over its window, and always arrives, however long a frame is. Outside
/// its window it leaves the target to others.
class BlendEffect : public Effect, public IBlendeableEffect {
 public:
  BlendEffect() : IBlendeableEffect(false) {}

  /// Writes the value for 0, its start, to 1, its end; some eases go beyond both.
  virtual void OnBlend(float blend) = 0;
  float GetBlendValue(float time, float start, float deltaVal, float duration) const;
  float GetStartBlendValue() const { return GetBlendValue(0, 0, 1, 1); }
  float GetEndBlendValue() const { return GetBlendValue(1, 0, 1, 1); }

  void OnUpdate() override;
  /// Also while it is disabled.
  void OnReset() override { OnBlend(0); }
  void Invert(bool invertTime) override;
  void Copy(const Step& other) override;
  void SetOrCreateDefaultValues() override { Step::SaveValues(); }

  BOOST_DESCRIBE_CLASS(BlendEffect, (Effect, IBlendeableEffect), (), (), ())
};

/// A blend between two values that it keeps itself.
template <class T>
class ValueEffectOf : public BlendEffect {
 public:
  const T& GetStartValue() const { return _startValue; }
  void SetStartValue(const T& value) { _startValue = value; }
  const T& GetEndValue() const { return _endValue; }
  void SetEndValue(const T& value) { _endValue = value; }

  void Invert(bool invertTime) override {
    BlendEffect::Invert(invertTime);
    std::swap(_startValue, _endValue);
  }
  void SaveValuesAt(float localTimeNormalized) override {
    if (const std::optional<T> present = ReadTarget())
      (IsStart(localTimeNormalized) ? _startValue : _endValue) = *present;
  }
  void CopyActionValues(const Effect& other) override {
    const auto& source = dynamic_cast<const ValueEffectOf&>(other);
    _startValue = source._startValue;
    _endValue = source._endValue;
  }

 protected:
  explicit ValueEffectOf(const T& initial) : _startValue(initial), _endValue(initial) {}
  /// Nothing where there is no target, or it has no such value.
  virtual std::optional<T> ReadTarget() = 0;

 private:
  T _startValue;
  T _endValue;

  BOOST_DESCRIBE_CLASS(ValueEffectOf, (BlendEffect), (), (), (_startValue, _endValue))
};

/// Acts once in each pass, in the first frame at or after its start. Inverting mirrors its window, so that it
/// acts at its former end.
class TriggerEffect : public Effect {
 public:
  virtual void DoAction() = 0;
  /// How many seconds it takes up in a picture of the timeline.
  virtual float GetFixedDuration() const { return 0.25f; }

  void OnUpdate() override;
  void OnReset() override { _wasRun = false; }

 private:
  bool _wasRun = false;

  BOOST_DESCRIBE_CLASS(TriggerEffect, (Effect), (), (), ())
};

}  // namespace Quarrow::GUIAnimation
