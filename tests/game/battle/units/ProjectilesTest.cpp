#include "game/battle/units/projectiles/SpecialProjectiles.h"
#include "tests/game/battle/BattleFixture.h"

namespace Game::DeterministicBattle::Controller {
namespace {

using Projectiles = BattleFixture;

/// Steps until the target has lost health.
int Flight(BattleFixture& /*battle*/, MapController& map, const BattleEntityController* target) {
  const Fix64 before = target->GetModel()->GetCurrentHealth();
  for (int step = 1; step <= 200; ++step) {
    map.Update(33);
    if (target->GetModel()->GetCurrentHealth() < before) return step;
  }
  return -1;
}

TEST_F(Projectiles, ArriveWhenTheirWayIsDone) {
  BattleDragonController* sender = Place(0, 0, 100, {.Range = 1});
  BattleDragonController* target = Place(1, 0, 195, {.Range = 1});
  // 9.9 units a step.
  Map().Launch<ProjectileController>(sender, target, HitOf(10), 300, false, nullptr, false);
  EXPECT_EQ(Flight(*this, Map(), target), 10);
  EXPECT_TRUE(Map().GetProjectiles().empty());
  // A tenth of a second more.
  Map().Launch<ProjectileController>(sender, target, HitOf(10), 300, false, 99, nullptr, false);
  EXPECT_EQ(Flight(*this, Map(), target), 12);
  // Without flight it is the second step.
  Map().Strike(sender, target, HitOf(10));
  EXPECT_EQ(target->GetExtraDamage(), 10);
  EXPECT_EQ(Flight(*this, Map(), target), 2);
  EXPECT_EQ(target->GetExtraDamage(), 0);
}

TEST_F(Projectiles, ADelayOfNothingRunsOutInTheHashOnly) {
  BattleDragonController* sender = Place(0, 0, 100, {.Range = 1});
  BattleDragonController* target = Place(1, 0, 195, {.Range = 1});
  auto* plain = Map().Launch<ProjectileController>(sender, target, HitOf(10), 300, false, nullptr, false);
  auto* delayed =
      Map().Launch<ProjectileController>(sender, target, HitOf(10), 300, false, 0, nullptr, false);
  const std::int32_t difference = plain->GetHashCode() ^ delayed->GetHashCode();
  Step();
  EXPECT_EQ(plain->GetModel()->GetPosition(), delayed->GetModel()->GetPosition());
  EXPECT_NE(plain->GetHashCode() ^ delayed->GetHashCode(), difference);
}

TEST_F(Projectiles, ThoseBeforeTheOneThatEndsTheBattleStayInTheList) {
  BattleDragonController* sender = Place(0, 0, 100, {.Range = 1});
  BattleDragonController* target = Place(1, 0, 900, {.Range = 1});
  const auto launch = [&](int speed, ProjectileController::ExplosionCallback onArrival) {
    return Map().Launch<ProjectileController>(sender, target, HitOf(10), speed, false, onArrival, false);
  };
  ProjectileController* earlier = launch(10, nullptr);
  launch(3000, {&Guard, [&](const Fix64Vector&) { Map().FinishBattle(); }});
  launch(10, nullptr);
  ASSERT_NE(StepUntil([&] { return Map().IsBattleEnded(); }), -1);
  ASSERT_EQ(Map().GetProjectiles().size(), 1u);
  EXPECT_EQ(Map().GetProjectiles()[0], earlier);
  EXPECT_FALSE(earlier->IsAlive());
}

struct Crater {
  void Open(const Fix64Vector& place) { Place = place; }
  Fix64Vector Place;
};

TEST_F(Projectiles, CallBackInsteadOfHitting) {
  Crater crater;
  BattleDragonController* sender = Place(0, 0, 100);
  auto* aim = Map().Make<BattleEntityController>();
  aim->GetModel()->SetPosition({150, 60, 0});
  Map().Launch<ProjectileController>(
      sender, aim, HitOf(10), 300, false,
      ProjectileController::ExplosionCallback::Unguarded(&crater, &Crater::Open), true);
  Step(10);
  EXPECT_EQ(crater.Place, Fix64Vector(150, 60, 0));
  EXPECT_TRUE(Map().GetProjectiles().empty());
}

TEST_F(Projectiles, AnArcEndsWhereTheTargetStood) {
  BattleDragonController* sender = Place(0, 0, 100, {.Range = 1});
  BattleDragonController* target = Place(1, 0, 400, {.Range = 1});
  auto* projectile =
      Map().Launch<ParabollicProjectileController>(sender, target, HitOf(10), 100, false, 45, nullptr);
  Step(5);
  EXPECT_GT(projectile->GetPosition().z, 0);
  target->GetModel()->SetPosition({700, 50, 0});
  EXPECT_GT(Flight(*this, Map(), target), 0);
  EXPECT_LT(Fix64::Abs(projectile->GetPosition().x - 400), 10);
  EXPECT_LT(Fix64::Abs(projectile->GetPosition().z), 30);
  // Where the data give no arc, it lands at once.
  Map().Launch<ParabollicProjectileController>(sender, target, HitOf(10), 100, false, 0, nullptr);
  EXPECT_EQ(Flight(*this, Map(), target), 1);
  Map().Launch<ParabollicProjectileController>(sender, target, HitOf(10), 0, false, 45, nullptr);
  EXPECT_EQ(Flight(*this, Map(), target), 1);
}

TEST_F(Projectiles, ARicochetJumpsOnWhileItsTargetsLive) {
  BattleDragonController* sender = Place(0, 1, 100, {.Range = 1});
  std::vector<BattleDragonController*> targets;
  for (const int lane : {1, 0, 2, 3}) targets.push_back(Place(1, lane, 200 + lane, {.Range = 1}));
  Map().Launch<RicochetProjectileController>(sender, targets[0], HitOf(10), 500, 50, 3, true);
  Step(60);
  // From lane 1 to its neighbours: the nearest of equal ones is the lower, and it may come back.
  const std::vector<Fix64> health{Health(targets[0]), Health(targets[1]), Health(targets[2]),
                                  Health(targets[3])};
  EXPECT_EQ(health, (std::vector<Fix64>{980, 990, 1000, 1000}));
}

TEST_F(Projectiles, AWaveCarriesEnemiesAlong) {
  BattleDragonController* sender = Place(0, 0, 100, {.Range = 1});
  BattleDragonController* enemy = Place(1, 0, 300, {.Range = 1});
  BattleDragonController* own = Place(0, 0, 300, {.Range = 1});
  Map().Launch<WaveProjectileController>(sender, Team(1).GetAttackPoints()[0], HitOf(0), 1000, false);
  Step(60);
  EXPECT_GT(enemy->GetPosition().x, 900);
  EXPECT_EQ(own->GetPosition().x, 300);
  EXPECT_EQ(Health(enemy), 1000);
}

TEST_F(Projectiles, AWaveLetsGoOfThoseWhoLeaveItsLane) {
  BattleDragonController* sender = Place(0, 0, 100, {.Range = 1});
  BattleDragonController* caught = Place(1, 0, 300, {.Range = 1});
  BattleDragonController* ahead = Place(1, 0, 900, {.Range = 1});
  Map().Launch<WaveProjectileController>(sender, Team(1).GetAttackPoints()[0], HitOf(0), 1000, false);
  Step(15);
  EXPECT_GT(caught->GetPosition().x, 500);
  const Fix64Vector place(700, 250, 0);
  for (BattleDragonController* dragon : {caught, ahead}) {
    Lane(0).MoveDragonToLane(dragon, 2);
    dragon->GetModel()->SetPosition(place);
  }
  Step(30);
  EXPECT_EQ(caught->GetPosition(), place);
  EXPECT_EQ(ahead->GetPosition(), place);
}

TEST_F(Projectiles, ACocktailSlowsDragonsAroundAndTowersBehindTheCastle) {
  BattleDragonController* sender = Place(0, 0, 100, {.Range = 1});
  BattleDragonController* target = Place(1, 0, 200, {.Range = 1});
  BattleDragonController* neighbour = Place(1, 1, 250, {.Range = 1});
  BattleDragonController* distant = Place(1, 1, 300, {.Range = 1});
  const auto launch = [&](BattleEntityController* aim) {
    Map().Launch<CocktailProjectileController>(sender, aim, HitOf(10), 5000, FreezeEffect{1000, 2000, 30, 40},
                                               100, true, "Cocktail");
    Step(10);
  };
  launch(target);
  for (const BattleDragonController* hit : {target, neighbour}) {
    EXPECT_EQ(Health(hit), 990);
    EXPECT_EQ(hit->GetModel()->GetMovementSpeedSlowFactor(), 30);
    EXPECT_EQ(hit->GetModel()->GetAttackSpeedSlowFactor(), 40);
  }
  EXPECT_EQ(Health(distant), 1000);

  Map().SetDefenses({{"unknown", 1}}, 1);
  Map().ActivateDefense(1, 0);
  launch(Team(1).GetAttackPoints()[0]);
  EXPECT_EQ(Health(&Team(1)), 1480);
  EXPECT_EQ(Team(1).GetDefenses()[0]->GetModel()->GetAttackSpeedSlowFactor(), 30);
}

TEST_F(Projectiles, MagmaBurnsUnderThoseWhoSurviveIt) {
  BattleDragonController* sender = Place(0, 0, 100, {.Range = 1});
  BattleDragonController* strong = Place(1, 0, 200, {.Range = 1});
  BattleDragonController* flying = Place(1, 0, 200, {.Range = 1, .Moves = MovementMode::Air});
  BattleDragonController* weak = Place(1, 1, 200, {.Health = 5, .Range = 1});
  for (BattleDragonController* target : {strong, strong, weak}) {
    Map().Launch<MagmaProjectileController>(sender, target, HitOf(10), 5000, 100, 50, 1000);
    Step(2);
  }
  // The second shot renewed the pool of the first.
  EXPECT_EQ(Lane(0).GetObstacles().size(), 3);
  EXPECT_EQ(Lane(1).GetObstacles().size(), 2);
  Step(60);
  EXPECT_EQ(Lane(0).GetObstacles().size(), 2);
  EXPECT_LT(Health(strong), 900);
  EXPECT_EQ(Health(flying), 1000);
}

}  // namespace
}  // namespace Game::DeterministicBattle::Controller
