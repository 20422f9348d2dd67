#include "framework/realtime/lockstep/LockstepNetworkServer.h"

#include <gtest/gtest.h>

#include "framework/attributes/AttrDic.h"
#include "framework/core/TimeUtils.h"
#include "framework/realtime/transport/LocalNetwork.h"
#include "tests/framework/realtime/TestCommand.h"

namespace Quarrow::Lockstep {
namespace {

using Attributes::AttrDic;
using CustomEvent = LockstepNetworkServer::CustomEvent;
namespace Type = LockstepMsgType;

std::shared_ptr<Attr> ResultOf(int banners) {
  auto result = Engine::Make<AttrDic>();
  result->SetValue("banners", banners);
  return result;
}

std::vector<std::uint8_t> Text(std::string_view text) {
  return {text.begin(), text.end()};
}

/// A player's connection, seen from the wire. It writes down the types of the messages that come.
class Seat final : public Network::INetworkMessageReceiver, public Engine::Watched {
 public:
  explicit Seat(Network::LocalNetworkServer& server) : Client(&server) { Client.RegisterReceiver(this); }

  void OnMessageReceived(const Network::NetworkMessageData& data, IO::IReader& reader) override {
    Log += std::to_string(data.MessageType) + " ";
    if (data.MessageType == Type::ClientStart) Start = IO::Read<ClientStartMessage>(reader);
    if (data.MessageType == Type::ClientEnd) End = IO::Read<AttrMessage>(reader).Data;
    if (data.MessageType == Type::Turn) reader.ReadBytes(5), TurnPlayer = reader.ReadByte();
    if (data.MessageType == Type::ClientConnectionStatus)
      Status = IO::Read<ClientChangedConnectionStatusMessage>(reader);
  }
  void Send(std::uint8_t type, const IO::INetworkShareable& body) {
    SendMessage(Client, {.MessageType = type}, body);
  }
  void Announce(const std::string& token, int turn = 0) {
    Send(Type::PlayerReady, PlayerReadyMessage(token, turn, "1.2"));
  }
  std::string Join(const std::string& token) {
    Client.Connect();
    Announce(token);
    return Take();
  }
  void Command() { Send(Type::Command, ServerCommandData(9, 200, {1, 5})); }
  void Finish(int banners) { Send(Type::PlayerFinish, AttrMessage(ResultOf(banners))); }
  std::string Take() { return std::exchange(Log, {}); }

  Network::LocalNetworkClient Client;
  std::string Log;
  ClientStartMessage Start;
  std::shared_ptr<Attr> End;
  ClientChangedConnectionStatusMessage Status;
  int TurnPlayer = -1;
};

class LockstepNetworkServerTest : public testing::Test, public Engine::Watched {
 protected:
  LockstepNetworkServerTest() {
    Utils::TimeUtils::SetDeviceClock([] { return s_now; });
    Host.SetHasBattleEnded({this, [this] { return HasEnded; }});
    Host.OnCustomEvent.Add({this, [this](CustomEvent event, const std::shared_ptr<AttrDic>& data) {
                              Events.push_back(event);
                              EventData = data;
                            }});
    Host.SetSendTrack({this, [this](const std::string& name, const std::shared_ptr<AttrDic>& data,
                                    const Base::ErrorDelegate&) { Tracked.emplace_back(name, data); }});
    Server.Start();
  }
  ~LockstepNetworkServerTest() override { Utils::TimeUtils::SetDeviceClock(nullptr); }

  void StartMatch() {
    A.Join("a");
    B.Join("b");
    A.Take();
    Host.Update(2000);
  }
  void Wait(int seconds) {
    s_now += std::chrono::seconds(seconds);
    Host.Update();
  }

