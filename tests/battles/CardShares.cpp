#include "tests/battles/CardShares.h"

namespace Game::DeterministicBattle::Scripted {

void CardShares::Add(const std::array<Side, 2>& sides, const MapController& map) {
  const Fix64 lead =
      map.GetTeams()[0]->GetModel()->GetCurrentHealth() - map.GetTeams()[1]->GetModel()->GetCurrentHealth();
  if (lead == 0) return;
  const auto add = [this](const std::vector<std::string>& own, const std::vector<std::string>& others,
                          bool won) {
    for (const std::string& type : own) {
      if (std::find(others.begin(), others.end(), type) != others.end()) continue;
      Share& share = _shares[type];
      ++share.Played;
      share.Won += won;
    }
  };
  for (const std::size_t side : {0u, 1u}) {
    const bool won = (lead > 0) == (side == 0);
    add(sides[side].Cards, sides[1 - side].Cards, won);
    add(sides[side].Towers, sides[1 - side].Towers, won);
  }
}

std::string CardShares::ToString() const {
  std::vector<std::pair<std::string, Share>> sorted(_shares.begin(), _shares.end());
  std::ranges::stable_sort(sorted, std::greater(),
                           [](const auto& entry) { return entry.second.InPercent(); });
  std::string text;
  for (const auto& [type, share] : sorted) {
    const int percent = share.InPercent();
    text += (percent > 60 || percent < 40 ? "! " : "  ") + std::to_string(percent) + " % of " +
            std::to_string(share.Played) + ": " + type + '\n';
  }
  return text;
}

}  // namespace Game::DeterministicBattle::Scripted
