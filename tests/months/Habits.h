#pragma once

#include <string>
#include <vector>

namespace Months {

/// What the tables aim at.
struct Bounds {
  double Least = 0;
  double Most = 1e9;
};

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
  /// Of the battles from the second island on, in per cent.
  Bounds ShareWon = {};
};

const std::vector<Habits>& GetPlayers();
/// Throws for a name that nobody has.
const Habits& FindPlayer(const std::string& name);

}  // namespace Months
