#pragma once

#include "game/ui/views/BackAction.h"
#include "game/ui/views/BaseViewPresenter.h"

namespace KT::BuildMap::UI::ZIZ {

/// The speed and pause buttons of a replay, whose back key pauses, too. Its first speed is applied in every
/// battle, when it wakes.
class ZIZReplayController final : public BaseViewPresenter {
 public:
  Event<> PauseButtonClicked;

  /// From now on the back key is heard, until the scene goes.
  void Show(Callback<void()> endAnimationCallback = {}) override;
  /// After the fastest comes the first again.
  void IncreaseSpeedBattle();
  void PauseBattle();
  void RestoreSpeedAfterPause() { SetupSpeed(); }

 private:
  void AwakeEngineMsg() override { SetupSpeed(); }
  void OnDestroyEngineMsg() override;
  void OnBackKey();
  void SetupSpeed();

  std::vector<int> _speedIncrements;
  Ref<Label> _labelSpeed;
  std::size_t _currentSpeedIndex = 0;
  BackAction _backKey;

  BOOST_DESCRIBE_CLASS(ZIZReplayController, (BaseViewPresenter), (IncreaseSpeedBattle, PauseBattle), (),
                       (_speedIncrements, _labelSpeed))
};

}  // namespace KT::BuildMap::UI::ZIZ
