#include "engine/tween/Tween.h"
#include "game/ui/helpers/FrameTime.h"
#include "game/ui/motion/Curves.h"
#include "game/ui/motion/Flights.h"
#include "game/ui/motion/Movement.h"

namespace KT {
namespace {

using namespace HelperEaseCurves;

ENGINE_REGISTER([] {
  Engine::Register<KTCurveAnimation>("KT.Buildmap.Animation.GenericAnimations.KTCurveAnimation");
  Engine::Register<TrailAnimationPresenter>("KT.BuildMap.UI.Presenters.TrailAnimationPresenter");
  Engine::Register<SinusoidalMovement>("KT.SinusoidalMovement");
});

}  // namespace

Vector3 HelperEaseCurves::GetLerpEaseInOutElastic(const Vector3& startPosition, const Vector3& endPosition,
                                                  float time, float maxTime) {
  const Vector3 small = Vector3::Up() * 0.15f;
  const Vector3 large = Vector3::Up() * 0.45f;
  const float t = GetLerpLinear(time, maxTime);
  if (t <= 0.2f) return startPosition;
  if (t >= 0.8f) return endPosition;
  if (t <= 0.3f) return LerpClamped(startPosition, startPosition + small, GetLerpEaseOut(t - 0.2f, 0.1f));
  if (t <= 0.4f)
    return LerpClamped(startPosition + small, startPosition - large, GetLerpEaseInOut(t - 0.3f, 0.1f));
  if (t <= 0.6f)
    return LerpClamped(startPosition - large, endPosition + large, GetLerpLinear(t - 0.4f, 0.2f));
  if (t <= 0.7f)
    return LerpClamped(endPosition + large, endPosition - small, GetLerpEaseInOut(t - 0.6f, 0.1f));
  return LerpClamped(endPosition - small, endPosition, GetLerpEaseOut(t - 0.7f, 0.1f));
}

// ---- the movements of sequences ----

namespace BuildMap::BuildmapAnimation::Animation {
namespace {

void PlaceOnArc(SceneObject& target, const Movement& way, const Vector3& bulge, float time) {
  const float share = GetLerpEaseIn(time, way.TimeTransition);
  target.GetTransform().SetPosition(GetPointOnArc(way.StartPoint, way.EndPoint, bulge, share));
}

}  // namespace

void LinealMovement::UpdateMovement(SceneObject& target, float currentTime) {
  PlaceOnArc(target, *this, {}, currentTime);
}

void LinealMovementEaseOut::UpdateMovement(SceneObject& target, float currentTime) {
  // Beyond its end the curve would turn back.
  const float share = GetLerpEaseInOut(std::min(currentTime, TimeTransition), TimeTransition);
  target.GetTransform().SetPosition(LerpClamped(StartPoint, EndPoint, share));
}

void ParabolicMovement::UpdateMovement(SceneObject& target, float currentTime) {
  PlaceOnArc(target, *this, Vector3::Up() * Height, currentTime);
}

void ParabolicMovementUI::UpdateMovement(SceneObject& target, float currentTime) {
  ParabolicMovement::UpdateMovement(target, currentTime);
  const float rise = std::sin(GetLerpEaseIn(currentTime, TimeTransition) * kPi);
  target.GetTransform().SetLocalScale(LerpClamped(ScaleMin, ScaleMax, rise));
}

void ParabolicMovementLateralUI::UpdateMovement(SceneObject& target, float currentTime) {
  PlaceOnArc(target, *this, Vector3::Right() * -Distance, currentTime);
}

void PathMovement::UpdateMovement(SceneObject& target, float currentTime) {
  const Vector3 from = _pathId == 0 ? StartPoint : Path[_pathId - 1]->GetTransform().GetPosition();
  const Vector3 to = _pathId < Path.size() ? Path[_pathId]->GetTransform().GetPosition() : EndPoint;
  target.GetTransform().SetPosition(LerpClamped(from, to, GetLerpLinear(currentTime, TimeTransition)));
}

}  // namespace BuildMap::BuildmapAnimation::Animation

// ---- components ----

void KTCurveAnimation::InitInfo(const Vector3& startPoint, const Vector3& endPoint, float maxTime,
                                float height, Callback<void(SceneObject*)> callback) {
  _deltaTime = 0;
  _startPoint = startPoint;
  _endPoint = endPoint;
  _maxTime = maxTime;
  _height = height;
  _callback = std::move(callback);
  _started = true;
}

void KTCurveAnimation::OnFrame() {
  if (!_started) return;
  _deltaTime += GetFrameTime();
  GetTransform().SetPosition(
      GetPointOnArc(_startPoint, _endPoint, Vector3::Up() * _height, GetLerpEaseIn(_deltaTime, _maxTime)));
  if (_deltaTime <= _maxTime) return;
  _started = false;
  std::exchange(_callback, {})(GetObject());
}

void TrailAnimationPresenter::Init(float rightCurve, float timeTransition, const Vector3& startPoint,
                                   const Vector3& endPoint, bool removeWhenFinished,
                                   Callback<void()> callback) {
  _rightCurve = rightCurve;
  _timeTransition = timeTransition;
  _startPoint = startPoint;
  _endPoint = endPoint;
  _removeWhenFinished = removeWhenFinished;
  _callback = std::move(callback);
  _doAnimation = true;
}

void TrailAnimationPresenter::OnFrame() {
  if (!_doAnimation) return;
  if (_currentTime <= _timeTransition) {
    GetTransform().SetPosition(GetPointOnArc(_startPoint, _endPoint, Vector3::Up() * _rightCurve,
                                             GetLerpEaseIn(_currentTime, _timeTransition)));
    _currentTime += GetFrameTime();
    return;
  }
  _doAnimation = false;
  GetTransform().SetPosition(_endPoint);
  std::exchange(_callback, {})();
  if (!std::exchange(_removeWhenFinished, false) || IsGone()) return;
  GetTransform().SetLocalScale(Vector3::One());
  Engine::Destroy(this);
}

void SinusoidalMovement::InitParameters(bool startReverse) {
  _startMovement = GetTransform().GetPosition();
  _endMovement = _startMovement + Vector3::Right() * (Distance / 2);
  _isReverse = startReverse;
}

void SinusoidalMovement::OnFrame() {
  _deltaTime += GetFrameTime();
  const float share = GetLerpLinear(_deltaTime, TimeCurveMovement);
  GetTransform().SetPosition(LerpClamped(_startMovement, _endMovement, _isReverse ? 1 - share : share) +
                             Vector3::Up() * (std::sin(share * 2 * kPi) * Height));
  if (_deltaTime < TimeCurveMovement) return;
  _deltaTime = 0;
  _isReverse = !_isReverse;
}

void Utils::MoveFromToElementInTime::SetInitialPosition() const {
  if (!ObjectToMove || !OriginTrans) return;
  ObjectToMove->GetTransform().SetPosition(OriginTrans->GetTransform().GetPosition());
  if (AnimScale) ObjectToMove->GetTransform().SetLocalScale(OriginTrans->GetTransform().GetLocalScale());
}

void Utils::MoveFromToElementInTime::StartMoving() const {
  SetInitialPosition();
  if (!ObjectToMove || !FinishTrans) return;
  const Engine::TweenTiming timing{.Seconds = TimeToMove, .Ease = Easing};
  Tween::StopAll(*ObjectToMove);
  Tween::Move(*ObjectToMove, FinishTrans->GetTransform().GetPosition(), timing);
  if (AnimScale) Tween::Scale(*ObjectToMove, FinishTrans->GetTransform().GetLocalScale(), timing);
}

}  // namespace KT
