#pragma once

#include "engine/ui/TweenPlayer.h"
#include "game/ui/buttons/ButtonViewPresenter.h"
#include "game/ui/presenters/SmallPresenters.h"

namespace KT::BuildMap::UI::Common::Presenters {

/// A button with a caption that its owner keeps ticking, and with tweens that call for a press. No template
/// uses it.
class CountDownButtonViewPresenter : public ButtonViewPresenter {
 public:
  UpdatableLabelViewPresenter* GetCountDownLabel() const { return _countDownLabel.Get(); }
  /// Runs the tweens, or puts them back to their beginning. They are off at first.
  void ToggleAvailability(bool toggle);

  /// The callback follows the caption's show.
  void Show(Callback<void()> endAnimationCallback = {}) override;
  void Hide(Callback<void()> endAnimationCallback = {}) override;

 private:
  void AwakeEngineMsg() override;

  Ref<UpdatableLabelViewPresenter> _countDownLabel;
  std::vector<Ref<Engine::TweenPlayer>> _tweensArray;

  BOOST_DESCRIBE_CLASS(CountDownButtonViewPresenter, (ButtonViewPresenter), (), (),
                       (_countDownLabel, _tweensArray))
};

}  // namespace KT::BuildMap::UI::Common::Presenters

namespace KT {
using BuildMap::UI::Common::Presenters::CountDownButtonViewPresenter;
}
