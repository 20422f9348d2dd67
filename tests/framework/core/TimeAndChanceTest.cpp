#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <set>

#include "framework/core/TimeUtils.h"
#include "framework/core/math/RandomUtils.h"

namespace Quarrow::Utils {
namespace {

using std::chrono::milliseconds;
using std::chrono::seconds;

struct TimeUtilsTest : testing::Test {
  static inline DateTime now;

  TimeUtilsTest() {
    now = DateTime(seconds(1000));
    TimeUtils::SetDeviceClock([] { return now; });
  }
  ~TimeUtilsTest() override {
    TimeUtils::SetDeviceClock(nullptr);
    TimeUtils::SetOffset({});
  }
};

TEST_F(TimeUtilsTest, FollowsTheServer) {
  Engine::Watched listener;
  std::vector<TimeSpan> changes;
  TimeUtils::OffsetChanged.Add({&listener, [&](TimeSpan change) { changes.push_back(change); }});
  TimeUtils::SetOffset(seconds(10));
  TimeUtils::SetOffset(seconds(10));
  TimeUtils::SetOffset(seconds(25));
  EXPECT_THAT(changes, testing::ElementsAre(seconds(10), seconds(15)));
  EXPECT_EQ(TimeUtils::GetTimestamp(), 1025);
  EXPECT_EQ(TimeUtils::GetTimestampMilliseconds(), 1025000);
}

TEST_F(TimeUtilsTest, RunsOnWhateverThePlayerSetsTheDevicesClockTo) {
  static TimeSpan uptime;
  uptime = seconds(50);
  TimeUtils::SetDeviceClock([] { return now; }, [] { return uptime; });
  TimeUtils::SetOffset(seconds(7));
  for (const auto change : {std::chrono::hours(30), std::chrono::hours(-80)}) {
    now += change;
    EXPECT_EQ(TimeUtils::GetTimestamp(), 1007);
  }
  uptime += seconds(2);
  EXPECT_EQ(TimeUtils::GetTimestamp(), 1009);

  TimeUtils::SetDeviceClock(nullptr);
  TimeUtils::SetOffset({});
  EXPECT_NEAR(TimeUtils::GetTimestampDouble(), static_cast<double>(std::time(nullptr)), 2);
}

TEST_F(TimeUtilsTest, CutsOffFractionsTowardsZero) {
  constexpr TimeSpan kSpan = milliseconds(1900);
  EXPECT_EQ(TimeUtils::GetTimestamp(TimeUtils::Epoch + kSpan), 1);
  EXPECT_EQ(TimeUtils::GetTimestamp(TimeUtils::Epoch - kSpan), -1);
  EXPECT_EQ(TimeUtils::GetTimestampDouble(TimeUtils::Epoch - kSpan), -1.9);
  EXPECT_EQ(TimeUtils::GetDateTime(0), TimeUtils::Epoch);
  EXPECT_EQ(TimeUtils::GetTime(1.5) - TimeUtils::ToDateTime(1), milliseconds(500));
  EXPECT_THROW(TimeUtils::GetDateTime(std::numeric_limits<std::int64_t>::max()), std::out_of_range);
  EXPECT_THROW(TimeUtils::FromSeconds(std::nan("")), std::out_of_range);
}

TEST_F(TimeUtilsTest, NamesTheTwoLargestUnits) {
  const std::pair<float, const char*> texts[] = {{90061, "1d 1h"}, {86400, "1d"}, {3660, "1h 1m"},
                                                 {3600, "1h"},     {61, "1m 1s"}, {60, "1m "},
                                                 {59, "59s"},      {0, "0s"},     {-5, "-5s"}};
  for (const auto& [time, text] : texts) EXPECT_EQ(TimeUtils::FormatTime(time), text) << time;
}

TEST_F(TimeUtilsTest, WaitsByItsOwnClock) {
  Engine::Routine none = TimeUtils::WaitForRealSeconds(0);
  EXPECT_FALSE(none.Step());
  Engine::Routine wait = TimeUtils::WaitForRealSeconds(10);
  EXPECT_TRUE(wait.Step());
  now += seconds(9);
  EXPECT_TRUE(wait.Step());
  TimeUtils::SetOffset(seconds(1));
  EXPECT_FALSE(wait.Step());
}

TEST_F(TimeUtilsTest, MakesIdsThatNobodyForesees) {
  EXPECT_EQ(RandomUtils::GenerateUserId() >> 31, 1000u);

  std::set<std::string> tokens;
  for (int i = 0; i < 50; i++) {
    const std::string token = RandomUtils::GenerateSecurityToken();
    EXPECT_THAT(token,
                testing::MatchesRegex("[0-9a-f]{8}-[0-9a-f]{4}-4[0-9a-f]{3}-[89ab][0-9a-f]{3}-[0-9a-f]{12}"));
    tokens.insert(token);
  }
  EXPECT_EQ(tokens.size(), 50u);
  EXPECT_EQ(RandomUtils::GetUuid('N').size(), 32u);

  for (int i = 0; i < 200; i++) {
    EXPECT_THAT(RandomUtils::Range(-1, 2), testing::AllOf(testing::Ge(-1), testing::Le(1)));
    EXPECT_THAT(RandomUtils::Range(0.5f, 0.75f), testing::AllOf(testing::Ge(0.5f), testing::Le(0.75f)));
  }
}

}  // namespace
}  // namespace Quarrow::Utils
