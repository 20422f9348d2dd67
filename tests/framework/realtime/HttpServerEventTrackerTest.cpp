#include "framework/realtime/reporting/HttpServerEventTracker.h"

#include <gtest/gtest.h>

#include "framework/attributes/AttrDic.h"
#include "framework/core/scheduling/UpdateScheduler.h"
#include "tests/support/FakeHttpClient.h"

namespace Quarrow::ServerEvents {
namespace {

class HttpServerEventTrackerTest : public testing::Test, public Engine::Watched {
 protected:
  HttpServerEventTrackerTest() {
    Tracker.BaseUrl = "http://host";
    Tracker.Environment = "qa";
  }
  std::string GetPost(std::size_t index) const {
    return Http.Requests.at(index).GetUrl()->GetPath() + " " + Http.Requests.at(index).GetBody();
  }

  Utils::UpdateScheduler Scheduler;
  Testing::FakeHttpClient Http;
  HttpServerEventTracker Tracker{Scheduler, Http};
};

TEST_F(HttpServerEventTrackerTest, PostsEachKindInABatchAndTellsItsItemsTheOutcome) {
  std::vector<int> outcomes;
  const ErrorDelegate note(this, [&](const Base::Error& error) { outcomes.push_back(error.Code); });
  Tracker.UpdateCommonTrackData.Add([](AttrDic& common) { common.SetValue("plat", "other"); });
  Tracker.SendMetric({MetricType::Counter, "a", 1, {{"config_environment", "old"}}, note, 7});
  Tracker.SendMetric({MetricType::Timing, "b", 2, {}, {}, 7});
  Tracker.SendTrack("match_start", nullptr, note);
  Tracker.Start();
  for (int second = 0; second < 25; ++second) Scheduler.Update(1, 1);
  ASSERT_EQ(Http.Requests.size(), 2u);
  EXPECT_EQ(
      GetPost(0),
      R"(/rtmp/metrics {"counters":[{"stat":"a","value":1,"timestamp":7,"tags":{"config_environment":"qa"}}],)"
      R"("timings":[{"stat":"b","value":2,"timestamp":7,"tags":{"config_environment":"qa"}}]})");
  EXPECT_TRUE(GetPost(1).starts_with(
      R"(/rtmp/tracks {"common":{"plat":"PhotonPlugin"},"events":[{"type":"match_start")"));
  Http.Answer(500);
  Http.Answer(200);
  EXPECT_EQ(outcomes, (std::vector{500, 0}));
}

TEST_F(HttpServerEventTrackerTest, AnUrgentLineFollowsAsSoonAsThoseBeforeItAreThrough) {
  Tracker.SendLog({LogLevel::Info, "first"}, true);
  Tracker.SendLog({LogLevel::Alert, "second"}, true);
  EXPECT_EQ(Http.Requests.size(), 1u);
  Http.Answer(200);
  EXPECT_EQ(
      GetPost(1),
      R"(/rtmp/logs {"logs":[{"level":"alert","message":"second","context":{"config_environment":"qa"}}]})");
}

}  // namespace
}  // namespace Quarrow::ServerEvents
