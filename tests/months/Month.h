#pragma once

#include <iosfwd>
#include <string>
#include <vector>

namespace Months {

/// An evening's entry in the diary.
struct Day {
  int Trophies = 0;
  /// The island, counted from 1.
  int League = 0;
  int Won = 0;
  int Lost = 0;
  /// Opened on this day.
  int Chests = 0;
  /// Found so far, of all kinds.
  int Cards = 0;
  /// The mean level of all common cards that were found, without the towers and of the towers.
  float CardLevel = 0;
  float TowerLevel = 0;
  int CastleLevel = 0;
  /// Of all cards together.
  int Levels = 0;
  int Gold = 0;
  /// What came in on this day.
  int Income = 0;
  /// A card has its copies together, and the gold is missing.
  bool IsShortOfGold = false;
};

std::string GetHeading();
std::string Describe(const Day& day, int number);

/// A whole life, by the measures for which the tables are tuned.
struct Month {
  explicit Month(const std::vector<Day>& days);
  Month() = default;

  int Days = 0;
  int Trophies = 0;
  int League = 0;
  int Won = 0;
  int Lost = 0;
  int Chests = 0;
  int Cards = 0;
  float CardLevel = 0;
  float TowerLevel = 0;
  /// By how many levels the towers were behind at the worst.
  float WidestGap = 0;
  /// Evenings on which an upgrade waited for gold.
  int ShortEvenings = 0;
  /// The most gold that lay idle, in weeks of income.
  float IdleWeeks = 0;
  /// Days on which nothing became possible: no card, no level, no island.
  int EmptyDays = 0;
  // From the second island on.
  int LaterWon = 0;
  int LaterLost = 0;
};

std::ostream& operator<<(std::ostream& stream, const Month& month);
std::istream& operator>>(std::istream& stream, Month& month);

}  // namespace Months
