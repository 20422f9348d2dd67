#include "framework/backend/sync/CommandQueue.h"

#include <random>

#include "framework/attributes/AttrList.h"
#include "framework/sync/CommandReceiver.h"
#include "framework/sync/StandardCommands.h"
#include "tests/framework/backend/sync/BackendFixture.h"
#include "tests/framework/backend/tracking/RecordingEventTracker.h"
#include "tests/support/MemoryStorage.h"

namespace Quarrow::ServerSync {
namespace {

using Attributes::MakeDic;
using testing::ElementsAre;
using Testing::FromJson;
using testing::IsEmpty;
using Testing::ToJson;
using Type = CommandQueueErrorType;

/// Its id is its name.
Command Named(const std::string& name, bool atomic = true) {
  return Command(*MakeDic({{"cid", name}, {"cmd", name}, {"atomic", atomic}}));
}

class CommandQueueTest : public Testing::BackendFixture {
 protected:
  CommandQueueTest() {
    queue.SetLoginData(&login);
    queue.SetAppEvents(&app);
    queue.SetCommandReceiver(&receiver);
    queue.SetTrackEvent({&tracker, &ServerEvents::IEventTracker::TrackSystemEvent});
    queue.GeneralError.Add({this, [this](Type type, const Error& error) {
                              journal.push_back(Engine::GetEnumName(type) + ' ' + std::to_string(error.Code));
                            }});
    app.TriggerGameWasLoaded();
  }

  CommandCallback Note(std::string name) {
    return {this, [this, name](const std::shared_ptr<Attr>&, const Error& error) {
              journal.push_back(name + (error.HasError() ? " failed" : " done"));
            }};
  }
  ICommandQueue::Action NoteAction(std::string text) {
    return {this, [this, text] { journal.push_back(text); }};
  }
  void Add(const std::string& name) { queue.Add(Named(name), Note(name)); }

  /// The packet's number, the names of its commands, and each acknowledgement behind a plus sign.
  std::string LastSent() const {
    const auto body = LastBody();
    auto text = body->Get<std::string>("pid");
    for (const auto& command : body->Get("commands")->AsList()->GetElements()) {
      text += ' ' + command->AsDic()->Get<std::string>("cmd");
    }
    for (const auto& id : body->Get("acks")->AsList()->ToList<std::string>()) text += " +" + id;
    return text;
  }

  /// The ids of the states that were sent last, the newest at the end.
  std::vector<std::string> LastSyncIds() const {
    std::vector<std::string> ids;
    for (const auto& command : LastBody()->Get("commands")->AsList()->GetElements()) {
      if (command->AsDic()->Get<std::string>("cmd") == "sync")
        ids.push_back(command->AsDic()->Get<std::string>("cid"));
    }
    return ids;
  }

  /// Of the game, which may log in unless it hears of a delay.
  Base::ErrorDelegate NoteDelay() {
    return {this, [this](const Error& delay) {
              journal.push_back(delay.HasError() ? "wait " + std::to_string(delay.Code) : "login");
            }};
  }

