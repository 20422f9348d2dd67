#include "engine/resources/Assets.h"
#include "engine/resources/TemplateReader.h"
#include "framework/backend/BackendServicesInstaller.h"
#include "framework/backend/http/HttpClientInstaller.h"
#include "framework/scripts/ScriptEventDispatcher.h"
#include "framework/scripts/ScriptEventsInstaller.h"
#include "framework/sync/IMessageCenter.h"
#include "tests/framework/backend/sync/BackendFixture.h"

namespace Quarrow::Service {
namespace {

using namespace Dependency::DependencyContainerExtensions;
using Testing::FromJson;
using testing::HasSubstr;

class BackendServicesTest : public Testing::BackendFixture {
 protected:
  BackendServicesTest() {
    Bind<Utils::IUpdateScheduler>(container).ToInstance(&scheduler);
    Bind<Utils::ICoroutineRunner>(container).ToSingle<Utils::ImmediateCoroutineRunner>();
    Bind<Network::IHttpClient>(container).ToInstance(&http);
    Bind<Network::IHttpClient>(container, Network::HttpClientInstaller::UnawaitedTag).ToInstance(&reports);
    Bind<Login::ILoginData>(container).ToInstance(&login);
    Bind<AppEvents::IAppEvents>(container).ToInstance(&app);
  }
  /// Analytics have a client of their own, behind which nobody waits.
  Testing::FakeHttpClient reports;
  Dependency::DependencyContainer container;
};

TEST_F(BackendServicesTest, ASettingsFileConfiguresThemAndTheFirstInstallerWins) {
  Install<ServerMessaging::MessageCenterInstaller>(container);
  const auto settings = Engine::Data::Parse(R"({"type": "BackendServicesInstaller", "Settings": {
      "Sync": {"SendInterval": 7}, "Events": {"UseEmpty": true}, "MessageCenter": {"UseEmpty": true}}})",
                                            "settings");
  container.Install(std::dynamic_pointer_cast<BackendServicesInstaller>(
      Engine::ReadRecord(Engine::Assets::Get(), settings)));
  EXPECT_EQ(Resolve<ServerSync::ICommandQueue>(container)->GetSendInterval(), 7);
  EXPECT_FALSE(container.HasBinding<ServerEvents::QuarrowEventTracker>());
  EXPECT_EQ(container.ResolveList<ServerMessaging::IMessageCenter>().size(), 1u);
}

TEST_F(BackendServicesTest, QueueTrackerAndScriptsFindEachOther) {
  Install<ServerSync::ServerSyncInstaller>(container);
  Install<ServerEvents::ServerEventsInstaller>(container);
  Install<ScriptEvents::ScriptEventsInstaller>(container);
  Resolve<Dependency::IInitializable>(container)->Initialize();
  auto& scripts = *Resolve<ScriptEvents::IScriptEventDispatcher>(container);
  auto& queue = *Resolve<ServerSync::ICommandQueue>(container);
  auto& tracker = *Resolve<ServerEvents::IEventTracker>(container);
  scripts.AddListener({this, [this](const std::string& name, const auto& args) {
                         journal.push_back(name + ' ' + Testing::ToJson(args));
                       }});
  app.TriggerGameWasLoaded();

  const ServerSync::Command command("greet");
  queue.Add(command);
  scripts.Raise("action.server.command", FromJson(R"({"name": "wave", "args": {"hand": 1}})"));
  scripts.Raise("action.server.track", FromJson(R"({"name": "script.ran"})"));
  tracker.TrackLevelUp(2);
  queue.Flush();
  queue.Send();
  EXPECT_THAT(http.Requests.back().GetBody(),
              AllOf(HasSubstr(R"("cmd":"wave","ts":1000,"args":{"hand":1})"), HasSubstr("game.level_up")));
  http.Answer(200, R"({"packets": {"1": {"commands": {")" + command.GetId() +
                       R"(": {"response": {"error": {"code": 3}}}}}}})");
  EXPECT_THAT(journal,
              testing::ElementsAre(
                  R"(event.server.command_response {"name":"greet","response":{"error":{"code":3}}})"));

  // The failed command has stopped the queue, though no handler shows it. The tracker goes on.
  Pass(20);
  ASSERT_EQ(reports.CountWaiting(), 2);
  EXPECT_EQ(http.CountWaiting(), 0);
  EXPECT_EQ(reports.Requests.back().GetUrl()->GetPath(), "/track");
  EXPECT_THAT(reports.Requests.back().GetBody(), HasSubstr("script.ran"));
}

}  // namespace
}  // namespace Quarrow::Service
