#pragma once

#include "engine/ui/TweenPlayer.h"
#include "engine/ui/widgets/Sprite.h"
#include "game/ui/buttons/ButtonViewPresenter.h"
#include "game/ui/presenters/SmallPresenters.h"

namespace KT::BuildMap::UI::HUD::Presenters {

/// A chest with a countdown. While it is ready it glows, and shakes every few seconds. No template uses it:
/// the map's chests have a `BattleChestButtonViewPresenter`.
class ChestButtonViewPresenter : public ButtonViewPresenter {
 public:
  bool IsReadyToCollect() const { return _isReadyToCollect; }
  /// Whether the shaking has begun or ended by this.
  bool SetReadyToCollect(bool doSet, bool forceUpdate = false);

  UpdatableLabelViewPresenter* GetCountDownLabel() const { return _countDownLabel.Get(); }
  Picture* GetButtonSprite() const { return _buttonSprite.Get(); }
  void StartCountDown(float updateTickTime, UpdatableLabelViewPresenter::Tick tickCallback);
  void StopCountDown();

  void Show(Callback<void()> endAnimationCallback = {}) override;
  void Hide(Callback<void()> endAnimationCallback = {}) override;
  void HideWithoutTransition() override;
  /// Bounces in, and raises `ChestButtonAnimationFinishedEvent` when it can be pressed.
  void ShowWithAnimation() { Run(PopIn()); }
  /// The shaking ends when its object is switched off.
  void OnEnable() override;

 protected:
  void AwakeEngineMsg() override;

 private:
  Routine Shake();
  Routine PopIn();

  OptionalRef<SceneObject> _activeGlowSprite;
  OptionalRef<Sprite> _countdownLabelSprite;
  OptionalRef<Sprite> _countdownLabelSpikeSprite;
  /// The chest's picture; the tween on it is the shake.
  OptionalRef<Picture> _buttonSprite;
  OptionalRef<UpdatableLabelViewPresenter> _countDownLabel;
  /// These run while it is ready.
  std::vector<Ref<Engine::TweenPlayer>> _tweensArray;
  Color _enabledColor;
  Color _disabledColor;
  bool _isReadyToCollect = false;
  bool _isShaking = false;

  BOOST_DESCRIBE_CLASS(ChestButtonViewPresenter, (ButtonViewPresenter), (), (),
                       (_activeGlowSprite, _countdownLabelSprite, _countdownLabelSpikeSprite, _buttonSprite,
                        _countDownLabel, _tweensArray, _enabledColor, _disabledColor, _isReadyToCollect))
};

}  // namespace KT::BuildMap::UI::HUD::Presenters

namespace KT {
using BuildMap::UI::HUD::Presenters::ChestButtonViewPresenter;
}