  static constexpr char kMaintenance[] = R"({"generic_data": {"maintenance_data": {}}})";
  static constexpr char kAnswerA[] = R"({"packets": {"1": {"commands": {"a": {"response": {}}}}}})";
  CommandReceiver receiver;
  ServerEvents::RecordingEventTracker tracker;
  CommandQueue queue{&scheduler, http, {.MaxOutOfSyncInterval = 100}};
};

TEST_F(CommandQueueTest, ACommandTravelsIsAnsweredAndAcknowledged) {
  const Command command("open", MakeDic({{"slot", 2}}));
  queue.Add(command, {this, [this](const auto& reply, const Error&) { journal.push_back(ToJson(reply)); }});
  queue.Flush(NoteAction("flushed"));
  queue.Send(NoteAction("sent"));

  const Network::HttpRequest& request = http.Requests.at(0);
  EXPECT_EQ(request.GetUrl()->ToString(), "http://backend.test/packet?session_id=first");
  EXPECT_EQ(request.GetBody(), R"({"commands":[{"cid":")" + command.GetId() +
                                   R"(","cmd":"open","ts":1000,"args":{"slot":2}}],"pid":1,"ts":1000})");
  EXPECT_TRUE(request.GetCompressBody() && request.GetAcceptCompressed());
  EXPECT_EQ(request.GetPriority(), Network::HttpRequestPriority::High);

  http.Answer(200, R"({"packets": {"x": {}, "7": {}, "1": {"commands": {"other": {}, ")" + command.GetId() +
                       R"(": {"response": {"gold": 5, "id": 12345678901}}}}}})");
  EXPECT_THAT(TakeJournal(), ElementsAre(R"({"gold":5,"id":12345678901})", "flushed", "sent"));

  // The acknowledgement travels until a request with it has been answered.
  for (const int status : {503, 200}) {
    Pass(20);
    EXPECT_EQ(LastSent(), "2 +" + command.GetId());
    http.Answer(status, "{}");
  }
  Pass(20);
  EXPECT_EQ(LastSent(), "3");
}

TEST_F(CommandQueueTest, ACommandThatIsNotAtomicHoldsBackItsPacketUntilAFlush) {
  Add("a");
  queue.Add(Named("event", /*atomic=*/false));
  queue.Send(NoteAction("nothing"));
  EXPECT_THAT(TakeJournal(), ElementsAre("nothing"));
  Pass(20);
  EXPECT_EQ(LastSent(), "1");
  http.Answer(200, "{}");
  queue.SetPingEnabled(false);
  Pass(20);
  EXPECT_EQ(http.CountWaiting(), 0);
  queue.Flush();
  app.TriggerWillGoBackground();
  EXPECT_EQ(LastSent(), "2 a event");
}

TEST_F(CommandQueueTest, APacketIsRepeatedUnchangedAndNothingOvertakesIt) {
  queue.SyncChange.Add({this, [this] { journal.push_back(queue.IsSynced() ? "synced" : "lost"); }});
  Add("a");
  queue.Send();
  http.Answer(503);
  Add("b");
  queue.Send(NoteAction("gave up"));
  EXPECT_FLOAT_EQ(http.Requests.back().GetTimeout(), 66);
  now += 101;
  http.Answer(408);
  EXPECT_THAT(TakeJournal(), ElementsAre("lost", "OutOfSync 4", "gave up"));

  queue.Send(NoteAction("sent"));
  EXPECT_EQ(http.Requests.back().GetBody(), http.Requests.front().GetBody());
  http.Answer(200, kAnswerA);
  EXPECT_EQ(LastSent(), "2 b +a");
  EXPECT_FLOAT_EQ(http.Requests.back().GetTimeout(), 60);
  http.Answer(200, R"({"packets": {}})");
  EXPECT_THAT(TakeJournal(), ElementsAre("synced", "a done", "sent"));
  EXPECT_EQ(tracker.Describe().front(), R"(sync.change {"game":{"synced":false}})");
}

TEST_F(CommandQueueTest, EveryOtherFailureIsReported) {
  queue.CommandResponse.Add({this, [this](const Command&, const auto&) { journal.push_back("response"); }});
  queue.CommandError.Add(
      {this, [this](const Command&, const Error&, const auto&) { journal.push_back("error"); }});
  const struct {
    int Status;
    std::string Body;
    std::vector<std::string> Heard;
  } cases[] = {
      {404, R"({"error": {}})", {"HttpResponse 404"}},
      {472, "", {"ClockChange 472"}},
      {482, kAnswerA, {"SessionLost 482"}},
      {200, R"({"error": {"code": 9}})", {"ResponseJson 9"}},
      {200, R"({"packets": {"1": {"error": {"message": "no"}}}})", {"ResponseJson 2", "a failed"}},
      {200,
       R"({"packets": {"1": {"commands": {"a": {"response": {"error": {}}}}}}})",
       {"response", "a failed", "error"}},
  };
  for (const auto& [status, body, heard] : cases) {
    queue.Reset();
    Add("a");
    queue.Send();
    http.Answer(status, body);
    EXPECT_EQ(TakeJournal(), heard) << status << ' ' << body;
  }
  EXPECT_EQ(tracker.Describe().front(),
            R"(errors.sync {"error":{"sync":{"error_type":0,)"
            R"("error_desc":"HTTP Server responded with error code.","error_code":404}}})");
}

