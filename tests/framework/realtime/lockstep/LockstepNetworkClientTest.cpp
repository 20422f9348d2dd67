#include "framework/realtime/lockstep/LockstepNetworkClient.h"

#include <gtest/gtest.h>

#include "framework/attributes/AttrDic.h"
#include "framework/core/scheduling/UpdateScheduler.h"
#include "framework/realtime/lockstep/LockstepInstaller.h"
#include "framework/realtime/transport/LocalNetwork.h"
#include "framework/realtime/transport/NetworkInstallers.h"
#include "framework/realtime/transport/NetworkStats.h"
#include "framework/tracking/EmptyEventTracker.h"
#include "tests/framework/realtime/TestCommand.h"

namespace Quarrow::Lockstep {
namespace {

namespace Type = LockstepMsgType;

class LockstepNetworkClientTest : public testing::Test,
                                  public Network::INetworkMessageReceiver,
                                  public Engine::Watched {
 protected:
  LockstepNetworkClientTest() {
    Server.RegisterReceiver(this);
    Server.Start();
    Client.SetPlayerId("b");
    Client.StartScheduled.Add({this, [this](int time) { Log += "start" + std::to_string(time) + " "; }});
    Client.ErrorProduced.Add({this, [this](const Base::Error&) { Log += "error "; }});
  }

  /// What the host gets, and what the client leaves to others.
  void OnMessageReceived(const Network::NetworkMessageData& data, IO::IReader& reader) override {
    Log += std::to_string(data.MessageType) + " ";
    if (data.MessageType == Type::PlayerReady) Ready = IO::Read<PlayerReadyMessage>(reader);
  }
  void Send(std::uint8_t type, const IO::INetworkShareable& body, std::uint8_t clientId = 0) {
    IO::SystemBinaryReader reader(Write(body));
    Client.OnMessageReceived({.MessageType = type, .ClientId = clientId}, reader);
  }
  void SendSetup() { Send(Type::ClientSetup, ClientSetupMessage()); }
  std::string Take() { return std::exchange(Log, {}); }

  std::string Log;
  PlayerReadyMessage Ready;
  Network::LocalNetworkServer Server;
  Network::LocalNetworkClient Transport{&Server};
  Network::NetworkStatsClient Stats{Transport, nullptr};
  LockstepCommandFactory Factory;
  LockstepClient Lockstep{nullptr};
  LockstepNetworkClient Client{Stats, Lockstep, Factory};
};

TEST_F(LockstepNetworkClientTest, AnnouncesThePlayerOnceTheSetupIsThere) {
  Client.SendPlayerReady();
  Transport.Connect();
  EXPECT_EQ(Take(), "");
  SendSetup();
  SendSetup();
  EXPECT_EQ(Take(), "6 ");
  // Turns that are confirmed but not applied needn't be sent again.
  Send(Type::EmptyTurns, EmptyTurnsMessage(5));
  EXPECT_EQ(Lockstep.GetLastConfirmedTurnNumber(), 5);
  Transport.Disconnect();
  Transport.Connect();
  Client.SendPlayerReady();
  EXPECT_EQ(Take(), "");
  SendSetup();
  EXPECT_EQ(Take(), "6 ");
  EXPECT_EQ(Ready.CurrentTurn, 5);

  // Nor when the battle has ended here, and only its result is missing.
  Lockstep.Start(0);
  Client.SendPlayerFinish(nullptr);
  Lockstep.Dispose();
  Client.SendPlayerReady();
  EXPECT_EQ(Ready.CurrentTurn, 5);
}

TEST_F(LockstepNetworkClientTest, StartsWithTheHostsClock) {
  Send(Type::ClientStart, ClientStartMessage(1000, -3000, {"a", "b"}));
  EXPECT_EQ(Take(), "start-3000 ");
  EXPECT_EQ(Client.GetPlayerNumber(), 1);
  Send(Type::ClientStart, ClientStartMessage(1000, 10, {"a"}));
  EXPECT_EQ(Client.GetPlayerNumber(), 255);
}

TEST_F(LockstepNetworkClientTest, BelievesOnlyTheHost) {
  Transport.Connect();
  Client.RegisterReceiver(this);
  for (const std::uint8_t type : {3, 4, 5, 7, 9, 10, 11}) Send(type, EmptyTurnsMessage(1), 2);
  EXPECT_EQ(Lockstep.GetLastConfirmedTurnNumber(), 0);
  EXPECT_EQ(Take(), "");
  Send(123, EmptyTurnsMessage(1), 2);
  Send(Type::MatchIsOver, AttrMessage(), Transport.GetClientId());
  EXPECT_EQ(Take(), "123 11 ");
  LockstepConfig config;
  config.SimulationStepDuration = 0;
  Send(Type::ClientSetup, ClientSetupMessage(config, LockstepGameParams()));
  EXPECT_EQ(Take(), "error ");
}

TEST_F(LockstepNetworkClientTest, CountsATurnThatItCantRead) {
  EXPECT_THROW(Send(Type::Turn, ServerTurnData({ServerCommandData(1, 0, {77})})),
               Engine::InvalidOperationError);
  EXPECT_EQ(Lockstep.GetLastConfirmedTurnNumber(), 1);
}

TEST_F(LockstepNetworkClientTest, ReportsTheConnectionAtTheEnd) {
  std::vector<std::string> names;
  std::string users;
  Client.SetUserId("42");
  Client.SetSendTrack({this, [&](const std::string& name, const std::shared_ptr<Attributes::AttrDic>& data,
                                 const Base::ErrorDelegate&) {
                         names.push_back(name);
                         users += data->Get<std::string>("user_id") + " ";
                       }});
  Client.SendPlayerFinish(nullptr);
  Send(Type::ClientStart, ClientStartMessage(0, 10, {}));
  Client.SendPlayerFinish(nullptr);
  Send(Type::ClientEnd, AttrMessage());
  EXPECT_EQ(names, (std::vector<std::string>{"battle.start_lockstep", "battle.end_lag_info",
                                             "battle.end_bandwidth_info", "battle.end_buffer_info",
                                             "battle.end_disconnects"}));
  EXPECT_EQ(users, "42 42 42 42 42 ");
  EXPECT_FALSE(Lockstep.IsRunning());
  Client.Dispose();
  EXPECT_FALSE(Lockstep.CommandAdded.HasListeners());
}

TEST(LockstepInstaller, PutsEverythingOnTheSameLengths) {
  ServerEvents::EmptyEventTracker tracker;
  Dependency::DependencyContainer container;
  container.Install(Engine::Make<Network::LocalNetworkInstaller>());
  container.Install(Engine::Make<Network::NetworkStatsInstaller>());
  Dependency::Add<ServerEvents::IEventTracker>(container, &tracker);
  const auto installer = Engine::Make<LockstepInstaller>();
  installer->Settings.Config = std::make_shared<LockstepConfig>();
  installer->Settings.Config->CommandStepDuration = 200;
  container.Install(installer);
  auto* client = Dependency::Resolve<LockstepClient>(container);
  EXPECT_EQ(client->GetConfig().CommandStepDuration, 200);
  EXPECT_EQ(client->GetClientConfig().LocalSimulationDelay, 1000);
  EXPECT_EQ(Dependency::Resolve<LockstepNetworkServer>(container)->GetConfig().CommandStepDuration, 200);
  EXPECT_EQ(Dependency::Resolve<LockstepNetworkClient>(container)->GetLockstep(), client);
  EXPECT_TRUE(Dependency::Resolve<LockstepReplay>(container));
  client->Start(0);
  container.Dispose();
  EXPECT_FALSE(client->IsRunning());
}

}  // namespace
}  // namespace Quarrow::Lockstep
