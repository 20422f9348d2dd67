#pragma once

#include "game/goals/model/GoalModel.h"

namespace KT::Common::Goals {

/// To collect from any habitat.
class CollectHabitatGoalController final : public GoalModel {
 public:
  CollectHabitatGoalController(std::shared_ptr<GoalModelJsonData> goal, UserData& userData,
                               EventDispatcher& eventDispatcher)
      : GoalModel(std::move(goal), userData, eventDispatcher) {}

  bool IsGoalCompleted() override { return GetState() == States::Completed || GetState() == States::Claimed; }
  bool IsGoalAvailable() const override { return HasEnoughLevel(); }
  bool HasQuantity() const override { return false; }

  int GetTutorialId() const override { return Tutorial::kGoalCollectTutorialId; }
  int GetBoostTutorialId() const override { return GetTutorialId(); }
  bool ConfigureTutorial(Tutorial& tutorial, TutorialConfigurator& configurator) override;
  bool ConfigureBoostTutorial(Tutorial& tutorial, TutorialConfigurator& configurator) override {
    return ConfigureTutorial(tutorial, configurator);
  }

 private:
  void RegisterEvents() override;
};

/// To have a number of buildings of one kind at a level. The definition may let an upgrade count from its
/// start, and always does where several are asked for.
class UpgradeBuildingGoalController final : public GoalModel {
 public:
  UpgradeBuildingGoalController(std::shared_ptr<GoalModelJsonData> goal, UserData& userData,
                                EventDispatcher& eventDispatcher);

  bool IsGoalCompleted() override;
  bool IsGoalAvailable() const override;
  bool HasQuantity() const override;

  int GetTutorialId() const override;
  int GetBoostTutorialId() const override { return Tutorial::kGoalBoostBuyNUpgradeBuildingTutorialId; }
  bool ConfigureTutorial(Tutorial& tutorial, TutorialConfigurator& configurator) override;
  bool ConfigureBoostTutorial(Tutorial& tutorial, TutorialConfigurator& configurator) override;

  std::string ToString() const override;

 private:
  using BuildingInstance = Model::User::Buildings::BuildingInstance;

  void RegisterEvents() override;
  /// Those of the kind at the target level. A running upgrade may count as done.
  int CountBuildings(bool withUpgrading) const;
  void JudgeCompletion();
  /// Those of the kind that are below the target level.
  std::vector<const BuildingInstance*> GetUpgradeableBuildingList() const;
  /// Tells the player where there is none.
  bool CheckHasFreeWorkers() const;

  /// At the target level; null where the configuration has none, and the goal can't be reached.
  const Model::Game::Buildings::BuildingModel* _buildingModel = nullptr;
  bool _finishOnStartConstruction = false;
};

namespace GoalModelFactory {

/// Null for a type that the game doesn't know.
std::shared_ptr<GoalModel> Create(std::shared_ptr<GoalModelJsonData> goal, UserData& userData,
                                  EventDispatcher& eventDispatcher);

}  // namespace GoalModelFactory

}  // namespace KT::Common::Goals
