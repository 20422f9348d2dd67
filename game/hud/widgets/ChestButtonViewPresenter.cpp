#include "game/hud/widgets/ChestButtonViewPresenter.h"

#include "framework/core/math/RandomUtils.h"
#include "game/events/ChestEvents.h"
#include "game/events/Dispatch.h"
#include "game/ui/helpers/Extensions.h"

namespace KT::BuildMap::UI::HUD::Presenters {
namespace {

constexpr char kShake[] = "shake";

ENGINE_REGISTER([] {
  Engine::Register<ChestButtonViewPresenter>("KT.BuildMap.UI.HUD.Presenters.ChestButtonViewPresenter");
});

}  // namespace

void ChestButtonViewPresenter::AwakeEngineMsg() {
  ButtonViewPresenter::AwakeEngineMsg();
  SetReadyToCollect(_isReadyToCollect, true);
}

void ChestButtonViewPresenter::OnEnable() {
  StopRoutines(kShake);
  if (_isShaking) Run(Shake(), kShake);
}

bool ChestButtonViewPresenter::SetReadyToCollect(bool doSet, bool forceUpdate) {
  if (std::exchange(_isReadyToCollect, doSet) == doSet && !forceUpdate) return false;
  SetActiveIfThere(_activeGlowSprite, doSet);
  for (const auto& tween : _tweensArray) {
    tween->ResetToBeginning();
    tween->SetIsEnabled(doSet);
  }
  for (const auto& sprite : {_countdownLabelSprite, _countdownLabelSpikeSprite}) {
    if (sprite) sprite->SetColor(doSet ? _enabledColor : _disabledColor);
  }
  if (std::exchange(_isShaking, doSet) == doSet) return false;
  StopRoutines(kShake);
  if (doSet) Run(Shake(), kShake);
  return true;
}

Routine ChestButtonViewPresenter::Shake() {
  const Ref<Engine::TweenPlayer> shake = _buttonSprite ? _buttonSprite->Get<Engine::TweenPlayer>() : nullptr;
  while (shake) {
    shake->ResetToBeginning();
    shake->PlayForward();
    const Seconds rest{static_cast<float>(Quarrow::Utils::RandomUtils::Range(4, 7))};
    co_yield rest;
  }
}

void ChestButtonViewPresenter::StartCountDown(float updateTickTime,
                                              UpdatableLabelViewPresenter::Tick tickCallback) {
  if (_countDownLabel) _countDownLabel->StartUpdating(updateTickTime, std::move(tickCallback));
}

void ChestButtonViewPresenter::StopCountDown() {
  if (_countDownLabel) _countDownLabel->StopUpdating();
}

void ChestButtonViewPresenter::Show(Callback<void()> endAnimationCallback) {
  _isAnimated = true;
  ButtonViewPresenter::Show(std::move(endAnimationCallback));
  if (_countDownLabel) _countDownLabel->Show();
}

void ChestButtonViewPresenter::Hide(Callback<void()> endAnimationCallback) {
  if (_countDownLabel) _countDownLabel->Hide();
  ButtonViewPresenter::Hide(std::move(endAnimationCallback));
}

void ChestButtonViewPresenter::HideWithoutTransition() {
  if (_countDownLabel) _countDownLabel->HideWithoutTransition();
  ButtonViewPresenter::HideWithoutTransition();
}

Routine ChestButtonViewPresenter::PopIn() {
  const Seconds lead{0.2f}, bouncing{1};
  DisableButtons();
  GetTransform().SetLocalScale({});
  co_yield lead;
  Tween::Fade(*GetViewRoot(), 1.f, {0.5f});
  if (_countDownLabel) Tween::Fade(*_countDownLabel->GetViewRoot(), 1.f, {0.5f});
  Tween::Scale(*GetObject(), Engine::Between(Vector3(), Vector3::One()), {1, 0, Engine::Ease::OutBounce});
  co_yield bouncing;
  ActivateButtons();
  SetViewState(EViewState::Shown);
  Raise(Events::ChestButtonAnimationFinishedEvent());
}

}  // namespace KT::BuildMap::UI::HUD::Presenters
