#pragma once

#include <map>

#include "game/map/Forward.h"
#include "game/model/goals/GoalQueue.h"
#include "game/utils/EngineNames.h"

namespace KT::BuildMap::UI::Goals {
class MultiGoalViewController;
class SingleGoalViewController;
namespace Controllers {
class Mentor3DController;
}
}  // namespace KT::BuildMap::UI::Goals
namespace KT::BuildMap::Services {
struct ITutorialGoal;
}
namespace KT::Common::Goals {
class GoalModel;
}

namespace KT::Common::Services {

using Goals::GoalModel;

/// Ties a goal giver's queue to the figure on the map and to the panels. The bubble tells how the goals
/// stand, and opens them; the panels' buttons claim a goal, lead to it or speed it up.
class GoalQueueController final : public Watched {
 public:
  using GoalQueue = Model::Game::Goals::GoalQueue;
  using Mentor = BuildMap::UI::Goals::Controllers::Mentor3DController;
  using Icons = std::map<Model::Game::Goals::GoalTypes, Model::Game::Goals::GoalIconJsonData>;
  using BuildingModels = std::vector<const Model::Game::Buildings::BuildingModel*>;
  using TutorialManager = BuildMap::Services::TutorialManager;

  /// The buildings are those that the player needs before any goal is offered. The icons belong to the
  /// configuration.
  GoalQueueController(std::shared_ptr<GoalQueue> queue, std::shared_ptr<Mentor> npcController,
                      const Icons& goalIcons, BuildingModels requiredBuildings,
                      Model::User::UserData& userData,
                      Quarrow::ScriptEvents::EventDispatcher& eventDispatcher,
                      TutorialManager& tutorialManager);
  /// Takes figure and panels off the map, and ends the goals' listening.
  void Cleanup();

  GoalQueue& GetGoalsQueue() const { return *_goalsQueue; }
  void ShowMentor();
  void HideMentor();
  void UpdateNpcTooltipBasedOnGoalState();

  /// The bubble is brought up to date when they are over.
  void StartCooldownSeconds(float seconds);
  bool IsInCooldown() const { return _cooldownSeconds > 0; }
  void UpdateGoalQueueCoolDown();

 private:
  using GoalModels = std::vector<std::shared_ptr<GoalModel>>;
  using StartTutorial = bool (TutorialManager::*)(BuildMap::Services::ITutorialGoal&, Callback<void(bool)>);

  template <class Event, class Listener>
  void Listen(Listener listener);
  void RegisterViewEvents();
  void RegisterGoalEvents();
  GoalModels GetActiveGoals() const;
  bool HasTheseRequiredBuildings() const;

  // The bubble.
  void UpdateForOneGoal(const GoalModel& goal);
  void UpdateForSeveralGoals(const GoalModels& goals);
  void ShowGoalIcon(const GoalModel& goal);

  // The panels.
  void OnTooltipClicked();
  void ShowGoalSingleView(const std::shared_ptr<GoalModel>& goal);
  void ShowGoalMultiView(const GoalModels& goals);
  void CloseSingleView();
  void OnDoGoal(GoalModel& goal);
  void OnBoostGoal(GoalModel& goal);
  /// Whether there was a tutorial to start.
  bool Teach(GoalModel& goal, StartTutorial start);
  /// Tells the player that nothing can be done for it now.
  void RefuseGoal(const GoalModel& goal);
  void OnTutorialEnded();

  // The goals.
  void OnGoalsChanged();
  void OnGoalCompleted(GoalModel& goal);
  void OnGoalClaimed(GoalModel& goal);
  void RefreshActiveGoals();

  std::shared_ptr<GoalQueue> _goalsQueue;
  /// Those that were open at first.
  GoalModels _listeningGoals;
  std::shared_ptr<Mentor> _mentorInMap;
  const Icons& _goalIcons;
  BuildingModels _requiredBuildings;
  Model::User::UserData& _userData;
  Quarrow::ScriptEvents::EventDispatcher& _dispatcher;
  TutorialManager& _tutorialManager;
  std::shared_ptr<BuildMap::UI::Goals::SingleGoalViewController> _single;
  std::shared_ptr<BuildMap::UI::Goals::MultiGoalViewController> _multi;
  bool _imInTheIslandMap = true;
  /// Unix seconds.
  std::int64_t _cooldownStartTS = 0;
  /// 0 while none runs.
  float _cooldownSeconds = 0;
};

}  // namespace KT::Common::Services
