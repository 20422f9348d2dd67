#include "game/battle/units/dragons/AreaAttackBehaviours.h"

#include "game/battle/units/dragons/TargetingBehaviours.h"
#include "tests/game/battle/BattleFixture.h"

namespace Game::DeterministicBattle::Controller {
namespace {

class AreaAttacks : public BattleFixture {
 protected:
  /// What each of the enemies has lost after the first attack has landed.
  std::vector<Fix64> Attack(const std::vector<BattleDragonController*>& enemies) {
    Step(29);
    std::vector<Fix64> lost;
    for (const BattleDragonController* enemy : enemies) lost.push_back(1000 - Health(enemy));
    return lost;
  }
  BattleDragonController* PlaceEnemy(int lane, Fix64 x) { return Place(1, lane, x, {.Range = 1}); }
};

TEST_F(AreaAttacks, ATeslaStrikesEverybodyOrTheStoneAhead) {
  AddDragonCard(1, "Tesla", [](auto& row) { row.AdjLane = true; });
  Deploy(1, 0, 1, 4);
  EXPECT_EQ(Attack({PlaceEnemy(0, 490), PlaceEnemy(1, 499), PlaceEnemy(1, 450), PlaceEnemy(2, 480),
                    PlaceEnemy(3, 450), PlaceEnemy(2, 501)}),
            (std::vector<Fix64>{100, 100, 100, 100, 0, 0}));
  // Its own side's stone draws the whole discharge.
  StoneController* stone = PlaceStone(0, 1, 460);
  const Fix64 before = Health(stone);
  EXPECT_EQ(Attack({PlaceEnemy(1, 440)}), std::vector<Fix64>{0});
  EXPECT_LT(Health(stone), before - 100);
}

TEST_F(AreaAttacks, ASpikeGoesThroughEverybodyAhead) {
  AddDragonCard(1, "OldSpike", [](auto& row) {
    row.Distance1 = 200;
    row.Time1 = 660;
  });
  Deploy(1, 0, 0, 4);
  EXPECT_EQ(Attack({PlaceEnemy(0, 450), PlaceEnemy(0, 600), PlaceEnemy(0, 601), PlaceEnemy(0, 390),
                    PlaceEnemy(1, 450)}),
            (std::vector<Fix64>{200, 100, 0, 0, 0}));
}

TEST_F(AreaAttacks, AThrownProjectileExplodesAroundItsTarget) {
  struct Case {
    bool IsArc;
    int Radius;
    bool Adjacent;
    std::vector<Fix64> Lost;
  };
  // The target, one at the edge of the blast, one beyond it, and one in the next lane.
  const Case cases[] = {{false, 0, true, {100, 0, 0, 0}},
                        {true, 0, true, {100, 0, 0, 100}},
                        {false, 60, false, {100, 100, 0, 0}},
                        {true, 60, true, {100, 100, 0, 100}}};
  int card = 0;
  for (const Case& expected : cases) {
    ++card;
    AddDragonCard(card, "Plain" + std::to_string(card), [&](auto& row) {
      row.ThrowProjectiles = true;
      row.ProjectileSpeed = 1000;
      row.ProjectileFiringAngle = 45;
      row.ParabolicBehaviour = expected.IsArc;
      row.HitSegment = expected.Radius;
      row.AdjLane = expected.Adjacent;
    });
  }
  card = 0;
  for (const Case& expected : cases) {
    Deploy(++card, 0, 0, 4);
    EXPECT_EQ(Attack({PlaceEnemy(0, 450), PlaceEnemy(0, 510), PlaceEnemy(0, 511), PlaceEnemy(1, 450)}),
              expected.Lost)
        << card;
    for (const int lane : {0, 1}) Lane(lane).GetDragons().clear();
  }
}

TEST_F(AreaAttacks, ADragonWhoseDischargeWasItsEndThrowsNothing) {
  SetGlobal("DefenseExplosionDamage", 5000);
  AddDragonCard(1, "Tesla", [](auto& row) {
    row.ThrowProjectiles = true;
    row.ProjectileSpeed = 100;
    row.Range = 150;
    row.Attack = 500;
  });
  BattleDragonController* dragon = Deploy(1, 0, 0, 9);
  EXPECT_GT(StepUntil([&] { return dragon->GetState() == DragonState::Dying; }), 0);
  EXPECT_EQ(Team(1).GetLostBanners(), 1);
  EXPECT_TRUE(Map().GetProjectiles().empty());
}

TEST_F(AreaAttacks, AnExplosionHitsTheCastleOnce) {
  AddDragonCard(1, "Plain", [&](auto& row) {
    row.ThrowProjectiles = row.AdjLane = true;
    row.ProjectileSpeed = 1000;
    row.HitSegment = 60;
    row.AttackCastle = 30;
  });
  Deploy(1, 0, 1, 9);
  EXPECT_EQ(Attack({PlaceEnemy(1, 970)}), std::vector<Fix64>{100});
  EXPECT_EQ(Health(&Team(1)), 1470);
}

TEST_F(AreaAttacks, AShurikenBounces) {
  Map();
  BattleDragonController* dragon = Place(0, 0, 400);
  Attach<ShurikenBehaviourController>(dragon, "", 50, 2, false);
  EXPECT_EQ(Attack({PlaceEnemy(0, 450), PlaceEnemy(0, 499), PlaceEnemy(0, 540)}),
            (std::vector<Fix64>{100, 100, 0}));
}

TEST_F(AreaAttacks, ReachEachAsFarAsTheyDo) {
  struct Case {
    const char* Name;
    void (*Add)(BattleDragonController* dragon);
    /// By enemies 50, 80 and 81 away, and by one 50 away in the next lane.
    std::vector<Fix64> Lost;
  };
  const Case cases[] = {
      {"axe", [](auto* d) { Attach<AxeDamageBehaviourController>(d, "", 80); }, {100, 100, 0, 0}},
      {"bomber", [](auto* d) { Attach<BomberBehaviourController>(d, "", 80, false); }, {100, 100, 0, 0}},
      {"bomber", [](auto* d) { Attach<BomberBehaviourController>(d, "", 80, true); }, {100, 100, 0, 100}},
      {"burst", [](auto* d) { Attach<FuguBehaviourController>(d, "", 80, true); }, {100, 100, 0, 0}},
      {"burst", [](auto* d) { Attach<FuguBehaviourController>(d, "", 100, false); }, {100, 100, 100, 0}},
      {"burst", [](auto* d) { Attach<FuguBehaviourController>(d, "", 100, true); }, {100, 100, 100, 100}},
  };
  for (const Case& expected : cases) {
    expected.Add(Place(0, 1, 300));
    EXPECT_EQ(Attack({PlaceEnemy(1, 350), PlaceEnemy(1, 380), PlaceEnemy(1, 381), PlaceEnemy(2, 350)}),
              expected.Lost)
        << expected.Name;
    for (const int lane : {1, 2}) Lane(lane).GetDragons().clear();
  }
}

// In a crowd, the two are soon pushed apart.
TEST_F(AreaAttacks, StillReachATargetThatHasSteppedBackALittle) {
  struct Case {
    const char* Name;
    void (*Add)(BattleDragonController* dragon);
    Fix64 EnemyX;
  };
  const Case cases[] = {{"discharge", [](auto* d) { Attach<TeslaBehaviourController>(d, "", false); }, 395},
                        {"burst", [](auto* d) { Attach<FuguBehaviourController>(d, "", 100, false); }, 401},
                        {"bomb", [](auto* d) { Attach<BomberBehaviourController>(d, "", 200, false); }, 395}};
  for (const Case& attack : cases) {
    // Measured from its centre to the other's.
    attack.Add(Place(0, 0, 300, {.Radius = -22}));
    BattleDragonController* enemy = PlaceEnemy(0, 370);
    Step(5);
    enemy->GetModel()->SetPosition({attack.EnemyX, 50, 0});
    Step(60);
    EXPECT_GE(Lost(enemy), 200) << attack.Name;
    Lane(0).GetDragons().clear();
  }
}

TEST_F(AreaAttacks, TurnFromATargetThatWasCarriedToAnotherLane) {
  void (*const attacks[])(BattleDragonController*) = {
      [](auto* dragon) { Attach<AxeDamageBehaviourController>(dragon, "", 80); },
      [](auto* dragon) { Attach<BomberBehaviourController>(dragon, "", 80, false); },
      [](auto* dragon) { Attach<TeslaBehaviourController>(dragon, "", true); }};
  for (const auto& attack : attacks) {
    BattleDragonController* dragon = Place(0, 1, 300, {.Speed = 50});
    attack(dragon);
    BattleDragonController* carried = PlaceEnemy(1, 350);
    Step(5);
    Lane(1).MoveDragonToLane(carried, 3);
    Step(60);
    EXPECT_GT(dragon->GetPosition().x, 320);
    for (const int lane : {1, 3}) Lane(lane).GetDragons().clear();
  }
}

TEST_F(AreaAttacks, ADischargeTurnsFromAStoneThatItNoLongerReaches) {
  // Behind the dragon, and beside its lane.
  for (const auto& [x, lane] : {std::pair(410, 1), std::pair(300, 3)}) {
    BattleDragonController* dragon = Place(0, 1, 300, {.Speed = 50});
    Attach<TeslaBehaviourController>(dragon, "", true);
    StoneController* stone = PlaceStone(1, 1, 400);
    Step(5);
    Lane(1).MoveDragonToLane(dragon, lane);
    dragon->GetModel()->SetPosition({x, 100 * lane + 50, 0});
    Step(60);
    EXPECT_GT(dragon->GetPosition().x, x + 20);
    stone->Kill();
    Lane(lane).GetDragons().clear();
  }
}

TEST_F(AreaAttacks, ABurstStillReachesTheCastleFromAStepBack) {
  BattleDragonController* dragon = Place(0, 0, 930, {.Radius = -22});
  Attach<FuguBehaviourController>(dragon, "", 100, false);
  Step(5);
  dragon->GetModel()->SetPosition({898, 50, 0});
  Step(60);
  EXPECT_GE(Lost(&Team(1)), 200);
}

TEST_F(AreaAttacks, ABurstGoesIntoAnObstacleFirst) {
  Attach<FuguBehaviourController>(Place(0, 0, 300), "", 100, false);
  const StoneController* stone = PlaceStone(1, 0, 400);
  EXPECT_EQ(Attack({PlaceEnemy(0, 390)}), std::vector<Fix64>{0});
  EXPECT_GE(Lost(stone), 100);
}

TEST_F(AreaAttacks, HurtTheStoneThatBarsTheirWay) {
  void (*const attacks[])(BattleDragonController*) = {
      [](auto* dragon) { Attach<TeslaBehaviourController>(dragon, "", true); },
      [](auto* dragon) { Attach<FuguBehaviourController>(dragon, "", 90, false); },
      [](auto* dragon) { Attach<StalkerBehaviourController>(dragon, ""); }};
  for (const auto& attack : attacks) {
    attack(Place(0, 1, 200, {.Range = 90, .Speed = 50, .Radius = -22}));
    StoneController* stone = PlaceStone(1, 2, 350);
    Lane(1).AddObstacle(stone);
    Step(60);
    EXPECT_GE(Lost(stone), 100);
    stone->Kill();
    Lane(1).GetDragons().clear();
  }
}

TEST_F(AreaAttacks, ADischargeTurnsFromTheNextLaneToAStoneAhead) {
  Attach<TeslaBehaviourController>(Place(0, 1, 300), "", true);
  BattleDragonController* enemy = PlaceEnemy(2, 350);
  Step(5);
  const StoneController* stone = PlaceStone(1, 1, 400);
  Step(60);
  EXPECT_GE(Lost(stone), 100);
  EXPECT_EQ(Lost(enemy), 0);
}

TEST_F(AreaAttacks, ABombGoesOffWhereTheBomberIsByThen) {
  // Then a bomb falls to the middle of its tile, which takes a moment.
  SetGlobal("TileBasedEffect", 1);
  BattleDragonController* bomber = Place(0, 0, 300, {.CastleDamage = 40});
  Attach<BomberBehaviourController>(bomber, "", 60, true);
  BattleDragonController* target = PlaceEnemy(0, 350);
  StepUntil([&] { return !Map().GetProjectiles().empty(); });
  // The castle stands in both lanes that the explosion reaches, and is hit once.
  bomber->GetModel()->SetPosition({950, 50, 0});
  StepUntil([&] { return Lost(&Team(1)) > 0; });
  Step(2);
  EXPECT_EQ(Lost(&Team(1)), 40);
  EXPECT_EQ(Lost(target), 0);
}

TEST_F(AreaAttacks, AChainStrikesHarderWithEachJump) {
  Attach<ElectricChainBehaviourController>(Place(0, 0, 300), "", 81, 20, false, 9);
  // The last one is just out of reach.
  EXPECT_EQ(Attack({PlaceEnemy(0, 350), PlaceEnemy(0, 430), PlaceEnemy(0, 510), PlaceEnemy(0, 590),
                    PlaceEnemy(0, 671)}),
            (std::vector<Fix64>{100, 120, 160, 220, 0}));
}

TEST_F(AreaAttacks, AChainEndsAtItsNumberAndBeforeStones) {
  Attach<ElectricChainBehaviourController>(Place(0, 0, 300), "", 100, 0, true, 2);
  PlaceStone(1, 1, 420);
  // The second one is nearest, but its lane has the stone in front of the dragon.
  EXPECT_EQ(Attack({PlaceEnemy(0, 350), PlaceEnemy(1, 355), PlaceEnemy(0, 370), PlaceEnemy(0, 390)}),
            (std::vector<Fix64>{100, 0, 100, 0}));
}

}  // namespace
}  // namespace Game::DeterministicBattle::Controller
