#include "game/battle/units/dragons/SnowballBehaviourController.h"

#include "tests/game/battle/BattleFixture.h"

namespace Game::DeterministicBattle::Controller {
namespace {

/// Keeps the dragon from stopping to fight.
class Blind final : public DragonBehaviourController {
 public:
  Blind(BattleDragonController* dragon, std::string_view name) : DragonBehaviourController(dragon, name) {
    AddProperty(BehaviourProperty::FindTarget);
  }
};

class Snowball : public BattleFixture {
 protected:
  BattleDragonController* Roll(Fix64 x) {
    BattleDragonController* dragon = Place(0, 0, x);
    Attach<Blind>(dragon, "");
    Attach<SnowballBehaviourController>(dragon, "Snowball", 330, 70, 80, FreezeEffect{660, 990, 20, 30, 40});
    return dragon;
  }
};

TEST_F(Snowball, HitsAndFreezesEachEnemyOnce) {
  BattleDragonController* ball = Roll(500);
  BattleDragonController* ahead = Place(1, 0, 600, {.Range = 1});
  BattleDragonController* behind = Place(1, 0, 499, {.Range = 1});
  Step(5);
  EXPECT_EQ(Health(ahead), 930);
  EXPECT_EQ(Health(behind), 1000);
  EXPECT_EQ(ahead->GetModel()->GetAttackSpeedSlowFactor(), 30);
  EXPECT_EQ(ahead->GetModel()->GetMovementSpeedSlowFactor(), 20);
  EXPECT_FALSE(ball->IsTargetable());
  // Frozen, it hits nobody, but its time runs on.
  ball->GetModel()->SetMovementSpeedSlowFactor(99);
  EXPECT_TRUE(ball->IsTargetable());
  BattleDragonController* late = Place(1, 0, 600, {.Range = 1});
  Step(3);
  ball->GetModel()->SetMovementSpeedSlowFactor(0);
  EXPECT_EQ(Health(late), 1000);
  Step(2);
  EXPECT_EQ(Health(late), 930);
  EXPECT_TRUE(ball->IsTargetable());
  BattleDragonController* tooLate = Place(1, 0, 600, {.Range = 1});
  Step(5);
  EXPECT_EQ(Health(tooLate), 1000);
}

TEST_F(Snowball, EndsAtTheCastleAndSlowsItsTowers) {
  Build(1, 1);
  BattleDragonController* ball = Roll(1001);
  Step(2);
  EXPECT_EQ(ball->GetPosition().x, 950);
  EXPECT_TRUE(ball->IsTargetable());
  EXPECT_EQ(Health(&Team(1)), 1420);
  EXPECT_EQ(Team(1).GetDefenses()[0]->GetModel()->GetAttackSpeedSlowFactor(), 40);
}

TEST_F(Snowball, ADragonThatStopsToFightNeverRollsAgain) {
  BattleDragonController* ball = Roll(500);
  Step();
  ball->SetState(DragonState::PushBack);
  ball->SetState(DragonState::Moving);
  BattleDragonController* enemy = Place(1, 0, 550, {.Range = 1});
  Step(5);
  EXPECT_TRUE(ball->IsTargetable());
  EXPECT_EQ(Health(enemy), 1000);
}

}  // namespace
}  // namespace Game::DeterministicBattle::Controller
