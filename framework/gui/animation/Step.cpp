#include "framework/gui/animation/Step.h"

#include "framework/gui/animation/Animation.h"

namespace Quarrow::GUIAnimation {

using enum AnimTimeMode;

float Step::Read(float stored, AnimTimeMode mode) const {
  return mode == Global && _parent ? _parent->NormalizedToAbsoluteTime(stored) : stored;
}

float Step::ToStored(float time, AnimTimeMode mode) const {
  return mode == Global ? AbsoluteToNormalizedTime(time) : time;
}

float Step::NormalizedToAbsoluteTime(float share) const {
  return Read(Engine::Lerp(_startTime, _endTime, share), Global);
}

float Step::AbsoluteToNormalizedTime(float seconds) const {
  return _parent ? (seconds - _parent->GetStartTime(Global)) / _parent->GetDuration(Global) : seconds;
}

void Step::ScaleTime(float scale) {
  _startTime *= scale;
  _endTime *= scale;
}

void Step::Invert(bool invertTime) {
  if (!invertTime || !_parent) return;
  const float duration = GetDuration(Local);
  _startTime = 1 - _endTime;
  _endTime = _startTime + duration;
}

void Step::SetAnimation(Animation* animation) {
  _animation = animation;
}

void Step::Init(Animation* animation, Step* parent) {
  _animation = animation;
  _parent = parent;
}

void Step::SaveValues() {
  SaveValuesAt(0);
  SaveValuesAt(1);
}

void Step::Copy(const Step& other) {
  _startTime = other._startTime;
  _endTime = other._endTime;
  _slot = other._slot;
  _stepName = other.GetStepName();
  _editorColor = other._editorColor;
  _animation = other._animation;
  SetIsEnabled(other.IsEnabled());
}

}  // namespace Quarrow::GUIAnimation
