#pragma once

#include "game/battle/screen/Forward.h"
#include "game/ui/views/BaseViewPresenter.h"

namespace KT::BuildMap::UI::ZIZ {

/// One side's castle in the HUD: name, level, life and shield, and the banners that it has lost.
///
/// The life has three stages, and each costs a banner. They are kept here in the order in which they are
/// lost, which is the reverse of the simulation's: its first stage is the last to go.
class ZIZTeamHUDPresenter final : public BaseViewPresenter {
 public:
  static constexpr int kBannerTotalNumber = 3;

  void SetInitValues(ETeamType teamType, const std::string& teamName, int castleLevel,
                     const TeamController& team);

  /// `lifePercent` is a share of the whole. A castle that still stands shows at least 1, unless `clampZero`.
  void UpdateHealth(float life, float lifePercent, float firstHealth, float secondHealth, bool clampZero);
  void UpdateShieldHealth(float life, float lifePercent);

  /// This castle has lost a banner.
  void NotifyBannerEarnt();
  /// Runs whenever the lost banners have all been shown; at once, if they have.
  void SetAnimationFinishedCallback(Callback<void()> callback);
  /// Pops a banner in, in its own colours, and gives the seconds that this takes.
  static float AnimateDragonPoint(AnimationPlayer& earnedBanner);

  /// Shows the life of each stage for a moment.
  void OnHealthClicked();

 private:
  struct Stage {
    Ref<ProgressBarExtended> Bar;
    /// Stands where the stage ends, and carries its bar.
    Ref<SceneObject> Flag;
    /// The big banner is the one at stake.
    Ref<SceneObject> SmallBanner;
    Ref<SceneObject> BigBanner;
    BOOST_DESCRIBE_CLASS(Stage, (), (Bar, Flag, SmallBanner, BigBanner), (), ())
  };

  void AwakeEngineMsg() override;
  Stage& GetStage(int index) { return Engine::At(_stages, index); }
  void SetBannerNumber(int number);
  Routine CountBanner(int number);
  Routine BurstBanners();
  Routine ShowStageLives();
  void FadeStageLives(float alpha);

  std::vector<Stage> _stages;
  Ref<Label> _teamName;
  Ref<Label> _castleLevel;
  Ref<Label> _bannerNumber;
  Ref<Label> _currentHealth;
  Ref<SceneObject> _shieldGrp;
  Ref<ProgressBarExtended> _shieldProgressBar;
  float _barHorizontalSize = 306;
  float _delayBeforeAnimation = 2;

  /// Where each stage begins and the last one ends, as shares of the whole life.
  std::array<float, kBannerTotalNumber + 1> _borders{};
  /// The stage under attack.
  int _bannersWin = 0;
  // Banners: lost, burst, and shown to the end.
  int _currentDragonPoints = 0;
  int _burstDragonPoints = 0;
  int _seenDragonPoints = 0;
  Callback<void()> _animationFinishedCallback;

  BOOST_DESCRIBE_CLASS(ZIZTeamHUDPresenter, (BaseViewPresenter), (OnHealthClicked), (),
                       (_stages, _teamName, _castleLevel, _bannerNumber, _currentHealth, _shieldGrp,
                        _shieldProgressBar, _barHorizontalSize, _delayBeforeAnimation))
};

}  // namespace KT::BuildMap::UI::ZIZ
