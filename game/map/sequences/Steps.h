#pragma once

#include "game/map/sequences/AnimationStep.h"
#include "game/ui/motion/Movement.h"

/// The kinds of steps from which the map's sequences are built.
namespace KT::BuildMap::BuildmapAnimation::Animation {

class AnimationWaiting final : public AnimationStep {
 public:
  float TimeWaiting = 0;

 private:
  void OnUpdate(float deltaTime) override;

  float _deltaTime = 0;
};

/// Asks in every frame whether it may end.
class AnimationWaitFinishEvent final : public AnimationStep {
 public:
  Callback<bool()> OnHaveFinishEvent;

 private:
  void OnUpdate(float deltaTime) override;
};

/// Its work is its `CallbackPrepare`.
class AnimationSingleAction final : public AnimationStep {
 public:
  void StartAnimation() override;
};

/// Counts from one number to another in a label.
class AnimationUpdateLabel final : public AnimationStep {
 public:
  Ref<Label> TextLabel;
  /// Otherwise it has one decimal at most, and no leading zero.
  bool IsInteger = true;
  float StartValue = 0;
  float EndValue = 0;
  float MaxTime = 0;
  /// With "{0}" for the number, and "{1}" for `MaxValue`.
  std::string TextValue = "{0}";
  float MaxValue = -1;

 private:
  void OnUpdate(float deltaTime) override;

  float _deltaTime = 0;
};

/// Takes the map's camera to a place, or keeps it on an object until it is left.
class AnimationFocusCamera final : public AnimationStep {
 public:
  enum class TypeFocus : int { NONE, ZOOM, FOLLOW_TARGET };

  TypeFocus FocusType = TypeFocus::NONE;
  Vector3 Offset;

  // `ZOOM` goes to the building of that name, or else to the position. It moves the sequence on by itself.
  std::string BuildingName;
  Vector3 PositionTarget;
  /// A field of view.
  float CameraZoom = 0;
  float TimeTransition = 0;

  Ref<SceneObject> Target;
  /// The share of the way that the camera follows in each frame.
  float LerpFollow = 0;

  void StartAnimation() override;

 private:
  void OnUpdate(float deltaTime) override;
  void FinishMovement();
};

/// What the two kinds of moves share. One without a target or a movement ends in its first frame.
class MoveStep : public AnimationStep {
 public:
  Ref<SceneObject> Target;
  float TimeTransition = 0;

  /// Straight, and slow at first.
  void AddLinealMovement(const Vector3& start, const Vector3& end, float time) {
    Use<LinealMovement>(start, end, time);
  }

 protected:
  /// In place of the one before.
  template <class Kind>
  Kind& Use(const Vector3& start, const Vector3& end, float time) {
    auto movement = std::make_unique<Kind>();
    movement->StartPoint = start;
    movement->EndPoint = end;
    movement->TimeTransition = time;
    return static_cast<Kind&>(*(_movement = std::move(movement)));
  }
  bool CanMove() const { return _movement && Target; }
  bool IsOver() const { return !CanMove() || _deltaTime >= TimeTransition; }

  std::unique_ptr<Movement> _movement;
  float _deltaTime = 0;
};

/// Moves an object through the world.
class AnimationMove final : public MoveStep {
 public:
  // The map's camera may follow it.
  bool IsCameraFollow = false;
  float LerpFollow = 0;
  Vector3 Offset;
  /// At the end, and in every later frame for as long as nothing ends the step.
  Callback<void()> CallbackFinishMovement;

  void AddParabolicMovement(const Vector3& start, const Vector3& end, float time, float height);
  /// Each segment takes the same time.
  void AddCustomPathMovement(const Vector3& start, const Vector3& end, float time,
                             std::vector<Ref<SceneObject>> path);
  void StartAnimation() override;

 private:
  void OnUpdate(float deltaTime) override;

  /// Within the present segment of a path.
  float _deltaTimeMovement = 0;
  std::size_t _waypointsLeft = 0;
  std::shared_ptr<AnimationFocusCamera> _follow;
};

/// Moves an object through the interface's world.
class AnimationMoveUI final : public MoveStep {
 public:
  /// In the middle of its flight it is `scaleMax` times as large.
  void AddParabolicMovement(const Vector3& start, const Vector3& end, float time, float height,
                            float scaleMax, const Vector3& scale);
  void AddParabolicLateralMovement(const Vector3& start, const Vector3& end, float time, float distance);
  void AddLinealMovementEaseOut(const Vector3& start, const Vector3& end, float time) {
    Use<LinealMovementEaseOut>(start, end, time);
  }

 private:
  void OnUpdate(float deltaTime) override;
};

/// Short ways to make the usual steps.
namespace Steps {

/// One that moves the sequence on when its work is done.
template <class Step>
std::shared_ptr<Step> Awaited() {
  auto step = Make<Step>();
  step->NextEvent = AnimationStep::TypeNextEvent::FINISH_EVENT;
  return step;
}

std::shared_ptr<AnimationStep> Wait(float seconds);
std::shared_ptr<AnimationStep> Do(Callback<void()> action);
std::shared_ptr<AnimationStep> DoAndWait(Callback<void()> action, float seconds);
std::shared_ptr<AnimationStep> ZoomTo(const Vector3& position, const Vector3& offset, float zoom,
                                      float seconds);

}  // namespace Steps
}  // namespace KT::BuildMap::BuildmapAnimation::Animation
