#pragma once

#include <map>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace Game::DeterministicBattle::Scripted {

/// What a player would not understand in the battles that were watched. Equal findings are counted as one,
/// which keeps the first place where it was seen.
class Findings {
 public:
  /// `who` is a card's type or another name, and `what` says what it does wrong, without numbers that differ
  /// from battle to battle. Whoever plays the battle of that seed again sees it at that step.
  void Add(const std::string& who, const std::string& what, int seed, int step);
  void Add(const Findings& others);
  /// One line each, the most frequent first.
  std::string ToString() const;

 private:
  struct Place {
    int Seed = 0;
    int Step = 0;
    auto operator<=>(const Place&) const = default;
  };
  struct Entry {
    int Count = 0;
    Place First;
  };
  void Add(const std::string& text, const Entry& entry);

  std::map<std::string, Entry> _entries;
};

/// What looks wrong about somebody. Most of it is over before a player would wonder.
class Doubts {
 public:
  /// Whether it has looked wrong for just so many looks in a row, of which there are at least two.
  bool HasLasted(std::string_view what, bool isWrong, int looks);

 private:
  std::vector<std::pair<std::string_view, int>> _looks;
};

}  // namespace Game::DeterministicBattle::Scripted