TEST_F(CommandQueueTest, WhatTheBackendCannotHaveAnsweredIsNoAnswer) {
  std::vector<std::pair<int, std::string>> pages = {{200, "<html>Welcome to our hotel"},
                                                    {302, ""},
                                                    {200, "[]"},
                                                    {200, "[Hotel] Welcome"},
                                                    {200, R"({"error": "Not signed in"})"},
                                                    {403, "<html>"},
                                                    {403, R"({"message": "Forbidden"})"},
                                                    {403, R"({"error": "Forbidden"})"},
                                                    {404, ""},
                                                    {404, "404 page not found"},
                                                    {/*a false certificate*/ 476, ""}};
  const std::string reply = kAnswerA;
  for (std::size_t length = 0; length < reply.size(); length++)
    pages.emplace_back(200, reply.substr(0, length));
  for (const auto& [status, body] : pages) {
    SCOPED_TRACE(std::to_string(status) + ' ' + body);
    queue.Reset();
    Add("a");
    queue.Send();
    const std::string packet = http.Requests.back().GetBody();
    http.Answer(status, body);
    EXPECT_FALSE(queue.IsSynced());
    Pass(20);
    EXPECT_EQ(http.Requests.back().GetBody(), packet);
    http.Answer(200, kAnswerA);
    ASSERT_THAT(TakeJournal(), ElementsAre("a done"));
  }
  // Nor is it one to a ping.
  Pass(20);
  EXPECT_TRUE(queue.IsSynced());
  http.Answer(200, R"({"error": "Not signed in"})");
  EXPECT_FALSE(queue.IsSynced());
  EXPECT_THAT(TakeJournal(), IsEmpty());
}

TEST_F(CommandQueueTest, AMutatedReplyNeverStopsTheSending) {
  const std::string reply =
      R"({"packets":{"1":{"commands":{"a":{"response":{"error":{"code":1}}}}}},"push":{"commands":[{"cid":"p"}]}})";
  std::mt19937 random(7);
  for (int round = 0; round < 2000; round++) {
    std::string mutated = reply;
    const std::size_t place = random() % reply.size();
    const char* const pieces[] = {"", "null", "[]", "{}", "7", "\"\"", ",", "}", "\xff"};
    mutated.replace(place, random() % 30, pieces[random() % std::size(pieces)]);
    queue.Reset();
    Add("a");
    queue.Send(NoteAction("sent"));
    http.Answer(200, mutated);
    ASSERT_THAT(TakeJournal(), testing::Contains("sent")) << mutated;
  }
}

TEST_F(CommandQueueTest, ALaterReplyMayAnswerTheRestOfAPacket) {
  Add("a");
  Add("b");
  queue.Flush(NoteAction("whole"));
  queue.Send();
  http.Answer(200, kAnswerA);
  Pass(20);
  http.Answer(200, R"({"packets": {"1": {"commands": {"a": {}, "b": {}}}}})");
  EXPECT_THAT(TakeJournal(), ElementsAre("a done", "b done", "whole"));
}

