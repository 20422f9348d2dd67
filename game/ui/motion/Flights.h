#pragma once

#include "engine/scene/SceneObject.h"
#include "engine/tween/Curve.h"
#include "game/utils/EngineNames.h"

// Small movers, each of which carries one object through the world in scaled time.
namespace KT {

/// Flies its object along an arc.
class KTCurveAnimation final : public Component {
 public:
  /// The callback is given the object, in the first frame after `maxTime`.
  void InitInfo(const Vector3& startPoint, const Vector3& endPoint, float maxTime, float height,
                Callback<void(SceneObject*)> callback);
  void OnFrame() override;

 private:
  Vector3 _startPoint;
  Vector3 _endPoint;
  float _deltaTime = 0;
  float _maxTime = 0;
  float _height = 0;
  bool _started = false;
  Callback<void(SceneObject*)> _callback;
};

/// One flight along an arc, which begins and ends exactly at its points.
class TrailAnimationPresenter final : public Component {
 public:
  /// `rightCurve` is the arc's height. `removeWhenFinished` removes the component, and leaves the object at
  /// scale 1.
  void Init(float rightCurve, float timeTransition, const Vector3& startPoint, const Vector3& endPoint,
            bool removeWhenFinished, Callback<void()> callback);
  void OnFrame() override;

 private:
  float _rightCurve = 0;
  float _timeTransition = 0;
  Vector3 _startPoint;
  Vector3 _endPoint;
  Callback<void()> _callback;
  float _currentTime = 0;
  bool _doAnimation = false;
  bool _removeWhenFinished = false;
};

/// Sweeps to the right and back, with one wave up and down on each way.
class SinusoidalMovement final : public Component {
 public:
  void InitParameters(bool startReverse);
  void OnFrame() override;

  float TimeCurveMovement = 1;
  float Height = 0;
  /// Twice the length of a sweep.
  float Distance = 0;

 private:
  bool _isReverse = true;
  float _deltaTime = 0;
  Vector3 _startMovement;
  Vector3 _endMovement;

  BOOST_DESCRIBE_CLASS(SinusoidalMovement, (), (TimeCurveMovement, Height, Distance), (), ())
};

namespace Utils {

/// A field of a presenter: moves an element from one marker to another.
struct MoveFromToElementInTime {
  void SetInitialPosition() const;
  void StartMoving() const;

  float TimeToMove = 0.8f;
  Ref<SceneObject> ObjectToMove;
  Ref<SceneObject> OriginTrans;
  Ref<SceneObject> FinishTrans;
  Engine::Easing Easing;
  /// The element takes the markers' scales as well.
  bool AnimScale = false;
};
BOOST_DESCRIBE_STRUCT(MoveFromToElementInTime, (),
                      (TimeToMove, ObjectToMove, OriginTrans, FinishTrans, Easing, AnimScale))

}  // namespace Utils
}  // namespace KT
