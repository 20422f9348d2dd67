#include <gtest/gtest.h>

#include "engine/net/rooms/RoomClient.h"
#include "framework/core/io/SystemBinaryReader.h"
#include "game/services/ServiceLocator.h"
#include "game/utils/texts/Localize.h"
#include "tests/game/battle/net/live/LivePlayer.h"

namespace Game::Network::Controllers {
namespace {

using KT::Localize;
namespace Keys = KT::Keys;

class NetworkConnectionsControllerTest : public testing::Test {
 protected:
  void Run(int seconds) {
    for (int frame = 0; frame < seconds * 1000 / kFrameMillis; ++frame) Player.RunFrame(), Backend.RunFrame();
  }
  void StartBattle() {
    Player.Search();
    Run(7);
    ASSERT_GT(Player.Steps, 0);
  }

  MatchBackend Backend{1};
  LivePlayer Player{1, Backend.Router.GetUrl()};
  NetworkConnectionsController& Network = Player.Network;
};

TEST_F(NetworkConnectionsControllerTest, ASearchThatFindsNobodySaysWhetherTheComputerStepsIn) {
  for (const auto& [notification, outcome] :
       {std::pair{R"({"type":503,"ai_fallback":false})", "nobody;"}, {R"({"type":503})", "computer;"}}) {
    Backend.Notification = notification;
    Player.Search();
    Run(2);
    EXPECT_EQ(Player.Take(), outcome);
    EXPECT_FALSE(Network.IsConnecting());
  }
}

TEST_F(NetworkConnectionsControllerTest, ATimeOutInPlainWordsEndsTheSearchWithTheDefaultFallback) {
  Backend.Notification = R"({"type":1})";
  Player.Search();
  Run(2);
  KT::ServiceLocator::GetConnectionManager()->OnError(Quarrow::Base::Error(301, "Match request timed out."));
  EXPECT_EQ(Player.Take(), "computer;");
  EXPECT_FALSE(Network.IsConnecting());
}

TEST_F(NetworkConnectionsControllerTest, AStoppedSearchForgetsItsAttempt) {
  Backend.Notification = R"({"type":1})";
  Player.Search();
  Run(2);
  EXPECT_EQ(Network.GetConnectAttemptUID().size(), 36u);
  Network.StopMatchmaking();
  Run(1);
  EXPECT_EQ(Player.Take(), "stopped;");
  EXPECT_EQ(Network.GetConnectAttemptUID(), "");
  EXPECT_FALSE(Network.IsConnecting());
}

TEST_F(NetworkConnectionsControllerTest, OnlyTheHostCanSayThatTheMatchIsOver) {
  StartBattle();
  EXPECT_EQ(Network.GetPlayerID(), "token1");
  Engine::RoomClient opponent(Engine::World::Get());
  opponent.ConnectToMaster({"127.0.0.1", Backend.Rooms.GetPort()}, "game", "");
  Run(1);
  opponent.JoinRoom("duel");
  Run(1);
  ASSERT_TRUE(opponent.IsInRoom());
  for (const std::uint8_t type : {5, 7, 9, 11})
    opponent.RaiseEvent(type, std::vector<std::uint8_t>(4), {.TargetActors = {1}});
  Run(1);
  EXPECT_EQ(Player.Take() + Player.Result, "");

  SendMessage(*Backend.Transport, {.MessageType = 11}, Quarrow::Lockstep::AttrMessage());
  Run(1);
  EXPECT_EQ(Player.Take(), Localize(Keys::RTMP_GAME_DOES_NOT_EXIST) + ";paused;");
  EXPECT_EQ(Network.GetPlayerID(), "");
  Player.Popup.OnButton();
  EXPECT_EQ(Player.Take(), "restart;");
  EXPECT_EQ(Engine::FindObject("PhotonClient"), nullptr);
  Network.Dispose();
}

TEST_F(NetworkConnectionsControllerTest, AMatchThatNobodyCouldEnterEndsAtTheLeagues) {
  Backend.Link.Is.CarriesDatagrams = false;
  Player.Search();
  Run(24);
  EXPECT_EQ(Player.Take(), "lost;");
  Run(4);
  EXPECT_EQ(Player.Take(), Localize(Keys::RTMP_COULD_NOT_START_BATTLE) + ";");
  EXPECT_TRUE(Network.NeedsReset());
  Player.Popup.WayOn();
  EXPECT_EQ(Player.Take(), "leagues;");
  EXPECT_FALSE(Network.NeedsReset() || Network.IsConnecting());

  Backend.Link.Is.CarriesDatagrams = true;
  StartBattle();
  Run(20);
  EXPECT_EQ(Player.Take(), "") << "nothing is left of the first attempt";
}

TEST_F(NetworkConnectionsControllerTest, GivesUpOnALostRoomWhenTheTimeIsUp) {
  StartBattle();
  Backend.Link.Is.Loss = 1;
  Run(80);
  EXPECT_EQ(Player.Take(), "lost;");
  EXPECT_TRUE(Network.IsReconnectingWithoutReset());
  Run(35);
  EXPECT_EQ(Player.Take(), Localize(Keys::RTMP_NO_CONNECTION_ERROR_MESSAGE) + ";");
  EXPECT_FALSE(Network.IsConnecting());
  Player.Popup.OnButton();
  EXPECT_EQ(Player.Take(), "restart;");
}

TEST_F(NetworkConnectionsControllerTest, EachLossTakesBackWhatWasPlayedBeforeIt) {
  StartBattle();
  for (const char* call : {"the first call", "another one, as soon as the battle goes on"}) {
    Player.StayAway(10);
    for (int frame = 0; frame < 300 && Player.Log.find("back;") == std::string::npos; ++frame)
      Player.RunFrame(), Backend.RunFrame();
    EXPECT_EQ(Player.Take(), "lost;back;") << call;
  }
}

TEST_F(NetworkConnectionsControllerTest, OnALineThatHangsNoCardIsPlayed) {
  StartBattle();
  EXPECT_FALSE(Network.IsClientLagging());
  Backend.Link.Is.Delay = 1.2;
  Run(20);
  EXPECT_TRUE(Network.IsClientLagging());
}

TEST_F(NetworkConnectionsControllerTest, AFailureOfTheHostPausesTheBattleBehindAPopup) {
  StartBattle();
  Backend.Transport->Fail({301, "Matchmaking 482"});
  Run(1);
  EXPECT_EQ(Player.Take(), Localize(Keys::CONFIG_CHANGES_DESCRIPTION) + ";paused;");
  EXPECT_FALSE(Network.IsConnecting() || Network.NeedsReset());
}

TEST_F(NetworkConnectionsControllerTest, AMatchThatIsGoneIsToldOfAboveTheLoadingScreen) {
  Player.StayOutOfTheScene();
  Player.ReturnTo(Backend.DescribeMatch(1));
  EXPECT_EQ(Network.GetConnectAttemptUID(), "first try");
  Run(2);
  EXPECT_EQ(Player.Take(), Localize(Keys::RTMP_GAME_DOES_NOT_EXIST) + ";");
  EXPECT_TRUE(Player.Popup.IsReconnectingFromLogin && Player.Popup.IsAboveLoadingScreen);
  EXPECT_TRUE(Network.NeedsReset());
}

TEST_F(NetworkConnectionsControllerTest, AReturningPlayerAsksUntilTheOldConnectionHasGone) {
  StartBattle();
  Network.StopClient();
  Run(1);
  // To the host, the token is in use on a connection that still stands.
  Backend.Host->OnClientConnected(200);
  Quarrow::IO::SystemBinaryWriter ready;
  Quarrow::Lockstep::PlayerReadyMessage("token1", 0, "").Serialize(ready);
  Quarrow::IO::SystemBinaryReader reader(ready.GetBytes());
  Backend.Host->OnMessageReceived(
      {.MessageType = Quarrow::Lockstep::LockstepMsgType::PlayerReady, .ClientId = 200}, reader);

  Player.ReturnTo(Backend.DescribeMatch(1));
  Run(40);
  EXPECT_FALSE(Network.IsBattleStarted());
  Backend.Host->OnClientDisconnected(200);
  Run(3);
  EXPECT_EQ(Player.Take(), "back after login;");
  EXPECT_EQ(Network.GetClientConnectionState(), ConnectionState::Connected);
}

TEST_F(NetworkConnectionsControllerTest, AResultThatIsLostWithTheLinkIsNotAwaitedForEver) {
  StartBattle();
  Backend.Link.Is.Loss = 1;
  KT::Raise(Events::SendBattleResultsEvent(1, 0, 100, 0));
  Run(9);
  Backend.Link.Is.Loss = 0;
  Run(30);
  EXPECT_EQ(Player.Take(), "lost;" + Localize(Keys::RTMP_BATTLE_END_NO_RESPONSE_FROM_SERVER) + ";paused;");
}

TEST_F(NetworkConnectionsControllerTest, AResultThatTheHostKeepsBackIsNotAwaitedForEver) {
  const auto end = [this](bool isPlayers) {
    if (isPlayers) return KT::Raise(Events::SendBattleResultsEvent(1, 0, 100, 0));
    SendMessage(*Backend.Transport, {.MessageType = Messages::EndBattleMessage::MessageType},
                Messages::EndBattleMessage(1, 0, 100, 0));
  };
  for (const bool isPlayerFirst : {true, false}) {
    StartBattle();
    Backend.Host->SetHasBattleEnded([] { return false; });
    end(isPlayerFirst);
    Run(5);
    end(!isPlayerFirst);
    Run(75);
    EXPECT_EQ(Player.Take(), "") << "it may be slow";
    Run(10);
    EXPECT_EQ(Player.Take(), Localize(Keys::RTMP_BATTLE_END_NO_RESPONSE_FROM_SERVER) + ";paused;");
  }
}

TEST_F(NetworkConnectionsControllerTest, AResultThatComesWhileTheBattleLoadsIsLeftToTheNextLogin) {
  StartBattle();
  Network.StopClient();
  Run(1);
  Player.StayOutOfTheScene();
  Player.ReturnTo(Backend.DescribeMatch(1));
  Run(2);
  SendMessage(*Backend.Transport, {.MessageType = Quarrow::Lockstep::LockstepMsgType::ClientEnd},
              Quarrow::Lockstep::AttrMessage());
  Run(1);
  EXPECT_EQ(Player.Take() + Player.Result, "restart;");
}

TEST_F(NetworkConnectionsControllerTest, ADuelThatIsDecidedBeforeItsStartIsNoDuelWithoutAnOpponent) {
  Player.StayOutOfTheScene();
  Player.Search();
  Run(5);
  SendMessage(*Backend.Transport, {.MessageType = Quarrow::Lockstep::LockstepMsgType::ClientEnd},
              Quarrow::Lockstep::AttrMessage());
  Run(1);
  EXPECT_EQ(Player.Take() + Player.Result, Localize(Keys::RTMP_GAME_DOES_NOT_EXIST) + ";");
  Player.Popup.OnButton();
  EXPECT_EQ(Player.Take(), "restart;");
}

}  // namespace
}  // namespace Game::Network::Controllers
