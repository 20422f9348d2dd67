#include "tests/battles/Findings.h"

#include <algorithm>

namespace Game::DeterministicBattle::Scripted {

void Findings::Add(const std::string& who, const std::string& what, int seed, int step) {
  Add(who + ' ' + what, {1, {seed, step}});
}

void Findings::Add(const Findings& others) {
  for (const auto& [text, entry] : others._entries) Add(text, entry);
}

void Findings::Add(const std::string& text, const Entry& entry) {
  const auto [known, isNew] = _entries.try_emplace(text, entry);
  if (isNew) return;
  known->second.Count += entry.Count;
  known->second.First = std::min(known->second.First, entry.First);
}

std::string Findings::ToString() const {
  std::vector<std::pair<std::string, Entry>> sorted(_entries.begin(), _entries.end());
  std::ranges::stable_sort(sorted, std::greater(), [](const auto& entry) { return entry.second.Count; });
  std::string text;
  for (const auto& [what, entry] : sorted) {
    text += std::to_string(entry.Count) + " x " + what + ": seed " + std::to_string(entry.First.Seed) +
            ", step " + std::to_string(entry.First.Step) + '\n';
  }
  return text;
}

bool Doubts::HasLasted(std::string_view what, bool isWrong, int looks) {
  const auto known = std::ranges::find(_looks, what, [](const auto& doubt) { return doubt.first; });
  if (!isWrong) {
    if (known != _looks.end()) _looks.erase(known);
    return false;
  }
  if (known != _looks.end()) return ++known->second == looks;
  _looks.emplace_back(what, 1);
  return false;
}

}  // namespace Game::DeterministicBattle::Scripted
