#include <cstdio>

#include "engine/core/Files.h"
#include "game/model/GameData.h"
#include "tests/battles/Configuration.h"
#include "tests/battles/Duels.h"
#include "tests/battles/GoldenBattle.h"

using namespace Game::DeterministicBattle::Scripted;

namespace {

constexpr const char* kHelp =
    "battles duels             every dragon against every other for the same mana, as a table\n"
    "battles record            plays the golden battles and keeps how they go now\n"
    "battles freeze            the same with the cards as they are now\n"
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
