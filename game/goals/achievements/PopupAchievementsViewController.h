#pragma once

#include <map>

#include "game/goals/achievements/PopupAchievementsRowViewPresenter.h"
#include "game/ui/popups/PopupViewController.h"
#include "game/ui/views/BackAction.h"

namespace KT::Common::UI::Popups::Controllers {

/// The player's achievements, first those that have gems to claim. A claim pays at once; its row leaves for a
/// moment and comes back, in the same place, with the next tier.
class PopupAchievementsViewController final : public PopupViewController {
 public:
  PopupAchievementsViewController();

  void ShowView() override;
  void HideView() override;

 private:
  using Row = PopupAchievementsRowViewPresenter;
  using AchievementStateModel = Model::User::Achievements::AchievementStateModel;

  void InitViewData() override;
  void CreateRows();
  static void SetRow(Row& row, const AchievementStateModel& achievement);
  void HandleButtonClaimClicked(ButtonViewPresenter& button, const Presenters::ButtonClaimEventArgs& claim);

  /// By the names of the achievements.
  std::map<std::string, Ref<Row>> _rows;
  BackAction _backAction;
};

}  // namespace KT::Common::UI::Popups::Controllers

namespace KT {
using Common::UI::Popups::Controllers::PopupAchievementsViewController;
}
