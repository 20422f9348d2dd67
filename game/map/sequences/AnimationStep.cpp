#include "game/map/sequences/AnimationStep.h"

#include "game/ui/helpers/FrameTime.h"

namespace KT::BuildMap::BuildmapAnimation {
namespace {

using Next = AnimationStep::TypeNextEvent;

ENGINE_REGISTER([] {
  Engine::Register<BuildmapAnimationController>("KT.BuildMap.BuildmapAnimation.BuildmapAnimationController");
});

}  // namespace

void AnimationStep::StartAnimation() {
  _isActived = true;
  CallbackPrepare();
}

void AnimationStep::Update(float deltaTime) {
  for (const auto& side : AnimationSteps(_dependencies)) {
    if (side->_isEnabled) side->Update(deltaTime);
  }
  if (_isActived && _isEnabled) OnUpdate(deltaTime);
}

void AnimationStep::FinishAnimation() {
  _isActived = false;
  if (NextEvent != Next::ANIMATION_DEPENDENCY_START_BEGINNING &&
      NextEvent != Next::ANIMATION_DEPENDENCY_START_END)
    _dependencies.clear();
}

void AnimationStep::FinishAnimationAfterCallback() {
  // The sequence lets go of its last step inside the event.
  const auto self = shared_from_this();
  FinishAnimation();
  EventFinishAnimation();
}

void AnimationStep::EnableDependencies(bool enabled) {
  for (const auto& side : AnimationSteps(_dependencies)) {
    side->_isEnabled = side->_isActived = enabled;
    if (enabled) side->StartAnimation();
  }
  if (!enabled) _dependencies.clear();
}

void AnimationStep::Complete() {
  FinishAnimation();
  if (NextEvent == Next::FINISH_EVENT) EventFinishAnimation();
  if (NextEvent != Next::ANIMATION_DEPENDENCY_START_END) return;
  EnableDependencies(true);
  _isEnabled = false;
}

void AnimationStep::CompleteIfAwaited() {
  if (NextEvent == Next::FINISH_EVENT) FinishAnimationAfterCallback();
}

// ---- the controller ----

void BuildmapAnimationController::StartAnimation(AnimationSteps animations,
                                                 Callback<void()> callbackPrepareAnimation,
                                                 Callback<void()> callbackEnd) {
  _animations = std::move(animations);
  _callbackFinishAnimation = std::move(callbackEnd);
  _currentAnimationId = 0;
  _timeLeft.reset();
  callbackPrepareAnimation();
  for (const auto& step : _animations) step->SetIsEnabled(false);
  ActivateAnimation();
}

void BuildmapAnimationController::ActivateAnimation() {
  if (_currentAnimationId >= _animations.size()) return FinishAnimation();
  // Its start may end the sequence or replace it.
  const std::shared_ptr<AnimationStep> step = _animations[_currentAnimationId];
  step->SetIsEnabled(true);
  step->EnableDependencies(true);
  _timeLeft = step->NextEvent == Next::TIME ? std::optional(step->TimeNextEvent) : std::nullopt;
  if (step->NextEvent == Next::FINISH_EVENT || step->NextEvent == Next::FINISH_EXTERNAL_EVENT)
    step->EventFinishAnimation.Add({this, &BuildmapAnimationController::NextAnimation});
  step->StartAnimation();
}

void BuildmapAnimationController::NextAnimation() {
  if (_animations.empty()) return;
  AnimationStep& left = *_animations[_currentAnimationId++];
  left.EnableDependencies(false);
  left.SetIsEnabled(false);
  ActivateAnimation();
}

void BuildmapAnimationController::OnFrame() {
  // A step that begins during this walk gets its first update in it.
  for (std::size_t i = 0; i < _animations.size(); i++) {
    const std::shared_ptr<AnimationStep> step = _animations[i];
    if (step->IsEnabled()) step->Update(GetFrameTime());
  }
  if (!_timeLeft || (*_timeLeft -= GetFrameTime()) > 0) return;
  _timeLeft.reset();
  NextAnimation();
}

void BuildmapAnimationController::FinishAnimation() {
  for (const auto& step : std::exchange(_animations, {})) step->EnableDependencies(false);
  _currentAnimationId = 0;
  _timeLeft.reset();
  std::exchange(_callbackFinishAnimation, {})();
}

}  // namespace KT::BuildMap::BuildmapAnimation
