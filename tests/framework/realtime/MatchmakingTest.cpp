#include "framework/attributes/JsonAttrSerializer.h"
#include "framework/attributes/MakeDic.h"
#include "framework/realtime/matchmaking/HttpMatchmakingServer.h"
#include "framework/realtime/matchmaking/StoredMatchmaking.h"
#include "framework/realtime/matchmaking/WampMatchmakingClient.h"
#include "framework/realtime/matchmaking/WebsocketMatchmakingClient.h"
#include "tests/framework/realtime/SessionFixture.h"
#include "tests/support/FakeHttpClient.h"
#include "tests/support/MemoryStorage.h"

namespace Quarrow::Matchmaking {
namespace {

using Attributes::MakeDic;

constexpr char kMatch[] = R"({"type":502,"match_id":"m","token":"t"})";

class MatchmakingTest : public Connection::SessionFixture,
                        public IMatchmakingClientDelegate,
                        public IMatchmakingServerDelegate {
 protected:
  MatchmakingTest() { Search.AddDelegate(this); }

  void OnWaiting(int seconds) override { Log += "wait " + std::to_string(seconds) + ";"; }
  void OnMatched(const Match& match) override {
    Log += match.Id + match.PlayerId + (match.Running ? " runs;" : ";");
  }
  void OnStopped(bool successful) override { Log += successful ? "stopped;" : "goes on;"; }
  void OnError(const Base::Error& error) override {
    Log += std::to_string(error.Code) + " " + error.Msg + ";";
  }
  void OnMatchInfoReceived(const std::vector<std::uint8_t>& info) override {
    Log.append(info.begin(), info.end());
  }
  void OnResultsReceived(const std::shared_ptr<AttrDic>& results) override {
    Log += Attributes::JsonAttrSerializer().SerializeString(*results);
  }

  /// Answers a call, and gives what is sent next.
  std::string Answer(int request, const std::string& result) {
    Socket.RaiseMessage("[50," + std::to_string(request) + R"(,{},[],{"result":)" + result + "}]");
    Manager.Update();
    return Socket.Take();
  }
  void BeginSearch() {
    Search.Start();
    EXPECT_EQ(Welcome(), R"([48,0,{},"matchmaking.match.find_active_match",[],{"user_id":"42"}])");
    EXPECT_EQ(Answer(0, R"({"found":false})"),
              R"([48,1,{},"matchmaking.match.start",[],{"user_id":"42","connect_id":"attempt"}])");
  }

  WampMatchmakingClient Search{Login, Manager, "attempt"};
};

TEST_F(MatchmakingTest, ASearchOutlastsItsSessionAndFindsTheMatchOnce) {
  BeginSearch();
  Answer(1, R"({"status":"waiting","estimated_time":5})");
  Run(8);
  EXPECT_EQ(Socket.Pings, 2) << "a dead connection would keep the match to itself";
  Socket.Lose();
  Run(2);
  EXPECT_NE(Welcome().find("find_active_match"), std::string::npos);
  EXPECT_EQ(Answer(0, R"({"found":true})"), "");
  // Another player invents a match in the chat.
  Manager.AutosubscribeToTopic("public", {6, "chat"});
  Socket.RaiseMessage(R"([36,6,1,{},[],{"type":502,"match_id":"trap","token":"t"}])");
  Notify(kMatch);
  Notify(kMatch);
  EXPECT_EQ(Take(), "wait 5;mt runs;");
  Run(8);
  EXPECT_EQ(Socket.Pings, 2);
}

TEST_F(MatchmakingTest, ASearchEndsOnlyWhenTheServerAgrees) {
  Search.Cancelled.Add({this, [this] { Log += "cancelled;"; }});
  Search.Stop();
  BeginSearch();
  for (const int request : {2, 3}) {
    Search.Stop();
    Manager.Update();
    Answer(request, request == 2 ? R"({"success":false})" : R"({"success":true,"error":null})");
  }
  Notify(kMatch);
  EXPECT_EQ(Take(), "goes on;cancelled;stopped;");
}

TEST_F(MatchmakingTest, ASearchThatIsStoppedOnADeadLineEnds) {
  BeginSearch();
  Search.Stop();
  Socket.Lose();
  EXPECT_EQ(Take(), "1009 Connection reset;");
}

TEST_F(MatchmakingTest, FailuresOfASearchReachTheDelegates) {
  BeginSearch();
  Answer(1, R"({"error":"banned"})");
  Notify(R"({"type":503,"ai_fallback":false})");
  EXPECT_EQ(Take(), R"(0 Got error: banned;301 {"type":503,"ai_fallback":false};)");
}

TEST_F(MatchmakingTest, AnEndpointOfItsOwnAnswersOnce) {
  const std::pair<const char*, const char*> answers[] = {
      {R"({"match_id":"m","token":"t"})", "wait 3;mt;"},
      {R"({"status":"timeout"})", "wait 3;301 Match request timed out.;"},
      {R"({"error":"full"})", "wait 3;0 Got error: full;"},
      {R"({"status":"waiting"})", "wait 3;wait 0;0 Disconnected without finding match.;"}};
  WebSockets::FakeWebSocket socket;
  socket.SetUrls({"ws://host/find?v=1"});
  WebsocketMatchmakingClient client(&Login, socket);
  client.AddDelegate(this);
  client.SetRoom("friends");
  for (const auto& [answer, outcome] : answers) {
    client.Start();
    EXPECT_EQ(socket.GetUrls().at(0), "ws://host/find?v=1&user_id=42&room=friends");
    socket.RaiseMessage(R"({"status":"waiting","estimated_time":3})");
    socket.RaiseMessage(answer);
    socket.Lose();
    EXPECT_EQ(Take(), outcome);
  }
}

TEST_F(MatchmakingTest, AStoredMatchSparesTheSearchUntilItIsCleared) {
  Testing::MemoryStorage storage;
  Search.RemoveDelegate(this);
  StoredMatchmakingClient client(Search, std::make_unique<AttrMatchStorage>(storage));
  client.AddDelegate(this);
  client.Start();
  Welcome();
  Notify(kMatch);
  client.Start();
  Manager.Update();
  EXPECT_EQ(Take() + Socket.Take(), "mt runs;mt runs;");
  client.Clear();
  EXPECT_FALSE(storage.Has("matchmaking"));
}

TEST_F(MatchmakingTest, AHostAsksTheBackendForTheMatchAndReportsItsEnd) {
  Testing::FakeHttpClient http;
  HttpMatchmakingServer server(http);
  server.AddDelegate(this);
  EXPECT_THROW(server.LoadInfo("m"), Engine::InvalidOperationError);
  server.SetBaseUrl("http://host/api/");
  server.LoadInfo("m");
  http.Answer(200, "info;");
  EXPECT_EQ(http.Requests.at(0).GetUrl()->ToString(), "http://host/api/matchmaking/start_match?match_id=m");
  for (const char* body : {"", R"({"t":2})", "{]"}) {
    server.NotifyResults("m", MakeDic({{"t", 1}}), MakeDic());
    http.Answer(200, body);
  }
  EXPECT_EQ(Take(), R"(info;{"t":1}{"t":2}0 Error reading data;)");
}

}  // namespace
}  // namespace Quarrow::Matchmaking
