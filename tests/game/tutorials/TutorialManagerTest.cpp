#include "game/tutorials/manager/TutorialManager.h"

#include "engine/scene/World.h"
#include "framework/attributes/MakeDic.h"
#include "game/events/BattleEvents.h"
#include "game/events/TutorialEvents.h"
#include "game/model/GlobalsModel.h"
#include "game/model/chests/ChestModelList.h"
#include "game/player/chests/ChestInstance.h"
#include "game/services/GameFunctionalityConfiguration.h"
#include "game/tutorials/manager/TutorialConfigurator.h"
#include "game/tutorials/manager/TutorialStepController.h"
#include "game/tutorials/model/LessonBuilder.h"
#include "game/tutorials/model/Lessons.h"
#include "game/tutorials/model/StartConditions.h"
#include "game/tutorials/model/TutorialObjectives.h"
#include "game/tutorials/view/TutorialViewController.h"
#include "tests/support/PracticePlayer.h"

namespace KT::Model::User {
namespace {

using namespace Game::Tutorials;
using Quarrow::Attributes::MakeDic;
namespace Events = KT::Common::Events;

/// The manager without an interface: steps that wait and raise need none.
class TutorialEngine : public PracticePlayer {
 protected:
  TutorialEngine() { Manager->Init(Config, *Player); }

  bool Start(const std::shared_ptr<Tutorial>& tutorial, TutorialManager::EndCallback ended = {}) {
    tutorial->Init(*Player);
    const bool hasStarted =
        Manager->StartTutorial(tutorial, true, std::move(ended), TutorialManager::kNoTimeout);
    Manager->Update();
    return hasStarted;
  }

  static std::shared_ptr<Tutorial> Waiting(int id, int deploys) {
    LessonBuilder lesson(id);
    for (int i = 0; i < deploys; i++) lesson.Wait(std::to_string(i), "CardDeployed");
    return lesson.Build();
  }

  /// After so many cards it points at an object of the scene, without an arrow.
  static std::shared_ptr<Tutorial> PointingAt(const char* object, int deploys) {
    const auto step = std::make_shared<TutorialStepQuestElementArrow>();
    step->ElementName = object;
    step->ShowArrow = false;
    const auto tutorial = Waiting(500, deploys);
    tutorial->TutorialObjective->Steps.push_back(step);
    return tutorial;
  }

  void Deploy() {
    Dispatcher.Raise(Events::CardDeployed());
    Manager->Update();
  }

  void Play(double seconds) {
    for (long frames = std::lround(seconds * 10); frames > 0; frames--) {
      Clock.Advance(0.1);
      World.RunFrame();
      Manager->Update();
    }
  }

