#include <atomic>
#include <thread>

#include "benchmarks/Figures.h"
#include "framework/attributes/AttrValue.h"
#include "game/battle/sim/MapController.h"
#include "game/model/GameData.h"
#include "game/model/combat/ZIZCombatModel.h"
#include "game/model/dragons/DragonModel.h"

namespace Game::DeterministicBattle {
namespace {

using Movement = KT::Model::Game::Dragons::DragonTypes::MovementTargetingType;

/// A few plain dragons, and the rules of a common battle.
class Configuration {
 public:
  Configuration() {
    KT::Common::Services::GlobalsModel::Table globals;
    const std::pair<const char*, int> values[] = {{"Flag1HealthPercentage", 35},
                                                  {"Flag2HealthPercentage", 35},
                                                  {"Flag3HealthPercentage", 30},
                                                  {"ManaRefillRate", 2800},
                                                  {"ManaRefillMP", 200},
                                                  {"ManaMax", 10},
                                                  {"InitialMana", 5},
                                                  {"NormalGameTime", 180000},
                                                  {"SuddenDeathTime", 60000},
                                                  {"ActivateManaMPTime", 60000}};
    for (const auto& [key, value] : values)
      globals.Add(key, Engine::Make<Quarrow::Attributes::AttrInt>(value));
    Data.GetZIZCombat().ZIZGlobals.SetGlobalsData(std::move(globals));
    Data.GetZIZCombat().ProgressionStats.Add(KT::Model::Game::Dragons::DragonTypes::Rarity::Common,
                                             {{}, 110, 110});
    // The first two never die; the others make a deck of eight.
    for (int id = 1; id <= 10; ++id) {
      AddDragon(id, id % 3 == 2, id <= 2 ? 1'000'000'000 : 400 + 100 * (id % 4));
      if (id > 2) Deck.push_back({id, 1});
    }
  }

  void AddDragon(int id, bool isRanged, int health) {
    auto row = std::make_shared<KT::Model::Game::ZIZCombat::ZIZBehaviorSetModel>();
    row->BehaviorSet = "Set" + std::to_string(id);
    row->HP = health;
    row->Attack = 50;
    row->AttackCastle = 5;
    row->Range = isRanged ? 250 : 100;
    row->Speed = 50 + 5 * id;
    row->AttackSpeed = 1000;
    row->Group = id > 2 ? 1 + id % 4 : 1;
    row->VerticalGroup = 1;
    row->TargetingType = row->DamagingType = Movement::All;
    Data.GetZIZCombat().ZIZBehaviorSet.Add(id, row);
    auto card = std::make_shared<KT::Model::Game::Dragons::DragonModel>();
    card->Type = std::to_string(id);
    card->BehaviorSet = row->BehaviorSet;
    card->ManaCost = 3;
    card->IsRanged = isRanged;
    card->Radius = 100;
    card->Weight = 10;
    card->FirstAttackSpeed = 400;
    Data.GetDragons().Add(id, card);
    card->Link(Data);
  }

  KT::Model::Game::GameData Data;
  std::vector<Info::Card> Deck;
};

/// Microseconds of a step with so many dragons, from the moment when they start to walk until most of them
/// fight.
double TimeStep(const Configuration& configuration, int units) {
  constexpr int kSteps = 600;
  double best = 1e9;
  for (int run = 0; run < 5; ++run) {
    Controller::MapController map({&configuration.Data, nullptr, nullptr, nullptr}, 1 << 30, 0,
                                  Controller::MapController::KAll, nullptr);
    map.SeedRandom("steps");
    for (Controller::TeamController* team : map.GetTeams()) team->SetIsInvulnerable(true);
    // Each side fills its half of every lane evenly.
    for (int i = 0; i < units; ++i) {
      const int team = i / 4 % 2;
      const int way = i / 8 * 3600 / units;
      map.SpawnDragonFromBehaviour(1 + i / 8 % 2, i % 4, 0, team == 0 ? way : 1000 - way, team, 1, false, 1);
    }
    const auto start = std::chrono::steady_clock::now();
    for (int step = 0; step < kSteps; ++step) map.Update(33);
    const std::chrono::duration<double, std::micro> time = std::chrono::steady_clock::now() - start;
    best = std::min(best, time.count() / kSteps);
  }
  return best;
}

struct Battle {
  double Seconds;
  double Played;
  double Units;
};

/// Both sides deploy whenever they can afford it, to the end of overtime.
Battle PlayBattle(const Configuration& configuration) {
  const auto start = std::chrono::steady_clock::now();
  Controller::MapController map({&configuration.Data, nullptr, nullptr, nullptr}, 180000, 60000,
                                Controller::MapController::KAll, nullptr);
  map.SeedRandom("whole");
  for (Controller::TeamController* team : map.GetTeams()) {
    team->SetDeck(configuration.Deck);
    team->SetHealth(1'000'000);
  }
  double units = 0;
  int steps = 0;
  for (; !map.IsBattleEnded(); ++steps) {
    for (Controller::TeamController* team : map.GetTeams()) {
      if (team->GetModel()->GetMana() < 3) continue;
      const int idx = team->GetModel()->GetIdx();
      map.DeployCard({.UnitModelID = team->GetHand()[0].ID,
                      .LaneID = steps / 7 % 4,
                      .Column = idx == 0 ? 1 : 8,
                      .TeamIdx = idx,
                      .UnitLevel = 1});
    }
    map.Update(33);
    for (Controller::BattleLaneController* lane : map.GetLanes())
      units += static_cast<double>(lane->GetDragons().size());
  }
  const std::chrono::duration<double> time = std::chrono::steady_clock::now() - start;
  return {time.count(), steps * 0.033, units / steps};
}

/// Seconds for a number of battles on so many threads.
double PlayBattles(const Configuration& configuration, int count, int threadCount) {
  const auto start = std::chrono::steady_clock::now();
  std::atomic<int> left = count;
  std::vector<std::jthread> threads;
  for (int i = 0; i < threadCount; ++i) {
    threads.emplace_back([&] {
      while (left-- > 0) PlayBattle(configuration);
    });
  }
  threads.clear();
  return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
}

FIGURES(battle) {
  const Configuration configuration;
  Battle whole = PlayBattle(configuration);
  for (int run = 0; run < 20; ++run)
    whole.Seconds = std::min(whole.Seconds, PlayBattle(configuration).Seconds);
  Figures::Print("battle.whole", whole.Seconds * 1000, "ms");
  Figures::Print("battle.speed", whole.Played / whole.Seconds, "times real time");
  Figures::Print("battle.units", whole.Units, "");
  constexpr int kBattles = 100;
  const double alone = PlayBattles(configuration, kBattles, 1);
  Figures::Print("battle.threads8", alone / PlayBattles(configuration, kBattles, 8), "times one thread");
  Figures::Print("battle.step10", TimeStep(configuration, 10), "us");
  const double step40 = TimeStep(configuration, 40);
  Figures::Print("battle.step40", step40, "us");
  const double step160 = TimeStep(configuration, 160);
  Figures::Print("battle.step160", step160, "us", step160 / step40);
}

}  // namespace
}  // namespace Game::DeterministicBattle
