#include <atomic>
#include <chrono>
#include <cstdio>
#include <mutex>
#include <thread>

#include "engine/core/Files.h"
#include "game/model/GameData.h"
#include "tests/battles/Configuration.h"
#include "tests/battles/Duels.h"
#include "tests/battles/GoldenBattle.h"
#include "tests/battles/RandomBattle.h"
#include "tests/battles/Watcher.h"

using namespace Game::DeterministicBattle::Scripted;

namespace {

constexpr const char* kHelp =
    "battles duels             every dragon against every other for the same mana, as a table\n"
    "battles record            plays the golden battles and keeps how they go now\n"
    "battles freeze            the same with the cards as they are now\n"
    "battles watch [COUNT] [SEED]  plays random battles, and names whoever doesn't do its job; a count of 1 "
    "plays\n"
    "                          the battle of that seed again\n"
    "battles show NAME STEP    what stands on the board of a golden battle after so many steps\n";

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

bool Show(const std::string& name, int steps) {
  for (const GoldenBattle& battle : GoldenBattle::ReadAll()) {
    if (battle.Name != name) continue;
    std::puts(battle.Describe(*Load(Read(GoldenBattle::GetConfigurationPath())), steps).c_str());
    return true;
  }
  return false;
}

/// The battles of so many seeds, from the first one on.
void Watch(int count, int firstSeed) {
  const auto data = Load(GetLivingConfiguration());
  const auto start = std::chrono::steady_clock::now();
  Findings findings;
  std::mutex findingsMutex;
  std::atomic<int> next = firstSeed;
  std::vector<std::jthread> threads;
  for (unsigned i = 0; i < std::max(std::thread::hardware_concurrency(), 1u); ++i) {
    threads.emplace_back([&] {
      Findings own;
      for (int seed; (seed = next++) < firstSeed + count;) {
        RandomBattle battle(*data, seed);
        Watcher watcher(battle.GetMap(), seed, own);
        while (!battle.GetMap().IsBattleEnded()) {
          battle.Step();
          watcher.Look();
        }
      }
      const std::scoped_lock lock(findingsMutex);
      findings.Add(own);
    });
  }
  threads.clear();
  const std::chrono::duration<double> time = std::chrono::steady_clock::now() - start;
  std::fputs(findings.ToString().c_str(), stdout);
  std::printf("%d battles in %.1f seconds\n", count, time.count());
}

}  // namespace

int main(int count, char** arguments) {
  try {
    const std::vector<std::string> words(arguments + 1, arguments + count);
    if (words == std::vector<std::string>{"duels"}) {
      std::fputs(CompareDragons(GetLivingConfiguration()).c_str(), stdout);
    } else if (words == std::vector<std::string>{"record"}) {
      Record();
    } else if (words == std::vector<std::string>{"freeze"}) {
      Freeze();
    } else if (!words.empty() && words[0] == "watch") {
      Watch(words.size() > 1 ? std::stoi(words[1]) : 1000, words.size() > 2 ? std::stoi(words[2]) : 1);
    } else if (words.size() != 3 || words[0] != "show" || !Show(words[1], std::atoi(words[2].c_str()))) {
      std::fputs(kHelp, stderr);
      return 1;
    }
    return 0;
  } catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
    return 1;
  }
}