TEST_F(CommandQueueTest, WhatCallbacksThrowStopsNothingAndTheirSendsWait) {
  const auto fail = [](const auto&...) { throw std::runtime_error("a fault"); };
  queue.CommandResponse.Add({this, fail});
  receiver.RegisterCommand("bad", CommandReceiver::CommandCallback(this, fail));
  receiver.RegisterCommand("good", CommandReceiver::CommandCallback(this, [this](const STCCommand& command) {
                             journal.push_back(ToJson(command.GetArgs()));
                             Add("c");
                             queue.Send(NoteAction("second"));
                             EXPECT_EQ(http.CountWaiting(), 0);
                           }));
  queue.Add(Named("a"), {this, fail});
  Add("b");
  queue.Send({this, fail});
  queue.Send(NoteAction("first"));
  http.Answer(200, R"({"packets": {"1": {"commands": {"a": {}, "b": {}}}}, "push": {"commands": {
      "1": {"cid": "x", "cmd": "bad"}, "2": {"cid": "y", "cmd": "unknown"}, "3": {"cid": "z", "cmd": "good"}}}})");
  EXPECT_EQ(LastSent(), "2 c +a +b +x +y +z");
  http.Answer(200, "{}");
  EXPECT_THAT(TakeJournal(), ElementsAre("b done", "{}", "first", "second"));
}

TEST_F(CommandQueueTest, TheAutomaticSyncSendsChangedDataOnceButAlwaysAPacket) {
  int gold = 1;
  queue.SetPingEnabled(false);
  queue.SetAutoSync({this, [&]() -> std::shared_ptr<Attr> {
                       if (gold < 0) throw std::runtime_error("half read");
                       return MakeDic({{"gold", gold}});
                     }});
  for (const auto& [amount, sent] : {std::pair{1, "1 sync"}, {1, "2"}, {2, "3 sync"}}) {
    gold = amount;
    Pass(20);
    EXPECT_EQ(LastSent(), sent);
    http.Answer(200, R"({"packets": {}})");
  }
  gold = -1;
  Pass(20);
  EXPECT_THAT(TakeJournal(), ElementsAre("Exception 5"));
  gold = 3;
  queue.SetAutoSyncEnabled(false);
  Pass(20);
  EXPECT_EQ(http.CountWaiting(), 0);
}

TEST_F(CommandQueueTest, ANewerSyncReplacesTheOlderUnlessTheClockWentBack) {
  queue.Add(SyncCommand("old"), Note("old"));
  const SyncCommand newer(std::vector<std::uint8_t>{1, 2, 3});
  queue.Add(newer, Note("new"));
  app.GetWillGoBackground().Add(0, {this, [this] {
                                      now--;
                                      queue.Add(SyncCommand("from the past"), Note("refused"));
                                    }});
  app.TriggerWillGoBackground();
  EXPECT_THAT(http.Requests.back().GetBody(),
              testing::HasSubstr(R"("args":{"key":"data","value":"AQID"}}],)"));
  EXPECT_EQ(LastSent(), "1 sync");
  http.Answer(200, R"({"packets": {"1": {"commands": {")" + newer.GetId() + R"(": {}}}}})");
  now--;
  app.TriggerWasOnBackground();
  EXPECT_THAT(TakeJournal(), ElementsAre("ClockChange 0", "new done", "old done", "ClockChange 0"));
}

TEST_F(CommandQueueTest, TheLastSyncGoesWithARestartAlsoWhereTheClockWentBack) {
  queue.Add(SyncCommand("before"));
  queue.Flush();
  queue.Send();
  http.Answer(475);
  now -= 3600;
  queue.Add(SyncCommand("after"));
  app.TriggerGameWillRestart();
  EXPECT_THAT(http.Requests.back().GetBody(), testing::HasSubstr(R"("value":"after")"));
  EXPECT_THAT(TakeJournal(), IsEmpty());
}

TEST_F(CommandQueueTest, AStateThatWasOnItsWayAtARestartIsKnownWhenItArrivesAfterTheNewest) {
  queue.Add(SyncCommand("before"));
  queue.Flush();
  queue.Send();
  const std::string onItsWay = LastSyncIds().at(0);
  queue.Add(SyncCommand("after"));
  app.TriggerGameWillRestart();
  EXPECT_THAT(LastSyncIds(), ElementsAre(onItsWay, testing::Ne(onItsWay)));
  EXPECT_THAT(http.Requests.back().GetBody(), testing::ContainsRegex("\"before\".*\"after\""));
}

