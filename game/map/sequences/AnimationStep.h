#pragma once

#include <memory>
#include <vector>

#include "engine/scene/SceneObject.h"
#include "game/utils/EngineNames.h"

namespace KT::BuildMap::BuildmapAnimation {

/// One step of a scripted sequence. It runs once, and may carry side steps that run beside it. Made with
/// `Make`.
class AnimationStep : public Watched, public std::enable_shared_from_this<AnimationStep> {
 public:
  /// What moves the sequence on from this step.
  enum class TypeNextEvent : int {
    /// Nothing: for side steps.
    NONE,
    /// `TimeNextEvent`, whatever the step is doing by then.
    TIME,
    /// Somebody's call of `FinishAnimationAfterCallback`.
    FINISH_EXTERNAL_EVENT,
    /// The end of its own work.
    FINISH_EVENT,
    // For side steps that start side steps of their own, together with themselves or after their work.
    ANIMATION_DEPENDENCY_START_BEGINNING,
    ANIMATION_DEPENDENCY_START_END
  };

  TypeNextEvent NextEvent = TypeNextEvent::NONE;
  float TimeNextEvent = 0;
  /// Runs at its start: the place for what needs the scene as it is then.
  Callback<void()> CallbackPrepare;
  Event<> EventFinishAnimation;

  /// Whether it takes part in the frame.
  bool IsEnabled() const { return _isEnabled; }
  void SetIsEnabled(bool isEnabled) { _isEnabled = isEnabled; }

  virtual void StartAnimation();
  /// The side steps first.
  void Update(float deltaTime);
  /// Ends its work, and drops its side steps where they are.
  void FinishAnimation();
  void FinishAnimationAfterCallback();

  void AddDependencyAnimation(std::shared_ptr<AnimationStep> step) {
    _dependencies.push_back(std::move(step));
  }
  /// Starts the side steps, or drops them.
  void EnableDependencies(bool enabled);

 protected:
  virtual void OnUpdate(float /*deltaTime*/) {}
  /// The usual end of its work: it starts the side steps that waited for that, or tells the sequence.
  void Complete();
  /// The same for the kinds that go on until they are left, unless the sequence waits for them.
  void CompleteIfAwaited();

 private:
  bool _isEnabled = false;
  bool _isActived = false;
  std::vector<std::shared_ptr<AnimationStep>> _dependencies;
};

using AnimationSteps = std::vector<std::shared_ptr<AnimationStep>>;

/// Plays one sequence at a time, in scaled time. Being disabled ends it.
class BuildmapAnimationController final : public Component {
 public:
  /// One that is running is dropped without its end callback. That callback mustn't start a sequence.
  void StartAnimation(AnimationSteps animations, Callback<void()> callbackPrepareAnimation,
                      Callback<void()> callbackEnd);
  /// Moves on in whichever sequence runs now.
  void NextAnimation();
  /// Ends it where it is: what its steps have begun goes on.
  void Skip() { FinishAnimation(); }
  bool IsAnimationActived() const { return !_animations.empty(); }

  void OnFrame() override;
  void OnDisable() override { FinishAnimation(); }

 private:
  void ActivateAnimation();
  void FinishAnimation();

  AnimationSteps _animations;
  std::size_t _currentAnimationId = 0;
  /// Of a step that is left by time.
  std::optional<float> _timeLeft;
  Callback<void()> _callbackFinishAnimation;
};

}  // namespace KT::BuildMap::BuildmapAnimation
