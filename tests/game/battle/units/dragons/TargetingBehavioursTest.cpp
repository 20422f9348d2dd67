#include "game/battle/units/dragons/TargetingBehaviours.h"

#include "tests/game/battle/BattleFixture.h"

namespace Game::DeterministicBattle::Controller {
namespace {

class Targeting : public BattleFixture {
 protected:
  /// A dragon of that ability, which attacks an enemy ahead of it.
  BattleDragonController* DeployFighter(const char* ability, int column) {
    AddDragonCard(1, ability, [](auto&) {});
    BattleDragonController* dragon = Deploy(1, 0, 0, column);
    StepUntil([&] { return dragon->GetState() == DragonState::Attacking; });
    return dragon;
  }
  static void MoveTo(BattleDragonController* dragon, Fix64 x) {
    dragon->GetModel()->SetPosition({x, dragon->GetPosition().y, 0});
  }
};

TEST_F(Targeting, ARetargetingDragonTurnsAtOnce) {
  Map();
  BattleDragonController* near = Place(1, 0, 440, {.Range = 1});
  BattleDragonController* far = Place(1, 0, 480, {.Range = 1});
  BattleDragonController* dragon = DeployFighter("Retarget", 4);
  EXPECT_EQ(dragon->GetAttackTarget(), near);
  MoveTo(near, 501);
  Step();
  EXPECT_EQ(dragon->GetAttackTarget(), far);
  MoveTo(far, 501);
  Step();
  EXPECT_EQ(dragon->GetState(), DragonState::Moving);
}

TEST_F(Targeting, ADragonTurnsFromTheCastleToUnits) {
  BattleDragonController* dragon = DeployFighter("NotLockCastle", 9);
  MoveTo(dragon, 950);
  Step(5);
  EXPECT_EQ(dragon->GetAttackTarget(), Team(1).GetAttackPoints()[0]);
  BattleDragonController* enemy = Place(1, 0, 980, {.Range = 1});
  Step();
  EXPECT_EQ(dragon->GetAttackTarget(), enemy);
}

TEST_F(Targeting, AStalkerFollowsATargetThatGotBehindIt) {
  BattleDragonController* enemy = Place(1, 0, 450, {.Range = 1});
  BattleDragonController* dragon = DeployFighter("Stalker", 4);
  Step();
  MoveTo(enemy, 350);
  Step();
  EXPECT_EQ(dragon->GetPosition().x, 350);
  EXPECT_EQ(dragon->GetAttackTarget(), enemy);
  EXPECT_GT(StepUntil([&] { return Health(enemy) < 1000; }), 0);
  // Out of its range it is lost.
  MoveTo(enemy, 200);
  EXPECT_FALSE(dragon->IsTargetValid(enemy, false));
}

TEST_F(Targeting, ACastleOnlyDragonPassesItsEnemies) {
  AddDragonCard(1, "Plain", [](auto& row) {
    row.Speed = 500;
    row.TargetingType = decltype(row.TargetingType)::Castle;
  });
  BattleDragonController* dragon = Deploy(1, 0, 2, 3);
  BattleDragonController* enemy = Place(1, 2, 500, {.Range = 1});
  EXPECT_GT(StepUntil([&] { return Health(&Team(1)) < 1500; }), 0);
  EXPECT_EQ(dragon->GetAttackTarget(), Team(1).GetAttackPoints()[2]);
  EXPECT_EQ(Health(enemy), 1000);
  // Others who come to the castle push it back a little, or past the end of the lane.
  dragon->GetModel()->SetSpeed(0);
  for (const int x : {880, 1150}) {
    MoveTo(dragon, x);
    const Fix64 before = Health(&Team(1));
    Step(60);
    EXPECT_LT(Health(&Team(1)), before) << x;
  }
}

}  // namespace
}  // namespace Game::DeterministicBattle::Controller
