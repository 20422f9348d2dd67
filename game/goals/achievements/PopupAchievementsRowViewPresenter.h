#pragma once

#include "game/player/progress/AchievementStateModel.h"
#include "game/ui/bars/ProgressBar.h"
#include "game/ui/buttons/ButtonViewPresenter.h"
#include "game/ui/presenters/SmallPresenters.h"

namespace KT::Common::UI::Popups::Presenters {

struct ButtonClaimEventArgs {
  int AchievementId = 0;
  std::string AchievementName;
  /// Counted from 1.
  int AchievementTier = 0;
};

/// One achievement in their list. A claim hides the row; its controller then gives it the next tier and shows
/// it again.
class PopupAchievementsRowViewPresenter final : public BaseViewPresenter {
 public:
  using EClaimState = Model::User::Achievements::EClaimState;

  struct Data {
    int AchievementId = 0;
    std::string AchievementName;
    int Stars = 0;
    std::string Title;
    std::string Description;
    std::int64_t Value = 0;
    std::int64_t ValueMax = 0;
    EClaimState Claim = EClaimState::OnProgress;
    int Gems = 0;
  };

  /// With the button, from which the gems fly. Once for each `SetData`.
  Event<ButtonViewPresenter&, const ButtonClaimEventArgs&> OnHandleButtonClaimClicked;

  /// Shown by the next `SetView`.
  void SetData(Data data);
  void SetView();
  /// `SetView` and a show, when the hide after a claim is over.
  void DelayedShow() { Run(DoDelayedShow()); }
  void Hide(Callback<void()> endAnimationCallback = {}) override;

 private:
  Routine DoDelayedShow();
  void HandleButtomClaimClicked();

  Ref<Label> _titleLabel;
  Ref<Label> _descriptionLabel;
  Ref<Label> _completedLabel;
  Ref<Label> _gemsLabel;
  Ref<Label> _gemsRewardLabel;
  Ref<Widget> _rewardWidget;
  Ref<ButtonViewPresenter> _buttonClaim;
  Ref<BuildMap::UI::Common::Presenters::ThreeStarsViewPresenter> _threeStarsView;
  Ref<ProgressBar> _achievementBar;
  Data _data;

  BOOST_DESCRIBE_CLASS(PopupAchievementsRowViewPresenter, (BaseViewPresenter), (), (),
                       (_titleLabel, _descriptionLabel, _completedLabel, _gemsLabel, _gemsRewardLabel,
                        _rewardWidget, _buttonClaim, _threeStarsView, _achievementBar))
};

}  // namespace KT::Common::UI::Popups::Presenters

namespace KT {
using Common::UI::Popups::Presenters::PopupAchievementsRowViewPresenter;
}
