#include <gtest/gtest.h>

#include "engine/net/rooms/RoomProtocol.h"
#include "engine/net/rooms/RoomService.h"
#include "engine/scene/World.h"
#include "framework/core/scheduling/UpdateScheduler.h"
#include "framework/realtime/rooms/HostedRoomServer.h"
#include "framework/realtime/rooms/PhotonNetworkClient.h"
#include "framework/realtime/rooms/PhotonNetworkServer.h"
#include "tests/framework/realtime/TextEar.h"
#include "tests/support/Line.h"

namespace Quarrow::Network {
namespace {

class RoomsTest : public testing::Test {
 protected:
  /// An endpoint with a client of the service to itself, as if it were in a process of its own.
  template <class Transport>
  struct Actor {
    explicit Actor(RoomsTest& test)
        : Service(test.World), End(Engine::Create("actor")->Add<Transport>()), Ear(*End) {
      End->SetService(&Service);
      End->Config.RoomName = "match";
      End->Config.ForceServer = test.Link.GetHost() + ":" + std::to_string(test.Service.GetPort());
      End->Config.ForceAppId = "game";
    }
    Engine::RoomClient Service;
    Transport* End;
    TextEar Ear;
  };
  using Player = Actor<PhotonNetworkClient>;

  void HostRooms() {
    Service.OnRoomCreated = [this](Engine::Room& room) {
      Host = Engine::Make<HostedRoomServer>(room);
      AtHost.emplace(*Host);
      Host->Start();
      return true;
    };
  }
  void Run(double seconds = 1, bool arePlayersAway = false) {
    constexpr float kFrame = 0.05f;
    for (double left = seconds; left > 0; left -= kFrame) {
      Clock.Advance(kFrame);
      if (!arePlayersAway) World.RunFrame();
      Scheduler.Update(kFrame, kFrame);
      Link.Poll(Clock.GetSeconds());
      Service.Poll();
      Link.Poll(Clock.GetSeconds());
    }
  }
  std::string Join(Player& player) {
    player.End->Connect();
    Run();
    return player.Ear.Take();
  }