TEST_F(CommandQueueTest, WithoutASessionThePacketWaits) {
  login.Session.clear();
  Add("a");
  Pass(20);
  EXPECT_THAT(http.Requests, IsEmpty());
  login.Session = "late";
  Pass(20);
  EXPECT_EQ(LastSent(), "1 a");
}

TEST_F(CommandQueueTest, ARestartLosesNoCommandAndReadsNoReply) {
  for (const bool isInFlight : {true, false}) {
    login.Session = "first";
    app.TriggerGameWasLoaded();
    Add("a");
    queue.Send();
    if (!isInFlight) http.Answer(500);
    Add("last");
    app.TriggerGameWillRestart();
    login.Session = "second";

    // A dead connection mustn't hold the rest up, so its request was given up.
    if (isInFlight) http.Answer(475);
    EXPECT_EQ(LastSent(), "2 a last");
    EXPECT_EQ(http.Requests.back().GetUrl()->GetQuery(), "session_id=first");
    http.Answer(482);
    Pass(20);
    EXPECT_EQ(http.CountWaiting(), 0);
    EXPECT_THAT(TakeJournal(), IsEmpty());
  }
}

TEST_F(CommandQueueTest, WhatARestartCouldNotSendGoesBeforeTheNextLogin) {
  login.Session = "first";
  Add("a");
  app.TriggerGameWillRestart();
  login.Session = "second";
  // However often the player tries, and whatever comes in the answer's place.
  const std::pair<int, const char*> failures[] = {{475, ""},
                                                  {655, ""},
                                                  {500, ""},
                                                  {502, "<html>"},
                                                  {504, ""},
                                                  {503, kMaintenance},
                                                  {503, "Unavailable"},
                                                  {200, ""},
                                                  {200, "{}"},
                                                  {403, "<html>"},
                                                  {413, "<html>"},
                                                  {403, R"({"message": "Forbidden"})"}};
  for (const auto& [status, body] : failures) {
    http.Answer(status, body);
    EXPECT_EQ(http.CountWaiting(), 0);
    queue.SendLeftovers(NoteDelay());
    EXPECT_EQ(LastSent(), "1 a");
    EXPECT_EQ(http.Requests.back().GetUrl()->GetQuery(), "session_id=first");
  }
  http.Answer(200, kAnswerA);
  queue.SendLeftovers(NoteDelay());
  EXPECT_EQ(http.CountWaiting(), 0);
  EXPECT_THAT(TakeJournal(),
              ElementsAre("wait 655", "wait 500", "wait 502", "wait 504", "wait 503", "wait 503", "wait 200",
                          "wait 200", "wait 403", "wait 413", "wait 403", "login", "login"));
}

