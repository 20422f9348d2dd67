#pragma once

#include <string>
#include <vector>

#include "tests/client/RunningClient.h"
#include "tests/months/Household.h"
#include "tests/months/Month.h"

namespace Months {

/// How often somebody plays, and how well.
struct Habits {
  enum class Skill : int {
    /// Sends dragons where the fight is.
    Planned,
    /// Plays any card anywhere.
    Random,
    /// Wins and loses in turn, whatever the computer does.
    Even
  };

  std::string Name;
  /// When the game is opened each day, in hours after 8 in the morning.
  std::vector<int> Visits;
  int BattlesPerVisit = 1;
  Skill Play = Skill::Planned;
};

/// Somebody's days from the end of the tutorial on, in the real client and against the practice backend.
class Life final : KT::RunningClient {
 public:
  explicit Life(Habits habits) : _habits(std::move(habits)) {}

  /// Tells of each day as it ends.
  std::vector<Day> Live(int days);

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
  Household _household{[this](const std::function<bool()>& isDone) { PlayUntil(isDone, 30); }};
  /// What has happened since the last evening.
  Day _today;
  int _goldBefore = 0;
  int _battles = 0;
};

}  // namespace Months
