#include "game/battle/units/dragons/SpecialHitBehaviours.h"

#include "tests/game/battle/BattleFixture.h"

namespace Game::DeterministicBattle::Controller {
namespace {

using SpecialHits = BattleFixture;

TEST_F(SpecialHits, AChargeTakesItsTimeBeforeEveryAttack) {
  int lane = 0;
  // Also a time that the steps meet exactly.
  for (const auto& [chargeTime, steps] : {std::pair{2000, 61}, {1980, 60}}) {
    BattleDragonController* dragon = Place(0, lane, 300);
    Attach<ChargedAttackBehaviourController>(dragon, "", chargeTime);
    BattleDragonController* enemy = Place(1, lane++, 350, {.Health = 10000, .Range = 1});
    StepUntil([&] { return dragon->GetState() == DragonState::Attacking; });
    // The blow itself takes another step.
    EXPECT_EQ(StepUntil([&] { return Lost(enemy) == 100; }), steps + 1);
    EXPECT_EQ(StepUntil([&] { return Lost(enemy) == 200; }), steps);
  }
}

TEST_F(SpecialHits, ACocktailFreezesByHandAndInFlight) {
  const FreezeEffect freeze{3000, 4000, 50, 40, 30};
  BattleDragonController* melee = Place(0, 0, 300);
  Attach<CocktailBehaviourController>(melee, "", 500, 0, freeze, false);
  BattleDragonController* enemy = Place(1, 0, 350, {.Range = 1});
  StepUntil([&] { return enemy->GetModel()->GetMovementSpeedSlowFactor() > 0; });
  EXPECT_EQ(enemy->GetModel()->GetMovementSpeedSlowFactor(), 50);
  EXPECT_EQ(enemy->GetModel()->GetAttackSpeedSlowFactor(), 40);
  // The blow itself takes another step.
  EXPECT_EQ(Lost(enemy), 0);
  Step(2);
  EXPECT_EQ(Lost(enemy), 100);

  BattleDragonController* ranged = Place(0, 1, 300, {.ThrowsProjectile = true});
  Attach<CocktailBehaviourController>(ranged, "", 500, 0, freeze, false);
  BattleDragonController* target = Place(1, 1, 350, {.Range = 1});
  StepUntil([&] { return !Map().GetProjectiles().empty(); });
  EXPECT_EQ(target->GetModel()->GetMovementSpeedSlowFactor(), 0);
  StepUntil([&] { return Lost(target) > 0; });
  EXPECT_EQ(target->GetModel()->GetMovementSpeedSlowFactor(), 50);
}

TEST_F(SpecialHits, ACocktailHitsACastleTwiceAndSlowsItsTowers) {
  AddTowerCard(1, "Cannon", [](auto&, auto&) {});
  const DefenseController* tower = Build(1, 1);
  BattleDragonController* dragon = Place(0, 0, 950, {.Damage = 70});
  Attach<CocktailBehaviourController>(dragon, "", 500, 0, FreezeEffect{3000, 4000, 50, 40, 30}, false);
  StepUntil([&] { return Lost(&Team(1)) > 0; });
  EXPECT_EQ(tower->GetModel()->GetAttackSpeedSlowFactor(), 30);
  Step(2);
  EXPECT_EQ(Lost(&Team(1)), 140);
}

TEST_F(SpecialHits, MagmaBurnsOnUnderItsTarget) {
  BattleDragonController* dragon = Place(0, 0, 300);
  Attach<MagmaBehaviourController>(dragon, "", 100, 1000, 50);
  BattleDragonController* enemy = Place(1, 0, 350, {.Range = 1});
  StepUntil([&] { return Lost(enemy) > 0; });
  dragon->Kill(false);
  Step(60);
  EXPECT_NEAR(Lost(enemy), 150, 3);
}

TEST_F(SpecialHits, OnlyTheFirstHitIsMultiplied) {
  BattleDragonController* dragon = Place(0, 0, 300);
  Attach<FirstHitMultiplierBehaviourController>(dragon, "", 3);
  BattleDragonController* enemy = Place(1, 0, 350, {.Range = 1});
  StepUntil([&] { return Lost(enemy) > 0; });
  EXPECT_EQ(Lost(enemy), 300);
  StepUntil([&] { return Lost(enemy) > 300; });
  EXPECT_EQ(Lost(enemy), 400);
}

TEST_F(SpecialHits, AFreezerStunsDragonsAndMakesThemTakeMore) {
  BattleDragonController* dragon = Place(0, 0, 300);
  Attach<FreezerBehaviourController>(dragon, "", 3000, 50);
  BattleDragonController* enemy = Place(1, 0, 350, {.Range = 1});
  StepUntil([&] { return enemy->IsStunOrFrozen(); });
  Step(2);
  EXPECT_EQ(Lost(enemy), 150);
  BattleDragonController* atCastle = Place(0, 1, 950);
  Attach<FreezerBehaviourController>(atCastle, "", 3000, 50);
  StepUntil([&] { return Lost(&Team(1)) > 0; });
  EXPECT_EQ(Lost(&Team(1)), 100);
}

TEST_F(SpecialHits, IceProlongsIceAndLeavesNothingBehind) {
  BattleDragonController* dragon = Place(0, 0, 300, {.Range = 1});
  Attach<FrozenBehaviourController>(dragon, "", 330);
  Step(5);
  Attach<FrozenBehaviourController>(dragon, "", 330);
  Step(9);
  EXPECT_TRUE(dragon->IsStunOrFrozen());
  Step();
  EXPECT_FALSE(dragon->IsStunOrFrozen());
  EXPECT_EQ(std::count(Views.Announced.begin(), Views.Announced.end(), "FrozenBehaviourController"), 1);
}

}  // namespace
}  // namespace Game::DeterministicBattle::Controller