TEST_F(CommandQueueTest, WhereThePacketAloneStillFailsAfterAnHourTheLoginOvertakesIt) {
  using Answer = std::pair<int, std::string>;
  const Answer packet(200, kAnswerA);
  const Answer well(482, "");
  const Answer full(500, "");
  const Answer dead(475, "");
  const Answer page(502, "<html>");
  const Answer closed(503, kMaintenance);
  const struct {
    int Age;
    /// To the packet, and in turn to a question that any backend can answer.
    std::vector<Answer> Answers;
    const char* Heard;
  } cases[] = {{3599, {full}, "wait 500"},
               {3600, {dead, dead}, "wait 475"},
               {3600, {page, page}, "wait 502"},
               {3600, {closed, closed}, "wait 503"},
               {3600, {{403, "<html>"}, {200, "<html>"}}, "wait 200"},
               // The backend has come back, or goes.
               {3600, {page, well, packet}, "login"},
               {3600, {full, well, {482, ""}}, "login"},
               {3600, {full, well, page, closed}, "wait 503"},
               {3600, {full, well, dead, well, full}, "login"},
               // By a clock that was put back.
               {-3600, {dead, well, dead, well, dead}, "login"}};
  for (const auto& [age, answers, heard] : cases) {
    SCOPED_TRACE(answers.front().first);
    Testing::MemoryStorage storage;
    queue.Reset();
    queue.SetStorage(&storage);
    Add("a");
    queue.KeepUnanswered();
    now += age;
    CommandQueue next(nullptr, http);
    next.SetLoginData(&login);
    next.SetStorage(&storage);
    next.SendLeftovers(NoteDelay());
    bool isPacket = true;
    for (const auto& [status, body] : answers) {
      EXPECT_THAT(TakeJournal(), IsEmpty());
      EXPECT_EQ(LastSent(), isPacket ? "1 a" : "");
      EXPECT_EQ(http.Requests.back().GetUrl()->GetQuery(), isPacket ? "session_id=first" : "");
      isPacket = !isPacket;
      http.Answer(status, body, http.CountWaiting() - 1);
    }
    EXPECT_THAT(TakeJournal(), ElementsAre(heard));
  }
}

TEST_F(CommandQueueTest, WhereThatLoginFailsAsWellThePacketWaitsForAnotherHour) {
  Add("a");
  app.TriggerGameWillRestart();
  http.Answer(500);
  now += 3600;
  queue.SendLeftovers(NoteDelay());
  for (const int status : {500, 482, 500, 482, 500}) http.Answer(status);
  for (const int seconds : {0, 3599}) {
    now += seconds;
    queue.SendLeftovers(NoteDelay());
    http.Answer(500);
  }
  EXPECT_THAT(TakeJournal(), ElementsAre("login", "wait 500", "wait 500"));
}

TEST_F(CommandQueueTest, ALoginThatWasMadeAllTheSameHasEndedThePacketsSession) {
  Add("a");
  app.TriggerGameWillRestart();
  app.TriggerGameWasLoaded();
  const std::size_t sent = http.Requests.size();
  http.Answer(500);
  queue.SendLeftovers({});
  EXPECT_EQ(http.Requests.size(), sent);
}

TEST_F(CommandQueueTest, WhatTheLastRunKeptGoesBeforeTheNextLogin) {
  Testing::MemoryStorage storage;
  queue.SetStorage(&storage);
  Add("a");
  queue.Send();
  queue.KeepUnanswered();
  // It waits for the answer to the first, and is kept as well.
  Add("b");
  queue.Send();
  const auto start = [&](CommandQueue& next) {
    next.SetLoginData(&login);
    next.SetStorage(&storage);
    next.SendLeftovers(NoteDelay());
  };

  login.Session.clear();
  const std::string address = std::exchange(login.Address, "http://backend.test/another/player/");
  CommandQueue another(nullptr, http);
  start(another);
  EXPECT_THAT(TakeJournal(), ElementsAre("login"));
  login.Address = address;
  CommandQueue next(nullptr, http);
  start(next);
  EXPECT_EQ(LastSent(), "2 a b");
  EXPECT_EQ(http.Requests.back().GetUrl()->GetQuery(), "session_id=first");
  EXPECT_THAT(TakeJournal(), IsEmpty());
  http.Answer(482, {}, 1);
  CommandQueue last(nullptr, http);
  start(last);
  EXPECT_THAT(TakeJournal(), ElementsAre("login", "login"));
}

TEST_F(CommandQueueTest, WhatHasBeenAnsweredIsKeptNoLonger) {
  Testing::MemoryStorage storage;
  queue.SetStorage(&storage);
  Add("a");
  queue.Send();
  queue.KeepUnanswered();
  http.Answer(475);
  EXPECT_TRUE(storage.Has("UnansweredPacket"));
  queue.Send();
  http.Answer(200, kAnswerA);
  EXPECT_FALSE(storage.Has("UnansweredPacket"));
}

