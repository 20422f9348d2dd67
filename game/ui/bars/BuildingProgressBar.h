#pragma once

#include "game/ui/bars/ProgressBar.h"

namespace KT::BuildMap::UI {

/// The countdown over a building that is being upgraded, by the server's clock. In its last seconds, when a
/// speed-up is free, the fill turns green and the label alternates with the word for that.
///
/// It is switched off until a countdown starts.
class BuildingProgressBar : public ProgressBar {
 public:
  /// `timeInit` is a timestamp. The callback runs once, at the end.
  void StartCountDown(std::int64_t timeInit, int seconds, Callback<void()> endCountDownCallback,
                      int secondsToFreeSpeedUp);
  /// After a speed-up: the label changes at once, and the fill catches up.
  void SetNewTime(std::int64_t timeInit, int seconds);
  /// Without the callback.
  void StopCountDown() { GetObject()->SetIsActive(false); }
  /// Stands before the remaining time.
  void SetDescriptionText(std::string text) { _descriptionText = std::move(text); }
  void DeactivateAfterFinish(bool active) { _deactivateWhenFinish = active; }
  void UpdateValues();

  void OnWake() override;
  void OnFrame() override { UpdateValues(); }

 private:
  float GetElapsedShare() const;
  std::int64_t GetRemaining() const;
  void UpdateValueIncreaser();
  void UpdateRemainingTimeLabel();
  void UpdateCountdownTime();
  Routine Blink();

  std::optional<std::int64_t> _timeInit;
  int _seconds = 0;
  int _secondsToFreeSpeedUp = 0;
  Callback<void()> _endCountDownCallback;
  DelayedSweep _sweep;
  float _sweepFrom = 0;
  float _sweepTo = 0;
  float _remainingTimeToChangeFreeLabel = 0;
  bool _isFreeLabelVisible = false;
  std::string _descriptionText;
  bool _deactivateWhenFinish = true;
  std::string _usualFill;

  BOOST_DESCRIBE_CLASS(BuildingProgressBar, (ProgressBar), (), (), (_descriptionText, _deactivateWhenFinish))
};

}  // namespace KT::BuildMap::UI

namespace KT {
using BuildMap::UI::BuildingProgressBar;
}
