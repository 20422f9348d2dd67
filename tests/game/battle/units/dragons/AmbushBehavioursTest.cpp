#include "game/battle/units/dragons/AmbushBehaviours.h"

#include "tests/game/battle/BattleFixture.h"

namespace Game::DeterministicBattle::Controller {
namespace {

using Ambush = BattleFixture;

TEST_F(Ambush, ANinjaWaitsUnseenAndStrikesAtOnce) {
  AddDragonCard(1, "Ninja", [](auto& row) { row.Speed = 100; }).FirstAttackSpeed = 500;
  BattleDragonController* ninja = Deploy(1, 0, 0, 4);
  Step(30);
  EXPECT_EQ(ninja->GetPosition().x, 400);
  BattleDragonController* enemy = Place(1, 0, 450, {.Range = 100});
  EXPECT_FALSE(enemy->IsTargetValid(ninja, true));
  Step();
  EXPECT_EQ(ninja->GetState(), DragonState::Attacking);
  EXPECT_TRUE(enemy->IsTargetValid(ninja, true));
  // The blow of the next step lands in the one after it; later ones come in the usual time.
  EXPECT_EQ(StepUntil([&] { return Health(enemy) == 900; }), 2);
  EXPECT_EQ(StepUntil([&] { return Health(enemy) == 800; }), 46);
}

TEST_F(Ambush, AReaperLeapsWhenItsTargetIsGone) {
  AddDragonCard(1, "Reaper", [](auto& row) {
    row.Distance1 = 40;
    row.Time1 = 330;
  });
  BattleDragonController* reaper = Deploy(1, 0, 0, 4);
  BattleDragonController* weak = Place(1, 0, 450, {.Health = 100, .Range = 1});
  BattleDragonController* victim = Place(1, 3, 700, {.Range = 1});
  Place(0, 1, 300, {.Range = 1});
  const auto leaps = [&] { return reaper->GetModel()->IsPropertyOverridden(BehaviourProperty::Attack); };
  StepUntil(leaps);
  EXPECT_FALSE(weak->IsAlive());
  EXPECT_EQ(reaper->GetPosition().x, 400);
  EXPECT_NE(Map().GetGameEvents().ToString().find("requested for reaper: 0"), std::string::npos);
  // In the middle of the leap it stands before its victim, wherever that one is now.
  victim->GetModel()->SetPosition({750, 350, 0});
  EXPECT_EQ(StepUntil([&] { return reaper->GetLane() == &Lane(3); }), 5);
  EXPECT_EQ(reaper->GetPosition(), Fix64Vector(710, 350, 0));
  EXPECT_TRUE(leaps());
  Step(5);
  EXPECT_FALSE(leaps());
  EXPECT_GT(StepUntil([&] { return Health(victim) < 1000; }), 0);
}

TEST_F(Ambush, ABoxerKnocksDragonsBack) {
  AddDragonCard(1, "Boxer", [](auto& row) {
    row.Pushback = 100;
    row.Time1 = 330;
  });
  Deploy(1, 0, 0, 4);
  BattleDragonController* victim = Place(1, 0, 450, {.Range = 1});
  StepUntil([&] { return victim->GetState() == DragonState::PushBack; });
  StepUntil([&] { return victim->GetState() != DragonState::PushBack; });
  EXPECT_LT(Fix64::Abs(victim->GetPosition().x - 550), 10);
  EXPECT_EQ(Health(victim), 900);
}

}  // namespace
}  // namespace Game::DeterministicBattle::Controller
