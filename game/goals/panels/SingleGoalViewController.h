#pragma once

#include "game/goals/panels/SingleGoalViewPresenter.h"
#include "game/ui/views/BackAction.h"
#include "game/ui/views/BaseViewController.h"

namespace KT::Common::Goals {
class GoalModel;
}

namespace KT::BuildMap::UI::Goals {

using KT::Common::Goals::GoalModel;

/// Shows one goal in the mentor's bubble. What its button does is for the listeners, who also close it.
class SingleGoalViewController final : public BaseViewController {
 public:
  Event<GoalModel&> ClaimButtonClicked;
  Event<GoalModel&> DoGoalButtonClicked;
  Event<GoalModel&> BoostGoalButtonClicked;
  /// A tap on anything but the button, or the back key.
  Event<> ViewBackgroundClicked;

  /// For the next showing.
  void Configure(std::shared_ptr<GoalModel> goal, SingleGoalViewConfiguration config);
  void ShowView() override;
  void HideView() override;
  /// A change of scene may have taken the view away.
  bool IsShown() const override { return static_cast<bool>(_viewPresenter); }
  bool IsBlocking3dView() const override { return true; }

 private:
  void InitViewData() override;
  void CleanViewData() override {}
  void OnViewShown() override;
  void OnViewHidden() override;

  std::shared_ptr<GoalModel> _goalRef;
  SingleGoalViewConfiguration _viewPresenterConfig;
  Ref<SingleGoalViewPresenter> _viewPresenter;
  BackAction _backKey;
};

}  // namespace KT::BuildMap::UI::Goals

namespace KT {
using BuildMap::UI::Goals::SingleGoalViewController;
}
