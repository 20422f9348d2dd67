#pragma once

#include "engine/ui/TweenPlayer.h"
#include "game/utils/EngineNames.h"

namespace KT {

/// The hand that shows how a card is played: it fades in, turns, picks the card and drags it onto the board,
/// over and over until it is stopped.
class DeployCardCoreographer final : public Component {
 public:
  /// The parts of a round, in their order. With the first one the hand rests.
  enum class DeployCardCoreographerState : int {
    NONE,
    HAND_FADE_IN,
    HAND_ROTATE,
    HAND_PICK_CARD,
    HAND_MOVE_CARD
  };

  void StartAnimation(bool left);
  /// Begins that part at once; those after it follow by themselves.
  void UpdateState(DeployCardCoreographerState state);
  /// Every tween goes back to its beginning.
  void StopEverything();

  void OnWake() override;

 private:
  using State = DeployCardCoreographerState;

  void InitValues();
  void ChangeToHandRotate() { UpdateState(State::HAND_ROTATE); }
  void ChangeToPickCard() { UpdateState(State::HAND_PICK_CARD); }
  void EndAnimation() { Run(WaitAndGoOn(State::HAND_FADE_IN)); }
  Routine WaitAndGoOn(State next);

  // Of the hand with the card, of the hand, and of the card.
  Ref<Engine::TweenAlpha> _generalAlphaTween;
  Ref<Engine::TweenPosition> _generalPosTween;
  Ref<Engine::TweenAlpha> _handAlphaTween;
  Ref<Engine::TweenPosition> _handPosTween;
  Ref<Engine::TweenScale> _handScaleTween;
  Ref<Engine::TweenRotation> _handRotationTween;
  Ref<Engine::TweenAlpha> _cardAlphaTween;

  // Seconds.
  float _timeHandFadeIn = 1;
  float _timeScaleHand = 1;
  float _timeHandRotation = 1;
  float _timeHandPos = 1;
  /// Before the drag, and before each repeat.
  float _timeCardWaiting = 1;
  float _timeMoveCard = 1;
  float _timeCardFadeOut = 1;

  Vector3 _iniRot{0, 0, 93};
  Vector3 _endRot{0, 0, 138};
  Vector3 _iniHandPos{40, -143, 0};
  Vector3 _endHandPos{-9, -180, 0};
  Vector3 _iniPos;
  Vector3 _endPosLeft{-195, 289, 0};
  Vector3 _endPosRight{330, 250, 0};

  bool _movingLeft = false;

  BOOST_DESCRIBE_CLASS(DeployCardCoreographer, (), (), (),
                       (_generalAlphaTween, _generalPosTween, _handAlphaTween, _handPosTween, _handScaleTween,
                        _handRotationTween, _cardAlphaTween, _timeHandFadeIn, _timeScaleHand,
                        _timeHandRotation, _timeHandPos, _timeCardWaiting, _timeMoveCard, _timeCardFadeOut,
                        _iniRot, _endRot, _iniHandPos, _endHandPos, _iniPos, _endPosLeft, _endPosRight))
};

}  // namespace KT