  static inline Utils::DateTime s_now = Utils::TimeUtils::Epoch + std::chrono::hours(24);
  bool HasEnded = false;
  std::vector<CustomEvent> Events;
  std::shared_ptr<AttrDic> EventData;
  std::vector<std::pair<std::string, std::shared_ptr<AttrDic>>> Tracked;
  Network::LocalNetworkServer Server;
  LockstepNetworkServer Host{Server, nullptr, nullptr};
  Seat A{Server}, B{Server}, C{Server};
};

TEST_F(LockstepNetworkServerTest, StartsWhenAllAreReadyAndSendsThemTheTurns) {
  EXPECT_EQ(A.Join("a"), "5 ");
  A.Command();
  EXPECT_FALSE(Host.IsRunning());
  EXPECT_EQ(B.Join("b"), "5 7 ");
  EXPECT_EQ(A.Take(), "7 ");
  EXPECT_EQ(A.Start.StartTime, -3000);
  EXPECT_EQ(A.Start.PlayerIds, (std::vector<std::string>{"a", ""})) << "only b may take that seat";
  Host.Update(2100);
  EXPECT_EQ(A.Take(), "4 ");
  B.Command();
  Host.Update(100);
  EXPECT_EQ(A.Take(), "3 ");
  // The number that the command claimed was another's.
  EXPECT_EQ(A.TurnPlayer, 1);
}

TEST_F(LockstepNetworkServerTest, KeepsEverySeatForItsPlayer) {
  StartMatch();
  EXPECT_EQ(C.Join("a"), "5 ");
  EXPECT_EQ(Host.FindClientId("a"), A.Client.GetClientId());
  B.Announce("c");
  EXPECT_FALSE(Host.FindClientByPlayerId("c"));
  // Ids are given again: the record of the one who left must not answer for the newcomer.
  A.Client.Disconnect();
  Seat late(Server);
  late.Client.Connect();
  EXPECT_EQ(late.Client.GetClientId(), 1);
  EXPECT_FALSE(Host.FindClientByClientId(1));
  C.Take();
  C.Announce("a");
  EXPECT_EQ(C.Take(), "7 ");
  EXPECT_EQ(Host.FindClientByPlayerId("a")->PlayerNumber, 0);
  EXPECT_THROW(Host.FindClientId("nobody"), Engine::KeyNotFoundError);
}

TEST_F(LockstepNetworkServerTest, BringsAReturningPlayerUpToDate) {
  LockstepConfig config;
  config.MaxSkippedEmptyTurns = 4;
  Host.SetConfig(config);
  StartMatch();
  Host.Update(400);
  A.Client.Disconnect();
  EXPECT_EQ(B.Take(), "4 10 ");
  EXPECT_FALSE(B.Status.Connected);
  B.Command();
  Host.Update(300);
  EXPECT_EQ(B.Take(), "3 ");
  A.Client.Connect();
  A.Take();
  A.Announce("a", 3);
  // Turns 3 to 6; the two empty ones that were held back aren't sent to it a second time.
  EXPECT_EQ(A.Take(), "7 4 3 4 4 ");
  EXPECT_EQ(A.Start.StartTime, -300);
  EXPECT_EQ(B.Take(), "10 4 ");
  EXPECT_TRUE(B.Status.Connected);
  A.Announce("a", 7);
  EXPECT_EQ(B.Take(), "") << "that is no news";
  Host.Update(300);
  EXPECT_EQ(A.Take(), "");
  A.Client.Disconnect();
  A.Client.Connect();
  A.Announce("a", -2'000'000'000);
  B.Take();
  A.Client.Disconnect();
  A.Join("a");
  EXPECT_TRUE(B.Status.Connected);
}

TEST_F(LockstepNetworkServerTest, EndsWithEverybodysResult) {
  StartMatch();
  A.Finish(1);
  EXPECT_TRUE(Host.IsRunning());
  Host.MatchFinished.Add(
      {this, [](LockstepNetworkServer::Results& results, AttrDic&) { results[1] = ResultOf(2); }});
  HasEnded = true;
  Host.SimulationEnded();
  EXPECT_TRUE(Host.IsRunning());
  A.Take();
  B.Take();
  B.Finish(3);
  EXPECT_FALSE(Host.IsRunning());
  EXPECT_EQ(A.Take() + B.Take(), "9 9 ");
  EXPECT_TRUE(Attr::Equals(A.End, ResultOf(1)));
  EXPECT_TRUE(Attr::Equals(B.End, ResultOf(2)));
  EXPECT_EQ(Tracked.back().first, "multiplayer.lockstep.match_corrected");
  EXPECT_EQ(Tracked.back().second->GetKeys(),
            (std::vector<std::string>{"unique_id", "ver", "match_result", "match_result_corrected"}));
  C.Join("c");
  EXPECT_FALSE(Host.IsRunning());
}

TEST_F(LockstepNetworkServerTest, WaitsForResultsOnlySoLong) {
  StartMatch();
  A.Finish(1);
  Host.SimulationEnded();
  Wait(9);
  EXPECT_TRUE(Host.IsRunning());
  Wait(1);
  EXPECT_FALSE(Host.IsRunning());
  EXPECT_EQ(Events, std::vector{CustomEvent::PlayerSaidGameEnded});
  EXPECT_EQ(EventData->GetKeys(),
            (std::vector<std::string>{"turn_number", "player0_finished", "player1_finished", "detail"}));
  EXPECT_TRUE(EventData->Get<bool>("player0_finished"));
  EXPECT_FALSE(EventData->Get<bool>("player1_finished"));
}

TEST_F(LockstepNetworkServerTest, StartsWithoutAPlayerWhoDoesntCome) {
  LockstepServerConfig config;
  config.AllowBattleStartWithOnePlayerConnected = config.AllowBattleStartWithOnePlayerReady = true;
  Host.SetServerConfig(config);
  Wait(1000);
  A.Join("a");
  Wait(9);
  EXPECT_FALSE(Host.IsRunning());
  Wait(1);
  EXPECT_TRUE(Host.IsRunning());
  EXPECT_EQ(Events, std::vector{CustomEvent::TimedOutWithoutAllPlayers});
}

TEST_F(LockstepNetworkServerTest, AsksMatchmakingWhoPlays) {
  struct Matchmaking final : Quarrow::Matchmaking::IMatchmakingServer, Engine::Watched {
    bool IsEnabled() const override { return true; }
    std::string GetVersion() const override { return ""; }
    void SetVersion(const std::string&) override {}
    void SetClientsVersions(const std::shared_ptr<AttrDic>& value) override { Versions = value; }
    void AddDelegate(Quarrow::Matchmaking::IMatchmakingServerDelegate*) override {}
    void RemoveDelegate(Quarrow::Matchmaking::IMatchmakingServerDelegate*) override {}
    void LoadInfo(const std::string&) override { ++Requests; }
    void NotifyResults(const std::string&, const std::shared_ptr<AttrDic>& results,
                       const std::shared_ptr<AttrDic>&) override {
      Results = results;
    }
    std::shared_ptr<AttrDic> Versions, Results;
    int Requests = 0;
  } matchmaking;
  LockstepNetworkServer host(Server, &matchmaking, nullptr);
  host.MatchFinished.Add(
      {this, [](LockstepNetworkServer::Results&, AttrDic& customData) { customData.SetValue("x", 1); }});
  StartMatch();
  EXPECT_FALSE(host.IsRunning());
  EXPECT_EQ(matchmaking.Requests, 1);
  EXPECT_EQ(matchmaking.Versions->Get<std::string>("b"), "1.2");
  EXPECT_THROW(host.OnMatchInfoReceived(Text("[]")), Engine::FormatError);
  host.OnMatchInfoReceived(
      Text(R"({"player1_token": "b", "player_1": {"id": 77}, "player2_token": "never came"})"));
  EXPECT_TRUE(host.IsRunning());
  EXPECT_EQ(host.FindClientByPlayerId("b")->PlayerId, 77);
  EXPECT_EQ(host.FindClientByPlayerId("never came")->PlayerNumber, 2);
  A.Finish(2);
  host.SetHasBattleEnded({this, [] { return true; }});
  B.Finish(1);
  EXPECT_EQ(matchmaking.Results->GetKeys(), (std::vector<std::string>{"a", "b"}));
  A.Take();
  B.Take();
  auto results = Engine::Make<AttrDic>();
  results->SetValue("never came", 1);
  results->SetValue("b", 5);
  host.OnResultsReceived(results);
  EXPECT_EQ(A.Take() + B.Take(), "9 ");
}

TEST_F(LockstepNetworkServerTest, NeedsNobodyWhoKnowsTheEnd) {
  Host.SetHasBattleEnded({});
  StartMatch();
  A.Finish(1);
  EXPECT_EQ(Events, std::vector{CustomEvent::HasBattleEndedFuncIsNull});
  EXPECT_TRUE(Host.IsRunning());
}

TEST_F(LockstepNetworkServerTest, PlaysAlongWithALocalPlayer) {
  LockstepCommandFactory factory;
  factory.Register<TestCommand>(1);
  LockstepClient client(nullptr);
  std::string log;
  client.RegisterCommandLogic<TestCommand>(Engine::Callback<void(const TestCommand&, std::uint8_t)>(
      this, [&](const TestCommand& command, std::uint8_t player) {
        log += std::to_string(player) + ":" + std::to_string(command.Value) + " ";
        if (command.Value == 5) throw std::runtime_error("no");
      }));
  Host.CommandFailed.Add({this, [&log](const Base::Error& error, std::uint8_t player) {
                            log += error.Msg + " of " + std::to_string(player) + " ";
                          }});
  Host.RegisterLocalClient(client, factory);
  A.Join("a");
  Host.LocalPlayerReady("local");
  EXPECT_TRUE(Host.IsRunning());
  EXPECT_EQ(A.Start.PlayerIds, (std::vector<std::string>{"a", ""}));
  for (int i = 0; i < 31; ++i) Host.Update(100);
  client.AddPendingCommand(std::make_shared<TestCommand>(4));
  A.Command();
  // A length that isn't the command's own would spoil what comes after it.
  A.Send(Type::Command, ServerCommandData(10, 0, {1, 6, 6}));
  for (int i = 0; i < 20; ++i) Host.Update(100);
  EXPECT_EQ(log, "1:4 0:5 Command failed: no of 0 ");
  Host.Dispose();
  EXPECT_FALSE(client.IsRunning());
}

TEST_F(LockstepNetworkServerTest, APlayerWhoReturnsAfterTheEndOnlyHearsThatItIsOver) {
  StartMatch();
  B.Client.Disconnect();
  HasEnded = true;
  A.Finish(3);
  A.Take();
  B.Take();
  EXPECT_EQ(B.Join("b"), "5 11 ");
  EXPECT_EQ(A.Take(), "");
  EXPECT_EQ(Host.GetPhase(), LockstepNetworkServer::Phase::Ended);
}

TEST_F(LockstepNetworkServerTest, AMatchEndsOnce) {
  StartMatch();
  A.Finish(3);
  HasEnded = true;
  B.Finish(0);
  A.Take();
  Host.SimulationEnded();
  Wait(100);
  EXPECT_EQ(A.Take(), "");
}

TEST_F(LockstepNetworkServerTest, WithAFactoryAnUnreadableCommandEntersNoTurn) {
  LockstepCommandFactory factory;
  factory.Register<TestCommand>(1);
  Host.SetCommandFactory(&factory);
  StartMatch();
  A.Send(Type::Command, ServerCommandData(8, 200, {77, 5}));
  B.Command();
  Host.Update(200);
  IO::SystemBinaryWriter recording;
  EXPECT_NO_THROW(Host.SerializeConfirmedTurns(factory, recording));
  EXPECT_EQ(A.TurnPlayer, 1);
}

}  // namespace
}  // namespace Quarrow::Lockstep
