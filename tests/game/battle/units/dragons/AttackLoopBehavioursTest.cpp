#include "game/battle/units/dragons/AttackLoopBehaviours.h"

#include "game/battle/units/dragons/AmbushBehaviours.h"
#include "game/battle/units/dragons/HinderingBehaviours.h"
#include "tests/game/battle/BattleFixture.h"

namespace Game::DeterministicBattle::Controller {
namespace {

using AttackLoops = BattleFixture;

TEST_F(AttackLoops, AWalkingElectrodeDrawsItsTargetOnce) {
  BattleDragonController* electrode = Place(0, 1, 300);
  Attach<ElectrodeBehaviourController>(electrode, "", true);
  const std::vector<BattleEntityController*> crowd = {
      Place(1, 0, 350, {.Range = 1}), Place(1, 1, 399, {.Range = 1}), Place(1, 2, 300, {.Range = 1})};
  // Just out of range, as everybody is for the other one.
  Place(1, 1, 400, {.Range = 1});
  Attach<ElectrodeBehaviourController>(Place(0, 1, 500), "", true);
  Step(6);
  EXPECT_EQ(electrode->GetState(), DragonState::Attacking);
  EXPECT_NE(std::find(crowd.begin(), crowd.end(), electrode->GetAttackTarget()), crowd.end());
  const std::string events = Map().ToString();
  const std::size_t draw = events.find("RANDOM - int requested for electrode: ");
  ASSERT_NE(draw, std::string::npos);
  EXPECT_EQ(events.find("electrode", draw + 40), std::string::npos);
}

TEST_F(AttackLoops, AnElectrodePassesWhoHides) {
  BattleDragonController* electrode = Place(0, 0, 300, {.Speed = 100, .Moves = MovementMode::Air});
  Attach<ElectrodeBehaviourController>(electrode, "", false);
  BattleDragonController* ninja = Place(1, 0, 400, {.Targets = TargetTypes::Ground});
  Attach<NinjaBehaviourController>(ninja, "");
  Step(60);
  EXPECT_GT(electrode->GetPosition().x, 400);
}

TEST_F(AttackLoops, AnElectrodeAttacksAnObstacleWithoutDrawing) {
  BattleDragonController* electrode = Place(0, 0, 300);
  Attach<ElectrodeBehaviourController>(electrode, "", false);
  Place(1, 0, 320, {.Range = 1});
  StoneController* stone = PlaceStone(1, 0, 390);
  // Long before it crumbles.
  EXPECT_EQ(StepUntil([&] { return Lost(stone) >= 100; }), 15);
  EXPECT_EQ(electrode->GetAttackTarget(), stone);
  EXPECT_EQ(Map().ToString().find("electrode"), std::string::npos);
}

TEST_F(AttackLoops, AFlameBurnsAllBeforeItAndTheCastleOnce) {
  BattleDragonController* pyro =
      Place(0, 0, 900, {.Damage = 30, .CastleDamage = 30, .AttackSpeed = 990, .FirstAttackSpeed = 330});
  auto* flame = Attach<FlamethrowerBehaviourController>(pyro, "", 100);
  std::vector<BattleDragonController*> enemies;
  for (const int x : {910, 930, 1000}) enemies.push_back(Place(1, 0, x, {.Range = 1}));
  BattleDragonController* behind = Place(1, 0, 890, {.Range = 1});
  BattleDragonController* beside = Place(1, 1, 910, {.Range = 1});
  bool isBurning = false;
  flame->OnStartAttack.Add({&Guard, [&isBurning] { isBurning = true; }});
  // The dragon is deployed, sees the enemies, and takes 330 ms.
  EXPECT_EQ(StepUntil([&] { return isBurning; }), 11);
  // A step burns 0.99, and only more than 1 is dealt.
  EXPECT_EQ(Health(enemies[0]), 1000);
  Step();
  EXPECT_EQ(Lost(enemies[0]), 1);
  Step();
  EXPECT_EQ(Lost(enemies[0]), 1);
  Step(100);
  for (const BattleDragonController* enemy : enemies) EXPECT_EQ(Health(enemy), Health(enemies[0]));
  EXPECT_EQ(Lost(&Team(1)), Lost(enemies[0]));
  EXPECT_EQ(Lost(behind), 0);
  EXPECT_EQ(Lost(beside), 0);
  // Several slows may hold it for a moment, without a stun.
  pyro->GetModel()->SetAttackSpeedSlowFactor(100);
  Step(5);
  pyro->GetModel()->SetAttackSpeedSlowFactor(0);
  const int lost = Lost(&Team(1));
  Step(60);
  EXPECT_GT(Lost(&Team(1)), lost);
  Attach<StunBehaviourController>(pyro, "", 1000, false);
  Step();
  EXPECT_EQ(pyro->GetState(), DragonState::Moving);
}

TEST_F(AttackLoops, ABeamGrowsAndStartsAnewOnAnotherTarget) {
  BattleDragonController* chopper = Place(0, 0, 300);
  Attach<ChopperBehaviourController>(chopper, "", 2, 1000, 3);
  BattleDragonController* enemy = Place(1, 0, 350, {.Health = 100000, .Range = 1});
  BattleDragonController* next = Place(1, 0, 380, {.Range = 1});
  std::vector<int> damages;
  for (int step = 0; step < 200; ++step) {
    const Fix64 before = Health(enemy);
    Step();
    // In tenths, of 33 ms.
    const int damage = int((before - Health(enemy)) * 10 + Fix64::Half);
    if (damage > 0 && (damages.empty() || damages.back() != damage)) damages.push_back(damage);
  }
  EXPECT_EQ(damages, (std::vector{33, 66, 132, 198}));
  enemy->GetModel()->SetPosition({800, 50, 0});
  Step();
  EXPECT_EQ(Lost(next), 3);
  EXPECT_EQ(chopper->GetModel()->FindBehaviour<ChopperBehaviourController>()->GetDragonTarget(), next);
}

TEST_F(AttackLoops, EachHeadOfAHydraHasItsOwnTarget) {
  BattleDragonController* dragon = Place(0, 0, 300, {.AttackSpeed = 990, .FirstAttackSpeed = 330});
  auto* hydra = Attach<HydraBehaviourController>(dragon, "", 3);
  std::vector<BattleDragonController*> enemies;
  for (const int x : {320, 340}) enemies.push_back(Place(1, 0, x, {.Range = 1}));
  StepUntil([&] { return dragon->GetState() == DragonState::Attacking; });
  // A head strikes once its clock is past the time; after ten steps it is there.
  Step(9);
  EXPECT_EQ(Lost(enemies[0]), 0);
  Step();
  for (const BattleDragonController* enemy : enemies) EXPECT_EQ(Lost(enemy), 100);
  EXPECT_EQ(hydra->GetHydraDragons()[1].AttackTarget, enemies[1]);
  EXPECT_EQ(hydra->GetHydraDragons()[2].AttackTarget, nullptr);
  Step(30);
  for (const BattleDragonController* enemy : enemies) EXPECT_EQ(Lost(enemy), 200);
  for (BattleDragonController* enemy : enemies) enemy->Kill(false);
  Step();
  EXPECT_EQ(dragon->GetState(), DragonState::Moving);
}

}  // namespace
}  // namespace Game::DeterministicBattle::Controller
