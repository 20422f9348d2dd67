/*
 * Builds, shows, updates and removes the goal givers of the map. Initialize creates the goals from
 * the configuration, sorts them into one queue per category, and joins each queue to a mentor in a
 * GoalQueueController. The mentors appear at once if the main tutorial is completed, otherwise on
 * the event that ends the wait. Uninitialize takes it all down, and Initialize calls it first, so
 * it can be run again.
 */
#include "game/goals/queues/GoalsController.h"

#include "engine/scene/Park.h"
#include "game/events/MapEvents.h"
#include "game/goals/mentor/Mentor3DController.h"
#include "game/goals/model/GoalKinds.h"
#include "game/goals/queues/GoalQueueController.h"
#include "game/model/GameData.h"
#include "game/model/GlobalsModel.h"
#include "game/model/buildings/BuildingModel.h"
#include "game/player/UserData.h"

namespace KT::Common::Services {

namespace GoalModelFactory = Goals::GoalModelFactory;
using namespace Model::Game::Goals;

namespace {

/// Bubbles lie two depths apart.
constexpr int kFirstTooltipDepth = -10;
constexpr int kDepthsOfTooltip = 2;

/// Those that the configuration lacks are left out.
GoalQueueController::BuildingModels GetRequiredBuildings(const Model::Game::GameData& gameData,
                                                         const std::vector<std::string>& ids) {
  GoalQueueController::BuildingModels buildings;
  for (const std::string& id : ids) {
    const auto* building =
        gameData.GetBuildings().Find([&id](const auto& model) { return model.GetNameLevelId() == id; });
    // An id without a model is no requirement, so it does not hold back the goals.
    if (building) buildings.push_back(building);
  }
  return buildings;
}

/// The pools that belong to a goal giver, and those of the goals that do.
std::shared_ptr<GoalQueue> MakeQueue(const std::string& category, const GoalsJsonData& data,
                                     const GoalList& allGoals) {
  GoalList goals;
  // The goals are shared and not copied; one whose category matches no goal giver ends up in no
  // queue.
  std::ranges::copy_if(allGoals, std::back_inserter(goals),
                       [&](const auto& goal) { return goal->GetGoal().Category == category; });
  // Stable, so goals of equal Order keep the order of the configuration.
  std::ranges::stable_sort(goals, {}, [](const auto& goal) { return goal->GetGoal().Order; });
  // A copy, because the pools of other mentors are erased from it and the configuration must stay
  // whole for the next category. Where no pools are configured, none are passed on.
  GoalQueue::PoolConfigurations pools = data.GoalPoolsData;
  if (pools) std::erase_if(*pools, [&](const auto& pool) { return pool.Mentor != category; });
  return Make<GoalQueue>(goals, std::move(pools));
}

}  // namespace

GoalsController::GoalsController(UserData& userData, Quarrow::ScriptEvents::EventDispatcher& eventDispatcher)
    : _userData(userData), _dispatcher(eventDispatcher) {}

// Runs no Cleanup on the controllers; that is the work of Uninitialize.
GoalsController::~GoalsController() = default;

void GoalsController::Initialize(const BuildingManager& buildingManager, TutorialManager& tutorialManager) {
  // Without this, a second call would leave the earlier figures and listeners in place beside the
  // new ones.
  Uninitialize();
  CreateGoalsQueuesByCategory(buildingManager, tutorialManager);
  if (_userData.IsMainTutorialCompleted()) return ShowGoals();
  // The listener is tied to this object and not to the controller, so the wait can be ended by
  // itself.
  _waiting = std::make_unique<Watched>();
  AddListener<Events::UpdrageTownhallTutorialFinishedEvent>(_dispatcher,
                                                            {_waiting.get(), [this](const auto&) {
                                                               _waiting = nullptr;
                                                               ShowGoals();
                                                             }});
}

void GoalsController::CreateGoalsQueuesByCategory(const BuildingManager& buildingManager,
                                                  TutorialManager& tutorialManager) {
  const Model::Game::GameData& gameData = _userData.GetGameDataRef();
  const GoalsJsonData& data = gameData.GetGoals();
  const GlobalsModel& globals = gameData.GetGlobals();
  GoalList goals;
  for (const auto& row : data.AllGoals) {
    // The factory may return null for a row; such a row is skipped.
    if (auto goal = GoalModelFactory::Create(row, _userData, _dispatcher)) goals.push_back(std::move(goal));
  }

  int tooltipDepth = kFirstTooltipDepth;
  for (const GoalCategoryJsonData& category : data.GoalCategories) {
    // Configured before the controller is made, because its constructor already reads the active
    // goals and listens to those in the pools.
    const auto queue = MakeQueue(category.Category, data, goals);
    queue->ConfigureForHQLevel(_userData.GetLevel());
    queue->SetAdvanceGoalWhenIsCompleted(globals.GetBool("AdvanceGoalWhenIsCompleted", false));
    queue->SetCategoryName(category.Category);

    const auto mentor = Make<Mentor3DController>(category.Mentor3DModelAssetName, tooltipDepth,
                                                 category.BuildingTypeWanderAround, buildingManager);
    mentor->SetAdvancedGoalCompletedTooltipIcon(
        globals.GetString("GoalThumbsUpIcon", Mentor3DController::kTooltipAchieved));
    // The controller keeps a reference to data.GoalIcons, so the game data must outlive it. The
    // category is the key under which others find the controller.
    _goalQueueControllers.Add(
        category.Category,
        Make<GoalQueueController>(queue, mentor, data.GoalIcons,
                                  GetRequiredBuildings(gameData, category.RequiredBuildingsIds), _userData,
                                  _dispatcher, tutorialManager));
    // Three goal givers get the depths -10, -8 and -6, in the order of the configuration.
    tooltipDepth += kDepthsOfTooltip;
  }
}

void GoalsController::Uninitialize() {
  // Ends a wait still running, so that the end of the tutorial does not show goal givers that are
  // gone.
  _waiting = nullptr;
  for (const auto& [category, controller] : _goalQueueControllers) {
    // Cleanup comes while the controller is still held here; the map is cleared only after the
    // loop, which would otherwise lose its place.
    controller->Cleanup();
    // It may be in the middle of a call.
    Engine::Park(controller);
  }
  _goalQueueControllers.Clear();
}

void GoalsController::Update() {
  // Costs little in most frames: a controller without a cooldown returns at its first check.
  for (const auto& [category, controller] : _goalQueueControllers) controller->UpdateGoalQueueCoolDown();
}

void GoalsController::ShowGoals() const {
  // Also brings each bubble up to date, which ShowMentor does last.
  for (const auto& [category, controller] : _goalQueueControllers) controller->ShowMentor();
}

void GoalsController::HideGoals() const {
  for (const auto& [category, controller] : _goalQueueControllers) controller->HideMentor();
}

}  // namespace KT::Common::Services
