#include "framework/gui/animation/Effect.h"

#include "framework/gui/animation/Animation.h"

namespace Quarrow::GUIAnimation {

using enum AnimTimeMode;

void Effect::Init(Animation* animation, Step* parent) {
  Step::Init(animation, parent);
  if (animation) animation->AddAction(*this);
}

void Effect::Copy(const Step& other) {
  Step::Copy(other);
  const auto& source = dynamic_cast<const Effect&>(other);
  _target = source._target;
  CopyActionValues(source);
}

float BlendEffect::GetBlendValue(float time, float start, float deltaVal, float duration) const {
  if (UsesEaseCustom()) return Utils::Easing::Custom(time, duration, GetEaseCustom());
  return Engine::Require(Utils::Easing::ToFunction(GetEaseType()))(time, start, deltaVal, duration);
}

void BlendEffect::OnUpdate() {
  const Animation& animation = *Engine::Require(GetAnimation());
  const float start = GetStartTime(Global), end = GetEndTime(Global);
  const float now = animation.GetCurrentTime(), before = animation.GetPrevTime();
  // One that ends at 0 is due in the first step of a pass.
  const bool isOver = end <= before && (before > 0 || end < 0);
  if (!IsEnabledInHierarchy() || now < start || isOver) return;
  OnBlend(end > start ? GetBlendValue(std::min(now, end) - start, 0, 1, end - start) : 1);
}

void BlendEffect::Invert(bool invertTime) {
  Effect::Invert(invertTime);
  InvertEasing();
}

void BlendEffect::Copy(const Step& other) {
  Effect::Copy(other);
  CopyEasing(dynamic_cast<const BlendEffect&>(other));
}

void TriggerEffect::OnUpdate() {
  if (_wasRun || !IsEnabledInHierarchy() ||
      Engine::Require(GetAnimation())->GetCurrentTime() < GetStartTime(Global))
    return;
  // Set first: the action may begin a new pass, in which it is due again.
  _wasRun = true;
  DoAction();
}

}  // namespace Quarrow::GUIAnimation
