#include "game/battle/units/LaneObstacles.h"

#include "tests/game/battle/BattleFixture.h"

namespace Game::DeterministicBattle::Controller {
namespace {

using Obstacles = BattleFixture;

TEST_F(Obstacles, AStoneCrumblesAndIsHealedInWholePoints) {
  auto* stone = Map().Make<StoneController>(nullptr, 100, 10000, 0, 1, Team(0).GetModel());
  stone->GetModel()->SetPosition({500, 50, 0});
  Lane(0).AddObstacle(stone);
  std::vector<Fix64> heals;
  struct Ear : Engine::Watched {
    int Heals = 0;
    void Hear() { ++Heals; }
  } ear;
  stone->OnReceiveHeal.Add({&ear, &Ear::Hear});
  Step(150);
  const Fix64 before = Health(stone);
  EXPECT_EQ(int(before + Fix64::Half), 51);
  stone->HealOverTIme(1000, 30);
  Step(40);
  // 30 steps heal 29.7 points and crumble, as the others, by 0.33.
  EXPECT_GT(ear.Heals, 10);
  EXPECT_EQ(int(Health(stone) - before), 15);
  EXPECT_GT(StepUntil([&] { return !stone->IsAlive(); }), 100);
}

TEST_F(Obstacles, AMineExplodesUnderEnemiesOnTheGround) {
  const auto lay = [&](int lane, int expireTime) {
    auto* mine = Map().Make<MineController>(100, 60, expireTime, Team(0).GetModel(), "Mines");
    mine->GetModel()->SetPosition(Lane(lane).GetOrigin() + Fix64Vector(500, 0, 0));
    Lane(lane).AddObstacle(mine);
    return mine;
  };
  MineController* mine = lay(0, 0);
  Place(0, 0, 500, {.Range = 1});
  Place(1, 0, 500, {.Range = 1, .Moves = MovementMode::Air});
  BattleDragonController* bystander = Place(1, 0, 560, {.Range = 1});
  Step(5);
  EXPECT_TRUE(mine->IsAlive());
  BattleDragonController* trigger = Place(1, 0, 476, {.Range = 1});
  Step();
  EXPECT_FALSE(mine->IsAlive());
  EXPECT_EQ(Health(trigger), 900);
  EXPECT_EQ(Health(bystander), 900);
  EXPECT_EQ(Health(Lane(0).GetDragons()[0]), 1000);
  EXPECT_EQ(Lane(0).GetObstacles().size(), 2);

  // So does one whose time is up, or that is hit.
  mine = lay(1, 100);
  BattleDragonController* near = Place(1, 1, 550, {.Range = 1});
  Step(3);
  EXPECT_TRUE(mine->IsAlive());
  Step();
  EXPECT_EQ(Health(near), 900);
  lay(1, 0)->Hit(HitOf(1));
  EXPECT_EQ(Health(near), 800);
}

TEST_F(Obstacles, ASpawnerReleasesDragonsAround) {
  struct Case {
    int Lane;
    int Amount;
    bool Adjacent;
    bool SameLane;
    std::vector<int> PerLane;
  };
  const Case cases[] = {{1, 2, false, true, {0, 2, 0, 0}},
                        {0, 2, true, true, {4, 2, 0, 0}},
                        {1, 2, true, false, {2, 0, 2, 0}},
                        {1, 2, true, true, {2, 2, 2, 0}},
                        {3, 1, true, true, {0, 0, 1, 1}}};
  AddDragonCard(1, "Brood", [](auto&) {});
  for (const Case& expected : cases) {
    auto* spawner =
        Map().Make<SpawnDragonsController>(1, expected.Amount, 2, 40, expected.Adjacent, expected.SameLane);
    spawner->GetModel()->SetTeam(Team(1).GetModel());
    spawner->GetModel()->SetPosition({432, 50, 0});
    Lane(expected.Lane).AddObstacle(spawner);
    Step(2);
    std::vector<int> perLane;
    for (BattleLaneController* lane : Map().GetLanes()) {
      perLane.push_back(static_cast<int>(lane->GetDragons().size()));
      for (BattleDragonController* dragon : lane->GetDragons()) {
        EXPECT_EQ(dragon->GetModel()->GetLevel(), 2);
        EXPECT_EQ(dragon->GetTeamModel(), Team(1).GetModel());
      }
      lane->GetDragons().clear();
    }
    EXPECT_EQ(perLane, expected.PerLane);
  }
}

TEST_F(Obstacles, ABowlHitsEachEnemyOnceAndPushesIt) {
  Map().SetDefenses({{"unknown", 1}}, 0);
  Map().ActivateDefense(0, 0);
  DefenseController* tower = Team(0).GetDefenses()[0];
  tower->GetModel()->SetTargets(TargetTypes::Ground);
  tower->GetModel()->SetDamage(10000);
  tower->GetModel()->SetPosition({-120, 200, 0});
  auto* bowl = Map().Make<BowlController>(tower, &Lane(0), Fix64Vector(-100, 60, 0), 710, 300, 400, 80);
  Lane(0).AddObstacle(bowl);
  BattleDragonController* first = Place(1, 0, 300, {.Range = 1});
  BattleDragonController* flying = Place(1, 0, 400, {.Range = 1, .Moves = MovementMode::Air});
  BattleDragonController* last = Place(1, 0, 780, {.Range = 1});
  EXPECT_EQ(StepUntil([&] { return !bowl->IsAlive(); }), 82);
  EXPECT_EQ(Health(first), 900);
  EXPECT_GT(first->GetPosition().x, 370);
  EXPECT_EQ(Health(flying), 1000);
  EXPECT_EQ(Health(last), 1000);
}

}  // namespace
}  // namespace Game::DeterministicBattle::Controller
