#include "tests/battles/GoldenBattle.h"

#include <iterator>
#include <sstream>

#include "engine/core/Files.h"
#include "game/battle/sim/StateHash.h"
#include "game/battle/units/projectiles/ProjectileController.h"

namespace Game::DeterministicBattle::Scripted {

namespace {

constexpr std::array kParts = {"lane 0",        "lane 1",         "lane 2",         "lane 3",
                               "the left side", "the right side", "the projectiles"};
constexpr std::size_t kMarksInLine = 10 * kParts.size();

/// What has happened in each part so far.
class History {
 public:
  void Add(const MapController& map) {
    std::size_t part = 0;
    for (const auto* lane : map.GetLanes()) Fold(part++, lane->GetHashCode());
    for (const auto* team : map.GetTeams()) Fold(part++, team->GetHashCode());
    StateHash projectiles;
    for (const auto* projectile : map.GetProjectiles()) projectiles.Add(*projectile);
    Fold(part, projectiles);
  }
  char GetMark(std::size_t part) const {
    return "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+-"[_hashes[part] >> 58];
  }

 private:
  void Fold(std::size_t part, std::int32_t hash) {
    _hashes[part] = (_hashes[part] ^ static_cast<std::uint32_t>(hash)) * 0x9E3779B97F4A7C15u;
    _hashes[part] ^= _hashes[part] >> 32;
  }

  std::array<std::uint64_t, kParts.size()> _hashes{};
};

std::vector<std::string> Split(const std::string& line) {
  std::istringstream words(line);
  return {std::istream_iterator<std::string>(words), {}};
}

std::string Join(const std::vector<std::string>& words) {
  std::string line;
  for (const std::string& word : words) line += (line.empty() ? "" : " ") + word;
  return line;
}

}  // namespace

std::filesystem::path GoldenBattle::GetFolder() {
  return Engine::Folders::Get().Assets.parent_path() / "tests/battles/golden";
}

std::filesystem::path GoldenBattle::GetConfigurationPath() {
  return GetFolder() / "gamedata.json";
}

std::vector<GoldenBattle> GoldenBattle::ReadAll() {
  std::vector<GoldenBattle> battles;
  for (const auto& file : std::filesystem::directory_iterator(GetFolder())) {
    if (file.path().extension() != ".txt") continue;
    GoldenBattle& battle = battles.emplace_back();
    battle.Name = file.path().stem().string();
    std::istringstream text(Engine::ReadFile(file.path()).value());
    std::string line;
    for (Side& side : battle.Sides) {
      std::getline(text, line);
      side.Cards = Split(line);
      std::getline(text, line);
      side.Towers = Split(line);
    }
    while (std::getline(text, line)) battle.Record += line;
  }
  std::sort(battles.begin(), battles.end(), [](const auto& a, const auto& b) { return a.Name < b.Name; });
  return battles;
}

void GoldenBattle::Write() const {
  std::string text;
  for (const Side& side : Sides) {
    text += Join(side.Cards) + "\n    " + Join(side.Towers) + '\n';
  }
  for (std::size_t i = 0; i < Record.size(); i += kMarksInLine) text += '\n' + Record.substr(i, kMarksInLine);
  Engine::WriteFile(GetFolder() / (Name + ".txt"), text + '\n');
}

std::string GoldenBattle::Play(const GameData& data) const {
  ScriptedBattle battle(data, Sides);
  History history;
  std::string played;
  std::size_t rest = kParts.size();
  // The end and the first difference are seen from all parts.
  for (bool isEnding = false; rest > 0; rest -= isEnding) {
    battle.Step();
    history.Add(battle.GetMap());
    const std::size_t step = played.size();
    played += history.GetMark(step % kParts.size());
    isEnding =
        isEnding || battle.GetMap().IsBattleEnded() || (step < Record.size() && played[step] != Record[step]);
  }
  return played;
}

std::string GoldenBattle::Compare(const std::string& played) const {
  const auto length = std::min(played.size(), Record.size());
  const auto differs = [&](std::size_t step) { return played[step] != Record[step]; };
  std::size_t first = 0;
  while (first < length && !differs(first)) ++first;
  if (first == length) {
    return played.size() == Record.size() ? std::string()
                                          : Name + " lasts " + std::to_string(played.size()) +
                                                " steps instead of " + std::to_string(Record.size());
  }
  std::string text = Name + " goes another way from step " + std::to_string(first + 1) + " (or up to " +
                     std::to_string(kParts.size() - 1) + " before) on, in " + kParts[first % kParts.size()];
  for (std::size_t step = first + 1; step < std::min(first + kParts.size(), length); ++step) {
    if (differs(step)) text += std::string(", ") + kParts[step % kParts.size()];
  }
  return text;
}

std::string GoldenBattle::Describe(const GameData& data, int steps) const {
  ScriptedBattle battle(data, Sides);
  return Scripted::Describe(battle, steps);
}

}  // namespace Game::DeterministicBattle::Scripted
