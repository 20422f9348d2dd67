#include <unistd.h>

#include "engine/resources/Preferences.h"
#include "framework/backend/http/HttpRequest.h"
#include "framework/core/platform/PathsManager.h"
#include "framework/core/scheduling/EngineUpdateRunner.h"
#include "framework/tracking/EmptyEventTracker.h"
#include "game/events/AppEvents.h"
#include "game/events/Dispatch.h"
#include "game/events/TutorialEvents.h"
#include "game/hud/crosspromotion/KTCrossPromotionManager.h"
#include "tests/game/ui/WidgetFixture.h"
#include "tests/support/FakeLoginService.h"
#include "tests/support/LoopbackServer.h"

namespace KT {
namespace {

/// The campaign's pictures and settings go into a directory of the test's own.
class CrossPromotion : public WidgetFixture {
 protected:
  CrossPromotion() {
    Engine::Folders::SetBelow(_directory);
    Quarrow::Utils::PathsManager::Init();
  }
  ~CrossPromotion() override {
    Engine::Preferences::Get().Save();
    Engine::Preferences::AwaitDisk();
    std::filesystem::remove_all(_directory);
    Engine::Folders::Set(_before);
    Quarrow::Utils::PathsManager::Init();
  }

 private:
  const Engine::Folders _before = Engine::Folders::Get();
  const std::filesystem::path _directory =
      std::filesystem::temp_directory_path() / ("campaign " + std::to_string(getpid()));
};

TEST_F(CrossPromotion, WaitsForTheEndOfTheMainTutorial) {
  const Testing::LoopbackServer pictures(Testing::LoopbackServer::Answer(404));
  FakeLoginService login;
  Event<> stateLoaded;
  Quarrow::ServerEvents::EmptyEventTracker tracker;
  KTCrossPromotionManager manager(*Root->Add<Quarrow::Utils::EngineUpdateRunner>(), tracker, login,
                                  stateLoaded);

  Quarrow::Network::HttpRequest request("http://backend.test/login");
  request.AddParam("apps_installed", "mine");
  login.CrossPromoHttpRequest(request);
  EXPECT_EQ(request.GetParams()->Get<std::string>("apps_installed"), "mine");
  EXPECT_TRUE(request.HasParam("apps_checked"));
  login.NewGenericData(
      Parse(R"({"xpromo": {"icon_src": ")" + pictures.GetUrl("never_stored.png") + R"("}})"));
  stateLoaded();

  Raise(Events::IntroFinishedEvent());
  Play(3);
  Graduate();
  Raise(Events::MainTutorialFinishedEvent());
  Play(1.9);
  EXPECT_EQ(pictures.CountConnections(), 0);
  EXPECT_TRUE(Testing::PollUntil([this] { Play(0.05); }, [&] { return !pictures.GetRequests().empty(); }));
}

}  // namespace
}  // namespace KT
