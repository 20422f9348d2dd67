#include "game/battle/sim/BattleDragonController.h"

#include "tests/game/battle/BattleFixture.h"

namespace Game::DeterministicBattle::Controller {
namespace {

using BattleDragon = BattleFixture;

TEST_F(BattleDragon, MeasuresAsIfEveryoneStoodOnTheBoard) {
  BattleDragonController* left = Place(0, 1, -100, {.Radius = 10});
  BattleDragonController* right = Place(1, 1, 1100, {.Radius = 20});
  EXPECT_EQ(left->DistanceTo(*right), 970);
  EXPECT_EQ(left->DistanceToPositionNoClampped({0, 0, 0}, *right), 1080);
  BattleDragonController* near = Place(1, 1, 50);
  near->GetModel()->SetPosition({50, 200, 0});
  EXPECT_TRUE(left->IsInRange(*near, 50));
  near->GetModel()->SetPosition({50, 201, 0});
  EXPECT_FALSE(left->IsInRange(*near, 50));
  EXPECT_FALSE(left->IsBehindMe(*near));
  EXPECT_FALSE(right->IsBehindMe(*near));
  EXPECT_TRUE(near->IsBehindMe(*right));
  // The same x is behind for nobody.
  EXPECT_FALSE(near->IsBehindMe(*Place(0, 0, 50)));
}

TEST_F(BattleDragon, WalksToTheEnemyAndStrikesInCycles) {
  BattleDragonController* dragon = Place(0, 0, 100, {.Speed = 100});
  BattleDragonController* enemy = Place(1, 0, 300, {.Health = 100000, .Range = 1});
  Step();
  EXPECT_EQ(dragon->GetState(), DragonState::Moving);
  EXPECT_EQ(dragon->GetPosition().x, 100);
  const int walked = StepUntil([&] { return dragon->GetState() == DragonState::Attacking; });
  // 100 units at 3.3 a step bring the enemy below the range of 100.
  EXPECT_EQ(walked, 31);
  // The hit clock fires in the 13th step, and the hit lands in the one after the next pass of projectiles.
  std::vector<int> hits;
  for (int step = 1; step <= 46; ++step) {
    const Fix64 before = Health(enemy);
    Step();
    if (Health(enemy) < before) hits.push_back(step);
  }
  EXPECT_EQ(hits, (std::vector{14, 45}));
  EXPECT_EQ(enemy->GetExtraDamage(), 0);
}

TEST_F(BattleDragon, SlowAndRageAreCutOffOneByOne) {
  BattleDragonController* dragon = Place(0, 0, 100);
  BattleDragonModel* model = dragon->GetModel();
  const auto step = [&](int slow, int rage) {
    model->SetAttackSpeedSlowFactor(slow);
    model->SetAttackSpeedRageFactor(rage);
    return dragon->GetAttackStep(33);
  };
  EXPECT_EQ(step(50, 0), 17);
  EXPECT_EQ(step(50, 50), 33);
  EXPECT_EQ(step(98, 0), 1);
  EXPECT_FALSE(dragon->IsStunOrFrozen());
  // Rage doesn't help against a stun.
  EXPECT_EQ(step(99, 100), 1);
  EXPECT_TRUE(dragon->IsStunOrFrozen());
}

TEST_F(BattleDragon, PicksTheNearestAndTheEarlierOfEquals) {
  BattleDragonController* dragon = Place(0, 1, 500, {.Range = 200});
  Place(1, 1, 650);
  BattleDragonController* first = Place(1, 1, 600);
  BattleDragonController* second = Place(1, 1, 600);
  Place(1, 1, 450);
  Place(1, 0, 510);
  EXPECT_EQ(dragon->FindClosestEnemy(true, true), first);
  BattleEntityController* avoided[] = {first};
  EXPECT_EQ(dragon->FindClosestEnemy(true, true, avoided), second);
  first->Hit(HitOf(2000));
  EXPECT_EQ(dragon->FindClosestEnemy(true, true), second);
  dragon->GetModel()->SetTargets(TargetTypes::Air);
  // Without anyone to fight, out of range too, there is the castle of the lane.
  EXPECT_EQ(dragon->FindClosestEnemy(true, true), nullptr);
  EXPECT_EQ(dragon->FindClosestEnemy(false, true), Team(1).GetAttackPoints()[1]);
}

TEST_F(BattleDragon, StonesOfTheOwnSideHoldUpOrAreShotOver) {
  BattleDragonController* melee = Place(0, 0, 100, {.Speed = 50});
  BattleDragonController* ranged = Place(0, 1, 100, {.Range = 300, .Speed = 50, .ThrowsProjectile = true});
  BattleDragonController* flying = Place(0, 2, 100, {.Speed = 50, .Moves = MovementMode::Air});
  for (int lane = 0; lane < 3; ++lane) PlaceStone(0, lane, 250);
  Step(60);
  EXPECT_EQ(melee->GetState(), DragonState::MeleeWaitForStone);
  EXPECT_EQ(ranged->GetState(), DragonState::IdleRangeShootThroughtStone);
  EXPECT_EQ(flying->GetState(), DragonState::Moving);
  EXPECT_EQ(ranged->GetStoneTarget(), Lane(1).GetObstacles().back());
  BattleDragonController* enemy = Place(1, 1, 400);
  Step(60);
  EXPECT_EQ(ranged->GetState(), DragonState::Attacking);
  EXPECT_LT(Health(enemy), 1000);
  for (int lane = 0; lane < 2; ++lane) Lane(lane).GetObstacles().back()->Kill();
  Step(2);
  EXPECT_EQ(melee->GetState(), DragonState::Moving);
}

TEST_F(BattleDragon, HoldsItsBlowWhileAStoneStandsBehindItsTarget) {
  BattleDragonController* dragon = Place(0, 0, 100, {.Range = 200, .Speed = 0});
  BattleDragonController* enemy = Place(1, 0, 180, {.Speed = 0});
  StoneController* stone = PlaceStone(0, 0, 250);
  Step(10);
  for (int i = 0; i < 60; ++i) {
    const DragonState before = dragon->GetState();
    Step();
    ASSERT_NE(dragon->GetState(), before);
  }
  EXPECT_EQ(Lost(enemy), 0);
  stone->Kill();
  Step(60);
  EXPECT_GT(Lost(enemy), 0);
}

/// Answers a state change with another one.
class Contrary : public DragonBehaviourController {
 public:
  Contrary(BattleDragonController* dragon, std::string_view name, DragonState answer)
      : DragonBehaviourController(dragon, name), Answer(answer) {}
  void DragonStateWillChangeTo(DragonState newState) override {
    if (newState == DragonState::Attacking) GetDragon()->SetState(Answer);
  }
  DragonState Answer;
};

TEST_F(BattleDragon, TheOuterStateChangeWinsUnlessTheInnerOneKills) {
  BattleDragonController* dragon = Place(0, 0, 100);
  auto* contrary = Attach<Contrary>(dragon, "", DragonState::Idle);
  dragon->SetState(DragonState::Attacking);
  EXPECT_EQ(dragon->GetState(), DragonState::Attacking);
  contrary->Answer = DragonState::Dead;
  dragon->SetState(DragonState::Attacking);
  EXPECT_EQ(dragon->GetState(), DragonState::Dying);
  dragon->SetState(DragonState::Moving);
  EXPECT_EQ(dragon->GetState(), DragonState::Dying);
}

/// Multiplies the damage and says when it was asked.
class Multiplier : public DragonBehaviourController {
 public:
  Multiplier(BattleDragonController* dragon, std::string_view name, Fix64 factor)
      : DragonBehaviourController(dragon, name), Factor(factor) {}
  Fix64 GetAttackMultiplier(const HitInfo&) override { return Factor; }
  Fix64 Factor;
};

TEST_F(BattleDragon, OnlyTheWholePartOfAMultiplierCounts) {
  BattleDragonController* dragon = Place(0, 0, 100, {.FirstAttackSpeed = 10});
  BattleDragonController* enemy = Place(1, 0, 150, {.Health = 10000, .Range = 1});
  Attach<Multiplier>(dragon, "", Fix64(199) / 100);
  Attach<Multiplier>(dragon, "", Fix64(27) / 10);
  ASSERT_GT(StepUntil([&] { return Health(enemy) < 10000; }), 0);
  EXPECT_EQ(Health(enemy), 9800);
}

TEST_F(BattleDragon, DiesOnceAndLeavesItsLane) {
  std::vector<DragonState> heard;
  BattleDragonController* dragon = Place(0, 0, 100);
  Step();
  struct Ear : Engine::Watched {
    std::vector<DragonState>& Heard;
    explicit Ear(std::vector<DragonState>& heard) : Heard(heard) {}
    void Hear(DragonState state) { Heard.push_back(state); }
  } ear(heard);
  dragon->OnDragonStateWillChange.Add({&ear, &Ear::Hear});
  dragon->Hit(HitOf(5000));
  dragon->Hit(HitOf(5000));
  dragon->Heal(HitOf(50));
  EXPECT_EQ(Health(dragon), 0);
  EXPECT_EQ(heard, std::vector{DragonState::Dead});
  EXPECT_EQ(dragon->GetState(), DragonState::Dying);
  Step();
  EXPECT_TRUE(Lane(0).GetDragons().empty());
}

TEST_F(BattleDragon, DamageOnItsWayCounts) {
  BattleDragonController* dragon = Place(0, 0, 100);
  BattleDragonController* enemy = Place(1, 0, 150);
  dragon->SetExtraDamage(1000);
  EXPECT_FALSE(dragon->IsAlive());
  EXPECT_EQ(enemy->FindClosestEnemy(true, true), nullptr);
}

}  // namespace
}  // namespace Game::DeterministicBattle::Controller
