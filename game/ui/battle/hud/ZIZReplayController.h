#pragma once

#include "game/ui/common/views/BaseViewPresenter.h"

namespace KT::BuildMap::UI::ZIZ {

/// The speed and pause buttons of a replay. Its first speed is applied in every battle, when it wakes.
class ZIZReplayController final : public BaseViewPresenter {
 public:
  Event<> PauseButtonClicked;

  /// After the fastest comes the first again.
  void IncreaseSpeedBattle();
  void PauseBattle();
  void RestoreSpeedAfterPause() { SetupSpeed(); }

 private:
  void AwakeEngineMsg() override { SetupSpeed(); }
  void SetupSpeed();

  std::vector<int> _speedIncrements;
  Ref<Label> _labelSpeed;
  std::size_t _currentSpeedIndex = 0;

  BOOST_DESCRIBE_CLASS(ZIZReplayController, (BaseViewPresenter), (IncreaseSpeedBattle, PauseBattle), (),
                       (_speedIncrements, _labelSpeed))
};

}  // namespace KT::BuildMap::UI::ZIZ
