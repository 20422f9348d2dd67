#pragma once

#include <iosfwd>
#include <string>
#include <vector>

namespace Months {

/// What somebody notes on an evening.
struct Day {
  int Trophies = 0;
  /// The island, counted from 1.
  int League = 0;
  int Won = 0;
  int Lost = 0;
  /// Of the first ten battles from the second island on.
  int EarlyWon = 0;
  /// Victories after which all places for chests were taken.
  int WonWithoutChest = 0;
  /// Opened on this day.
  int Chests = 0;
  /// Found so far, of all kinds.
  int Cards = 0;
  /// The mean level of all common cards that were found, without the towers and of the towers.
  float CardLevel = 0;
  float TowerLevel = 0;
  int CastleLevel = 0;
  /// Of all cards and homes together.
  int Levels = 0;
  int Gold = 0;
  /// What came in on this day.
  int Income = 0;
  /// A card has its copies together, and the gold is missing.
  bool IsShortOfGold = false;
  // Of the computer's play.
  int IdleBars = 0;
  int Spells = 0;
  int VainSpells = 0;
};

using Diary = std::vector<Day>;

std::string GetHeading();
std::string Describe(const Day& day, int number);

std::ostream& operator<<(std::ostream& stream, const Day& day);
std::istream& operator>>(std::istream& stream, Day& day);

// The measures for which the tables are tuned.

/// Evenings on which an upgrade waited for gold, in per cent.
double GetShortEvenings(const Diary& diary);
/// The most gold that lay idle, in weeks of income.
double GetIdleWeeks(const Diary& diary);
/// By how many levels the towers were behind at the worst.
double GetWidestGap(const Diary& diary);
/// Days on which nothing became possible: no card, no level, no island.
int CountEmptyDays(const Diary& diary);
/// Won from the second island on, in per cent.
double GetShareWon(const Diary& diary);
/// Of the computer's spells, in per cent.
double GetVainSpells(const Diary& diary);

}  // namespace Months
