#include "tests/battles/Duels.h"

#include "game/battle/units/CardTables.h"
#include "tests/battles/Parallel.h"
#include "tests/battles/ScriptedBattle.h"

namespace Game::DeterministicBattle::Scripted {

using namespace Controller;

namespace {

constexpr int kDuration = 90'000;
constexpr int kEndlessHealth = 1'000'000;

/// The damage that the castles of two sides took.
struct Outcome {
  int ByLeft = 0;
  int ByRight = 0;
  bool operator==(const Outcome&) const = default;
};

/// Both sides have one card, which they play whenever they can pay for it, in all lanes in turn.
Outcome Fight(const GameData& data, const std::array<int, 2>& cards) {
  MapController map({&data, nullptr, nullptr, nullptr}, kDuration, 0, MapController::KAll, nullptr);
  map.SeedRandom("duel");
  for (TeamController* team : map.GetTeams()) team->SetHealth(kEndlessHealth);
  std::array<int, 2> turns{};
  while (!map.IsBattleEnded()) {
    for (const int side : {0, 1}) {
      const auto place = static_cast<std::size_t>(side);
      const auto& card = *data.GetDragons().FindById(cards[place]);
      if (map.GetTeams()[place]->GetModel()->GetMana() < card.ManaCost) continue;
      map.DeployCard({.UnitModelID = card.Id,
                      .LaneID = turns[place]++ % MapController::kNumLanes,
                      .Column = side == 0 ? 1 : 8,
                      .TeamIdx = side,
                      .UnitLevel = 1});
    }
    map.Update(kStep);
  }
  const auto lost = [&](std::size_t side) {
    return kEndlessHealth - int(map.GetTeams()[side]->GetModel()->GetCurrentHealth());
  };
  return {lost(1), lost(0)};
}

struct Row {
  int Id = 0;
  std::string Name;
  int Cost = 0;
  bool HasAbility = false;
  std::vector<Outcome> Duels;
  /// In how many duels the ability changed something.
  int Acts = 0;
};

/// The duels of one card on the left side. Once more without its ability, they show whether that does
/// anything.
void FightAll(const std::string& document, const std::vector<Row>& rows, Row& row) {
  GameData data;
  data.Load(document, "");
  for (const Row& other : rows) row.Duels.push_back(Fight(data, {row.Id, other.Id}));
  if (!row.HasAbility) return;
  data.GetDragons().FindById(row.Id)->BehaviorSet.clear();
  for (std::size_t i = 0; i < rows.size(); ++i) {
    if (&rows[i] != &row) row.Acts += Fight(data, {row.Id, rows[i].Id}) != row.Duels[i];
  }
}

/// 1 when the first did clearly more, -1 when the second did.
int Judge(int first, int second) {
  if (first > second + second / 4) return 1;
  return second > first + first / 4 ? -1 : 0;
}

std::string Fill(std::string text, std::size_t width) {
  text.resize(std::max(width, text.size()), ' ');
  return text;
}

std::string Number(int number, std::size_t width) {
  const std::string text = std::to_string(number);
  return std::string(width - std::min(width, text.size()), ' ') + text;
}

}  // namespace

std::string CompareDragons(const std::string& document) {
  GameData data;
  data.Load(document, "");
  const auto abilities = GetDragonAbilities();
  std::vector<Row> rows;
  for (const auto& card : data.GetDragons()) {
    if (!card.ShowUnit) continue;
    const bool hasAbility =
        std::find(abilities.begin(), abilities.end(), card.BehaviorSet) != abilities.end();
    rows.push_back({card.Id, card.Type, card.ManaCost, hasAbility, {}, 0});
  }

  InParallel(0, static_cast<int>(rows.size()),
             [&](int row) { FightAll(document, rows, rows[static_cast<std::size_t>(row)]); });

  std::string text =
      "+ wins, - loses, = is even, . nobody hurts a castle; the columns have the order of the rows\n";
  long byLeft = 0;
  long byRight = 0;
  for (std::size_t i = 0; i < rows.size(); ++i) {
    int wins = 0;
    int losses = 0;
    std::string marks;
    for (std::size_t j = 0; j < rows.size(); ++j) {
      const Outcome& left = rows[i].Duels[j];
      const Outcome& right = rows[j].Duels[i];
      byLeft += left.ByLeft;
      byRight += left.ByRight;
      const int own = left.ByLeft + right.ByRight;
      const int others = left.ByRight + right.ByLeft;
      const int result = i == j ? 0 : Judge(own, others);
      wins += result > 0;
      losses += result < 0;
      marks += i == j ? ' ' : own + others == 0 ? '.' : "-=+"[result + 1];
    }
    text += Fill(rows[i].Name, 16) + "cost " + std::to_string(rows[i].Cost) + "  wins " + Number(wins, 2) +
            "  loses " + Number(losses, 2) + "  ability " +
            (rows[i].HasAbility ? "acts in " + Number(rows[i].Acts, 2) : std::string("none      ")) + "  " +
            marks + '\n';
  }
  return text + "Damage to castles in all duels: " + std::to_string(byLeft) + " by the left sides, " +
         std::to_string(byRight) + " by the right sides\n";
}

}  // namespace Game::DeterministicBattle::Scripted
