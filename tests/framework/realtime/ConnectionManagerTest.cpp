#include "engine/scene/World.h"
#include "framework/backend/login/GenericData.h"
#include "framework/core/dependency/DependencyContainer.h"
#include "framework/realtime/connection/ConnectionInstaller.h"
#include "framework/realtime/websocket/WebSocketSharpClient.h"
#include "framework/services/appevents/BaseAppEvents.h"
#include "tests/framework/realtime/SessionFixture.h"
#include "tests/support/LoopbackServer.h"
#include "tests/support/WebSocketServer.h"

namespace Quarrow::Connection {
namespace {

using Base::Error;
using WAMP::Args;
using WAMP::Kwargs;

class ConnectionManagerTest : public SessionFixture {
 protected:
  ConnectionManagerTest() {
    Manager.OnConnected.Add({this, [this] { Log += "joined "; }});
    Manager.OnClosed.Add({this, [this] { Log += "closed "; }});
    const auto note = [this](int type, const std::string& topic, const Kwargs&) {
      Log += topic + std::to_string(type) + " ";
    };
    Manager.OnNotificationReceived.Add({this, note});
    Manager.OnPendingNotification.Add({this, note});
  }
  void Call(const std::string& procedure) {
    Manager.Call(procedure, nullptr, nullptr, {this, [this](const Error& error, const Args&, const Kwargs&) {
                                                 Log += std::to_string(error.Code) + " ";
                                               }});
  }
  void Join() {
    Manager.Connect();
    Welcome();
    Take();
  }
};

TEST_F(ConnectionManagerTest, GreetsAsThePlayerAndPassesNotificationsOn) {
  Call("early");
  EXPECT_EQ(Take(), "1001 ");
  Manager.SetForcedUser(ConnectionManager::UserData{7, "secret"});
  EXPECT_NE(Manager.Connect(), nullptr);
  EXPECT_EQ(Manager.Reconnect(), nullptr);
  Socket.Accept();
  EXPECT_TRUE(Socket.Take().ends_with(
      R"("user_id":7,"security_token":"secret","device_uid":"","country":"","platform":"","language":""}])"));
  Welcome();
  Notify(R"({"type":2})");
  EXPECT_EQ(Take(), "notification109 joined notification2 ");
  Run(21);
  EXPECT_EQ(Socket.Pings, 2);
}

TEST_F(ConnectionManagerTest, HoweverASessionEndsItsCallsFailAndTheNextOneTakesTheQueue) {
  const std::function<void()> ends[] = {
      [this] { Socket.Lose(); },
      [this] { Socket.NetworkError(Error(2, "Broken")); },
      [this] { Socket.Lose(), Socket.NetworkError(Error(2, "Broken")); },
      [this] { Manager.SetUrls({"ws://elsewhere/"}); },
      [this] { Socket.RaiseMessage(R"([6,{},"wamp.close.system_shutdown"])"); },
  };
  Join();
  for (const auto& end : ends) {
    Call("sent");
    Manager.Update();
    Call("queued");
    Manager.Publish("chat", nullptr, nullptr, {});
    end();
    EXPECT_EQ(Take(), "closed 1009 ");
    EXPECT_FALSE(Manager.IsConnected());
    Run(2);
    ASSERT_TRUE(Socket.IsConnecting());
    EXPECT_EQ(Welcome(), R"([48,0,{},"queued",[]][16,1,{},"chat",[]])");
    Socket.RaiseMessage("[50,0,{}]");
    Notify(R"({"type":2})");
    EXPECT_EQ(Take(), "notification109 joined 0 notification2 ");
  }
}

TEST_F(ConnectionManagerTest, PassesOverAnAddressThatIsNone) {
  Engine::ManualClock clock;
  Engine::World world{clock};
  auto& app = *Engine::Create("app")->Add<AppEvents::EmptyAppEvents>();
  Manager.SetAppEvents(&app);
  const auto logIn = [&](std::vector<std::string> urls) {
    const auto data = std::make_shared<Login::GenericData>();
    data->Social.emplace().WebSocketUrls = std::move(urls);
    Login.SetData(data);
    app.TriggerGameWasLoaded();
    return Manager.GetUrls();
  };
  const std::vector<std::string> good{"ws://good/"};
  EXPECT_EQ(logIn({"no address", "ws://good/"}), good);
  EXPECT_EQ(logIn({""}), good);
  Manager.SetAppEvents(nullptr);
}

TEST_F(ConnectionManagerTest, AfterARestartTheNextPlayerHasASessionOfTheirOwn) {
  Engine::ManualClock clock;
  Engine::World world{clock};
  auto& app = *Engine::Create("app")->Add<AppEvents::EmptyAppEvents>();
  Manager.SetAppEvents(&app);
  Join();
  Call("of the first player");
  app.TriggerGameWillRestart();
  EXPECT_FALSE(Manager.IsConnected());
  Login.SetUserId(7);
  Manager.Connect();
  Socket.Accept();
  EXPECT_NE(Socket.Take().find(R"("user_id":7,)"), std::string::npos);
  EXPECT_EQ(Welcome(), "");
  Manager.SetAppEvents(nullptr);
}

TEST_F(ConnectionManagerTest, TriesAgainAfterARefusedJoin) {
  Manager.Connect();
  Socket.Accept();
  Socket.RaiseMessage(R"([3,{},"wamp.error.not_authorized"])");
  EXPECT_EQ(Take(), "closed ");
  Run(2);
  Welcome();
  EXPECT_TRUE(Manager.IsConnected());
}

TEST_F(ConnectionManagerTest, TriesAgainWhereNobodyAnswersTheGreeting) {
  Manager.Connect();
  Socket.Accept();
  Run(100);
  ASSERT_TRUE(Socket.IsConnected()) << "a slow line may take a while for the welcome";
  Run(25);
  ASSERT_TRUE(Socket.IsConnecting());
  Welcome();
  Run(200);
  EXPECT_TRUE(Manager.IsConnected());
}

TEST_F(ConnectionManagerTest, StaysAwayAfterDisconnectUntilItIsAskedBack) {
  Manager.Connect();
  Socket.Accept();
  Socket.Take();
  Manager.Disconnect();
  EXPECT_TRUE(Socket.Take().starts_with("[3,"));
  Socket.RaiseMessage("[2,9,{}]");
  Run(5);
  EXPECT_EQ(Take(), "closed ");
  EXPECT_FALSE(Socket.IsConnecting());

  Join();
  Manager.Disconnect();
  EXPECT_EQ(Socket.Take(), R"([6,{},"Disconnect requested"])");
  // The router never answers.
  Join();
  EXPECT_TRUE(Manager.IsConnected());
}

TEST(WebSocketSharpClientTest, SaysNothingOfASocketThatWasReplaced) {
  Testing::WebSocketServer server;
  Utils::UpdateScheduler scheduler;
  const auto client =
      Engine::Make<WebSockets::WebSocketSharpClient>(std::vector{server.GetUrl()}, &scheduler);
  int connections = 0;
  client->ClientConnected.Add({client.get(), [&] { ++connections; }});
  client->Connect();
  ASSERT_TRUE(Testing::PollUntil([&] { server.Poll(); }, [&] { return client->IsConnected(); }));
  client->SetUrls({server.GetUrl()});
  scheduler.Update(0.01f, 0.01f);
  EXPECT_EQ(connections, 0);
}

TEST(ConnectionInstallerTest, EitherSocketJoinsARouterAndComesBackAfterALoss) {
  for (const bool isNative : {true, false}) {
    Testing::WebSocketServer router;
    router.OnMessage = [&](int connection, const std::string& message) {
      if (message.starts_with("[1,")) router.Send(connection, "[2,9,{}]");
    };
    Utils::UpdateScheduler scheduler;
    Login::EmptyLogin login;
    Dependency::DependencyContainer container;
    Dependency::Add<Utils::IUpdateScheduler>(container, &scheduler);
    Dependency::Add<Login::ILoginData>(container, &login);
    const auto installer = Engine::Make<ConnectionInstaller>();
    installer->Settings = {.Endpoints = {router.GetUrl()}, .UseNativeWebsocketIfSupported = isNative};
    container.Install(installer);
    ConnectionManager& manager = *Dependency::Resolve<ConnectionManager>(container);
    const auto await = [&](bool isJoined) {
      return Testing::PollUntil([&] { router.Poll(), scheduler.Update(0.01f, 0.01f); },
                                [&] { return manager.IsConnected() == isJoined; });
    };

    manager.Connect();
    ASSERT_TRUE(await(true));
    EXPECT_EQ(router.Requests.at(0), "/ wamp.2.json");
    EXPECT_EQ(manager.GetConnectedUrl(), router.GetUrl());
    router.Drop(0);
    ASSERT_TRUE(await(false));
    ASSERT_TRUE(await(true));
  }
}

}  // namespace
}  // namespace Quarrow::Connection
