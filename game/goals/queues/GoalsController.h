#pragma once

#include "game/map/Forward.h"
#include "game/model/base/OrderedMap.h"
#include "game/utils/EngineNames.h"

namespace KT::Common::Services {

class GoalQueueController;

/// The goals of the home map. Each goal giver has a queue of them, a figure on the map and two panels, which
/// exist from `Initialize` to `Uninitialize`.
class GoalsController final : public Watched {
 public:
  using UserData = Model::User::UserData;
  using TutorialManager = BuildMap::Services::TutorialManager;
  using QueueControllers = Model::Base::OrderedMap<std::string, std::shared_ptr<GoalQueueController>>;

  GoalsController(UserData& userData, Quarrow::ScriptEvents::EventDispatcher& eventDispatcher);
  ~GoalsController() override;

  /// Once the map has its buildings. The goal givers appear when the main tutorial is over.
  void Initialize(const BuildingManager& buildingManager, TutorialManager& tutorialManager);
  void Uninitialize();
  /// Once in every frame.
  void Update();

  void ShowGoals() const;
  void HideGoals() const;

  /// By the names of the goal givers.
  const QueueControllers& GetGoalQueueControllers() const { return _goalQueueControllers; }

 private:
  void CreateGoalsQueuesByCategory(const BuildingManager& buildingManager, TutorialManager& tutorialManager);

  UserData& _userData;
  Quarrow::ScriptEvents::EventDispatcher& _dispatcher;
  QueueControllers _goalQueueControllers;
  /// Guards the wait for the main tutorial.
  std::unique_ptr<Watched> _waiting;
};

}  // namespace KT::Common::Services
