#pragma once

#include <map>
#include <string>

namespace Game::DeterministicBattle::Scripted {

/// What a player would not understand in the battles that were watched. Equal findings are counted as one,
/// which keeps the first place where it was seen.
class Findings {
 public:
  /// `who` is a card's type or another name, and `what` says what it does wrong, without numbers that differ
  /// from battle to battle. Whoever plays the battle of that seed again sees it at that step.
  void Add(const std::string& who, const std::string& what, int seed, int step);
  void Add(const Findings& others);
  bool IsEmpty() const { return _entries.empty(); }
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

}  // namespace Game::DeterministicBattle::Scripted
