/*
 * Runs the list of goals: it builds the view and a row for each goal, and passes button clicks on
 * as events. A row's id is the index of its goal, and clicks find their goal through it. Claiming
 * takes the row out at once, after which the remaining ids may no longer fit until SetGoals hands
 * over a new list and RefreshRows numbers the rows again. The presenter reference doubles as the
 * mark of being shown, so hiding clears it before the transition has ended.
 */
#include "game/goals/panels/MultiGoalViewController.h"

#include "game/goals/model/GoalModel.h"
#include "game/goals/panels/MultiGoalRowViewPresenter.h"
#include "game/hud/MapHud.h"
#include "game/hud/particles/ResourceParticles.h"
#include "game/popups/lists/PopupScrollListViewPresenter.h"
#include "game/services/ServiceLocator.h"
#include "game/services/audio/AudioManager.h"
#include "game/ui/root/GUIController.h"
#include "game/utils/texts/Localize.h"

namespace KT::BuildMap::UI::Goals {
namespace {

constexpr float kRowDistance = 130;

}  // namespace

void MultiGoalViewController::SetGoals(GoalModels goals) {
  _goals = std::move(goals);
  // Without a view the goals are only stored, and ShowViewPresenters builds the rows from them
  // later.
  if (IsShown()) RefreshRows();
}

void MultiGoalViewController::SetTitle(std::string title) {
  _titleText = std::move(title);
  if (_presenter) _presenter->SetTitleText(_titleText);
}

void MultiGoalViewController::SetMentorMeshPath(std::string path) {
  _mentorMeshPath = std::move(path);
  if (_presenter) _presenter->LoadMentorMesh(_mentorMeshPath);
}

// ---- showing and hiding ----

void MultiGoalViewController::ShowView() {
  if (IsShown()) return;
  _backKey.Take({this, &MultiGoalViewController::HideView});
  BaseViewController::ShowView();
}

void MultiGoalViewController::HideView() {
  // Released even when nothing is shown, because the view may have vanished without HideView and
  // would leave the key taken.
  _backKey.Release();
  if (IsShown()) BaseViewController::HideView();
}

void MultiGoalViewController::InitViewData() {
  _presenter = CreateView<Presenter>("BuildMap/GUI/Goals/KTMultiGoalsView");
  // Title and mentor may have been set before there was a view; the stored values are applied
  // here.
  _presenter->SetTitleText(_titleText);
  _presenter->LoadMentorMesh(_mentorMeshPath);
  _presenter->ExitButtonClicked.Add({this, [this] {
                                       RaiseButtonSound("Exit");
                                       HideView();
                                     }});
}

void MultiGoalViewController::ShowViewPresenters() {
  _presenter->Show();
  for (int id = 0; id < std::ssize(_goals); id++) AddRow(id).Show();
  _presenter->RepositionItems();
}

void MultiGoalViewController::HideViewPresenters() {
  // It may be shown anew before this view has gone.
  const Ref<SceneObject> view = _presenter->GetObject();
  // The callback holds its own reference to the view, since the member is cleared right after and
  // may already point to a new view when the transition ends.
  _presenter->Hide({this, [view] { Engine::Destroy(view); }});
  _presenter = nullptr;
  _rows.clear();
}

void MultiGoalViewController::OnViewShown() {
  BaseViewController::OnViewShown();
  // OnViewHidden lifts this again; without that call the map would go on ignoring input.
  _guiController->IgnoreBuildmapInput(true);
}

void MultiGoalViewController::OnViewHidden() {
  BaseViewController::OnViewHidden();
  ServiceLocator::GetMapHud()->ShowBottomHUD();
  _guiController->IgnoreBuildmapInput(false);
}

// ---- rows ----

auto MultiGoalViewController::AddRow(int id) -> Row& {
  Row& row = Views::GetPresenter<Row>(Views::Create("BuildMap/GUI/Goals/KTMultiGoalsRow"));
  // The callbacks capture the row and not its id, because RefreshRows can give the row another id
  // before the click.
  row.GetClaimButton().ButtonClicked.Add({this, [this, &row] { OnClaimButtonClicked(row); }});
  row.GetDoItButton().ButtonClicked.Add({this, [this, &row] { OnDoItButtonClicked(row); }});
  InitRowForGoal(row, id);
  _presenter->AddRow(row);
  _rows.emplace_back(&row);
  return row;
}

void MultiGoalViewController::InitRowForGoal(Row& row, int id) {
  const GoalModel& goal = *Engine::At(_goals, id);
  const bool isCompleted = goal.GetState() == GoalModel::States::Completed;
  const int required = goal.GetRequiredQuantity();
  row.SetId(id);
  row.SetTitleText(goal.GetTitle());
  // A completed goal shows the full amount whatever it counted. A habitat goal leaves its count at
  // 0, yet reads 1/1 once completed.
  row.SetProgress(isCompleted ? required : goal.GetCurrentQuantity(), required);
  row.SetRewards(goal.GetGoal().Reward);
  if (isCompleted) return row.ShowClaimButton();
  row.GetDoItButton().SetText(Localize(
      goal.GetState() == GoalModel::States::InProgress ? "HUD_BUTTON_BOOST_IT_KEY" : "HUD_BUTTON_DO_IT_KEY"));
  row.ShowDoItButton();
}

// If one of three goals is claimed, two rows remain. A new list of three then gives those rows the
// ids 0 and 1 and adds a third row; a list of one removes the last row instead.
void MultiGoalViewController::RefreshRows() {
  while (_rows.size() > _goals.size()) {
    _presenter->RemoveRowByPresenterId(_rows.back()->GetId());
    _rows.pop_back();
  }
  Vector3 place;
  for (int id = 0; id < std::ssize(_goals); id++) {
    if (id < std::ssize(_rows)) {
      InitRowForGoal(*_rows[static_cast<std::size_t>(id)], id);
    } else {
      Row& row = AddRow(id);
      // A new row goes one distance below the one before it: after a row at height -260 it stands
      // at -390.
      row.GetTransform().SetLocalPosition(place - Vector3{0, kRowDistance, 0});
      row.Show();
    }
    place = _rows[static_cast<std::size_t>(id)]->GetTransform().GetLocalPosition();
  }
}

void MultiGoalViewController::SetClaimButtonsEnabled(bool isEnabled) const {
  for (const Ref<Row>& row : _rows) row->GetClaimButton().SetIsEnabled(isEnabled);
}

// ---- buttons ----

void MultiGoalViewController::OnClaimButtonClicked(Row& row) {
  const int id = row.GetId();
  if (id >= std::ssize(_goals)) return;
  // The copy keeps the goal alive while listeners run, as they may call SetGoals and replace the
  // list.
  const std::shared_ptr<GoalModel> goal = _goals[static_cast<std::size_t>(id)];
  ResourceParticles::CollectParticlesFromUI(goal->GetGoal().Reward, row.GetTransform().GetPosition(),
                                            row.GetObject()->GetLayer());
  // Taken out before the event below, so that a RefreshRows started by a listener doesn't give the
  // leaving row to another goal.
  std::erase(_rows, Ref(&row));
  // The remaining rows can't be claimed until the removal has finished and its callback enables
  // them again.
  SetClaimButtonsEnabled(false);
  _presenter->RemoveRowByPresenterId(id, {this, [this] { SetClaimButtonsEnabled(true); }});
  ClaimButtonClicked(*goal);
}

void MultiGoalViewController::OnDoItButtonClicked(Row& row) {
  if (row.GetId() >= std::ssize(_goals)) return;
  const std::shared_ptr<GoalModel> goal = _goals[static_cast<std::size_t>(row.GetId())];
  // The state is read at the click and not when the row was filled, so the event follows the
  // present state even if the button's text is older.
  goal->GetState() == GoalModel::States::InProgress ? BoostGoalButtonClicked(*goal)
                                                    : DoGoalButtonClicked(*goal);
}

}  // namespace KT::BuildMap::UI::Goals
