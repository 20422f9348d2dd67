#include "tests/months/Life.h"

namespace Months {
namespace {

using testing::AllOf;
using testing::Ge;
using testing::Le;

// A few days show that a table is spoilt. How well all are tuned is for whole months to tell: see
// tools/months.

TEST(Months, GoldIsWorthHaving) {
  const Diary diary = Life(FindPlayer("even"), 1).Live(6);
  EXPECT_THAT(GetShortEvenings(diary), AllOf(Ge(10), Le(90)));
  EXPECT_LE(GetIdleWeeks(diary), 1);
  EXPECT_LE(GetWidestGap(diary), 2);
  EXPECT_EQ(CountEmptyDays(diary), 0);
}

TEST(Months, TheComputerIsAnOpponentFromTheSecondIslandOn) {
  // Victories alone bring 1,300 in these days, and whoever can't win on the second island stays at its 300.
  EXPECT_THAT(Life(FindPlayer("keen"), 1).Live(3).back().Trophies, AllOf(Ge(400), Le(1000)));
}

}  // namespace
}  // namespace Months
