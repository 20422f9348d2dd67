/*
 * Shows a single goal in a view made on demand and passes the player's taps on as events.
 * Configure stores the goal and its display data, ShowView applies them, and HideView destroys the
 * view. What happens to the goal is left to the listeners of the events.
 */
#include "game/goals/panels/SingleGoalViewController.h"

#include "framework/map/tilemap/MapTouchController.h"
#include "game/goals/model/GoalModel.h"
#include "game/map/scene/BuildMapController.h"
#include "game/services/ServiceLocator.h"
#include "game/ui/root/GUIController.h"

namespace KT::BuildMap::UI::Goals {

void SingleGoalViewController::Configure(std::shared_ptr<GoalModel> goal,
                                         SingleGoalViewConfiguration config) {
  // Only stored here: a view already on screen keeps its old content until ShowView applies the
  // new configuration.
  _goalRef = std::move(goal);
  _viewPresenterConfig = std::move(config);
}

void SingleGoalViewController::ShowView() {
  _backKey.Take({this, [this] { ViewBackgroundClicked(); }});
  BaseViewController::ShowView();
  _viewPresenter->ApplyGoalConfiguration(_viewPresenterConfig);
  _viewPresenter->ShowWithoutTransition();
  MapTouchController& touches = ServiceLocator::GetBuildMapController()->GetMapTouchController();
  touches.ClearSelection();
  touches.ForceIdleState();
}

void SingleGoalViewController::HideView() {
  // Released before the check, so the back key is given up even when the view has already gone
  // with its scene.
  _backKey.Release();
  if (!IsShown()) return;
  BaseViewController::HideView();
  Engine::Destroy(_viewPresenter->GetObject());
}

void SingleGoalViewController::InitViewData() {
  if (_viewPresenter) return;
  _viewPresenter = CreateView<SingleGoalViewPresenter>("BuildMap/GUI/Tutorial/KTTutorialGoalView");
  // The presenter's events carry no argument; this adds the configured goal, read at the time of
  // the click and not of the wiring.
  const auto pass = [this](Event<>& from, const Event<GoalModel&>& to) {
    from.Add({this, [this, &to] {
                // The listeners may configure another goal.
                const auto goal = _goalRef;
                to(*goal);
              }});
  };
  pass(_viewPresenter->ClaimButtonEventHandler, ClaimButtonClicked);
  pass(_viewPresenter->DoGoalButtonEventHandler, DoGoalButtonClicked);
  pass(_viewPresenter->BoostGoalButtonEventHandler, BoostGoalButtonClicked);
  _viewPresenter->ViewClicked.Add({this, [this] { ViewBackgroundClicked(); }});
}

void SingleGoalViewController::OnViewShown() {
  BaseViewController::OnViewShown();
  _guiController->IgnoreBuildmapInput(true);
}

void SingleGoalViewController::OnViewHidden() {
  BaseViewController::OnViewHidden();
  _guiController->IgnoreBuildmapInput(false);
}

}  // namespace KT::BuildMap::UI::Goals
