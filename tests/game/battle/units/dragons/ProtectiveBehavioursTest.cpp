#include "game/battle/units/dragons/ProtectiveBehaviours.h"

#include "tests/game/battle/BattleFixture.h"

namespace Game::DeterministicBattle::Controller {
namespace {

class Protection : public BattleFixture {
 protected:
  static HitInfo BlowOf(const BattleDragonController* dealer) {
    return {5, dealer->GetModel()->GetInstanceID(), Fix64Vector::zero};
  }
};

TEST_F(Protection, SpikesHurtWhoeverStrikesThem) {
  AddDragonCard(1, "Spike", [](auto& row) {
    row.Damage = 10;
    row.LevelMP = 2;
  });
  BattleDragonController* spiky = Deploy(1, 0, 0, 4, 3);
  BattleDragonController* other = Deploy(1, 1, 0, 8, 1);
  BattleDragonController* melee = Place(1, 0, 700, {.Range = 1});
  BattleDragonController* ranged = Place(1, 0, 700, {.Range = 1, .ThrowsProjectile = true});
  Step();
  std::vector<int> answered;
  spiky->GetModel()->FindBehaviour<ReturnDamageBackBehaviourController>()->OnHitReceived.Add(
      {&Guard, [&](int dealer) { answered.push_back(dealer); }});
  const Fix64 before = Health(spiky);
  for (const BattleDragonController* dealer : {melee, ranged, other}) spiky->Hit(BlowOf(dealer));
  spiky->Hit(HitOf(5));
  Step(5);
  EXPECT_EQ(Health(melee), 960);
  EXPECT_EQ(Health(ranged), 1000);
  // What was sent back doesn't come back once more.
  EXPECT_EQ(Health(other), 960);
  EXPECT_EQ(before - Health(spiky), 20);
  EXPECT_EQ(answered, (std::vector{melee->GetModel()->GetInstanceID(), other->GetModel()->GetInstanceID()}));
}

TEST_F(Protection, ATurtleHidesWhileAnEnemyIsAhead) {
  AddDragonCard(1, "Turtle", [](auto& row) { row.Speed = 100; });
  BattleDragonController* turtle = Deploy(1, 0, 0, 1);
  Place(1, 0, 50, {.Range = 1});
  Place(1, 1, 900, {.Range = 1});
  Step(10);
  const Fix64 x = turtle->GetPosition().x;
  EXPECT_GT(x, 100);
  BattleDragonController* enemy = Place(1, 0, 900, {.Range = 1});
  Step();
  const Fix64 hidden = turtle->GetPosition().x;
  Step(10);
  EXPECT_EQ(turtle->GetPosition().x, hidden);
  enemy->Hit(HitOf(5000));
  Step(2);
  EXPECT_GT(turtle->GetPosition().x, hidden);
}

TEST_F(Protection, AVampireHealsByAWholeShare) {
  AddDragonCard(1, "Vampire", [](auto& row) {
    row.MP1 = Fix64(259) / 10;
    row.Attack = 80;
  });
  BattleDragonController* vampire = Deploy(1, 0, 0, 4);
  vampire->GetModel()->SetCurrentHealth(500);
  BattleDragonController* enemy = Place(1, 0, 450, {.Range = 1});
  StepUntil([&] { return Health(enemy) == 920; });
  EXPECT_EQ(Health(vampire), 520);
}

}  // namespace
}  // namespace Game::DeterministicBattle::Controller
