#pragma once

#include "game/player/progress/LessonIds.h"
#include "game/tutorials/Forward.h"

namespace KT::Model::Game::Tutorials {

enum class TutorialConfigurationType : int { None, FreeChest };

/// A lesson: when it may start, and the objective whose steps teach it. It holds nothing of its own run.
class Tutorial final : public Watched {
 public:
  // The lessons of the main tutorial, in their order. The last one's id stands for the whole.
  static constexpr int kMainBattle1Id = 101, kMainChest1Id = 102, kMainChest1BId = 103, kMainLevelup1Id = 104,
                       kMainBattle2Id = 105, kMainChest2Id = 106, kMainChest2BId = 107, kMainLevelup2Id = 108,
                       kMainBattle3Id = 110, kMainNameId = 111,
                       kMainTutorialId = Model::User::LessonIds::kMain;
  static constexpr int kTutorialJoinAllianceId = Model::User::LessonIds::kJoinAlliance,
                       kTutorialAllianceRewardId = Model::User::LessonIds::kAllianceChest,
                       kTutorialAllianceChatId = Model::User::LessonIds::kAllianceChat;
  static constexpr int kShowPushNotificationTutorialId = 1400, kShowPushNotificationObjectiveId = 1001;

  // What goals ask for. The catalogue has none of these.
  static constexpr int kGoalBuyBuildingTutorialId = 201, kGoalCollectTutorialId = 202,
                       kGoalUpgradeTutorialId = 203, kGoalExpandTutorialId = 204,
                       kGoalRemoveObstacleTutorialId = 205, kGoalHatchEggTutorialId = 207,
                       kGoalCollectDragonsTutorialId = 216, kGoalBoostBuyNUpgradeBuildingTutorialId = 217,
                       kGoalBoostRemoveObstacleTutorialId = 218, kGoalBoostBuyDragonTutorialId = 220;
  static constexpr int kGoalBuyBuildingObjectiveId = 201, kGoalCollectObjectiveId = 202,
                       kGoalUpgradeObjectiveId = 203, kGoalExpandObjectiveId = 204,
                       kGoalRemoveObstacleObjectiveId = 205, kGoalHatchEggObjectiveId = 207,
                       kGoalBoostBuildNUpgradeBuildingObjectiveId = 217,
                       kGoalBoostRemoveObstacleObjectiveId = 218, kGoalBoostBuyDragonObjectiveId = 220;

  /// Fields of view for camera steps.
  static constexpr float kZoom0 = 2.625f, kZoom1 = 2.625f, kZoom2 = 3, kZoom3 = 3.75f, kZoom4 = 4.5f;

  int Id = 0;
  std::string AnalyticsId;
  std::string AnalyticsOrder;
  std::shared_ptr<TutorialStartCondition> StartCondition;
  std::vector<int> RequiredObjectiveIds;
  /// It is cancelled when its present step can't be shown, and by any tutorial that starts.
  bool AbortOnUnavailableStep = false;
  TutorialConfigurationType ConfigurationType = TutorialConfigurationType::None;
  std::shared_ptr<Tutorials::TutorialObjective> TutorialObjective;
  bool CanInterruptOtherTutorials = false;
  int ObjectiveId = 0;
  Event<> StartTutorialConditionMet;

  void Init(const UserData& userData);
  void RegisterStartEventConditions(EventDispatcher& dispatcher);
  void UnregisterStartEventConditions(EventDispatcher& dispatcher);
  bool CheckCompleted() const;
  /// One whose start events were given explicitly starts from those only.
  bool CanStart(bool eventTriggered) const;
  /// With an objective of its own and the same start condition. It requires and interrupts nothing.
  std::shared_ptr<Tutorial> Clone() const;

 private:
  void OnStartEvent();

  const UserData* _userData = nullptr;
};

}  // namespace KT::Model::Game::Tutorials