  Engine::ManualClock Clock;
  Engine::World World{Clock};
  KT::Common::Services::GameFunctionalityConfiguration Features;
  Provided<KT::Common::Services::GameFunctionalityConfiguration> ProvidedFeatures{&Features};
  std::shared_ptr<TutorialManager> Manager = Make<TutorialManager>(Dispatcher);
};

TEST_F(TutorialEngine, OneEventPassesOneWaitAndTheLastOneRecordsTheTutorial) {
  const auto& reports = Record<Events::StepCompletedEvent>();
  const auto tutorial = Waiting(500, 2);
  ASSERT_TRUE(Start(tutorial));
  EXPECT_FALSE(Start(Waiting(501, 1))) << "one runs at a time";

  Deploy();
  EXPECT_EQ(reports.size(), 1u);
  Deploy();
  EXPECT_EQ(reports.at(1).Type, "CardDeployed");
  EXPECT_TRUE(Manager->IsFinished(500));
  EXPECT_FALSE(Start(tutorial));
}

TEST_F(TutorialEngine, SubObjectivesRunBeforeTheirParentAndDoneOnesAreReported) {
  const auto& reports = Record<Events::StepCompletedEvent>();
  const auto tutorial = Waiting(500, 1);
  tutorial->TutorialObjective->SubObjectives = {Waiting(501, 1)->TutorialObjective,
                                                Waiting(502, 1)->TutorialObjective};
  Player->SkipTutorial(502);

  Start(tutorial);
  EXPECT_EQ(Manager->GetCurrentObjective()->Id, 501);
  Deploy();
  EXPECT_EQ(Manager->GetCurrentObjective()->Id, 500);
  EXPECT_TRUE(reports.at(1).Autocompleted);
}

TEST_F(TutorialEngine, CancellingRestoresFeaturesAndSparesTheTutorialThatItsCallbackStarts) {
  const auto first = Waiting(500, 1);
  first->TutorialObjective->DisabledFunctionalities = {GameFunctionalityType::HUD};
  Start(first, {this, [this](bool isCancelled) { EXPECT_TRUE(isCancelled && Start(Waiting(501, 1))); }});
  EXPECT_FALSE(Features.IsFunctionalityEnabled(GameFunctionalityType::HUD));

  Manager->CancelCurrentTutorial();
  EXPECT_TRUE(Features.IsFunctionalityEnabled(GameFunctionalityType::HUD));
  Deploy();
  EXPECT_TRUE(Manager->IsFinished(501));
  EXPECT_FALSE(Manager->IsFinished(500));
}

TEST_F(TutorialEngine, AStepThatPointsAtSomethingWaitsForIt) {
  Start(PointingAt("island", 1));
  Deploy();
  for (int visit = 0; visit < 2; visit++) {
    EXPECT_FALSE(Manager->GetCurrentStep()->IsApplied());
    const Ref<SceneObject> island = Engine::Create("island");
    Play(0.1);
    EXPECT_TRUE(Manager->GetCurrentStep()->IsApplied());
    Engine::Destroy(island);
    Play(0.5);
  }
  EXPECT_TRUE(Manager->IsRunning(500));
}

TEST_F(TutorialEngine, AGoalsTutorialGivesUpAfterTwoSecondsWithNothingToPointAt) {
  using Configurator = KT::Common::Tutorials::TutorialConfigurator;
  struct Goal final : BuildMap::Services::ITutorialGoal {
    int GetTutorialId() const override { return 500; }
    int GetBoostTutorialId() const override { return 501; }
    bool ConfigureTutorial(Tutorial&, Configurator&) override { return true; }
    bool ConfigureBoostTutorial(Tutorial&, Configurator&) override { return true; }
  } goal;
  const auto tutorial = PointingAt("island", 0);
  tutorial->Init(*Player);
  Config.SetTutorials({tutorial});
  const TutorialManager::EndCallback ended{
      this, [this](bool isCancelled) { Heard.push_back(isCancelled ? "cancelled" : "finished"); }};

  EXPECT_FALSE(Manager->BoostGoalTutorial(goal, ended)) << "there is none";
  EXPECT_TRUE(Manager->StartGoalTutorial(goal, ended));
  Play(1.5);
  EXPECT_TRUE(Manager->IsRunning(500));
  Play(1);
  EXPECT_THAT(Heard, testing::ElementsAre("cancelled"));
  EXPECT_FALSE(Manager->IsFinished(500));
}

TEST_F(TutorialEngine, AKeptTextHearsNoTapsAfterItsLast) {
  LessonBuilder lesson(500);
  lesson.Text("1", "", {.Keep = true});
  lesson.Text("2", "", {.Keep = true});
  lesson.Wait("3", "CardDeployed");
  const auto& reports = Record<Events::StepCompletedEvent>();
  Start(lesson.Build());

  for (int tap = 0; tap < 4; tap++) Manager->GetViewController().ViewClicked();
  EXPECT_EQ(reports.size(), 2u);
  EXPECT_EQ(Manager->GetCurrentStep()->GetTutorialStep().Id, "3");
}

TEST_F(TutorialEngine, ALessonAboutAChestFindsOneAfterARestart) {
  Player->CompletedTutorialObjectives = {101, 102};
  for (int attempt = 0; attempt < 2; attempt++) EXPECT_TRUE(Manager->TryToStartMainMiniTutorial());

  EXPECT_TRUE(Manager->IsRunning(103));
  const auto chests = Player->GetChests().GetTreasureChests();
  ASSERT_EQ(chests.size(), 1u);
  EXPECT_EQ(chests[0]->TutorialChestId, 1);
  EXPECT_EQ(chests[0]->GetSecondsUntilUnlockChest(), 0);
}

TEST_F(TutorialEngine, ALessonGetsItsOwnChestInPlaceOfOneFromTheLogin) {
  const auto* model = Config.GetChests().FindByNameId("chest_wooden");
  Player->GetChests().push_back(Make<Chests::ChestInstance>(model, 1, ""));
  Player->CompletedTutorialObjectives = {101};
  for (int attempt = 0; attempt < 2; attempt++) EXPECT_TRUE(Manager->TryToStartMainMiniTutorial());

  const auto chests = Player->GetChests().GetTreasureChests();
  ASSERT_EQ(chests.size(), 1u);
  EXPECT_EQ(chests[0]->TutorialChestId, 1);
  EXPECT_EQ(Player->PendingBattleChestToSee, 1);
}

TEST_F(TutorialEngine, TheLastLessonEndsWithoutTheMissionsThatASettingHides) {
  const auto pointsAtMissions = [this] {
    const TutorialList lessons = CreateTutorials(Config);
    const auto last = std::ranges::find(lessons, Tutorial::kMainTutorialId, &Tutorial::Id);
    return (*last)->TutorialObjective->FindStepById("1920") != nullptr;
  };
  EXPECT_TRUE(pointsAtMissions());
  Config.GetTutorialGlobals().SetGlobalsData({});
  EXPECT_FALSE(pointsAtMissions());
}

TEST_F(TutorialEngine, ExplicitStartEventsAndRequirementsHoldATutorialBack) {
  const auto tutorial = Waiting(500, 1);
  tutorial->StartCondition->CheckStartEvents = {Make<Game::EventCondition>("CardDeployed")};
  tutorial->RequiredObjectiveIds = {7};
  tutorial->Init(*Player);
  EXPECT_FALSE(tutorial->CanStart(true));
  Player->SkipTutorial(7);
  EXPECT_TRUE(tutorial->CanStart(true));
  EXPECT_FALSE(tutorial->CanStart(false));
}

TEST_F(TutorialEngine, AConfiguredCloneLeavesItsOriginalAlone) {
  LessonBuilder lesson(500);
  for (const char* id : {"1", "2", "3", "4", "5"}) lesson.Wait(id, "BuyShopItemEvent", MakeDic());
  const auto clone = lesson.Build()->Clone();
  KT::Common::Tutorials::TutorialConfigurator::ConfigureBuyBuildingTutorial(*clone, "Dragons", 42, false);

  const auto item = [](const Tutorial& tutorial) {
    return tutorial.TutorialObjective->FindStepById("5")->CompleteConditions[0]->Data->Get<int>("ItemId");
  };
  EXPECT_EQ(clone->TutorialObjective->FindStepById("3"), nullptr);
  EXPECT_EQ(item(*clone), 42);
  EXPECT_EQ(item(*lesson.Build()), 0);
}

}  // namespace
}  // namespace KT::Model::User
