#include "engine/core/Console.h"
#include "engine/core/Files.h"
#include "engine/core/Text.h"
#include "engine/net/Compression.h"
#include "server/http/Packets.h"
#include "server/net/WebServer.h"
#include "server/world/Prepared.h"
#include "tests/server/BackendTest.h"

namespace Server::Testing {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

using Requests = BackendTest;

TEST_F(Requests, AnUnknownDeviceIsRegisteredAndGetsBackWhatItSaved) {
  Caller& player = AddStranger(3'865'470'566'400'000'123);
  const Dic first = player.TryLogIn().GetJson();
  EXPECT_THAT(first->GetKeys(), ElementsAre("login_data", "generic_data", "game_data"));
  EXPECT_EQ(Text(first, "login_data/user_id"), "3865470566400000123");
  EXPECT_EQ(At(first, "generic_data/ts"), GetNow());
  EXPECT_TRUE(At<bool>(first, "game_data/user/IsFirstLoad"));
  EXPECT_EQ(At(first, "game_data/league_step"), 0);

  player.Command("sync", "{'key': 'data', 'value': {'Name': 'Zoë', 'City': {'Gold': 5}}}");
  EXPECT_EQ(*Find(player.LogIn(), "user"), *Caller::Parse("{'Name': 'Zoë', 'City': {'Gold': 5}}"));
}

TEST_F(Requests, ALoginIsRefusedWithTheStatusThatSaysWhy) {
  Caller& player = Add(Progress::New);
  Caller& thief = AddStranger(player.UserId);
  thief.Token = "guessed";
  EXPECT_EQ(thief.TryLogIn().Status, 480);
  EXPECT_EQ(player.TryLogIn("&privileged_session_token=x").Status, 486);

  Caller& impostor = AddStranger(At<Id>(player.Query("leaderboard"), "top/0/id"));
  EXPECT_EQ(impostor.TryLogIn().Status, 480) << "nobody logs in as a made-up player";

  Server.SetOldestClient("1.10");
  EXPECT_EQ(player.TryLogIn("&client_version=1.9").Status, 285);
  EXPECT_EQ(player.TryLogIn("&client_version=1.10").Status, 200);
  Server.SetIsUnderMaintenance(true);
  EXPECT_EQ(player.TryLogIn("&client_version=1.10").Status, 503);
}

TEST_F(Requests, ALoginComesPackedToWhoeverCanUnpackIt) {
  Caller& player = Add(Progress::Trained);
  const std::size_t size = player.TryLogIn().Body.size();
  const Answer packed = player.Request("POST", player.GetTarget("user/login"),
                                       "security_token=" + player.Token, "Accept-Encoding: deflate,gzip\r\n");
  EXPECT_THAT(packed.Head, HasSubstr("Content-Encoding: gzip"));
  EXPECT_LT(packed.Body.size(), size / 6);
  EXPECT_EQ(Engine::Decompress(packed.Body, Engine::Compression::Gzip, 2 * size).size(), size);
}

TEST_F(Requests, ALoginNamesTheAddressOfTheBackendsPictures) {
  Caller& player = Add(Progress::Trained);
  const Node settings = Find(player.LogIn(), "config/globals/main");
  std::set<std::string> addresses;
  for (const Node& row : settings->AsList()->GetElements()) {
    if (Text(row, "Key").starts_with("StaticsUrl")) addresses.insert(Text(row, "Value"));
  }
  EXPECT_THAT(addresses, ElementsAre(Server.GetUrl()));
}

TEST_F(Requests, AWebPageCannotPlay) {
  Caller& player = Add(Progress::Trained);
  const std::string login = player.GetTarget("user/login"), token = "security_token=" + player.Token;
  EXPECT_EQ(player.Request("POST", login, token, "Origin: https://page.example\r\n").Status, 403);
}

TEST_F(Requests, OnlyThePlayersLatestSessionCounts) {
  Caller& player = Add(Progress::Trained);
  const std::string old = player.Session;
  player.LogIn();
  for (const std::string& session : {old, Add(Progress::Trained).Session, std::string()}) {
    player.Session = session;
    for (const char* what : {"packet", "track", "crash", "exceptions", "purchase/google_play", "user/link",
                             "user/link/confirm", "user/link/mapping", "requests", "query/leaderboard"})
      EXPECT_EQ(player.Post(what, "{}").Status, 482) << what;
  }
  EXPECT_EQ(player.Post("unauthorized/track", "{}").Status, 200);
}

TEST_F(Requests, AMalformedOneGetsAnErrorAndTheNextIsServed) {
  Caller& player = Add(Progress::Trained);
  const std::string packet = player.GetTarget("packet");
  const std::string gzip = "Content-Encoding: gzip\r\n";
  const struct {
    std::string Method, Target, Body, Headers;
    int Status;
  } cases[] = {
      {"POST", packet, "{]", "", 400},
      {"POST", packet, "[]", "", 400},
      {"POST", packet, std::string(2000, '['), "", 400},
      {"POST", packet, R"({"pid": 1, "commands": [null]})", "", 400},
      {"POST", packet, R"({"pid": 1, "ts": 1900000000})", "", 472},
      {"POST", packet, "not packed", gzip, 400},
      {"POST", packet,
       Engine::Compress(std::string(5 << 20, ' ') + "{\"pid\": 1}", Engine::Compression::Gzip), gzip, 400},
      {"POST", packet, "", "Broken header\r\n", 400},
      {"GET", packet, "", "", 405},
      {"GET", player.GetTarget("query/profile.info") + "&id=1'%20OR%201=1--", "", "", 404},
      {"GET", player.GetTarget("query/nothing"), "", "", 404},
      {"GET", "/", "", "", 404},
      {"POST", "/x/device/user/login", "security_token=a", "", 404},
      {"POST", "/copy/from/1/to/2", "", "", 404},
      {"GET", "/../v1/1/x.assetBundle", "", "", 404},
      {"GET", "/deploy/a_b_../../practice/backend_c_d.json", "", "", 404},
  };
  for (const auto& [method, target, body, headers, status] : cases) {
    EXPECT_EQ(player.Request(method, target, body, headers).Status, status)
        << target << " " << body.substr(0, 40);
    EXPECT_EQ(
        player.Request("POST", packet, Engine::Compress("{\"pid\": 1}", Engine::Compression::Gzip), gzip)
            .Status,
        200);
  }

  Wire wire(Engine::Uri(Server.GetUrl()).GetPort(), [this] { Server.Poll(); });
  wire.Write("POST / HTTP/1.1\r\nContent-Length: 99999999\r\n\r\n");
  EXPECT_THAT(wire.ReadThrough("\r\n"), HasSubstr("413"));
  EXPECT_THAT(wire.ReadThrough("}}"), HasSubstr(R"({"error":)")) << "or the client repeats it for ever";

  Wire inChunks(Engine::Uri(Server.GetUrl()).GetPort(), [this] { Server.Poll(); });
  inChunks.Write("POST / HTTP/1.1\r\nTransfer-Encoding: chunked\r\n\r\n0\r\n");
  EXPECT_THAT(inChunks.ReadThrough("\r\n"), HasSubstr("411"));
}

TEST_F(Requests, ARepeatedCommandIsAnsweredAsBeforeAndAppliedOnce) {
  Caller& player = Add(Progress::Veteran);
  const std::string packet = player.MakePacket("open_treasure_chest", Caller::Parse("{'slot': 1}"), "same");
  const Node first = Find(player.Post("packet", packet).GetJson(), "packets/1/commands/same/response");
  EXPECT_GT(At(first, "rewards/gold"), 0);

  Fight(player, 3, 0);
  EXPECT_EQ(*Find(player.Post("packet", packet).GetJson(), "packets/1/commands/same/response"), *first);
  EXPECT_EQ(Count(player.LogIn(), "chests/treasure"), 3) << "the chest that took the slot is still there";
}

TEST_F(Requests, ARefusedCommandLeavesNoTraceAndTheRestOfItsPacketCounts) {
  Caller& player = Add(Progress::Trained);
  const Dic answer = player
                         .Post("packet", ToJson(*Caller::Parse(R"({'pid': 4, 'commands': [
      {'cid': 'a', 'cmd': 'open_chest', 'args': {'chest_type': 'mystery_chest'}},
      {'cid': 'b', 'cmd': 'sync_battle_player', 'args': {'name': 'Much too long a name for anybody to have, really'}},
      {'cid': 'c', 'cmd': 'never_heard_of'}]})")))
                         .GetJson();
  EXPECT_EQ(ErrorOf(Find(answer, "packets/4/commands/b/response")), 400);
  EXPECT_EQ(*Find(answer, "packets/4/commands/c/response"), *MakeDic());
  player.Post("packet", R"({"pid": 5, "acks": ["a"]})");
  EXPECT_EQ(At(player.LogIn(), "chests/mystery/last_open_time"), GetNow());
  EXPECT_EQ(Count(player.Query("profile.info", "id=1"), "deck"), 8);
}

TEST(Packets, ACommandThatFailsIsAnsweredUnlessTheBooksFail) {
  Realm realm(
      Engine::Folders::Get().Assets / "practice", {}, [] { return Quarrow::Utils::DateTime(); }, 1);
  realm.Transact([&] { AddPrepared(realm, {.UserId = 1}); });
  Routes routes;
  routes.Commands["fail"] = [](Realm&, const Player&, const AttrDic&) -> Node {
    throw std::out_of_range("");
  };
  routes.Commands["fill_disk"] = [](Realm&, const Player&, const AttrDic&) -> Node {
    throw Database::Failure("");
  };
  const auto send = [&](const char* commands) {
    const Dic packet = Caller::Parse(std::string("{'pid': 1, 'commands': [") + commands + "]}");
    std::string answer;
    realm.Transact([&] { answer = Packets::Answer(realm, routes, realm.GetPlayer(1), *packet); });
    return Find(ParseJson(answer), "packets/1/commands");
  };
  Engine::Console::SetIsPrinting(false);
  const Node answers = send("{'cid': 'a', 'cmd': 'fail'}, {'cid': 'b', 'cmd': 'unknown'}");
  Engine::Console::SetIsPrinting(true);
  EXPECT_EQ(ErrorOf(Find(answers, "a/response")), 500);
  EXPECT_EQ(*Find(answers, "b/response"), *MakeDic());
  EXPECT_THROW(send("{'cid': 'c', 'cmd': 'fill_disk'}"), Database::Failure) << "the client tries again";
}

TEST_F(Requests, APacketThatOnlyReadsIsForgottenAndGetsNoMoreThanItCanNeed) {
  Caller& sender = Add(Progress::Trained);
  Caller& reader = Add(Progress::Trained);
  const std::string text(500, 'x');
  for (int i = 0; i < 50; ++i)
    sender.Command("messages.send",
                   "{'destination': 2, 'params': {'Subject': '" + text + "', 'Body': '" + text + "'}}");
  std::string commands;
  for (int i = 0; i < 200; ++i)
    commands +=
        std::string(i == 0 ? "" : ", ") + "{'cid': 'c" + std::to_string(i) + "', 'cmd': 'messages.get'}";
  const auto ask = [&] {
    return reader.Post("packet", ToJson(*Caller::Parse("{'pid': 1, 'commands': [" + commands + "]}")));
  };
  const Answer full = ask();
  EXPECT_LT(full.Body.size(), 3u << 20);
  EXPECT_EQ(ErrorOf(Find(full.GetJson(), "packets/1/commands/c0/response")), 0);
  EXPECT_EQ(ErrorOf(Find(full.GetJson(), "packets/1/commands/c199/response")), 413);

  std::vector<std::string> letters;
  for (const Node& letter :
       Find(full.GetJson(), "packets/1/commands/c0/response/msgs")->AsList()->GetElements())
    letters.push_back(Text(letter, "id"));
  reader.Command("messages.delete", ToJson(*MakeDic({{"ids", MakeList(letters)}})));
  EXPECT_EQ(Count(ask().GetJson(), "packets/1/commands/c0/response/msgs"), 0) << "it was read anew";
}

TEST_F(Requests, ASavedGameHasRoomForMoreThanThereIsToHave) {
  Caller& player = Add(Progress::Master);
  const Dic game = GetDic(*player.LogIn(), "user");
  const auto save = [&](std::size_t size) {
    game->SetValue("x", std::string(size, 'x'));
    return ErrorOf(player.Command("sync", ToJson(*MakeDic({{"key", "data"}, {"value", game}}))));
  };
  EXPECT_EQ(save(200'000), 0);
  EXPECT_EQ(save(300'000), 413);
  EXPECT_EQ(Text(player.LogIn(), "user/x").size(), 200'000u) << "the last one is still there";
}

TEST_F(Requests, ALongDaysCommandsAreAppliedOnceAndThoseOfTheLastPacketAlways) {
  Caller& player = Add(Progress::Trained);
  const auto send = [&](const std::string& packet, int count, const std::string& command) {
    std::string commands;
    for (int i = 0; i < count; ++i) {
      const std::string id = packet + "-" + std::to_string(i);
      commands += (i == 0 ? "{'cid': '" : ", {'cid': '") + id + std::string(36 - id.size(), '-') + "', " +
                  command + "}";
    }
    const Answer answer =
        player.Post("packet", ToJson(*Caller::Parse("{'pid': 1, 'commands': [" + commands + "]}")));
    return Find(answer.GetJson(), "packets/1/commands");
  };
  const auto save = [](const std::string& game) {
    return "'cmd': 'sync', 'args': {'key': 'data', 'value': {'N': " + game + "}}";
  };
  for (int hour = 0; hour < 20; ++hour, Wait(kHour))
    send(std::to_string(hour), 180, save(std::to_string(hour)));
  // So does a device that had no room to note that its first save has arrived.
  send("0", 1, save("100"));
  EXPECT_EQ(At(player.LogIn(), "user/N"), 19);

  const auto startBattles = [&](const std::string& packet) {
    Wait(1);
    const List answers = send(packet, 2000, "'cmd': 'start_offline_match'")->AsList();
    EXPECT_EQ(ErrorOf(Find(answers->Get(1999), "response")), 413) << "nobody needs so many";
    return Text(answers->Get(0), "response/battle_id");
  };
  const std::string first = startBattles("a");
  std::string last;
  for (const char* packet : {"b", "c", "d", "e"}) last = startBattles(packet);
  EXPECT_EQ(startBattles("e"), last);
  EXPECT_NE(startBattles("a"), first) << "older answers have made room";
}

TEST_F(Requests, AnAddressBringsAsManyNewcomersAsCanPlayTogether) {
  Caller& player = Add(Progress::Trained);
  int newcomers = 0;
  const auto addOne = [&] {
    Caller& newcomer = AddStranger(100 + newcomers);
    const int status = newcomer.TryLogIn().Status;
    newcomer.HangUp();
    return status == 200;
  };
  while (addOne()) ++newcomers;
  EXPECT_EQ(newcomers, 900);
  EXPECT_EQ(player.TryLogIn().Status, 200);
  Caller elsewhere(
      Server.GetPort(), [this] { Server.Poll(); }, 99, 2);
  EXPECT_EQ(elsewhere.TryLogIn().Status, 200);
  Wait(30);
  EXPECT_TRUE(addOne());
}

TEST(SilentSockets, AreCutUnlessTheyLogIn) {
  Backend server({.GreetingTime = std::chrono::milliseconds(100)});
  const int port = Engine::Uri(server.GetUrl()).GetPort();
  const Pump pump = [&server] { server.Poll(); };
  server.Prepare({1, "token-1", Progress::New});
  Caller player(port, pump, 1);
  player.Greet();

  const std::string upgrade =
      "GET /wamp HTTP/1.1\r\nHost: x\r\nConnection: Upgrade\r\nUpgrade: websocket\r\n"
      "Sec-WebSocket-Version: 13\r\nSec-WebSocket-Key: AAAAAAAAAAAAAAAAAAAAAA==\r\n\r\n";
  Wire silent(port, pump);
  silent.Write(upgrade);
  silent.ReadThrough("\r\n\r\n");
  EXPECT_THROW(silent.Read(1), std::runtime_error);
  EXPECT_EQ(ErrorOf(player.Call("alliance.id")), 0) << "whoever is logged in may be silent";
}

/// Few places, and answers too large for the system's buffers.
class Crowds : public testing::Test {
 protected:
  static constexpr std::size_t kPlaces = 30;

  Crowds() {
    _web.SetHandler([](const WebRequest& request) {
      return request.Path == "/player" ? WebResponse{.IsForPlayer = true}
                                       : WebResponse{.Body = std::string(8 << 20, 'x')};
    });
  }

  Wire& Add(int from, const std::string& words) {
    Wire& wire = _wires.emplace_back(
        _web.GetPort(), [this] { _web.Poll(); }, from);
    wire.Write(words);
    _web.Poll();
    return wire;
  }

  static constexpr char kRequest[] = "GET / HTTP/1.1\r\n\r\n";

 private:
  WebServer _web{"127.0.0.1", 0, std::chrono::minutes(1),
                 std::make_shared<Engine::PeerAccounts>(
                     Engine::PeerAccounts::Limits{.Connections = kPlaces, .Bytes = 400 << 20})};
  std::deque<Wire> _wires;
};

TEST_F(Crowds, ThatSayNothingOrDontReadKeepNobodyOut) {
  for (const char* words : {"", "GET", kRequest}) {
    for (std::size_t i = 0; i < kPlaces; ++i) Add(1, words);
    // From the crowd's own address, and from another one.
    for (const int from : {1, 2}) EXPECT_THAT(Add(from, kRequest).ReadThrough("\r\n"), HasSubstr("200"));
  }
}

TEST_F(Crowds, LeaveASchoolOfPlayersItsConnections) {
  constexpr char kOfPlayer[] = "GET /player HTTP/1.1\r\n\r\n";
  std::vector<Wire*> school;
  for (int i = 0; i < 12; ++i) school.push_back(&Add(1, kOfPlayer));
  for (Wire* player : school) player->ReadThrough("\r\n\r\n");
  for (int i = 0; i < 40; ++i) Add(2 + i % 4, "GET");
  for (Wire* player : school) {
    player->Write(kOfPlayer);
    EXPECT_THAT(player->ReadThrough("\r\n\r\n"), HasSubstr("200"));
  }
}

TEST_F(Requests, AMessageIsPushedUntilItIsAcknowledged) {
  Caller& sender = Add(Progress::Trained);
  Caller& player = Add(Progress::Trained);
  sender.Command("messages.send",
                 "{'destination': '2', 'type': 'invitation', 'params': {'Subject': 'Hi', 'Rewards': [1]}}");
  const auto push = [&](const std::string& acks) {
    return Find(player.Post("packet", "{\"pid\": 1, \"acks\": [" + acks + "]}").GetJson(), "push/commands")
        ->AsList();
  };
  ASSERT_EQ(push("")->GetCount(), 2);
  const Node message = Find(push(""), "1/args/msgs/0");
  EXPECT_EQ(Text(message, "params/Subject"), "Hi");
  EXPECT_EQ(Text(message, "type"), "message");
  EXPECT_EQ(Count(message, "params/Rewards"), 0);

  EXPECT_EQ(push('"' + Text(push(""), "1/cid") + '"')->GetCount(), 1);
  player.Command("messages.delete", "{'ids': ['" + Text(message, "id") + "']}");
  EXPECT_EQ(Count(player.Command("messages.get"), "msgs"), 1);
}

TEST_F(Requests, WhoeverWritesToEverybodyHasToPauseAndPushesOutNobodyElsesMessage) {
  Caller& mate = Add(Progress::Trained);
  Caller& pest = Add(Progress::Trained);
  Caller& player = Add(Progress::Trained);
  const auto write = [&](Caller& sender, int count) {
    std::string commands;
    for (int i = 0; i < count; ++i)
      commands += std::string(i == 0 ? "" : ", ") + "{'cid': '" + std::to_string(GetNow()) + "-" +
                  std::to_string(i) +
                  "', 'cmd': 'messages.send', 'args': {'destination': 3, 'params': {'Subject': 'From " +
                  std::to_string(sender.UserId) + "'}}}";
    const Dic answer =
        sender.Post("packet", ToJson(*Caller::Parse("{'pid': 1, 'commands': [" + commands + "]}"))).GetJson();
    int sent = 0;
    for (const Node& command : Find(answer, "packets/1/commands")->AsList()->GetElements())
      sent += ErrorOf(Find(command, "response")) == 0;
    return sent;
  };
  EXPECT_EQ(write(mate, 60), 60) << "thanks to a whole alliance";
  EXPECT_EQ(write(pest, 2000), 100);
  Wait(60);
  EXPECT_EQ(write(pest, 2000), 10);

  std::map<std::string, int> subjects;
  for (const Node& letter : Find(player.Command("messages.get"), "msgs")->AsList()->GetElements())
    ++subjects[Text(letter, "params/Subject")];
  EXPECT_EQ(subjects["From 1"] + subjects["From 2"], 50);
  EXPECT_GE(subjects["From 1"], 20);
}

TEST_F(Requests, ALinkedAccountLetsASecondDeviceInOnlyWithItsToken) {
  Caller& owner = Add(Progress::Trained);
  Caller& phone = Add(Progress::New);
  const std::string link = "provider_type=fb&external_id=77&fb_access_token=";
  EXPECT_EQ(owner.Post("user/link", "provider_type=fb").Status, 483);
  EXPECT_EQ(owner.Post("user/link", link + "secret").Status, 200);
  EXPECT_EQ(owner.Post("user/link", link + "secret").Status, 266);
  EXPECT_EQ(owner.Post("user/link", "provider_type=fb&external_id=78&fb_access_token=x").Status, 265);
  EXPECT_EQ(phone.Post("user/link", link + "guessed").Status, 484);
  const auto findOwner = [&phone] {
    const std::string ids = "ids=" + Engine::EscapeUrl(R"({"fb": ["77", "1"]})");
    return Text(phone.Post("user/link/mapping", ids).GetJson(), "0/user_id");
  };
  EXPECT_EQ(findOwner(), "1");
  EXPECT_EQ(Count(phone.Query("social_leaderboard", "friends%5Bfb%5D%5B%5D=77"), ""), 1);

  const Answer conflict = phone.Post("user/link", link + "secret");
  EXPECT_GT(At(conflict.GetJson(), "user_info/level"), 0);
  EXPECT_EQ(conflict.Status, 264);
  const std::string confirm = "decision=change&security_token=" + phone.Token + "&confirm_link_token=";
  EXPECT_EQ(phone.Post("user/link/confirm", confirm + "guessed").Status, 483);
  EXPECT_EQ(phone.Post("user/link/confirm", confirm + Text(conflict.GetJson(), "confirm_link_token")).Body,
            "1");
  owner.Token = phone.Token;
  EXPECT_EQ(owner.TryLogIn().Status, 200);

  Caller& tablet = Add(Progress::New);
  const Dic question = tablet.Post("user/link", link + "secret").GetJson();
  tablet.Post("user/link/confirm", "decision=keep&security_token=" + tablet.Token +
                                       "&confirm_link_token=" + Text(question, "confirm_link_token"));
  EXPECT_EQ(findOwner(), "3") << "the account goes with the game that was kept";
}

TEST_F(Requests, AppRequestsWaitUntilTheyAreDeleted) {
  Caller& sender = Add(Progress::New);
  Caller& player = Add(Progress::New);
  sender.Post("requests", R"({"type": "wave", "to": {"qw": ["2"]}})");
  const Dic received = player.Request("GET", player.GetTarget("requests")).GetJson();
  EXPECT_EQ(Text(received, "0/type"), "wave");
  EXPECT_EQ(
      player.Request("DELETE", player.GetTarget("requests") + "&request_ids=x," + Text(received, "0/id"))
          .Body,
      "[]");
}

TEST_F(Requests, NobodyPushesOutAnotherPlayersAppRequest) {
  Caller& player = Add(Progress::New);
  Caller& mate = Add(Progress::New);
  Caller& pest = Add(Progress::New);
  mate.Post("requests", R"({"type": "wave", "to": {"qw": ["1"]}})");
  for (int i = 0; i < 60; ++i) pest.Post("requests", R"({"type": "poke", "to": {"qw": ["1"]}})");
  const Dic received = player.Request("GET", player.GetTarget("requests")).GetJson();
  EXPECT_EQ(Count(received, ""), 50);
  EXPECT_EQ(Text(received, "0/type"), "wave");
}

TEST_F(Requests, AppRequestsReachAllFriendsButNotAgainAndAgain) {
  Caller& player = Add(Progress::Trained);
  Server.AddCrowd(250);
  const Node board = player.Query("leaderboard");
  const auto send = [&](int count) {
    std::vector<std::string> friends;
    for (int i = 0; i < count; ++i) friends.push_back(Text(board, "top/" + std::to_string(i) + "/id"));
    const Dic request = MakeDic({{"to", MakeDic({{"qw", MakeList(friends)}})}});
    return player.Post("requests", ToJson(*request)).Status;
  };
  EXPECT_EQ(send(250), 200) << "to all friends at once";
  for (const int some : {5, 3, 5}) EXPECT_EQ(send(some), 200) << "and to some of them again";
  EXPECT_EQ(ErrorOf(player.Command("messages.send", "{'destination': '1'}")), 0) << "and letters besides";
  EXPECT_EQ(send(250), 409) << "each of them costs the others time";
  Wait(60);
  EXPECT_EQ(send(250), 409) << "and one minute doesn't make up for so many";
  Wait(10 * 60);
  EXPECT_EQ(send(250), 200);
}

TEST_F(Requests, TheTranslationHoldsAllTextsAndIsSentOnce) {
  Caller& anybody = AddStranger(1);
  const std::string path = "/deploy/ebl/ios/prod/ebl_ios_en_prod_0123456789abcdef.json";
  const Answer table = anybody.Request("GET", path);
  EXPECT_TRUE(table.GetJson()->ContainsKey("ALERT_INPUT_HINT"));
  EXPECT_TRUE(table.GetJson()->ContainsKey("TRAINING_CAMP_OPPONENT_KEY"));
  const std::string etag = table.Head.substr(table.Head.find('"'), 18);
  EXPECT_EQ(anybody.Request("GET", path, "", "If-None-Match: " + etag + "\r\n").Status, 304);
}

TEST_F(Requests, NoCacheOnTheWayKeepsAPlayersRanks) {
  Caller& player = Add(Progress::Trained);
  EXPECT_THAT(player.Request("GET", player.GetTarget("query/leaderboard")).Head,
              HasSubstr("Cache-Control: no-store"));
}

TEST_F(Requests, ABundleIsServedAsItWasBuilt) {
  const auto bundle =
      std::filesystem::directory_iterator(Engine::Folders::Get().Assets / "android_etc")->path();
  EXPECT_TRUE(AddStranger(1).Request("GET", "/android_etc/v1_0/7/" + bundle.filename().string()).Body ==
              Engine::ReadFile(bundle));
}

TEST_F(Requests, AnUnreachableBackendCutsAndRefusesAndComesBackAtItsAddress) {
  Caller& player = Add(Progress::Trained);
  Server.SetIsReachable(false);
  EXPECT_THROW(player.Call("alliance.id"), std::runtime_error);
  player.HangUp();
  EXPECT_THROW(player.Command("offers.get"), std::runtime_error);

  Server.SetIsReachable(true);
  EXPECT_GT(Count(player.Command("offers.get"), "offers"), 0);
  EXPECT_EQ(player.Greet()->Get<int>(0), 2);
}

}  // namespace
}  // namespace Server::Testing
