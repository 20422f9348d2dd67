#include <thread>

#include "engine/scene/World.h"
#include "framework/attributes/MakeDic.h"
#include "framework/backend/http/HttpResponse.h"
#include "framework/backend/login/ILogin.h"
#include "framework/backend/login/ILoginData.h"
#include "framework/core/TimeUtils.h"
#include "framework/core/dependency/Services.h"
#include "framework/core/scene/SceneBehaviourSingleton.h"
#include "framework/services/appevents/IAppEvents.h"
#include "framework/sync/ICommandQueue.h"
#include "game/map/scene/BuildMapController.h"
#include "game/player/UserData.h"
#include "game/player/chests/ChestInstance.h"
#include "game/player/progress/MissionsManager.h"
#include "game/rewards/bar/IAllianceChests.h"
#include "game/services/ServiceLocator.h"
#include "game/services/backend/ILoginService.h"
#include "game/services/scenes/SceneManager.h"
#include "game/ui/loading/SceneTransitionManager.h"
#include "tests/client/RunningClient.h"

namespace KT {
namespace {

template <class... A>
int CountListeners(const Engine::Event<A...>& event) {
  int count = 0;
  event.ForEach([&count](const auto& listener) { count += listener ? 1 : 0; });
  return count;
}

class Restarts : public RunningClient {
 protected:
  void Restart() {
    ServiceLocator::GetAppEvents()->TriggerGameWillRestart();
    PlayUntil([] { return !ServiceLocator::GetBuildMapController(); });
    AwaitMap();
  }

  void AwaitMap() {
    PlayUntil(
        [] {
          const auto map = ServiceLocator::GetBuildMapController();
          return map && map->IsMapStable();
        },
        60);
    Play(5);
  }

  static std::size_t CountComponents() {
    return Engine::FindAll<Engine::Component>(Engine::Search::Everything).size();
  }