  Engine::ManualClock Clock;
  Engine::World World{Clock};
  Utils::UpdateScheduler Scheduler;
  Engine::RoomService Service{Clock};
  Testing::Line Link{0, Service.GetPort()};
  std::shared_ptr<HostedRoomServer> Host;
  std::optional<TextEar> AtHost;
  Player A{*this}, B{*this}, C{*this};
};

TEST_F(RoomsTest, SeatsTwoPlayersAtAHostAndRefusesTheRest) {
  HostRooms();
  C.End->Config.CreateRoom = false;
  EXPECT_EQ(Join(C), "(3 Failed to join: 32758 Game does not exist) ");
  C.End->Disconnect();
  EXPECT_EQ(Join(A), "connected ");
  EXPECT_EQ(Join(B), "connected ");
  EXPECT_EQ(Join(C), "disconnected (3 Failed to join: 32765 Game full) ");

  SendText(*B.End, {.MessageType = 195, .ClientId = 1}, "up");
  SendText(*Host, {.MessageType = 3, .ClientId = 1}, "one");
  SendText(*Host, {.MessageType = 4}, "all");
  Run();
  EXPECT_EQ(AtHost->Take(), "started +1 +2 [195 from 2: up] ");
  EXPECT_EQ(A.Ear.Take(), "[3 from 0: one] [4 from 0: all] ");
  EXPECT_EQ(B.Ear.Take(), "[4 from 0: all] ");
  EXPECT_NEAR(A.End->GetDelay(Host->GetTimestamp()), 0, 50);
  EXPECT_THROW(A.End->CreateMessage({.MessageType = 196}), Engine::ArgumentError);

  Host->Fail({482, "Changed"});
  Run();
  EXPECT_EQ(A.Ear.Take(), "(482 Changed) disconnected ");
}

TEST_F(RoomsTest, ThePlayerKnowsTheHostsTimeOnASlowLine) {
  HostRooms();
  Link.Is.Delay = 0.2;
  A.End->Connect();
  Run(5);
  EXPECT_NEAR(A.End->GetDelay(Host->GetTimestamp()), 0, 50);
}

TEST_F(RoomsTest, WhatALineLosesForSecondsArrivesAsSoonAsItCarriesAgain) {
  HostRooms();
  Join(A);
  AtHost->Take();
  SendText(*A.End, {.MessageType = 2}, "before");
  Link.Is.Loss = 1;
  Run(4);
  Link.Is.Loss = 0;
  Run(0.7);
  EXPECT_EQ(AtHost->Take() + A.Ear.Take(), "[2 from 1: before] ");
}

TEST_F(RoomsTest, AnotherActorCannotPassForTheServer) {
  Join(A);
  Join(B);
  B.Service.RaiseEvent(199, "1: Go away");
  B.Service.RaiseEvent(251, "1: Go away");
  B.Service.RaiseEvent(11, std::vector<std::uint8_t>{1, 'x'});
  Run();
  EXPECT_EQ(A.Ear.Take(), "[11 from 2: x] ");
}

TEST_F(RoomsTest, WhereThereIsAHostPlayersHearNothingOfEachOther) {
  HostRooms();
  Join(A);
  std::string heard;
  A.Service.OnEvent.Add(
      {&A.Ear, [&](const Engine::RoomEvent& event) { heard += std::to_string(event.Code) + " "; }});
  Join(B);
  B.Service.RaiseEvent(199, "1: Go away");
  B.Service.RaiseEvent(11, std::vector<std::uint8_t>{1, 'x'}, {.TargetActors = {1}});
  B.Service.RaiseEvent(12, std::vector<std::uint8_t>{1, 'y'});
  B.Service.SetRoomProperty("key", 2);
  Run();
  EXPECT_EQ(heard + A.Ear.Take(), "");
  EXPECT_TRUE(A.Service.GetRoomProperties().empty() && A.Service.GetOtherActors().empty());
  EXPECT_EQ(AtHost->Take(), "started +1 +2 [12 from 2: y] -2 ");
}

TEST_F(RoomsTest, ACrowdThatNeverGreetsKeepsNobodyOut) {
  constexpr Engine::PeerAccounts::Limits kLimits{.Connections = 100};
  Engine::RoomService service(Clock, "127.0.0.1", 0, std::make_shared<Engine::PeerAccounts>(kLimits));
  std::deque<Engine::UdpHost> crowd(150);
  for (Engine::UdpHost& stranger : crowd) stranger.Connect("127.0.0.1", service.GetPort());
  for (int i = 0; i < 5; ++i) {
    for (Engine::UdpHost& stranger : crowd) stranger.Poll(0);
    service.Poll();
  }
  Engine::RoomClient player(World);
  player.ConnectToMaster({"127.0.0.1", service.GetPort()}, "game", "1");
  for (int i = 0; i < 5; ++i) {
    World.RunFrame();
    service.Poll();
  }
  EXPECT_EQ(player.GetState(), Engine::RoomClient::State::Connected);
}

TEST_F(RoomsTest, ManyMayComeAtOnce) {
  std::deque<Engine::UdpHost> crowd(600);
  for (Engine::UdpHost& newcomer : crowd) newcomer.Connect("127.0.0.1", Service.GetPort());
  int welcome = 0;
  for (int frame = 0; frame < 20; ++frame) {
    Run(0.1);
    for (Engine::UdpHost& newcomer : crowd) {
      const auto incident = newcomer.Poll(Clock.GetSeconds());
      if (incident && incident->What == Engine::UdpHost::Incident::Kind::Connected) ++welcome;
    }
  }
  EXPECT_EQ(welcome, 600);
}

TEST_F(RoomsTest, TellsWhyAConnectionEndedAndCanConnectAgain) {
  HostRooms();
  A.End->Config.RoomOptions.EmptyRoomTtl = 35'000;
  Join(A);
  Link.Is.Loss = 1;
  Run(20);
  EXPECT_EQ(A.Ear.Take(), "(1 Connection lost: DisconnectByClientTimeout) disconnected ");
  A.End->Connect();
  Run(20);
  EXPECT_EQ(A.Ear.Take(), "(0 Failed to connect: ExceptionOnConnect) disconnected ");
  EXPECT_EQ(AtHost->Take(), "started +1 -1 ");
  Run(10);
  EXPECT_EQ(AtHost->Take(), "stopped ");

  Link.Is.Loss = 0;
  EXPECT_EQ(Join(A), "connected ");
  Run(12, true);
  Run(0.2);
  EXPECT_EQ(A.Ear.Take(), "(1 Connection lost: DisconnectByClientTimeout) disconnected ");
  EXPECT_EQ(Join(A), "connected ");
  Host->Stop();
  Run();
  EXPECT_EQ(A.Ear.Take(), "(1 Connection lost: DisconnectByServerLogic) disconnected ");
}

TEST_F(RoomsTest, WhoeverIsDismissedBeforeARoomMayTryAgain) {
  using namespace Engine::RoomProtocol;
  Engine::UdpHost service;
  ASSERT_TRUE(service.Listen("127.0.0.1", 0, 1));
  A.End->Config.ForceServer = "127.0.0.1:" + std::to_string(service.GetPort());
  A.End->Connect();
  bool isWelcome = false;
  for (int frame = 0; frame < 20; ++frame) {
    Run(0.05);
    const auto incident = service.Poll(Clock.GetSeconds());
    if (!incident || incident->What != Engine::UdpHost::Incident::Kind::Received) continue;
    if (std::exchange(isWelcome, true)) service.Disconnect(incident->Connection, kDismissed);
    service.Send(incident->Connection, Engine::UdpHost::kReliable,
                 Begin(Notice::Welcome).Write<std::uint32_t>(0).Write<std::uint32_t>(0).GetBytes());
  }
  EXPECT_EQ(A.Ear.Take(), "(0 Failed to connect: DisconnectByServerTimeout) disconnected ");
}

TEST_F(RoomsTest, AnActorHostsARoomAndAnswersPingsWhileItIsThere) {
  Actor<PhotonNetworkServer> server(*this), second(*this);
  A.End->Config.RoomOptions.MaxPlayers = 3;
  A.End->Config.CustomPhotonConfig.Enabled = true;
  A.End->SetScheduler(&Scheduler);
  Join(A);
  server.End->Start();
  Run();
  second.End->Start();
  Run();
  EXPECT_EQ(second.Ear.Take(), "(0 There is already a server in the room.) stopped ");
  SendText(*A.End, {.MessageType = 2}, "up");
  Run(20);
  EXPECT_EQ(server.Ear.Take(), "started +1 +3 -3 [2 from 1: up] ");
  EXPECT_EQ(A.Ear.Take(), "");

  server.End->Stop();
  Run(12);
  EXPECT_EQ(A.Ear.Take(), "(5 Server is unresponsive) ");
  A.End->Disconnect();
  Run();
  EXPECT_EQ(A.Service.GetTuning(), Engine::RoomClient::SendTuning());
}

TEST_F(RoomsTest, DamagedDatagramsAndRequestsHarmNobodyElse) {
  Link.Is.Damage = 0.1;
  for (int i = 0; i < 100; ++i) {
    for (Player* player : {&A, &B}) {
      player->End->RegisterReceiver(nullptr);
      player->End->Connect();
      player->Service.RaiseEvent(static_cast<std::uint8_t>(i), std::vector<std::uint8_t>(3000));
      player->Service.SetRoomProperty("key", i);
    }
    Run(0.5);
  }

  using namespace Engine::RoomProtocol;
  std::mt19937 random(1);
  Engine::UdpHost stranger;
  for (int round = 0; round < 200; ++round) {
    const int link = stranger.Connect("127.0.0.1", Service.GetPort());
    for (int i = 0; i < 3; ++i) stranger.Poll(0), Service.Poll();
    auto join = Begin(Request::Join).Write(JoinWay::ExistingOrCreate).WriteText("match");
    WriteOptions(join, {});
    auto raise = Begin(Request::Raise).WriteFlag(true);
    WriteActors(raise, {1, 2});
    WriteEvent(raise, 1, "text");
    auto property = Begin(Request::SetProperty);
    WriteProperty(property, "key", "value");
    const auto greet = Begin(Request::Greet).WriteText("game").WriteText("").Write(0);
    for (auto bytes : {greet.GetBytes(), join.GetBytes(), raise.GetBytes(), property.GetBytes()}) {
      if (random() % 3 == 0) bytes[random() % bytes.size()] = static_cast<std::uint8_t>(random());
      stranger.Send(link, Engine::UdpHost::kReliable, bytes);
    }
    stranger.Flush();
    Service.Poll();
  }

  Link.Is.Damage = 0;
  C.End->Config.RoomName = "another";
  EXPECT_EQ(Join(C), "connected ");
}

}  // namespace
}  // namespace Quarrow::Network
