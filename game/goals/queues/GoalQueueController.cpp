/*
 * Keeps the mentor's bubble and the two goal panels in step with one goal queue. Events from the
 * queue, the goals, the map and the panels arrive at handlers that change or refresh goals and
 * then call UpdateNpcTooltipBasedOnGoalState, which works the bubble out anew from the active
 * goals. A click on the bubble opens the single panel for one goal and the list for several. The
 * bubble reads the states the goals hold, so a refresh has to come before the update.
 */
#include "game/goals/queues/GoalQueueController.h"

#include <boost/algorithm/string/predicate.hpp>

#include "framework/attributes/AttrDic.h"
#include "framework/core/TimeUtils.h"
#include "game/events/AppEvents.h"
#include "game/events/MapEvents.h"
#include "game/events/ProgressEvents.h"
#include "game/events/ScreenEvents.h"
#include "game/goals/mentor/Mentor3DController.h"
#include "game/goals/model/GoalModel.h"
#include "game/goals/panels/MultiGoalViewController.h"
#include "game/goals/panels/SingleGoalViewController.h"
#include "game/player/UserData.h"
#include "game/player/city/City.h"
#include "game/player/city/MapBuildings.h"
#include "game/services/scenes/ISceneController.h"
#include "game/utils/texts/Localize.h"

