#pragma once

#include <memory>
#include <string>

#include "game/battle/sim/BattleContext.h"
#include "game/model/battle/Actions.h"
#include "game/model/battle/PlayerInfo.h"

namespace Game::DeterministicBattle::Test {

struct ProjectileStats {
  int PosX;
  int PosY;
  bool operator==(const ProjectileStats&) const = default;
};

struct DragonStats {
  int PosX;
  int PosY;
  Fix64 Health;
  bool operator==(const DragonStats&) const = default;
};

/// A battle after one of its steps.
struct StepStatus {
  explicit StepStatus(const Controller::MapController& map);
  /// Whatever the time.
  bool operator==(const StepStatus& other) const;

  int elapsedTime;
  Fix64 player1Health;
  Fix64 player2Health;
  std::vector<DragonStats> dragons;
  std::vector<ProjectileStats> projectiles;
};

struct GameStatus {
  std::vector<StepStatus> Steps;
  bool operator==(const GameStatus&) const = default;
};

/// Plays one scripted battle many times without views, and checks that each run goes as the one before.
class BattleDeterminismTest {
 public:
  using Defenses = std::vector<Info::Defense>;

  /// The configuration that ships with the client, for tests without a backend.
  static std::unique_ptr<KT::Model::Game::GameData> MockedGameData();

  /// The configuration stays the caller's.
  BattleDeterminismTest(const KT::Model::Game::GameData& gameData,
                        Engine::Callback<void(const std::string&)> logger,
                        Engine::Callback<void(bool)> asserter)
      : LogCallback(std::move(logger)), AssertCallback(std::move(asserter)), _gameData(gameData) {}

  /// Here a drop's `DeployTurn` counts milliseconds, and a spell has its x in `Lane` and its y in `Column`.
  void Simulate(const std::vector<DropInfo>& drops, const Defenses& leftTeamDefenses,
                const Defenses& rightTeamDefenses);
  /// The run that is under way is the last.
  void StopSimulation() { _abortCurrentExecution = true; }
  bool IsSimulating() const { return _isSimulating; }

  int MillisPerUpdate = 33;
  int SimulationsPerTest = 200;
  /// The map's simulation flags.
  int SimulationParameters = 0;
  /// Without it the battles only run, which shows how fast they are.
  bool TestingDeterminism = false;

  Engine::Callback<void(const std::string&)> LogCallback;
  /// Hears for each run but the first whether it equals the one before.
  Engine::Callback<void(bool)> AssertCallback;
  /// Gets the first run.
  Engine::Callback<void(const GameStatus&)> SaveCallback;
  // Around each step.
  Engine::Callback<void()> PreUpdateCallback;
  Engine::Callback<void()> PostUpdateCallback;

 private:
  GameStatus RunBattle(std::vector<DropInfo> pending, const Defenses& left, const Defenses& right) const;

  const KT::Model::Game::GameData& _gameData;
  bool _isSimulating = false;
  bool _abortCurrentExecution = false;
};

}  // namespace Game::DeterministicBattle::Test
