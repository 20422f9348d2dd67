#include <chrono>

#include "benchmarks/Figures.h"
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

}  // namespace

FIGURES(client) {
  MeasuredStart().TestBody();
  MeasuredMap().TestBody();
  MeasuredBattle().TestBody();
}
