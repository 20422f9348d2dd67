#include "game/battle/units/dragons/SummoningBehaviours.h"

#include "tests/game/battle/BattleFixture.h"

namespace Game::DeterministicBattle::Controller {
namespace {

using Summoning = BattleFixture;

TEST_F(Summoning, ANecromancerStopsToSummon) {
  AddDragonCard(7, "Brood", [](auto&) {});
  AddDragonCard(1, "Slug", [](auto& row) {
    row.DragonSpawned = "7";
    row.Amount = 2;
    row.Distance1 = 150;
    row.Time1 = 330;
    row.Time2 = 99;
    row.SpawnTime = 660;
  });
  BattleDragonController* dragon = Deploy(1, 1, 2, 5, 3);
  Step();
  auto* necromancer = dragon->GetModel()->FindBehaviour<NecromancerBehaviourController>();
  ASSERT_TRUE(necromancer);
  int step = 1;
  std::vector<int> starts;
  std::vector<int> ends;
  necromancer->OnSpawnStarts.Add({&Guard, [&] { starts.push_back(step); }});
  necromancer->OnSpawnEnds.Add({&Guard, [&](const auto&) { ends.push_back(step); }});
  const auto run = [&](int last) {
    while (step < last) {
      ++step;
      Step();
    }
  };
  run(13);
  EXPECT_TRUE(dragon->GetModel()->IsPropertyOverridden(BehaviourProperty::Movement));
  run(14);
  EXPECT_FALSE(dragon->GetModel()->IsPropertyOverridden(BehaviourProperty::Movement));
  ASSERT_EQ(Lane(2).GetDragons().size(), 3);
  const BattleDragonController* minion = Lane(2).GetDragons()[1];
  EXPECT_LT(Fix64::Abs(minion->GetPosition().x - 450), 30);
  EXPECT_EQ(minion->GetModel()->GetLevel(), 3);
  // While it is stunned, its time stands still.
  dragon->GetModel()->SetAttackSpeedSlowFactor(99);
  run(24);
  dragon->GetModel()->SetAttackSpeedSlowFactor(0);
  run(50);
  EXPECT_EQ(starts, (std::vector{10, 44}));
  EXPECT_EQ(ends, (std::vector{14, 48}));
}

TEST_F(Summoning, MinesLieAtMarksAlongTheLane) {
  AddDragonCard(1, "Shroomy", [](auto& row) {
    row.Distance1 = 300;
    row.Distance2 = 200;
    row.ExplosionDamage = 100;
    row.LevelMP = Fix64(3) / 2;
    row.Speed = 500;
  });
  AddDragonCard(2, "Shroomy", [](auto&) {});
  const auto findMines = [&](int lane) {
    std::vector<int> places;
    for (ObstacleController* obstacle : Lane(lane).GetObstacles()) {
      if (const auto* mine = As<MineController>(obstacle)) places.push_back(int(mine->GetPosition().x));
    }
    return places;
  };
  Deploy(1, 0, 0, 0, 3);
  Deploy(1, 0, 1, 2);
  Deploy(1, 1, 2, 9);
  BattleDragonController* pushed = Deploy(1, 0, 3, 0);
  StepUntil([&] { return pushed->GetPosition().x > 410; });
  pushed->SetState(DragonState::PushBack);
  pushed->SetState(DragonState::Moving);
  Step(60);
  EXPECT_EQ(findMines(0), (std::vector{100, 400, 700}));
  EXPECT_EQ(findMines(1), (std::vector{300, 600, 900}));
  EXPECT_EQ(findMines(2), (std::vector{900, 600, 300}));
  EXPECT_EQ(findMines(3), (std::vector{100, 400, 500, 800}));
  const ObstacleController* mine = Lane(0).GetObstacles().back();
  EXPECT_EQ(mine->GetDamage(), 225);
  EXPECT_EQ(mine->GetPosition().y, 50);
}

}  // namespace
}  // namespace Game::DeterministicBattle::Controller
