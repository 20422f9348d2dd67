#pragma once

#include "engine/scene/Routines.h"
#include "engine/ui/controls/ProgressBar.h"
#include "engine/ui/text/Label.h"
#include "engine/ui/widgets/Picture.h"
#include "game/creatures/AnimationPlayer.h"
#include "game/ui/views/BaseViewPresenter.h"

namespace KT::BuildMap::UI::Alliance::Presenters {

/// The chest that the alliance is filling. What has come in since the player last looked fills its bar before
/// their eyes, level by level.
class AllianceChestBarPresenter final : public Component {
 public:
  void OnWake() override;
  /// Begins anew, with the chest as it is now.
  void Init();
  void UpdateTimeLeft();
  /// Shows the chest as full, or as being filled, by what the player has seen of it.
  void CheckChestCompletionVisibility();

 private:
  void ShowChestProgressBar();
  void SetChestLevel();
  void SetExpiresInLabel();
  Routine UpdateChestBarValues();
  /// "+12", once for each beginning.
  void ShowParticleLabel(int number);
  void ShowChestBarInfo(int contributed, int maxValue);
  void CelebrateLevel();
  /// Or else it is full.
  void EnableChest(bool isEnabled);
  /// Explains the level.
  void OnPressChestUnlockProcess();

  Ref<Picture> _chestTexture;
  /// Where a new level is celebrated; its scale is that of the effect.
  Ref<SceneObject> _burst;
  Ref<SceneObject> _progressFlags, _maximumFlags;
  Ref<Label> _levelLabel, _timeLabel, _endsInLabel;
  Ref<Engine::ProgressBar> _chestProgressBar;
  Ref<Label> _contributedLabel;
  /// What the levels before took, so that one can tell why the bar counts fewer flags than were won today.
  Ref<Label> _flagsSpentLabel;
  Ref<SceneObject> _infoButton;
  Ref<AnimationPlayer> _chestAnimation;
  /// Inactive; copies of it show what has come in.
  Ref<Label> _incrementLabel;
  Ref<SceneObject> _lock;

  int _currentchestLevel = 0;
  bool _hasShownIncrement = false;
  std::shared_ptr<RunningRoutine> _filling;

  BOOST_DESCRIBE_CLASS(AllianceChestBarPresenter, (), (CheckChestCompletionVisibility), (),
                       (_chestTexture, _burst, _progressFlags, _maximumFlags, _levelLabel, _timeLabel,
                        _endsInLabel, _chestProgressBar, _contributedLabel, _flagsSpentLabel, _infoButton,
                        _chestAnimation, _incrementLabel, _lock, OnPressChestUnlockProcess))
};

}  // namespace KT::BuildMap::UI::Alliance::Presenters

namespace KT {
using BuildMap::UI::Alliance::Presenters::AllianceChestBarPresenter;
}