TEST_F(CommandQueueTest, WhatIsKeptIsNeverOlderThanWhatTheBackendHas) {
  for (const bool hasOthers : {false, true}) {
    SCOPED_TRACE(hasOthers);
    Testing::MemoryStorage storage;
    queue.Reset();
    queue.SetStorage(&storage);
    queue.Add(Named("a"),
              {this, [&](const std::shared_ptr<Attr>&, const Error&) { queue.Add(SyncCommand("after")); }});
    queue.Send();
    if (hasOthers) Add("b");
    queue.Add(SyncCommand("before"));
    http.Answer(475);
    queue.Send();
    // What the answer changes leaves with the next packet, and the game dies before it hears of that.
    http.Answer(200, kAnswerA);
    CommandQueue next(nullptr, http);
    next.SetLoginData(&login);
    next.SetStorage(&storage);
    next.SendLeftovers({});
    EXPECT_THAT(http.Requests.back().GetBody(), testing::HasSubstr("\"after\""));
    while (http.CountWaiting() > 0) http.Answer(482);
  }
}

TEST_F(CommandQueueTest, WhatAFullDeviceCannotForgetUndoesNothing) {
  Testing::MemoryStorage storage;
  queue.SetStorage(&storage);
  Add("a");
  queue.Send();
  queue.Add(SyncCommand("before"));
  http.Answer(475);
  // From here on nothing can be written.
  Testing::MemoryStorage full = storage;
  queue.Add(SyncCommand("after"));
  queue.Send();
  http.Answer(200, kAnswerA);
  const std::vector<std::string> sent = LastSyncIds();
  EXPECT_THAT(http.Requests.back().GetBody(), testing::HasSubstr("\"after\""));
  CommandQueue next(nullptr, http);
  next.SetLoginData(&login);
  next.SetStorage(&full);
  next.SendLeftovers({});
  // The backend applies each command once, and goes by its id.
  EXPECT_EQ(LastSyncIds(), sent);
  while (http.CountWaiting() > 0) http.Answer(482);
}

TEST_F(CommandQueueTest, ARestartMayBeginInsideAReply) {
  queue.Add(Named("a"), {this, [this](const auto&, const Error&) {
                           Add("last");
                           app.TriggerGameWillRestart();
                         }});
  queue.Send();
  http.Answer(200, kAnswerA);
  EXPECT_EQ(LastSent(), "2 last");
  app.TriggerGameWasLoaded();
  Add("b");
  queue.Send();
  EXPECT_THAT(LastSent(), testing::StartsWith("1 b"));
}

TEST_F(CommandQueueTest, IgnoredRepliesAllCountAsSuccess) {
  CommandQueue deaf(nullptr, http, {.IgnoreResponses = true});
  EXPECT_THROW(deaf.Start(), Engine::InvalidOperationError);
  deaf.SetLoginData(&login);
  deaf.Add(Named("a"), Note("a"));
  deaf.Flush(NoteAction("whole"));
  deaf.Send();
  http.Answer(500);
  EXPECT_THAT(TakeJournal(), ElementsAre("a done", "whole"));
}

TEST(PacketTest, ComesBackFromItsStoredForm) {
  Packet packet;
  packet.SetId(4);
  EXPECT_FALSE(packet.ToRequestAttr()->ContainsKey("commands"));
  packet.Add(EventCommand("game.funnel", FromJson("{}")));
  packet.Add(Command("bare"));
  Packet copy(*packet.ToAttr());
  EXPECT_EQ(ToJson(copy.ToAttr()), ToJson(packet.ToAttr()));
  EXPECT_EQ(ToJson(copy.ToRequestAttr()), ToJson(packet.ToRequestAttr()));
  EXPECT_EQ(copy.Remove([](const PackedCommand& item) { return !item.Command.IsAtomic(); }), 1);
  EXPECT_TRUE(copy.IsAtomic());
}

}  // namespace
}  // namespace Quarrow::ServerSync
