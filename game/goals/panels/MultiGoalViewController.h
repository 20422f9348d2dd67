#pragma once

#include "game/ui/views/BackAction.h"
#include "game/ui/views/BaseViewController.h"

namespace KT::Common::Goals {
class GoalModel;
}
namespace KT::Common::UI::Popups::Presenters {
class MultiGoalViewPresenter;
}

namespace KT::BuildMap::UI::Goals {

class MultiGoalRowViewPresenter;
using KT::Common::Goals::GoalModel;
using GoalModels = std::vector<std::shared_ptr<GoalModel>>;

/// Lists all goals that a goal giver offers. What a row's button does is for the listeners; a claimed row
/// leaves, and the next goals move up.
class MultiGoalViewController final : public BaseViewController {
 public:
  Event<GoalModel&> ClaimButtonClicked;
  Event<GoalModel&> DoGoalButtonClicked;
  Event<GoalModel&> BoostGoalButtonClicked;

  explicit MultiGoalViewController(GoalModels goals) : _goals(std::move(goals)) {}

  void SetGoals(GoalModels goals);
  void SetTitle(std::string title);
  /// The path of a model. Without one no mentor stands beside the list.
  void SetMentorMeshPath(std::string path);
  void ShowView() override;
  void HideView() override;
  /// A change of scene may have taken the view away.
  bool IsShown() const override { return static_cast<bool>(_presenter); }
  bool IsBlocking3dView() const override { return true; }

 private:
  using Presenter = KT::Common::UI::Popups::Presenters::MultiGoalViewPresenter;
  using Row = MultiGoalRowViewPresenter;

  void InitViewData() override;
  void CleanViewData() override {}
  void ShowViewPresenters() override;
  void HideViewPresenters() override;
  void OnViewShown() override;
  void OnViewHidden() override;

  Row& AddRow(int id);
  void InitRowForGoal(Row& row, int id);
  /// Gives the rows to the present goals, which may be more or fewer than before.
  void RefreshRows();
  void SetClaimButtonsEnabled(bool isEnabled) const;
  // The row may have no goal any more.
  void OnClaimButtonClicked(Row& row);
  void OnDoItButtonClicked(Row& row);

  GoalModels _goals;
  std::string _titleText;
  std::string _mentorMeshPath;
  Ref<Presenter> _presenter;
  /// One for each goal, whose place is the row's id.
  std::vector<Ref<Row>> _rows;
  BackAction _backKey;
};

}  // namespace KT::BuildMap::UI::Goals

namespace KT {
using BuildMap::UI::Goals::MultiGoalViewController;
}
