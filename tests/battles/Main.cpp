#include <charconv>
#include <chrono>
#include <cstdio>
#include <mutex>

#include "engine/core/Files.h"
#include "game/model/GameData.h"
#include "tests/battles/CardShares.h"
#include "tests/battles/ComputerBattles.h"
#include "tests/battles/Configuration.h"
#include "tests/battles/Duels.h"
#include "tests/battles/GoldenBattle.h"
#include "tests/battles/Parallel.h"
#include "tests/battles/RandomBattle.h"
#include "tests/battles/ViewWatcher.h"
#include "tests/battles/Watcher.h"

using namespace Game::DeterministicBattle::Scripted;

namespace {

constexpr const char* kHelp =
    "battles duels                   every dragon against every other for the same mana, as a table\n"
    "battles cards [COUNT]           how often each card and tower is on the winning side\n"
    "battles watch [COUNT] [SEED]    plays random battles, and names whoever doesn't do its job\n"
    "battles record                  plays the golden battles and keeps how they go now\n"
    "battles freeze                  the same with the cards as they are now\n"
    "battles show BATTLE|SEED STEP   what stands on the board of a golden or random battle then\n"
    "From seed 1000000 on, random battles are against the computer.\n";

int ToNumber(const std::string& text) {
  int number = -1;
  const char* end = text.data() + text.size();
  if (std::from_chars(text.data(), end, number).ptr != end || number < 0)
    throw std::invalid_argument("\"" + text + "\" isn't a number that can be used here");
  return number;
}

std::string Read(const std::filesystem::path& path) {
  return Engine::ReadFile(path).value();
}

std::string GetLivingConfiguration() {
  return Read(Engine::Folders::Get().Assets / "practice/gamedata.json");
}

std::unique_ptr<GameData> Load(const std::string& document) {
  auto data = std::make_unique<GameData>();
  data->Load(document, "");
  return data;
}

void Record() {
  const auto data = Load(Read(GoldenBattle::GetConfigurationPath()));
  for (GoldenBattle& battle : GoldenBattle::ReadAll()) {
    const std::string before = std::exchange(battle.Record, {});
    battle.Record = battle.Play(*data);
    battle.Write();
    std::printf("%s: %zu steps%s\n", battle.Name.c_str(), battle.Record.size(),
                battle.Record == before ? "" : ", changed");
  }
}

void Freeze() {
  const std::string living = GetLivingConfiguration();
  const std::string frozen = FreezeConfiguration(living);
  // What the copy leaves out must not matter.
  const auto original = Load(living);
  const auto copy = Load(frozen);
  for (GoldenBattle& battle : GoldenBattle::ReadAll()) {
    battle.Record.clear();
    battle.Record = battle.Play(*original);
    const std::string difference = battle.Compare(battle.Play(*copy));
    if (!difference.empty()) throw std::runtime_error("The copied tables lack something: " + difference);
  }
  Engine::WriteFile(GoldenBattle::GetConfigurationPath(), frozen);
  Record();
}

void Show(const std::string& name, int steps) {
  for (const GoldenBattle& golden : GoldenBattle::ReadAll()) {
    if (golden.Name != name) continue;
    std::puts(golden.Describe(*Load(Read(GoldenBattle::GetConfigurationPath())), steps).c_str());
    return;
  }
  const int seed = ToNumber(name);
  if (seed >= ComputerBattles::kFirstSeed) {
    std::puts(ComputerBattles().Describe(seed, steps).c_str());
    return;
  }
  const auto data = Load(GetLivingConfiguration());
  RandomBattle battle(*data, seed);
  std::puts(Describe(battle, steps).c_str());
}

/// The battles of so many seeds, from the first one on.
void WatchComputer(int count, int firstSeed, Findings& findings) {
  ComputerBattles battles;
  for (int seed = firstSeed; seed < firstSeed + count; ++seed) battles.Watch(seed, findings);
}

/// The same. Some of them are also shown, and others fought against the computer, one by one on this thread,
/// since a program has one world.
void WatchAll(int count, int firstSeed, Findings& findings) {
  // Seeds of all kinds come in turn.
  static constexpr int kShown = 49;
  static constexpr int kAgainstComputer = 50;
  const auto data = Load(GetLivingConfiguration());
  std::mutex findingsMutex;
  const auto watch = [&](int seed) {
    Findings found;
    WatchBattle(*data, seed, found);
    const std::scoped_lock lock(findingsMutex);
    findings.Add(found);
  };
  Findings seen;
  {
    const std::jthread others([&] { InParallel(firstSeed, count, watch); });
    for (int seed = firstSeed; seed < firstSeed + count; seed += kShown) WatchViews(seed, seen);
    WatchComputer(1 + count / kAgainstComputer, ComputerBattles::kFirstSeed + firstSeed, seen);
  }
  findings.Add(seen);
}

void Watch(int count, int firstSeed) {
  if (firstSeed < ComputerBattles::kFirstSeed && count > ComputerBattles::kFirstSeed - firstSeed)
    throw std::invalid_argument("Their seeds would reach those of the computer's battles");
  const auto start = std::chrono::steady_clock::now();
  Findings findings;
  (firstSeed < ComputerBattles::kFirstSeed ? WatchAll : WatchComputer)(count, firstSeed, findings);
  const std::chrono::duration<double> time = std::chrono::steady_clock::now() - start;
  std::fputs(findings.ToString().c_str(), stdout);
  std::printf("%d battles in %.1f seconds\n", count, time.count());
}

void CompareCards(int count) {
  const auto data = Load(GetLivingConfiguration());
  CardShares shares;
  std::mutex sharesMutex;
  InParallel(0, count, [&](int number) {
    RandomBattle battle(*data, number * RandomBattle::kOrdinary);
    while (!battle.GetMap().IsBattleEnded()) battle.Step();
    const std::scoped_lock lock(sharesMutex);
    shares.Add(battle.GetSides(), battle.GetMap());
  });
  std::fputs(shares.ToString().c_str(), stdout);
}

}  // namespace

int main(int count, char** arguments) {
  try {
    const std::vector<std::string> words(arguments + 1, arguments + count);
    const auto isAskedFor = [&](std::string_view what, std::size_t mostArguments) {
      return !words.empty() && words[0] == what && words.size() - 1 <= mostArguments;
    };
    const auto getNumber = [&](std::size_t place, int usual) {
      return place < words.size() ? ToNumber(words[place]) : usual;
    };
    if (isAskedFor("duels", 0)) {
      std::fputs(CompareDragons(GetLivingConfiguration()).c_str(), stdout);
    } else if (isAskedFor("cards", 1)) {
      CompareCards(getNumber(1, 10'000));
    } else if (isAskedFor("watch", 2)) {
      Watch(getNumber(1, 1000), getNumber(2, 1));
    } else if (isAskedFor("record", 0)) {
      Record();
    } else if (isAskedFor("freeze", 0)) {
      Freeze();
    } else if (isAskedFor("show", 2) && words.size() == 3) {
      Show(words[1], getNumber(2, 0));
    } else {
      std::fputs(kHelp, stderr);
      return 1;
    }
    return 0;
  } catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
    return 1;
  }
}
