#include <gtest/gtest.h>

#include "engine/scene/World.h"
#include "framework/realtime/direct/CorenetNetwork.h"
#include "tests/framework/realtime/TextEar.h"

namespace Quarrow::Network {
namespace {

class CorenetNetworkTest : public testing::Test {
 protected:
  CorenetNetworkTest() {
    for (CorenetNetworkClient* client : {&A, &B}) client->Connect(), Run();
  }
  int Listen() {
    Server.Start();
    return std::stoi(Server.GetId());
  }
  void Run(int frames = 8) {
    for (int i = 0; i < frames; ++i) Clock.Advance(0.1), World.RunFrame(), Server.Update();
  }

  Engine::ManualClock Clock;
  Engine::World World{Clock};
  CorenetNetworkServer Server{nullptr, 0};
  int Port = Listen();
  CorenetNetworkClient A{"", Port}, B{"127.0.0.1", Port};
  TextEar AtServer{Server}, AtA{A}, AtB{B};
};

TEST_F(CorenetNetworkTest, CarriesMessagesOfEveryTypeToWhomTheyName) {
  EXPECT_EQ(B.GetClientId(), 2);
  SendText(B, {.MessageType = 0}, "first");
  SendText(A, {.MessageType = 205, .Unreliable = true}, "last");
  SendText(Server, {.MessageType = 1, .ClientId = 2}, "one");
  SendText(Server, {.MessageType = 1, .ClientId = 9}, "nobody");
  SendText(Server, {.MessageType = 2}, "all");
  const int sent = Server.GetTimestamp();
  Run();
  EXPECT_EQ(AtServer.Take(), "started +1 +2 [0 from 2: first] [205 from 1: last] ");
  EXPECT_EQ(AtA.Take(), "connected [2 from 0: all] ");
  EXPECT_EQ(AtB.Take(), "connected [1 from 0: one] [2 from 0: all] ");
  EXPECT_NEAR(A.GetDelay(sent), 800, 100);
  EXPECT_THROW(A.CreateMessage({.MessageType = 208}), Engine::ArgumentError);
}

TEST_F(CorenetNetworkTest, TellsOfFailures) {
  EXPECT_THROW(CorenetNetworkServer(nullptr, Port).Start(), Engine::InvalidOperationError);
  Server.Fail({7, "Broken"});
  Run();
  EXPECT_EQ(AtA.Take(), "connected (7 Broken) disconnected ");
  EXPECT_EQ(AtServer.Take(), "started +1 +2 -1 -2 ");
  Server.Stop();
  A.Connect();
  Run(200);
  EXPECT_EQ(AtA.Take(), "(1 Unreachable) disconnected ");
}

}  // namespace
}  // namespace Quarrow::Network
