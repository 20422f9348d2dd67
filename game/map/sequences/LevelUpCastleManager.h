#pragma once

#include "game/map/sequences/AnimationManager.h"

namespace KT::Common::UI::Popups::Presenters {
class PopupUpgradeCastleViewPresenter;
}

namespace KT::BuildMap::BuildmapAnimation::Animation {

class AnimationUpdateLabel;

/// Celebrates each new level of the player: the castle's popup opens empty, and gets its number, its castle,
/// its health and its button one after the other. The player closes it.
class LevelUpCastleManager final : public SequenceBuilder {
 public:
  void Init(BuildmapAnimationController& controller) override;
  /// It waits for any other sequence to end. During its own, it only locks the back key again.
  void LevelUpCastle();

 private:
  Routine StartWhenFree();
  AnimationSteps BuildSteps();
  void OpenPopup();
  void LaunchFireworks();
  Routine ShowElements();
  float GetTimeOfElements() const;
  void PrepareHealthCount(AnimationUpdateLabel& count);
  void ShowButton();

  float _timeFireworks = 2;
  float _timeBeforeAppearLevel = 1;
  float _timeAppearingLevel = 1;
  float _timeScaling = 1;
  float _delayBetweenMovement = 1;
  float _timeMovementLevelGroup = 1;
  float _delayAppearingCastle = 1;
  float _timeAppearingCastle = 1;
  float _timeAppearingAlphaCastleHealth = 1;
  float _timeIncreasingHealth = 1;
  float _timeAppearingButton = 1;
  std::string _particlesFireworks;
  std::string _particleChangeLevel;
  std::string _particleCastle;

  bool _isWaiting = false;
  bool _isBuildmapLocked = false;
  Ref<KT::Common::UI::Popups::Presenters::PopupUpgradeCastleViewPresenter> _view;

  BOOST_DESCRIBE_CLASS(LevelUpCastleManager, (), (), (),
                       (_timeFireworks, _timeBeforeAppearLevel, _timeAppearingLevel, _timeScaling,
                        _delayBetweenMovement, _timeMovementLevelGroup, _delayAppearingCastle,
                        _timeAppearingCastle, _timeAppearingAlphaCastleHealth, _timeIncreasingHealth,
                        _timeAppearingButton, _particlesFireworks, _particleChangeLevel, _particleCastle))
};

}  // namespace KT::BuildMap::BuildmapAnimation::Animation

namespace KT {
using BuildMap::BuildmapAnimation::Animation::LevelUpCastleManager;
}
