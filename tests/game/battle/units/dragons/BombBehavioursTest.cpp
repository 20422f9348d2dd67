#include "game/battle/units/dragons/BombBehaviours.h"

#include "tests/game/battle/BattleFixture.h"

namespace Game::DeterministicBattle::Controller {
namespace {

using Effect = ExplodeEffectType;

class Bombs : public BattleFixture {
 protected:
  /// Kills a dragon and waits for what that brings.
  void Explode(BattleDragonController* dragon) {
    dragon->Hit(HitOf(10000));
    Step(2);
  }
};

TEST_F(Bombs, HarmHealOrFreezeAsFarAsTheyReach) {
  struct Case {
    const char* Name;
    BombValues Values;
    /// Of an enemy 100 away, one 101 away, one in the next lane, and a friend that already lacks 50.
    std::vector<int> Lost;
  };
  const Case cases[] = {
      {"one lane", {.Amount = 70, .Radius = 100, .ExplodeAtDead = true}, {70, 0, 0, 50}},
      {"lanes", {.Amount = 70, .Radius = 100, .AdjacentLanes = true, .ExplodeAtDead = true}, {70, 0, 70, 50}},
      {"heal",
       {.Amount = 70, .Effect = Effect::Heal, .Radius = 100, .ExplodeAtDead = true, .HealAmount = 30},
       {70, 0, 0, 20}},
      {"freeze",
       {.Amount = 70,
        .Effect = Effect::Freeze,
        .Radius = 100,
        .ExplodeAtDead = true,
        .Freeze = {1000, 0, 50}},
       {70, 0, 0, 50}},
      {"no target", {.Amount = 70, .ExplodeAtDead = true}, {0, 0, 0, 50}},
  };
  for (const Case& expected : cases) {
    SCOPED_TRACE(expected.Name);
    BattleDragonController* bomb = Place(0, 1, 500, {.Range = 1});
    Attach<BombBehaviourController>(bomb, "", expected.Values);
    const std::vector<BattleDragonController*> others = {
        Place(1, 1, 600, {.Range = 1}), Place(1, 1, 399, {.Range = 1}), Place(1, 2, 500, {.Range = 1}),
        Place(0, 1, 520, {.Range = 1})};
    others[3]->Hit(HitOf(50));
    Explode(bomb);
    std::vector<int> lost;
    for (const BattleDragonController* other : others) lost.push_back(Lost(other));
    EXPECT_EQ(lost, expected.Lost);
    EXPECT_EQ(others[0]->GetModel()->GetMovementSpeedSlowFactor(),
              expected.Values.Effect == Effect::Freeze ? 50 : 0);
    for (BattleDragonController* other : others) other->Kill(false);
    Step();
  }
}

TEST_F(Bombs, GoOffAtWhatTheyWereMadeFor) {
  struct Case {
    BombValues Values;
    bool AtDragon;
    bool AtCastle;
    bool AtDeath;
  };
  const Case cases[] = {
      {{.ExplodeAtContact = true}, true, false, true},
      {{.ExplodeAtCastleContact = true}, false, true, true},
      {{.ExplodeAtDead = true}, false, false, true},
      {{}, false, false, false},
  };
  for (const Case& expected : cases) {
    const auto explodes = [&](auto trigger) {
      BattleDragonController* dragon = Place(0, 0, 500);
      auto* bomb = Attach<BombBehaviourController>(dragon, "", expected.Values);
      int exploded = 0;
      int died = 0;
      bomb->OnExplode.Add({&Guard, [&exploded] { ++exploded; }});
      bomb->OnDie.Add({&Guard, [&died] { ++died; }});
      trigger(dragon);
      EXPECT_EQ(dragon->GetState() == DragonState::Dying, exploded + died > 0);
      EXPECT_LE(exploded + died, 1);
      dragon->Kill(false);
      return exploded > 0;
    };
    const auto attack = [](BattleEntityController* target) {
      return [target](BattleDragonController* dragon) {
        dragon->SetAttackTarget(target);
        dragon->SetState(DragonState::Attacking);
      };
    };
    EXPECT_EQ(explodes(attack(Place(1, 0, 550))), expected.AtDragon);
    EXPECT_EQ(explodes(attack(Team(1).GetAttackPoints()[0])), expected.AtCastle);
    EXPECT_EQ(explodes([](BattleDragonController* dragon) { dragon->Hit(HitOf(10000)); }), expected.AtDeath);
  }
}

TEST_F(Bombs, HitACastleOnceAndStonesWithinTheirReach) {
  AddTowerCard(1, "Cannon", [](auto&, auto&) {});
  const DefenseController* tower = Build(1, 1);
  const StoneController* reached = PlaceStone(1, 1, 751);
  const StoneController* farther = PlaceStone(1, 2, 750);
  for (const Effect effect : {Effect::Damage, Effect::Freeze}) {
    BattleDragonController* bomb = Place(0, 1, 900, {.Range = 1});
    Attach<BombBehaviourController>(bomb, "",
                                    BombValues{.AmountCastle = 40,
                                               .Effect = effect,
                                               .Radius = 100,
                                               .AdjacentLanes = true,
                                               .ExplodeAtDead = true,
                                               .Freeze = {.CastleTime = 3000, .CastleAttackFactor = 30}});
    // The castle is 100 away: only as the target is it hit.
    bomb->SetAttackTarget(Team(1).GetAttackPoints()[1]);
    Explode(bomb);
  }
  EXPECT_EQ(Lost(&Team(1)), 80);
  EXPECT_EQ(tower->GetModel()->GetAttackSpeedSlowFactor(), 30);
  EXPECT_GE(Lost(reached), 80);
  EXPECT_LT(Lost(farther), 40);
}

TEST_F(Bombs, ACoralRootsThoseAroundItWhileTheBattleLasts) {
  BattleDragonController* coral = Place(0, 1, 500, {.Range = 1});
  Attach<CoralBehaviourController>(coral, "", 330, 100, false);
  const std::vector<BattleDragonController*> enemies = {Place(1, 1, 599, {.Range = 1, .Speed = 100}),
                                                        Place(1, 1, 600, {.Range = 1, .Speed = 100}),
                                                        Place(1, 2, 500, {.Range = 1, .Speed = 100})};
  coral->Hit(HitOf(10000));
  Step(2);
  std::vector<int> walked;
  for (const BattleDragonController* enemy : enemies) {
    const Fix64 x = enemy->GetPosition().x;
    walked.push_back(enemy->GetModel()->IsPropertyOverridden(BehaviourProperty::Movement));
    EXPECT_LE(x, 600);
  }
  EXPECT_EQ(walked, (std::vector{1, 0, 0}));
  Step(10);
  EXPECT_FALSE(enemies[0]->GetModel()->IsPropertyOverridden(BehaviourProperty::Movement));
  Map().FinishBattle();
  EXPECT_TRUE(enemies[1]->GetModel()->GetBehavioursToAdd().empty());
}

}  // namespace
}  // namespace Game::DeterministicBattle::Controller
