#include "game/battle/units/dragons/ExplodeAtTargetBehaviourController.h"

#include "game/battle/units/dragons/HinderingBehaviours.h"
#include "tests/game/battle/BattleFixture.h"

namespace Game::DeterministicBattle::Controller {
namespace {

using Effect = ExplodeEffectType;

class Sacrifices : public BattleFixture {
 protected:
  static constexpr int kOwnSide = 0;
  static constexpr int kOtherSide = 1;

  BattleDragonController* PlaceBomb(int team, Fix64 x, Effect effect, int targetIdx, int radius = 0,
                                    int deathDistance = 100) {
    BattleDragonController* dragon = Place(team, 0, x, {.Speed = 100});
    Attach<BombBehaviourController>(
        dragon, "",
        BombValues{.Amount = 70, .AmountCastle = 40, .Effect = effect, .Radius = radius, .HealAmount = 30});
    Attach<ExplodeAtTargetBehaviourController>(dragon, "", targetIdx, deathDistance, 300, effect, radius, 70,
                                               50);
    return dragon;
  }
};

TEST_F(Sacrifices, ChooseTheirTargetByWhatTheyBring) {
  BattleDragonController* healthy = Place(0, 0, 350, {.Range = 1});
  BattleDragonController* frozen = Place(1, 0, 400, {.Range = 1});
  frozen->Freeze({"", 99, 0, 60000});
  BattleDragonController* enemy = Place(1, 0, 420, {.Range = 1});
  BattleDragonController* wounded = Place(0, 0, 450, {.Range = 1});
  wounded->Hit(HitOf(100));
  Place(1, 0, 250, {.Range = 1});
  struct Case {
    Effect Brings;
    int Side;
    BattleDragonController* Target;
  };
  for (const Case& expected :
       {Case{Effect::Damage, kOtherSide, frozen}, Case{Effect::Damage, kOwnSide, healthy},
        Case{Effect::Freeze, kOtherSide, enemy}, Case{Effect::Heal, kOwnSide, wounded}}) {
    BattleDragonController* bomb = PlaceBomb(0, 300, expected.Brings, expected.Side, 0, 200);
    Step(2);
    EXPECT_EQ(bomb->GetAttackTarget(), expected.Target);
    bomb->Kill(false);
    Step();
  }
  // Seen from the other end, the sides are the other way round.
  BattleDragonController* bomb = PlaceBomb(1, 500, Effect::Damage, kOtherSide, 0, 200);
  Step(2);
  EXPECT_EQ(bomb->GetAttackTarget(), wounded);
  // With nobody to heal, a healer does harm.
  wounded->Heal(HitOf(100));
  bomb = PlaceBomb(0, 300, Effect::Heal, kOwnSide, 0, 200);
  Step(2);
  EXPECT_EQ(bomb->GetAttackTarget(), frozen);
}

TEST_F(Sacrifices, JumpBeyondHarmAndDieOnTheirTarget) {
  BattleDragonController* bomb = PlaceBomb(0, 300, Effect::Damage, kOtherSide);
  BattleDragonController* target = Place(1, 0, 500, {.Range = 1});
  StepUntil([&] { return bomb->GetState() == DragonState::Attacking; });
  EXPECT_EQ(int(bomb->GetPosition().x), 402);
  EXPECT_FALSE(bomb->IsTargetable());
  bomb->Freeze({"", 50, 50, 1000});
  EXPECT_EQ(bomb->GetModel()->GetMovementSpeedSlowFactor(), 0);
  EXPECT_EQ(StepUntil([&] { return bomb->GetState() == DragonState::Dying; }), 10);
  Step(2);
  EXPECT_EQ(Lost(target), 70);
  EXPECT_EQ(target->GetExtraDamage(), -70);
}

TEST_F(Sacrifices, MarkThoseWhomTheyAreAboutToReach) {
  BattleDragonController* bomb = PlaceBomb(0, 300, Effect::Freeze, kOtherSide, 50);
  BattleDragonController* target = Place(1, 0, 380, {.Range = 1});
  BattleDragonController* beside = Place(1, 0, 429, {.Range = 1});
  BattleDragonController* away = Place(1, 0, 430, {.Range = 1});
  StepUntil([&] { return bomb->GetState() == DragonState::Attacking; });
  const auto slow = [](const BattleDragonController* dragon) {
    return dragon->GetModel()->GetAttackSpeedSlowFactor();
  };
  EXPECT_EQ(slow(target), 1);
  EXPECT_EQ(slow(beside), 1);
  EXPECT_EQ(slow(away), 0);
  StepUntil([&] { return bomb->GetState() == DragonState::Dying; });
  EXPECT_EQ(slow(target), 0);
  EXPECT_EQ(slow(beside), 0);
}

TEST_F(Sacrifices, UnmarkWhomTheyHaveMarkedAfterAStun) {
  // In the dragon's own range, but not yet near enough to jump at.
  BattleDragonController* enemy = Place(1, 0, 380, {.Range = 1});
  BattleDragonController* bomb = PlaceBomb(0, 300, Effect::Heal, kOwnSide, 0, 50);
  Step();
  Attach<StunBehaviourController>(bomb, "", 99, false);
  StepUntil([&] { return bomb->GetState() == DragonState::Attacking; });
  EXPECT_EQ(enemy->GetExtraDamage(), 70);
  StepUntil([&] { return bomb->GetState() == DragonState::Dying; });
  Step(2);
  EXPECT_EQ(enemy->GetExtraDamage(), 0);
  EXPECT_EQ(Lost(enemy), 70);

  // One that is dying as its stun ends marks nobody.
  bomb = PlaceBomb(0, 300, Effect::Heal, kOwnSide, 0, 50);
  Step();
  Attach<StunBehaviourController>(bomb, "", 99, false);
  Step(2);
  bomb->Hit(HitOf(5000));
  Step();
  EXPECT_EQ(enemy->GetExtraDamage(), 0);
}

TEST_F(Sacrifices, JumpAtTheCastleButNotOffTheBoard) {
  BattleDragonController* bomb = PlaceBomb(0, 890, Effect::Damage, kOtherSide);
  EXPECT_EQ(StepUntil([&] { return Lost(&Team(1)) > 0; }) > 0, true);
  EXPECT_EQ(Lost(&Team(1)), 40);
  EXPECT_LE(bomb->GetPosition().x, 960);
}

TEST_F(Sacrifices, WaitBehindTheirOwnStone) {
  BattleDragonController* bomb = PlaceBomb(0, 300, Effect::Damage, kOtherSide);
  PlaceStone(0, 0, 500);
  Place(1, 0, 700, {.Range = 1});
  StepUntil([&] { return bomb->GetState() != DragonState::Moving; });
  Step(30);
  EXPECT_EQ(bomb->GetState(), DragonState::MeleeWaitForStone);
}

}  // namespace
}  // namespace Game::DeterministicBattle::Controller
