/*
 * Checks how tracked events reach the backend: as commands in the queue, in batches to /track with
 * a running number, or in batches to /unauthorized/track without one. The recorded HTTP requests
 * wait until a test answers them, and Send returns false while a batch to /track is unanswered.
 * The order of tracking, sending and answering therefore decides what each batch holds. Callbacks
 * and GeneralError write to one journal, which shows who heard of an outcome and when.
 */
#include "framework/attributes/AttrList.h"
#include "framework/backend/tracking/QuarrowEventTracker.h"
#include "framework/services/hardware/EmptyDeviceInfo.h"
#include "tests/framework/backend/sync/BackendFixture.h"
#include "tests/framework/backend/sync/RecordingCommandQueue.h"

namespace Quarrow::ServerEvents {
namespace {

using Attributes::MakeDic;
using testing::ElementsAre;
using testing::IsEmpty;

// Follows from the values that the fixture gives the device. Both of its braces are closed, so an
// expected text has only to close what surrounds it.
constexpr char kMobile[] =
    R"("client":{"mobile":{"uid":"u","device":"","language":"en","country":"","adid":"","adid_enabled":false,"os":""}})";

class EventTrackerTest : public Testing::BackendFixture {
 protected:
  EventTrackerTest() {
    device.Uid = "u";
    device.Platform = "android";
    device.AppInfo->Language = "en";
    device.AppInfo->ShortVersion = "1.2";
    device.AppInfo->Version = "34";
    tracker.SetServices(
        {.HttpClient = &http, .LoginData = &login, .DeviceInfo = &device, .CommandQueue = &queue});
    tracker.SetAppEvents(&app);
    tracker.GeneralError.Add({this, [this](EventTrackerErrorType type, const Base::Error&) {
                                journal.push_back(Engine::GetEnumName(type));
                              }});
  }

  // The code follows the name: a0 is a success, a482 a failure with that code.
  ErrorDelegate Note(std::string name) {
    return {this,
            [this, name](const Base::Error& error) { journal.push_back(name + std::to_string(error.Code)); }};
  }
  /// The requests since the last call: each as its path and the names of its events, with their numbers.
  std::vector<std::string> TakeSent() {
    // Taking the requests empties the list, so a test that needs http.Requests itself has to look
    // before this call.
    std::vector<std::string> batches;
    for (const auto& request : std::exchange(http.Requests, {})) {
      std::string& text = batches.emplace_back(request.GetUrl()->GetPath());
      for (const auto& record :
           Testing::FromJson(request.GetBody())->AsDic()->Get("events")->AsList()->GetElements()) {
        // A record without a number shows as its bare name, as Errors.Sync does beside
        // battle.steps1.
        Event event("");
        event.FromAttr(*record);
        text += ' ' + event.Name + (event.Num == Event::NoNum ? "" : std::to_string(event.Num));
      }
    }
    return batches;
  }