namespace KT::Common::Services {

using BuildMap::UI::Goals::MultiGoalViewController;
using BuildMap::UI::Goals::SingleGoalViewController;
using Model::Game::Goals::GoalTypes;
using Model::Game::Goals::QueuedGoal;
using States = QueuedGoal::States;
namespace TimeUtils = Quarrow::Utils::TimeUtils;

namespace {

/// The title of the panel that lists a giver's goals.
std::string GetLocalizationStringForCategory(std::string_view categoryName) {
  if (categoryName == "economy") return Localize("GOAL_MULTI_ECONOMY_TITLE_KEY");
  return categoryName == "dragons" ? Localize("GOAL_MULTI_DRAGONS_TITLE_KEY") : "";
}

/// Nothing can show the way to a dragon of a certain level or rarity.
bool HasNoLesson(const Model::Game::Goals::GoalModelJsonData& goal) {
  // Parameters are read only for CollectDragons goals, since the type is tested first. A goal that
  // asks for Level 5 has no lesson; one with all three at 0 has.
  const auto isAskedFor = [&goal](const char* parameter) { return goal.Parameters->Get<int>(parameter) > 0; };
  return goal.Type == GoalTypes::CollectDragons &&
         (isAskedFor("Level") || isAskedFor("Evolution") || isAskedFor("Stars"));
}

bool IsOffered(const GoalModel& goal) {
  return goal.IsGoalAvailable() && goal.HasEnoughLevel() && goal.HasGoalsCompleted();
}

template <class Event>
Event Describe(const GoalModel& goal) {
  // Serves the completed and the claimed event alike, which share these three fields.
  Event event;
  event.Id = goal.GetGoal().Id;
  event.Order = goal.GetGoal().Order;
  event.GoalGiver = goal.GetGoal().Category;
  return event;
}

}  // namespace

// Members are initialised in the order of their declaration, and the initialiser of _multi calls
// GetActiveGoals, which reads _goalsQueue. So _goalsQueue must stay declared above _multi.
GoalQueueController::GoalQueueController(std::shared_ptr<GoalQueue> queue,
                                         std::shared_ptr<Mentor> npcController, const Icons& goalIcons,
                                         BuildingModels requiredBuildings, Model::User::UserData& userData,
                                         Quarrow::ScriptEvents::EventDispatcher& eventDispatcher,
                                         TutorialManager& tutorialManager)
    : _goalsQueue(std::move(queue)),
      _mentorInMap(std::move(npcController)),
      _goalIcons(goalIcons),
      _requiredBuildings(std::move(requiredBuildings)),
      _userData(userData),
      _dispatcher(eventDispatcher),
      _tutorialManager(tutorialManager),
      _single(Make<SingleGoalViewController>()),
      _multi(Make<MultiGoalViewController>(GetActiveGoals())) {
  RegisterViewEvents();
  RegisterGoalEvents();
}

template <class Event, class Listener>
void GoalQueueController::Listen(Listener listener) {
  AddListener<Event>(_dispatcher, {this, std::move(listener)});
}

void GoalQueueController::RegisterViewEvents() {
  _goalsQueue->GoalsChanged.Add({this, &GoalQueueController::OnGoalsChanged});
  _mentorInMap->TooltipClicked.Add({this, &GoalQueueController::OnTooltipClicked});

  _single->ViewBackgroundClicked.Add({this, &GoalQueueController::CloseSingleView});
  _single->ClaimButtonClicked.Add({this, [this](GoalModel& goal) {
                                     // Claimed before closing, because CloseSingleView redraws the
                                     // bubble from the goals' states.
                                     goal.ClaimGoal();
                                     CloseSingleView();
                                   }});
  _single->BoostGoalButtonClicked.Add({this, [this](GoalModel& goal) {
                                         OnBoostGoal(goal);
                                         CloseSingleView();
                                       }});
  // No closing here: OnDoGoal hides the panels itself, as the list stays open when no tutorial
  // starts.
  _single->DoGoalButtonClicked.Add({this, &GoalQueueController::OnDoGoal});

  // The list stays open after a claim; OnGoalsChanged gives it the new goals.
  _multi->ClaimButtonClicked.Add([](GoalModel& goal) { goal.ClaimGoal(); });
  _multi->BoostGoalButtonClicked.Add({this, [this](GoalModel& goal) {
                                        OnBoostGoal(goal);
                                        _multi->HideView();
                                      }});
  _multi->DoGoalButtonClicked.Add({this, &GoalQueueController::OnDoGoal});

  Listen<Events::BuildingUpgradeEvent>([this](const auto& e) {
    // Only the HeadQuarter's level reconfigures the queue. The bubble is updated for any building,
    // since each may be one of the required ones.
    if (e.BuildingType == "HeadQuarter") _goalsQueue->ConfigureForHQLevel(e.BuildingLevel);
    UpdateNpcTooltipBasedOnGoalState();
  });
  Listen<Events::BuildingWorkUpdateEvent>([this](const auto&) {
    RefreshActiveGoals();
    UpdateNpcTooltipBasedOnGoalState();
  });
  Listen<Events::SceneWasLoadedEvent>([this](const auto& e) {
    if (e.SceneName == SceneNames::kBuildmap) _imInTheIslandMap = true;
    // Case is ignored, so both "Arena" and "arena" match. Scenes with other names leave the flag
    // as it was, and while it is false the bubble is not touched.
    if (boost::algorithm::icontains(e.SceneName, "arena")) _imInTheIslandMap = false;
  });
}

void GoalQueueController::RegisterGoalEvents() {
  for (const auto& [name, pool] : _goalsQueue->GetPools()) {
    // A goal that completes meanwhile changes its pool's list.
    for (const auto& queued : Model::Game::Goals::GoalList(pool->GetGoals())) {
      // The reference is to the goal and not to the list's element, so it stays good when
      // _listeningGoals grows. The cast is unchecked: the queue must hold nothing but GoalModel
      // objects.
      GoalModel& goal = *_listeningGoals.emplace_back(std::static_pointer_cast<GoalModel>(queued));
      goal.Init();
      goal.GoalCompleted.Add({this, [this](QueuedGoal& e) { OnGoalCompleted(static_cast<GoalModel&>(e)); }});
      goal.GoalClaimed.Add({this, [this](QueuedGoal& e) { OnGoalClaimed(static_cast<GoalModel&>(e)); }});
      goal.GoalInProgress.Add({this, [this](GoalModel&) { UpdateNpcTooltipBasedOnGoalState(); }});
    }
  }
}

void GoalQueueController::Cleanup() {
  MarkGone();
  // Goes through _listeningGoals and not the active goals, so that goals which have left the queue
  // since are ended too.
  for (const auto& goal : _listeningGoals) goal->Uninitialize();
  _single->HideView();
  _multi->HideView();
  _mentorInMap->Dispose();
}

// ---- the figure and its bubble ----

void GoalQueueController::ShowMentor() {
  _mentorInMap->Show();
  _mentorInMap->WanderAroundBuilding();
  UpdateNpcTooltipBasedOnGoalState();
}

void GoalQueueController::HideMentor() {
  _mentorInMap->SetStateLookToCamera();
  _mentorInMap->Hide();
}

void GoalQueueController::UpdateNpcTooltipBasedOnGoalState() {
  // Leaves the bubble as it is, neither shown nor hidden, until a later update passes this test.
  if (!_imInTheIslandMap || !_userData.IsMainTutorialCompleted()) return;
  const GoalModels goals = GetActiveGoals();
  if (goals.empty()) {
    _mentorInMap->HideTooltip();
  } else if (goals.size() == 1) {
    UpdateForOneGoal(*goals.front());
  } else {
    UpdateForSeveralGoals(goals);
  }
}

void GoalQueueController::UpdateForOneGoal(const GoalModel& goal) {
  // A goal that is claimed, or whose buildings are lacking, cannot be done; it then shows its icon
  // only if it has a quantity. One that can be done shows its icon when in progress or on offer,
  // and a special bubble when completed.
  const bool canBeDone = goal.GetState() != States::Claimed && HasTheseRequiredBuildings();
  if (canBeDone && goal.GetState() == States::Completed) {
    // ShowGoalSingleView marks a goal as read, so the advanced bubble gives way to the check once
    // the player has opened the goal.
    goal.IsRead() ? _mentorInMap->ShowCheckToolTip() : _mentorInMap->ShowAdvancedGoalCompletedToolTip();
  } else if (canBeDone ? goal.GetState() == States::InProgress || IsOffered(goal) : goal.HasQuantity()) {
    ShowGoalIcon(goal);
  } else {
    _mentorInMap->HideTooltip();
  }
}

void GoalQueueController::UpdateForSeveralGoals(const GoalModels& goals) {
  const auto isIn = [](States state) {
    return [state](const auto& goal) { return goal->GetState() == state; };
  };
  // There are at least two goals here, so all_of is not true merely for want of goals. With one
  // claimed goal and one completed, and the buildings in place, the check is shown.
  if (std::ranges::all_of(goals, isIn(States::Claimed)) || !HasTheseRequiredBuildings()) {
    // The first match in the queue's order gives the icon.
    const auto shown =
        std::ranges::find_if(goals, [](const auto& goal) { return goal->HasQuantity() || IsOffered(*goal); });
    shown == goals.end() ? _mentorInMap->HideTooltip() : ShowGoalIcon(**shown);
  } else if (std::ranges::any_of(goals, isIn(States::Completed))) {
    _mentorInMap->ShowCheckToolTip();
  } else {
    ShowGoalIcon(*goals.front());
  }
}

void GoalQueueController::ShowGoalIcon(const GoalModel& goal) {
  const auto icon = _goalIcons.find(goal.GetGoal().Type);
  // A goal type without a configured icon falls back to "white".
  _mentorInMap->UpdateTooltipIcon(icon == _goalIcons.end() ? "white" : icon->second.TooltipIcon);
  _mentorInMap->ShowToolTip();
}

bool GoalQueueController::HasTheseRequiredBuildings() const {
  const auto& buildings = _userData.GetCity().GetBuildings();
  // Each required building needs one of the same name at its level or above: a required level 3 is
  // met by level 5. An empty list of requirements is met at once, and buildings without a model do
  // not count.
  return std::ranges::all_of(_requiredBuildings, [&](const auto* required) {
    return std::ranges::any_of(buildings, [&](const auto& building) {
      const auto* model = building.ModelRef;
      return model && model->Name == required->Name && model->Level >= required->Level;
    });
  });
}

// ---- the panels ----

void GoalQueueController::OnTooltipClicked() {
  // With no active goal the click opens nothing.
  const GoalModels goals = GetActiveGoals();
  if (goals.size() == 1) ShowGoalSingleView(goals.front());
  if (goals.size() > 1) ShowGoalMultiView(goals);
}

void GoalQueueController::ShowGoalSingleView(const std::shared_ptr<GoalModel>& goal) {
  // Must come before the state is read below, as it decides the text and the button.
  goal->RefreshState();
  _mentorInMap->HideTooltip();
  _mentorInMap->SetStateLookToCamera();
  // Must come before Reward is copied into the configuration.
  goal->CalculateReward();

  const bool isCompleted = goal->GetState() == States::Completed;
  const bool isCounted = goal->GetRequiredQuantity() > 1;
  SingleGoalViewConfiguration config;
  config.IsBackgroundVisible = true;
  config.IsCharacterInTheLeftSide = true;
  config.Title = goal->GetTitle();
  config.Text = isCompleted ? goal->GetCompletedText() : goal->GetDescription();
  config.IsGoalFinished = isCompleted;
  // A counted goal in progress, say 3 of 5, is not boosted: its button leads to the goal, and
  // OnDoGoal accepts that same case. A goal with a quantity of 1 gets the boost button.
  config.IsGoalInProgress = goal->GetState() == States::InProgress && !isCounted;
  config.HasHaveCount = isCounted && goal->ShowsProgress();
  config.CurrentProgress = goal->GetCurrentQuantity();
  config.TotalProgress = goal->GetRequiredQuantity();
  config.Prizes = goal->GetGoal().Reward;
  config.CollectDragons = HasNoLesson(goal->GetGoal());
  // ShowView applies what Configure stored, so the order matters.
  _single->Configure(goal, std::move(config));
  _single->ShowView();
  goal->SetIsRead(true);
}

void GoalQueueController::ShowGoalMultiView(const GoalModels& goals) {
  // The list shows rewards, so they are worked out before it gets the goals.
  for (const auto& goal : goals) goal->CalculateReward();
  _multi->SetGoals(goals);
  _multi->SetTitle(GetLocalizationStringForCategory(_goalsQueue->GetCategoryName()));
  _multi->ShowView();
}

void GoalQueueController::CloseSingleView() {
  // Undoes what ShowGoalSingleView did to the figure: the bubble it hid is worked out anew, and
  // the mentor walks again.
  UpdateNpcTooltipBasedOnGoalState();
  _mentorInMap->WanderAroundBuilding();
  _single->HideView();
}

void GoalQueueController::OnDoGoal(GoalModel& goal) {
  goal.RefreshState();
  const bool isCounted = goal.GetRequiredQuantity() > 1;
  if (goal.GetState() == States::Available || (goal.GetState() == States::InProgress && isCounted)) {
    // The list closes only if a tutorial started; after a refusal it stays for another choice.
    if (Teach(goal, &TutorialManager::StartGoalTutorial)) _multi->HideView();
  } else {
    RefuseGoal(goal);
  }
  // Serves the buttons of both panels, as HideView does no more than release the back key when the
  // single view is not shown.
  _single->HideView();
}

void GoalQueueController::OnBoostGoal(GoalModel& goal) {
  if (goal.GetState() == States::InProgress) {
    Teach(goal, &TutorialManager::BoostGoalTutorial);
  } else {
    RefuseGoal(goal);
  }
}

bool GoalQueueController::Teach(GoalModel& goal, StartTutorial start) {
  // The member pointer lets starting and boosting share this code. OnTutorialEnded runs on the
  // callback, cancelled or not, or at once when nothing started, so the mentor resumes walking in
  // each case.
  const bool hasStarted =
      (_tutorialManager.*start)(goal, {this, [this](bool /*isCancelled*/) { OnTutorialEnded(); }});
  // Where there is no such tutorial, nobody calls back.
  if (!hasStarted) OnTutorialEnded();
  return hasStarted;
}

void GoalQueueController::RefuseGoal(const GoalModel& goal) {
  _dispatcher.Raise(Events::NotificationEvent::Create(goal.GetNotAvailableText()));
  // No tutorial ran, but the states, the bubble and the figure need the same renewal.
  OnTutorialEnded();
}

void GoalQueueController::OnTutorialEnded() {
  // Refreshed first, so that the bubble is chosen from current states.
  RefreshActiveGoals();
  UpdateNpcTooltipBasedOnGoalState();
  _mentorInMap->WanderAroundBuilding();
}

// ---- the goals ----

auto GoalQueueController::GetActiveGoals() const -> GoalModels {
  GoalModels goals;
  // Builds a list of its own that shares ownership, so callers can loop over it while a refresh
  // changes the queue.
  for (const auto& goal : _goalsQueue->GetCurrentlyActiveGoals())
    goals.push_back(std::static_pointer_cast<GoalModel>(goal));
  return goals;
}

void GoalQueueController::RefreshActiveGoals() {
  for (const auto& goal : GetActiveGoals()) goal->RefreshState();
}

void GoalQueueController::OnGoalsChanged() {
  // A closed list needs no update: ShowGoalMultiView sets the goals anew when it opens.
  if (!_multi->IsShown()) return;
  const GoalModels goals = GetActiveGoals();
  for (const auto& goal : goals) goal->CalculateReward();
  _multi->SetGoals(goals);
}

void GoalQueueController::OnGoalCompleted(GoalModel& goal) {
  _dispatcher.Raise(Describe<Events::GoalCompletedEvent>(goal));
  // Only the tutorial of this very goal is cancelled; one for another goal goes on.
  if (_tutorialManager.IsRunning(goal.GetTutorialId())) _tutorialManager.CancelCurrentTutorial();
  UpdateNpcTooltipBasedOnGoalState();
}

void GoalQueueController::OnGoalClaimed(GoalModel& goal) {
  _dispatcher.Raise(Describe<Events::GoalClaimedEvent>(goal));
  goal.SetIsVisible(false);
  _mentorInMap->WanderAroundBuilding();
  UpdateNpcTooltipBasedOnGoalState();
  _mentorInMap->ShowCollectParticles(goal.GetGoal().Reward);
}

// ---- the cooldown ----

void GoalQueueController::StartCooldownSeconds(float seconds) {
  // A negative duration counts as 0, which means no cooldown.
  _cooldownSeconds = std::max(seconds, 0.f);
  _cooldownStartTS = TimeUtils::GetTimestamp();
  // UpdateGoalQueueCoolDown skips a cooldown of 0, so the bubble is updated here instead.
  if (!IsInCooldown()) UpdateNpcTooltipBasedOnGoalState();
}

void GoalQueueController::UpdateGoalQueueCoolDown() {
  if (!IsInCooldown()) return;
  // The end itself still counts as waiting: with 10 seconds started at 100, time 110 returns here
  // and 111 goes on.
  if (static_cast<float>(TimeUtils::GetTimestamp() - _cooldownStartTS) <= _cooldownSeconds) return;
  // Cleared so that the next frame returns at the first check and the update runs once per
  // cooldown.
  _cooldownSeconds = 0;
  UpdateNpcTooltipBasedOnGoalState();
}

}  // namespace KT::Common::Services