  /// Of what outlasts a restart.
  static std::vector<int> CountListenersOfLastingServices() {
    const auto app = ServiceLocator::GetAppEvents();
    const auto queue = ServiceLocator::GetCommandQueue();
    const auto& login = ServiceLocator::GetLoginService()->GetQuarrowLogin();
    const auto* scenes = Common::Services::SceneManager::GetInstance();
    return {CountListeners(app->OpenedFromSource),     CountListeners(app->ApplicationQuit),
            CountListeners(app->WasCovered),           CountListeners(queue->GeneralError),
            CountListeners(queue->CommandError),       CountListeners(queue->SyncChange),
            CountListeners(login.ErrorEvent),          CountListeners(login.NewUserEvent),
            CountListeners(login.NewGenericDataEvent), CountListeners(scenes->SceneWillLoad),
            CountListeners(scenes->SceneDidLoad)};
  }
};

TEST_F(Restarts, LeaveNothingBehind) {
  Start(Server::Progress::Veteran);
  AwaitMap();
  Restart();
  const std::size_t components = CountComponents();
  const std::vector<int> listeners = CountListenersOfLastingServices();
  for (int i = 0; i < 19; i++) Restart();
  EXPECT_EQ(CountComponents(), components);
  EXPECT_EQ(CountListenersOfLastingServices(), listeners);
}

TEST_F(Restarts, AreOfferedUntilTheyAreTakenWhateverSceneComes) {
  Start(Server::Progress::Veteran);
  AwaitMap();
  Findings.Allow("sync error");
  ServiceLocator::GetAppEvents()->TriggerGameWillRestart();
  See("Loading Your Island*", 30);
  ServiceLocator::GetCommandQueue()->GeneralError(Quarrow::ServerSync::CommandQueueErrorType::HttpResponse,
                                                  {500, "The backend has refused a packet."});
  See("Connection error");
  See("Out of step", 60);
  SceneTransitionManager::SwitchToScene(Common::Services::SceneNames::kBuildmap);
  PlayUntil([] { return !Sees("Out of step"); });
  See("Out of step", 60);
  Press("Restart");
  PlayUntil([] { return !ServiceLocator::GetBuildMapController(); });
}

TEST_F(Restarts, EndOnTheMapWithoutTheRecordOfTheLessons) {
  Start(Server::Progress::Veteran);
  AwaitMap();
  ServiceLocator::GetUserData()->CompletedTutorialObjectives.clear();
  Restart();
  EXPECT_TRUE(ServiceLocator::GetUserData()->IsMainTutorialCompleted());
}

TEST_F(Restarts, NameACertificateThatWasRefused) {
  Start(Server::Progress::Veteran);
  AwaitMap();
  IsBackendStalled = true;
  ServiceLocator::GetAppEvents()->TriggerGameWillRestart();
  See("Loading Game Data*", 30);
  Play(3);
  Findings.Allow("Connection (476)");
  constexpr auto kRefused = Quarrow::Network::HttpResponse::StatusCodeType::SSLError;
  ServiceLocator::GetLoginService()->GetQuarrowLogin().ErrorEvent(
      Quarrow::Login::ErrorType::Connection, Quarrow::Base::Error("The certificate is unknown."),
      Quarrow::Attributes::MakeDic({{"http_code", static_cast<int>(kRefused)}}));
  See("This connection isn't secure");
}

TEST_F(Restarts, BringBackTheChestOfTheStarterMissions) {
  Start(Server::Progress::Trained);
  AwaitMap();
  ServiceLocator::GetMissionsManager()->CompleteAllStarterMissions();
  Press("StarterMissionsBtn");
  Press("claimButton");
  // The restart is faster than the answer, so what the chest holds comes with the login.
  Findings.Allow("after a new login");
  ServiceLocator::GetAppEvents()->TriggerGameWillRestart();
  PlayUntil([] { return !ServiceLocator::GetBuildMapController(); });
  See("colliderButton", 60);
  PressUntil("colliderButton", [] { return !Sees("colliderButton"); });
  EXPECT_TRUE(ServiceLocator::GetUserData()->GetChestsPendingShop().empty());
}

TEST_F(Restarts, BringBackAnAllianceChestWhoseRemovalWasAnsweredTooLate) {
  const auto countChests = [] {
    const Service<IAllianceChests> alliance;
    return alliance ? alliance->CountChestsToOpen() : 0;
  };
  Start(Server::Progress::Veteran);
  AwaitMap();
  ASSERT_EQ(countChests(), 1);
  Hold("AllianceChest");
  IsBackendStalled = true;
  Release();
  Play(0.2);
  ASSERT_EQ(countChests(), 0);
  IsBackendStalled = false;
  // The backend removes the gift, but the answer finds a client that restarts and saves what it has.
  for (int i = 0; i < 5; i++) Backend->Poll();
  ServiceLocator::GetUserData()->SetDeckFilter(1);
  Restart();
  PlayUntil([&] { return countChests() == 1; });
}

TEST_F(RunningClient, ABackendInsideTheProgramGoesByTheGamesClock) {
  Engine::ManualClock clock;
  Client client(clock, {});
  const auto hasBegun = [] { return ServiceLocator::GetBattleController() != nullptr; };
  for (int frame = 0; frame < 10000 && !hasBegun(); frame++) {
    std::this_thread::sleep_for(std::chrono::milliseconds(1));
    clock.Advance(kFrame);
    client.RunFrame();
  }
  ASSERT_TRUE(hasBegun());
  EXPECT_NEAR(Quarrow::Utils::TimeUtils::GetSecondsOffset(), 0, 2);
}

TEST_F(RunningClient, ABackendWithAThreadOfItsOwnKnowsThePlayerAgain) {
  const Engine::SystemClock clock;
  std::uint64_t players[2] = {};
  for (std::uint64_t& player : players) {
    {
      Client client(clock, {.HasBackendThread = true});
      const double end = clock.GetSeconds() + 60;
      while (!ServiceLocator::GetBattleController() && clock.GetSeconds() < end) client.RunFrame();
      ASSERT_TRUE(ServiceLocator::GetBattleController());
      player =
          Quarrow::Dependency::Services::GetInstance()->Resolve<Quarrow::Login::ILoginData>()->GetUserId();
      client.GetWorld().Quit();
      while (!client.HasEnded()) client.RunFrame();
    }
    Quarrow::Utils::SingletonState::ResetAll();
  }
  EXPECT_EQ(players[0], players[1]);
}

}  // namespace
}  // namespace KT
