#pragma once

#include <functional>

#include "tests/client/RunningClient.h"
#include "tests/months/Diary.h"
#include "tests/months/Habits.h"
#include "tests/months/Household.h"

namespace Months {

/// Somebody's days from the end of the tutorial on, in the real client and against the practice backend.
class Life final : KT::RunningClient {
 public:
  /// The seed decides all that is left to luck.
  Life(Habits habits, unsigned seed) : RunningClient(seed), _habits(std::move(habits)), _seed(seed) {}

  /// `tell` hears of each day as it ends.
  Diary Live(int days, const std::function<void(const Day&)>& tell = {});

 private:
  void TestBody() override {}

  void Visit(bool isLast);
  void AwaitMap();
  /// The battle's scene stays.
  void Fight();
  void Lead();
  void ReturnToMap();
  Day CloseDay();

  Habits _habits;
  unsigned _seed;
  Household _household{[this](const std::function<bool()>& isDone) { PlayUntil(isDone, 30); }};
  /// What has happened since the last evening.
  Day _today;
  int _goldBefore = 0;
  unsigned _battles = 0;
  /// From the second island on.
  int _laterBattles = 0;
};

}  // namespace Months
