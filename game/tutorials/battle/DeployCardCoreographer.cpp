#include "game/tutorials/battle/DeployCardCoreographer.h"

#include "engine/ui/UIRoot.h"

namespace KT {
namespace {

ENGINE_REGISTER([] { Engine::Register<DeployCardCoreographer>("KT.DeployCardCoreographer"); });

template <class T>
void Configure(Engine::TweenPlayerOf<T>& tween, const T& from, const T& to, float seconds) {
  tween.SetFrom(from);
  tween.SetTo(to);
  tween.SetDuration(seconds);
}

}  // namespace

void DeployCardCoreographer::OnWake() {
  _handScaleTween->Finished.Add({this, &DeployCardCoreographer::ChangeToHandRotate});
  _handRotationTween->Finished.Add({this, &DeployCardCoreographer::ChangeToPickCard});
  _generalPosTween->Finished.Add({this, &DeployCardCoreographer::EndAnimation});
}

void DeployCardCoreographer::StartAnimation(bool left) {
  _movingLeft = left;
  UpdateState(State::HAND_FADE_IN);
}

void DeployCardCoreographer::StopEverything() {
  StopRoutines();
  for (Engine::TweenPlayer* tween : std::initializer_list<Engine::TweenPlayer*>{
           _generalAlphaTween.Get(), _generalPosTween.Get(), _handAlphaTween.Get(), _handPosTween.Get(),
           _handScaleTween.Get(), _handRotationTween.Get(), _cardAlphaTween.Get()}) {
    tween->SetIsEnabled(false);
    tween->ResetToBeginning();
  }
}

void DeployCardCoreographer::InitValues() {
  // The cards keep to the lower edge of the screen, and the board to its middle.
  const Vector3 higher{0, (Engine::UIRoot::GetScreenSize().Y - 720) / 2, 0};
  Configure(*_generalAlphaTween, 1.f, 0.f, _timeCardFadeOut);
  Configure(*_generalPosTween, _iniPos, (_movingLeft ? _endPosLeft : _endPosRight) + higher, _timeMoveCard);
  Configure(*_handAlphaTween, 0.f, 1.f, _timeHandFadeIn);
  Configure(*_handPosTween, _iniHandPos, _endHandPos, _timeHandPos);
  Configure(*_handRotationTween, _iniRot, _endRot, _timeHandRotation);
  Configure(*_handScaleTween, Vector3(), Vector3::One(), _timeScaleHand);
  StopEverything();
}

void DeployCardCoreographer::UpdateState(State state) {
  switch (state) {
    case State::NONE:
      return StopEverything();
    case State::HAND_FADE_IN:
      InitValues();
      _handAlphaTween->PlayForward();
      return _handScaleTween->PlayForward();
    case State::HAND_ROTATE:
      _handRotationTween->PlayForward();
      return _handPosTween->PlayForward();
    case State::HAND_PICK_CARD:
      _cardAlphaTween->PlayForward();
      Run(WaitAndGoOn(State::HAND_MOVE_CARD));
      return;
    case State::HAND_MOVE_CARD:
      _generalPosTween->PlayForward();
      return _generalAlphaTween->PlayForward();
  }
}

Routine DeployCardCoreographer::WaitAndGoOn(State next) {
  co_yield Seconds{_timeCardWaiting};
  UpdateState(next);
}

}  // namespace KT
