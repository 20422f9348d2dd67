#include "game/battle/units/dragons/LianaBehaviourController.h"

#include "game/battle/units/dragons/HinderingBehaviours.h"
#include "tests/game/battle/BattleFixture.h"

namespace Game::DeterministicBattle::Controller {
namespace {

class Vine : public BattleFixture {
 protected:
  static constexpr LianaValues kValues{.Range = 400,
                                       .CooldownTime = 3000,
                                       .StunCooldownTime = 990,
                                       .MovementTime = 500,
                                       .ChargingUpTime = 330,
                                       .Repetitions = -1,
                                       .FirstHitMultiplier = 3};

  void Attach(const LianaValues& values = kValues) {
    Liana = Controller::Attach<LianaBehaviourController>(Dragon, "Liana", values);
    Liana->OnStartThrow.Add({&Guard, [this] { IsFlying = true; }});
    Liana->OnRemoveThrowing.Add({&Guard, [this] { IsFlying = false; }});
    Liana->OnEndThrow.Add({&Guard, [this] { IsFlying = false; }});
  }
  int StepUntilThrow() {
    return StepUntil([this] { return IsFlying; });
  }
  int StepUntilLanding() {
    return StepUntil([this] { return !IsFlying; });
  }

  BattleDragonController* Dragon = Place(0, 0, 100, {.Speed = 50});
  LianaBehaviourController* Liana = nullptr;
  bool IsFlying = false;
};

TEST_F(Vine, PullsTheDragonToAStunnedEnemyForAHardBlow) {
  Attach();
  BattleDragonController* enemy = Place(1, 0, 450, {.Range = 1});
  // Found in the first step; then ten steps of winding up, in which the dragon stands.
  EXPECT_EQ(StepUntilThrow(), 11);
  EXPECT_EQ(Dragon->GetPosition().x, 100);
  Step();
  // 800 in a second.
  EXPECT_EQ(int(Dragon->GetPosition().x), 126);
  EXPECT_TRUE(enemy->IsStunOrFrozen());
  Dragon->Hit(HitOf(100));
  EXPECT_EQ(Lost(Dragon), 0);
  StepUntilLanding();
  EXPECT_EQ(Dragon->GetState(), DragonState::Attacking);
  EXPECT_LT(Dragon->DistanceTo(*enemy), 100);
  EXPECT_EQ(Dragon->GetModel()->GetSpeed(), 50);
  StepUntil([&] { return Lost(enemy) > 0; });
  EXPECT_EQ(Lost(enemy), 300);
  Dragon->Hit(HitOf(100));
  EXPECT_EQ(Lost(Dragon), 100);
  EXPECT_TRUE(enemy->IsStunOrFrozen());
  EXPECT_NEAR(StepUntil([&] { return !enemy->IsStunOrFrozen(); }), 30, 2);
  StepUntil([&] { return Lost(enemy) > 300; });
  EXPECT_EQ(Lost(enemy), 400);
}

TEST_F(Vine, HoldsNobodyAfterItWasCutInTheStepOfItsThrow) {
  Attach();
  BattleDragonController* enemy = Place(1, 0, 450, {.Range = 1});
  bool isThrown = false;
  Liana->OnStartThrow.Add({&Guard, [&] {
                             // A second vine catches the enemy in the same step.
                             Controller::Attach<StunBehaviourController>(
                                 enemy, "Liana", StunBehaviourController::kEndless, false);
                             Dragon->SetState(DragonState::PushBack);
                             isThrown = true;
                           }});
  StepUntil([&] { return isThrown; });
  Step(3);
  EXPECT_FALSE(enemy->IsStunOrFrozen());
}

TEST_F(Vine, TakesTheNearestEnemyOutOfTheDragonsOwnReach) {
  struct Case {
    std::vector<int> Enemies;
    int Stone;
    /// Below 0 there is none.
    int Target;
  };
  for (const Case& expected : {Case{{200, 201, 500}, 0, 1}, Case{{500, 501}, 0, 0}, Case{{501}, 0, -1},
                               Case{{450}, 540, -1}, Case{{450}, 560, 0}}) {
    BattleDragonController* dragon = Place(0, 1, 100, {.Speed = 0});
    auto* liana = Controller::Attach<LianaBehaviourController>(dragon, "Liana", kValues);
    std::vector<BattleEntityController*> placed;
    for (const int x : expected.Enemies) placed.push_back(Place(1, 1, x, {.Range = 1}));
    StoneController* stone = expected.Stone > 0 ? PlaceStone(1, 1, expected.Stone) : nullptr;
    Step();
    EXPECT_EQ(liana->GetTarget(),
              expected.Target < 0 ? nullptr : placed[static_cast<std::size_t>(expected.Target)]);
    dragon->Kill(false);
    for (BattleEntityController* enemy : placed) static_cast<BattleDragonController*>(enemy)->Kill(false);
    if (stone) stone->Kill();
    Step();
  }
  BattleDragonController* dragon = Place(0, 1, 700, {.Speed = 0});
  auto* liana = Controller::Attach<LianaBehaviourController>(dragon, "Liana", kValues);
  Step();
  EXPECT_EQ(liana->GetTarget(), Team(1).GetAttackPoints()[1]);
}

TEST_F(Vine, LandsAlsoWhenItsTargetIsGone) {
  // Wherever the flight began, it ends.
  for (int x = 400; x < 430; x += 7) {
    Dragon = Place(0, 2, 100, {.Speed = 50});
    Attach();
    BattleDragonController* enemy = Place(1, 2, x, {.Range = 1});
    StepUntilThrow();
    enemy->Kill(false);
    const int steps = StepUntilLanding();
    EXPECT_GT(steps, 10);
    EXPECT_LT(steps, 15);
    EXPECT_EQ(Dragon->GetState(), DragonState::Moving);
    Dragon->Hit(HitOf(10));
    EXPECT_EQ(Lost(Dragon), 10);
    Dragon->Kill(false);
    Step();
  }
}

TEST_F(Vine, FliesItsLastStepWhole) {
  Dragon = Place(0, 2, 300, {.Speed = 50});
  Attach();
  BattleDragonController* enemy = Place(1, 2, 612, {.Range = 1});
  StepUntilThrow();
  enemy->Kill(false);
  StepUntilLanding();
  EXPECT_EQ(int(Dragon->GetPosition().x), 616);
}

TEST_F(Vine, LetsGoOfATargetThatWasPushedAway) {
  Attach();
  BattleDragonController* enemy = Place(1, 0, 400, {.Range = 1});
  StepUntilThrow();
  Step();
  enemy->GetModel()->SetPosition({700, 50, 0});
  EXPECT_GT(StepUntilLanding(), 0);
  EXPECT_EQ(Dragon->GetState(), DragonState::Moving);
  Step(2);
  EXPECT_FALSE(enemy->IsStunOrFrozen());
}

TEST_F(Vine, LetsGoOfATargetThatTheDragonNeverStruck) {
  Attach();
  BattleDragonController* enemy = Place(1, 0, 400, {.Range = 1});
  StepUntilThrow();
  StepUntilLanding();
  enemy->GetModel()->SetPosition({990, 50, 0});
  Step(30);
  EXPECT_TRUE(enemy->IsStunOrFrozen());
  // As soon as it may look for another one.
  EXPECT_GT(StepUntil([&] { return !enemy->IsStunOrFrozen(); }), 0);
}

TEST_F(Vine, LetsGoOfATargetThatLeapsToAnotherLane) {
  Attach();
  BattleDragonController* enemy = Place(1, 0, 400, {.Range = 1});
  StepUntilThrow();
  StepUntilLanding();
  // Never struck, it is still held when the vine is wound up for it again.
  enemy->GetModel()->SetPosition({700, 50, 0});
  bool isWoundUp = false;
  Liana->OnStartChargesUp.Add({&Guard, [&] { isWoundUp = true; }});
  EXPECT_GT(StepUntil([&] { return isWoundUp; }), 0);
  EXPECT_TRUE(enemy->IsStunOrFrozen());
  Lane(0).MoveDragonToLane(enemy, 2);
  enemy->GetModel()->SetPosition({700, 250, 0});
  Step(60);
  EXPECT_EQ(Dragon->GetPosition().y, 50);
  EXPECT_FALSE(enemy->IsStunOrFrozen());
}

TEST_F(Vine, LeavesAfterItsLastPullAndStillEndsTheStun) {
  LianaValues values = kValues;
  values.Repetitions = 1;
  Attach(values);
  BattleDragonController* enemy = Place(1, 0, 400, {.Range = 1});
  StepUntilThrow();
  StepUntilLanding();
  Step(2);
  EXPECT_EQ(Dragon->GetModel()->FindBehaviour<LianaBehaviourController>(), nullptr);
  StepUntil([&] { return Lost(enemy) > 0; });
  EXPECT_TRUE(enemy->IsStunOrFrozen());
  EXPECT_NEAR(StepUntil([&] { return !enemy->IsStunOrFrozen(); }), 30, 2);
}

TEST_F(Vine, IsCutWhenTheDragonDies) {
  Attach();
  BattleDragonController* enemy = Place(1, 0, 400, {.Range = 1});
  StepUntilThrow();
  Step();
  Dragon->SetState(DragonState::Dead);
  EXPECT_FALSE(IsFlying);
  Step(2);
  EXPECT_FALSE(enemy->IsStunOrFrozen());
}

}  // namespace
}  // namespace Game::DeterministicBattle::Controller