  Hardware::EmptyDeviceInfo device;
  ServerSync::RecordingCommandQueue queue;
  // Declared last and so destroyed first, while the device and the queue that it was given still
  // exist.
  QuarrowEventTracker tracker{&scheduler, false, {.MaxOutOfSyncInterval = 100}};
};

TEST_F(EventTrackerTest, EachEventTakesItsRoad) {
  tracker.DataSetup.Add([](AttrDic& data) { data.SetValue("level", 3); });
  tracker.TrackEvent("Errors.Sync");
  tracker.TrackEvent("game.visit", nullptr, Note("visit"));
  tracker.TrackSystemEvent("battle.steps", MakeDic({{"id", 1}}));
  EXPECT_TRUE(tracker.Send());

  // The version joins 1.2 and 34, and the level from DataSetup comes after the event's own id.
  // Errors.Sync went out before this request.
  EXPECT_EQ(http.Requests.back().GetBody(),
            std::string(R"({"common":{"plat":"android","ver":"1.2-34","ts":1000,"dts":0,)") + kMobile +
                R"(},"events":[{"type":"battle.steps","ts":1000,"data":{"id":1,"level":3},"num":1}]})");
  EXPECT_THAT(TakeSent(), ElementsAre("/unauthorized/track Errors.Sync", "/track battle.steps1"));
  EXPECT_THAT(queue.Describe(),
              ElementsAre(std::string(R"(event {"type":"game.visit","data":{"level":3,)") + kMobile + "}}"));
  // A queued event hears its outcome through the callback of its command, here with code 7.
  queue.Answer(0, "{}", Base::Error(7));
  EXPECT_THAT(journal, ElementsAre("visit7"));
}

TEST_F(EventTrackerTest, TheShortcutsWriteTheirDocuments) {
  tracker.TrackFunnel({.Step = "3002", .Type = "levels"});
  // The game value passed here gives way to the dictionary that holds the level.
  tracker.TrackLevelUp(7, MakeDic({{"game", 1}}));
  // The negative amount makes this a spending and is written without its sign: 30 of a possible
  // 50, so 20 are lost. The caller's own entry in operation is kept.
  tracker.TrackResource({.ResourceName = "gold",
                         .Amount = -30,
                         .AdditionalData = MakeDic({{"operation", MakeDic({{"own", 1}})}}),
                         .PotentialAmount = -50,
                         .IsExcessLost = true});
  using testing::StartsWith;
  // Only the beginnings are compared, since more data follows in each command.
  EXPECT_THAT(
      queue.Describe(),
      ElementsAre(
          StartsWith(R"(event {"type":"game.funnel","data":{"funnel":{"step":"3002","type":"levels",)"
                     R"("auto_completed":false},)"),
          StartsWith(R"(event {"type":"game.level_up","data":{"game":{"basic":{"level":7}},)"),
          StartsWith(R"(event {"type":"economy.gold_spending","data":{"operation":{"own":1,"category":"",)"
                     R"("subcategory":"","amount":30,"potential_amount":50,"lost_amount":20,"type":"gold"},)"
                     R"("material":{"name":"","id":0,"rarity_name":"","rarity_id":0},)"
                     R"("rune":{"name":"","id":0},"item":{"reference":""},)")));
}

TEST_F(EventTrackerTest, EventsKeepTheirNumbersUntilTheyArriveButUrgentOnesAreTriedOnce) {
  login.Session.clear();
  // Without a session the event keeps its place and its number 1, and nothing is sent.
  tracker.TrackSystemEvent("a", nullptr, Note("a"));
  tracker.Send();
  EXPECT_THAT(TakeSent(), IsEmpty());

  login.Session = "first";
  // Goes out at once and takes a along, so b is too late for the first batch.
  tracker.TrackUrgentSystemEvent("urgent", nullptr, Note("urgent"));
  tracker.TrackSystemEvent("b", nullptr, [](const Base::Error&) { throw std::runtime_error("a fault"); });
  // All three calls find the first batch unanswered. Together they bring one more batch, which
  // leaves once the 500 has arrived, without a further Send.
  for (int i = 0; i < 3; i++) EXPECT_FALSE(tracker.Send());
  http.Answer(500);
  // This is past the interval of 100, so the 503 brings OutOfSync where the 500 brought none.
  now += 101;
  http.Answer(503);
  EXPECT_TRUE(tracker.Send());
  http.Answer(200);
  // The callback of b threw during the 200, yet the tracker is ready again; with no event left,
  // this call makes no request.
  EXPECT_TRUE(tracker.Send());
  EXPECT_THAT(TakeSent(), ElementsAre("/track a1 urgent2", "/track a1 b3", "/track a1 b3"));
  EXPECT_THAT(journal, ElementsAre("urgent500", "OutOfSync", "a0"));
}

TEST_F(EventTrackerTest, ARefusalEndsTheEventsAndIsReported) {
  // A code in the body goes before the status: 400 with code 482 is a lost session. Without such a
  // code the status takes its place, as in the last two rows.
  const struct {
    int Status;
    const char* Body;
    std::vector<std::string> Heard;
  } cases[] = {{400, R"({"error": {"code": 482}})", {"a482", "SessionLost"}},
               {400, R"({"error": {"code": 10}})", {"a10", "HttpResponse"}},
               {400, R"({"error": {}})", {"a400", "HttpResponse"}},
               {482, "<html>", {"a482", "SessionLost"}}};
  for (const auto& [status, body, heard] : cases) {
    tracker.TrackSystemEvent("a", nullptr, Note("a"));
    tracker.Send();
    http.Answer(status, body);
    // A single entry for a in each round shows that the refused event isn't kept for the next one.
    EXPECT_EQ(TakeJournal(), heard) << body;
  }
}

TEST_F(EventTrackerTest, APageFromElsewhereEndsNoEvent) {
  tracker.TrackSystemEvent("a", nullptr, Note("a"));
  for (const int status : {200, 403, 200}) {
    tracker.Send();
    EXPECT_THAT(TakeJournal(), testing::IsEmpty());
    // A page of HTML doesn't settle the event, be it with 200 or 403, so the next round sends it
    // again. The third request gets a 200 with an empty body, which does.
    http.Answer(status, http.Requests.size() < 3 ? "<html>" : "");
  }
  EXPECT_THAT(TakeJournal(), ElementsAre("a0"));
}

TEST_F(EventTrackerTest, AsksLessAndLessOftenWhileTheBackendIsOutOfReach) {
  app.TriggerGameWasLoaded();
  tracker.GeneralError.Clear();
  // Returns how many requests were made in that time, in steps of 5 seconds. Each step tracks an
  // event, so a low count means that the tracker holds back, not that it has nothing to send.
  const auto countIn = [this](int seconds, int status) {
    const std::size_t before = http.Requests.size();
    for (int i = 0; i < seconds; i += 5) {
      tracker.TrackSystemEvent("errors.more");
      Pass(5);
      if (http.CountWaiting() > 0) http.Answer(status);
    }
    return http.Requests.size() - before;
  };
  EXPECT_EQ(countIn(600, 200), 120u);
  // The same time brought 120 requests while the answers were 200.
  EXPECT_LE(countIn(600, 475), 14u);
  // It notices the line within a minute, and then goes on as before.
  countIn(60, 200);
  // The full pace again: 60 seconds in steps of 5 are 12 requests.
  EXPECT_EQ(countIn(60, 200), 12u);
}

TEST_F(EventTrackerTest, FollowsTheAppThroughARestart) {
  app.TriggerGameWasLoaded();
  Pass(5);
  http.Answer(200);
  // Sends its event at once; no time has to pass before the answer.
  app.TriggerWillGoBackground();
  http.Answer(200);
  EXPECT_THAT(TakeSent(), ElementsAre("/unauthorized/track game.start game.loaded",
                                      "/unauthorized/track game.background"));

  tracker.TrackUrgentSystemEvent("a");
  http.Answer(200);
  tracker.TrackSystemEvent("b");
  // Brings two batches, game.restart and b2, hence the two answers.
  app.TriggerGameWillRestart();
  http.Answer(200);
  http.Answer(200);
  Pass(5);
  app.TriggerGameWasLoaded();
  Pass(5);
  // The numbers begin again with the restart: b leaves as b2 and later as b1.
  EXPECT_THAT(TakeSent(),
              ElementsAre("/track a1", "/unauthorized/track game.restart", "/track b2", "/track b1"));
}

TEST_F(EventTrackerTest, TellsHowTheAppWasOpenedWithoutTheTokenOfALink) {
  const std::pair<const char*, const char*> cases[] = {
      {"", R"({"source":"app","detail":""})"},
      {"push://?id=4&privilegedToken=SECRET", R"({"source":"push","detail":"id=4&privilegedToken="})"},
      {"game://load-external-user?privilegedToken=SECRET&userId=7",
       R"({"source":"url","detail":"game://load-external-user/?privilegedToken=&userId=7"})"}};
  // The name of the token's parameter stays and its value goes, while the other parameters are
  // kept whole.
  for (const auto& [link, origin] : cases) {
    app.OpenedFromSource(AppEvents::AppSource(link));
    tracker.Send();
    EXPECT_THAT(http.Requests.back().GetBody(), testing::HasSubstr(origin));
    // Without an answer the next round's Send would find this batch still waiting.
    http.Answer(200);
  }
}

TEST_F(EventTrackerTest, NoFailureIsToldAsASuccessAndEveryListenerHearsIt) {
  // Stands between the fixture's listener and the last one, which must hear the error in spite of
  // the throw.
  tracker.GeneralError.Add(
      [](EventTrackerErrorType, const Base::Error&) { throw std::runtime_error("oops"); });
  tracker.GeneralError.Add(
      {this, [this](EventTrackerErrorType, const Base::Error&) { journal.push_back("last"); }});
  tracker.TrackUrgentSystemEvent("battle.steps", nullptr, Note("steps"));
  // The error has no code, so the callback gets the status 400; a 0 would read as a success.
  Network::HttpResponse wordless(400);
  wordless.SetOriginalBody(R"({"error": {}})");
  http.Answer(wordless);
  EXPECT_THAT(TakeJournal(), ElementsAre("steps400", "HttpResponse", "last"));

  // One code is too large for an int and the other is no number, yet both refusals must reach the
  // listeners.
  for (const char* body : {R"({"error": {"code": 1e99}})", R"({"error": {"code": "x"}})"}) {
    tracker.TrackUrgentSystemEvent("battle.steps");
    http.Answer(403, body);
    EXPECT_THAT(TakeJournal(), ElementsAre("HttpResponse", "last")) << body;
  }
}

}  // namespace
}  // namespace Quarrow::ServerEvents
