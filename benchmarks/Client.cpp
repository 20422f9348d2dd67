#include <stdio.h>
#include <unistd.h>

#include <chrono>
#include <fstream>
#include <sstream>

#include "benchmarks/Figures.h"
#include "engine/core/Files.h"
#include "game/map/scene/BuildMapController.h"
#include "game/services/ServiceLocator.h"
#include "tests/client/Fighter.h"
#include "tests/client/battle/RunningBattle.h"

namespace {

/// A returning player's way from the first frame to the resting map, without drawing.
class MeasuredStart final : KT::RunningClient {
 public:
  void TestBody() override {
    const auto start = std::chrono::steady_clock::now();
    Start(Server::Progress::Veteran);
    PlayUntil([] { return KT::ServiceLocator::GetBuildMapController()->IsMapStable(); }, 60);
    const std::chrono::duration<double, std::milli> passed = std::chrono::steady_clock::now() - start;
    Figures::Print("client.start", passed.count(), "ms");
  }
};

/// A frame of a veteran's map with its HUD, without drawing.
class MeasuredMap final : KT::RunningClient {
 public:
  void TestBody() override {
    Start(Server::Progress::Veteran);
    See("ZIZButton");
    Figures::Print("client.map", Figures::Time([this] { RunFrame(); }) * 1000, "ms");
  }
};

/// A veteran's whole battle against the computer, with views and HUD but without drawing.
class MeasuredBattle final : KT::RunningBattle {
 public:
  void TestBody() override {
    Start(Server::Progress::Veteran);
    Fight();
    GetBattle().SetActiveAI(true);
    Testing::Fighter fighter([this] { MeasureFrame(); }, 1);
    while (Testing::Fighter::CanFight()) fighter.Move();
    Figures::Print("client.battle", _frames * kFrame / _total, "x real time");
    Figures::Print("client.battle.worst", _longest * 1000, "ms");
  }

 private:
  void MeasureFrame() {
    const auto start = std::chrono::steady_clock::now();
    RunFrame();
    const double seconds = std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
    _frames++;
    _total += seconds;
    _longest = std::max(_longest, seconds);
  }

  int _frames = 0;
  // In seconds.
  double _total = 0;
  double _longest = 0;
};

/// The walks' program, which is built beside this one.
std::string GetWalkProgram() {
  return Engine::Folders::Get().Assets.parent_path() / "walk";
}

/// What the command prints. It runs in the project's directory, as this program does.
std::istringstream Run(const std::string& command) {
  std::string output;
  FILE* pipe = popen(command.c_str(), "r");
  if (!pipe) throw std::runtime_error("This can't be run: " + command);
  for (int letter = fgetc(pipe); letter != EOF; letter = fgetc(pipe)) output += static_cast<char>(letter);
  if (pclose(pipe) != 0) std::fprintf(stderr, "A walk fails, and ./test tells why\n");
  return std::istringstream(output);
}

/// All walks together open every screen. Of each, the median counts: most are opened by several walks.
void MeasureOpenings() {
  const std::filesystem::path file =
      std::filesystem::temp_directory_path() / ("openings-" + std::to_string(getpid()));
  Run("ls tests/walks/*/*.walk | grep -v 'roaming\\|kit\\|widgets\\|runner' | WALK_OPENINGS=" +
      file.string() + " xargs -P 4 -n 1 " + GetWalkProgram());
  std::map<std::string, std::vector<double>> screens;
  std::ifstream lines(file);
  double milliseconds = 0;
  for (std::string screen; lines >> milliseconds && std::getline(lines, screen);)
    screens[screen].push_back(milliseconds);
  std::filesystem::remove(file);

  std::pair<double, std::string> slowest;
  for (auto& [screen, times] : screens) {
    std::ranges::sort(times);
    slowest = std::max(slowest, {times[times.size() / 2], screen});
  }
  std::fprintf(stderr, "The slowest of %zu screens:%s\n", screens.size(), slowest.second.c_str());
  Figures::Print("client.open", slowest.first, "ms");
}

/// The client's memory after ten battles, in which most cards have been met, and after 25.
void MeasureMemory() {
  std::istringstream output = Run(GetWalkProgram() + " benchmarks/session.walk");
  double early = 0, late = 0;
  std::string unit;
  if (!(output >> early >> unit >> late)) return;
  Figures::Print("client.memory", late / 1024, "MB");
  Figures::Print("client.growth", (late / early - 1) * 100, "%");
}

}  // namespace

FIGURES(client) {
  MeasuredStart().TestBody();
  MeasuredMap().TestBody();
  MeasuredBattle().TestBody();
  MeasureOpenings();
  MeasureMemory();
}
