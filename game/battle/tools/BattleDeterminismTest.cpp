#include "game/battle/tools/BattleDeterminismTest.h"

#include "framework/core/text/Format.h"
#include "game/battle/sim/MapController.h"
#include "game/battle/units/projectiles/ProjectileController.h"
#include "game/model/GameData.h"
#include "game/services/utilities/JsonFilesManager.h"

namespace Game::DeterministicBattle::Test {

StepStatus::StepStatus(const Controller::MapController& map)
    : elapsedTime(map.GetElapsedTime()),
      player1Health(map.GetTeams()[0]->GetModel()->GetCurrentHealth()),
      player2Health(map.GetTeams()[1]->GetModel()->GetCurrentHealth()) {
  for (auto* lane : map.GetLanes()) {
    for (const auto* dragon : lane->GetDragons()) {
      dragons.push_back({int(dragon->GetPosition().x), int(dragon->GetPosition().y),
                         dragon->GetModel()->GetCurrentHealth()});
    }
  }
  for (const auto* projectile : map.GetProjectiles())
    projectiles.push_back({int(projectile->GetPosition().x), int(projectile->GetPosition().y)});
}

bool StepStatus::operator==(const StepStatus& other) const {
  return player1Health == other.player1Health && player2Health == other.player2Health &&
         dragons == other.dragons && projectiles == other.projectiles;
}

std::unique_ptr<KT::Model::Game::GameData> BattleDeterminismTest::MockedGameData() {
  auto gameData = std::make_unique<KT::Model::Game::GameData>();
  gameData->Load(KT::Model::Persistence::JsonFilesManager().GetGameDataJsonContents(), {});
  return gameData;
}

void BattleDeterminismTest::Simulate(const std::vector<DropInfo>& drops, const Defenses& leftTeamDefenses,
                                     const Defenses& rightTeamDefenses) {
  _abortCurrentExecution = false;
  _isSimulating = true;
  GameStatus first, previous;
  for (int run = 0; run < SimulationsPerTest && !_abortCurrentExecution; run++) {
    GameStatus game = RunBattle(drops, leftTeamDefenses, rightTeamDefenses);
    if (run == 0) first = game;
    if (run > 0 && TestingDeterminism) AssertCallback(game == previous);
    previous = std::move(game);
  }
  if (!first.Steps.empty()) {
    const StepStatus& end = first.Steps.back();
    LogCallback(Quarrow::Utils::Format(
        "Simulation succesfully finished. Battle lasted {0} seconds, left player health: {1}, right player "
        "health: {2}",
        end.elapsedTime, end.player1Health.ToString(), end.player2Health.ToString()));
    SaveCallback(first);
  }
  _isSimulating = false;
}

GameStatus BattleDeterminismTest::RunBattle(std::vector<DropInfo> pending, const Defenses& left,
                                            const Defenses& right) const {
  // A context without a maker of views.
  Controller::MapController map({&_gameData}, SimulationParameters, nullptr);
  map.SeedRandom("0");
  map.GetGameEvents().Add("RANDOM - Simulate - controller initialised with seed: {0}",
                          map.GetRandomController().GetMatchSeed());
  map.SetDefenses(left, 0);
  map.SetDefenses(right, 1);

  GameStatus game;
  while (!map.IsBattleEnded()) {
    for (const DropInfo& drop : std::exchange(pending, {})) {
      if (drop.DeployTurn > map.GetElapsedTime()) {
        pending.push_back(drop);
      } else if (drop.IsSpell) {
        // Here the lane is the x of its target, and the column the y.
        Info::DroppedSpellCard spell = drop.GetSpell();
        std::swap(spell.PosX, spell.PosY);
        map.DeploySpellCard(spell);
      } else {
        map.DeployCard(drop.GetCard());
      }
    }
    PreUpdateCallback();
    map.Update(MillisPerUpdate);
    PostUpdateCallback();
    if (TestingDeterminism) game.Steps.emplace_back(map);
  }
  return game;
}

}  // namespace Game::DeterministicBattle::Test
