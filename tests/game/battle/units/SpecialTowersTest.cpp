#include "game/battle/units/projectiles/SpecialProjectiles.h"
#include "game/battle/units/towers/DefenseEffects.h"
#include "game/battle/units/towers/EffectTowers.h"
#include "game/battle/units/towers/ShotTowers.h"
#include "tests/game/battle/BattleFixture.h"

namespace Game::DeterministicBattle::Controller {
namespace {

class SpecialTowers : public BattleFixture {
 protected:
  SpecialTowers() {
    // Ranges count from the castle's end of the board.
    Data.GetZIZCombat().ZIZConstants.Tower1PlayerPosition = {-120, 200, 0};
    Data.GetZIZCombat().ZIZConstants.Tower1EnemyPosition = {1120, 200, 0};
    SetGlobal("ManaRefillRate", 1000000);
  }

  /// The card of towers that deal 100; `set` completes it.
  template <class Set>
  void AddTower(const std::string& behaviorSet, Set set) {
    BattleTowerModel& card = AddTowerCard(1, behaviorSet, set);
    card.FirstAttackSpeed = 330;
    card.ProjectileSpeed = 300;
    card.FiringAngle = 45;
  }
  using BattleFixture::Build;
  template <class T, class Set>
  T* Build(const std::string& behaviorSet, Set set) {
    AddTower(behaviorSet, set);
    return dynamic_cast<T*>(Build(1, 0));
  }
};

struct Ear : Engine::Watched {
  void Hear() { ++Count; }
  void HearAmount(Fix64 amount) { Amounts.push_back(amount); }
  void HearDragons(const BattleList<BattleDragonController*>& dragons) {
    Dragons.assign(dragons.begin(), dragons.end());
  }
  int Count = 0;
  std::vector<Fix64> Amounts;
  std::vector<BattleDragonController*> Dragons;
};

// ---- effects that run with time ----

TEST_F(SpecialTowers, ACauldronPoursOverAllLanes) {
  auto* tower = Build<CauldronDefenseController>("Cauldron", [](auto& row, auto&) {
    row.AttackDistanceMax = 500;
    row.Duration = 990;
    row.Time1 = 1000;
    row.Delay = 500;
  });
  Ear ear;
  tower->OnDoDamage.Add({&ear, &Ear::Hear});
  const BattleDragonController* first = Place(1, 0, 400, {.Range = 1});
  const BattleDragonController* second = Place(1, 3, 500, {.Range = 1});
  const BattleDragonController* outside = Place(1, 3, 501, {.Range = 1});
  // The first pour comes after 200 ms, the next one 1000 ms after its end.
  std::vector<int> pours;
  std::vector<int> wounds;
  for (int step = 1; step <= 85; ++step) {
    const int count = ear.Count;
    const Fix64 before = Health(first);
    Step();
    if (ear.Count > count) pours.push_back(step);
    if (Health(first) < before) wounds.push_back(step);
  }
  EXPECT_EQ(pours, (std::vector{7, 82}));
  EXPECT_EQ(wounds.size(), 30);
  EXPECT_EQ(wounds.front(), 22);
  EXPECT_EQ(wounds.back(), 51);
  EXPECT_NEAR(double(Health(first)), 901, 0.01);
  EXPECT_EQ(Health(first), Health(second));
  EXPECT_EQ(Health(outside), 1000);
}

TEST_F(SpecialTowers, AHealerHealsTheNearestWounded) {
  auto* tower = Build<HealerDefenseController>("Healer", [](auto& row, auto& special) {
    row.AttackSpeed = 330;
    row.Amount = 2;
    special.HealAmount = 40;
  });
  Ear ear;
  tower->OnHeal.Add({&ear, &Ear::HearDragons});
  tower->OnStopAttack.Add({&ear, &Ear::Hear});
  std::vector<BattleDragonController*> dragons;
  for (const int x : {500, 300, 400, 100}) dragons.push_back(Place(0, 1, x, {.Range = 1}));
  for (int i = 0; i < 3; ++i) dragons[i]->Hit(HitOf(10));
  Step(9);
  EXPECT_EQ(Health(dragons[1]), 990);
  Step();
  EXPECT_EQ(int(Health(dragons[1])), 991);
  EXPECT_EQ(ear.Dragons, (std::vector{dragons[1], dragons[2]}));
  EXPECT_EQ(Health(dragons[0]), 990);
  EXPECT_EQ(ear.Count, 0);
  StepUntil([&] { return ear.Count > 0; });
  for (const BattleDragonController* dragon : dragons) EXPECT_EQ(Health(dragon), 1000);
}

TEST_F(SpecialTowers, AnInfernoBurnsHotterUntilItsTargetDies) {
  auto* tower = Build<InfernoDefenseController>("Inferno", [](auto& row, auto&) {
    row.AttackSpeed = 330;
    row.AttackDistanceMax = 500;
    row.MP1 = 50;
    row.Time1 = 330;
    row.Amount = 2;
  });
  BattleDragonController* target = Place(1, 0, 400, {.Range = 1});
  // Found in the first step, and warmed up 10 later.
  EXPECT_EQ(StepUntil([&] { return Health(target) < 1000; }), 11);
  // It has a grip on the target wherever that goes.
  target->GetModel()->SetPosition({800, 50, 0});
  std::vector<int> percents;
  for (int i = 0; i < 60; ++i) {
    const Fix64 before = Health(target);
    Step();
    // 3.3 are dealt in a step at 100 per cent.
    const int percent = int((before - Health(target)) * 100 / 33 * 10 + Fix64::Half);
    if (percents.empty() || percents.back() != percent) percents.push_back(percent);
  }
  EXPECT_EQ(percents, (std::vector{50, 100, 150}));
  EXPECT_EQ(tower->GetCurrentIncrease(), 3);
  target->Kill(false);
  Step();
  EXPECT_FALSE(tower->IsDealingDamage());
  EXPECT_EQ(tower->GetCurrentIncrease(), 0);
}

TEST_F(SpecialTowers, AMachineGunSweepsTheTileOfItsTarget) {
  Build<MachineGunDefenseController>("MachineGun", [](auto& row, auto&) { row.AdjLane = true; });
  const std::pair<int, int> places[] = {{0, 300}, {1, 400}, {2, 350}, {3, 350}, {0, 401}};
  std::vector<bool> isHit;
  std::vector<BattleDragonController*> dragons;
  for (const auto& [lane, x] : places) dragons.push_back(Place(1, lane, x, {.Range = 1}));
  Step(3);
  for (const BattleDragonController* dragon : dragons) isHit.push_back(Health(dragon) < 1000);
  EXPECT_EQ(isHit, (std::vector{true, true, true, false, false}));
}

TEST_F(SpecialTowers, AManaTowerEarnsOnePointAtATime) {
  auto* tower = Build<ManaDefenseController>("Mana", [](auto&, auto& special) {
    special.ProductionTime = 990;
    special.ProductionAmount = 7;
  });
  Ear ear;
  tower->OnEarn.Add({&ear, &Ear::HearAmount});
  TeamModel& side = *Team(0).GetModel();
  side.SetMana(8);
  Step(29);
  EXPECT_EQ(side.GetMana(), 8);
  Attach<StunDefenseBehaviourController>(tower, "", 330);
  Step(10);
  EXPECT_EQ(side.GetMana(), 8);
  StepUntil([&] { return side.GetMana() == 9; });
  Step(60);
  EXPECT_EQ(side.GetMana(), 10);
  EXPECT_EQ(ear.Amounts, (std::vector<Fix64>{7, 7, 7}));
}

// ---- shots of their own ----

TEST_F(SpecialTowers, ABowlStartsBehindTheCastleOfItsTower) {
  AddTower("Bowler", [](auto& row, auto&) { row.RollingDistance = 700; });
  for (const int team : {0, 1}) {
    Build(1, team);
    BattleDragonController* target = Place(1 - team, 2, 500, {.Range = 1});
    const auto& obstacles = Lane(2).GetObstacles();
    const std::size_t before = obstacles.size();
    EXPECT_EQ(StepUntil([&] { return obstacles.size() > before; }), 11);
    EXPECT_EQ(obstacles.back()->GetPosition(), Fix64Vector(team == 0 ? -100 : 1100, 260, 0));
    EXPECT_EQ(Views.Announced.back(), "BowlController");
    target->Kill(false);
  }
}

TEST_F(SpecialTowers, ACatapultAimsAheadOfItsTarget) {
  struct Case {
    int Team;
    int Target;
    int Aim;
  };
  const Case cases[] = {{0, 200, 200}, {0, 600, 500}, {1, 400, 500}, {1, 800, 800}};
  Data.GetZIZCombat().ZIZConstants.CatapulProjectileOffset = 100;
  AddTower("Catapult", [](auto& row, auto&) { row.AttackDistanceMin = 150; });
  for (const Case& expected : cases) {
    Build(1, expected.Team);
    BattleDragonController* target = Place(1 - expected.Team, 1, expected.Target, {.Range = 1});
    ASSERT_GT(StepUntil([&] { return !Map().GetProjectiles().empty(); }), 0);
    EXPECT_EQ(Map().GetProjectiles()[0]->GetTarget()->GetPosition(), Fix64Vector(expected.Aim, 150, 0));
    target->Kill(false);
    StepUntil([&] { return Map().GetProjectiles().empty(); });
  }
}

TEST_F(SpecialTowers, ACatapultSmashesEverythingAroundButTheCastle) {
  Build<CatapultDefenseController>("Catapult", [](auto& row, auto&) {
    row.HitSegment = 50;
    row.AdjLane = true;
  });
  BattleDragonController* deploying = Place(1, 0, 500, {.Range = 1});
  deploying->GetModel()->SetDeployTime(1000);
  Place(1, 0, 950, {.Range = 1});
  const BattleDragonController* neighbour = Place(1, 1, 1000, {.Range = 1});
  const BattleDragonController* distant = Place(1, 2, 950, {.Range = 1});
  const StoneController* stone = PlaceStone(1, 0, 950);
  StepUntil([&] { return Health(neighbour) < 1000; });
  EXPECT_EQ(Health(neighbour), 900);
  EXPECT_LT(Health(stone), 901);
  EXPECT_EQ(Health(distant), 1000);
  EXPECT_EQ(Health(deploying), 1000);
  EXPECT_EQ(Health(&Team(1)), 1500);
}

TEST_F(SpecialTowers, AChainGrowsWithEachJump) {
  auto* tower = Build<ChainDefenseController>("Tesla", [](auto& row, auto&) {
    row.Distance1 = 101;
    row.StunTime = 1000;
    row.MP1 = 50;
    row.Amount = 3;
  });
  Ear ear;
  tower->OnAttack.Add({&ear, &Ear::HearDragons});
  std::vector<BattleDragonController*> dragons;
  for (const int x : {300, 400, 500, 600}) dragons.push_back(Place(1, 0, x, {.Range = 1}));
  const BattleDragonController* otherLane = Place(1, 1, 301, {.Range = 1});
  StepUntil([&] { return !ear.Dragons.empty(); });
  std::vector<Fix64> health;
  for (const BattleDragonController* dragon : dragons) health.push_back(Health(dragon));
  EXPECT_EQ(health, (std::vector<Fix64>{900, 850, 750, 1000}));
  EXPECT_EQ(ear.Dragons, (std::vector{dragons[0], dragons[1], dragons[2]}));
  EXPECT_TRUE(dragons[2]->IsStunOrFrozen());
  EXPECT_EQ(Health(otherLane), 1000);
}

TEST_F(SpecialTowers, ATripleArcherTurnsFromThoseItsVolleyKills) {
  auto* archer =
      Build<TripleArcherDefenseController>("TripleArcher", [](auto& row, auto&) { row.Amount = 3; });
  std::vector<TripleArcherDefenseController::Dragons> volleys;
  archer->OnAttack.Add({&Guard, [&](const auto& targets) { volleys.push_back(targets); }});
  BattleDragonController* weak = Place(1, 0, 300, {.Health = 100, .Range = 1});
  BattleDragonController* strong = Place(1, 3, 400, {.Range = 1});
  StepUntil([&] { return volleys.size() == 1; });
  ASSERT_EQ(volleys.size(), 1);
  EXPECT_EQ(volleys[0], (TripleArcherDefenseController::Dragons{weak, strong}));
  EXPECT_EQ(archer->GetTargets(), TripleArcherDefenseController::Dragons{strong});
  std::vector<int> arrows;
  for (ProjectileController* projectile : Map().GetProjectiles()) {
    auto* arrow = As<TripleArcherParabollicProjectileController>(projectile);
    ASSERT_TRUE(arrow);
    arrows.push_back(arrow->GetSenderIndex());
  }
  EXPECT_EQ(arrows, (std::vector{0, 1}));

  BattleDragonController* late = Place(1, 0, 300, {.Range = 1});
  StepUntil([&] { return volleys.size() == 2; });
  ASSERT_EQ(volleys.size(), 2);
  EXPECT_EQ(volleys[1], (TripleArcherDefenseController::Dragons{strong, late}));
  EXPECT_FALSE(weak->IsAlive());
}

TEST_F(SpecialTowers, ATripleArcherShootsAgainAfterItsTargetHasLeftItsRange) {
  auto* archer =
      Build<TripleArcherDefenseController>("TripleArcher", [](auto& row, auto&) { row.Amount = 3; });
  BattleDragonController* enemy = Place(1, 0, 300, {.Range = 1});
  StepUntil([archer] { return archer->IsAttacking(); });
  const Fix64Vector place = enemy->GetPosition();
  enemy->GetModel()->SetPosition({2000, place.y, 0});
  Step(30);
  enemy->GetModel()->SetPosition(place);
  Step(60);
  EXPECT_GT(Lost(enemy), 0);
}

TEST_F(SpecialTowers, ACocktailSlowsAndALethalOneFreesTheTower) {
  auto* tower = Build<MojitoDefenseController>("Mojito", [](auto& row, auto&) {
    row.FreezeFactor = Fix64(309) / 10;
    row.FreezeTime = 660;
  });
  BattleDragonController* target = Place(1, 0, 300, {.Health = 200, .Range = 1});
  BattleDragonController* other = Place(1, 0, 400, {.Range = 1});
  StepUntil([&] { return Health(target) == 100; });
  EXPECT_EQ(tower->GetTarget(), target);
  EXPECT_EQ(target->GetModel()->GetAttackSpeedSlowFactor(), 30);
  EXPECT_EQ(target->GetModel()->GetMovementSpeedSlowFactor(), 30);
  EXPECT_EQ(other->GetModel()->GetMovementSpeedSlowFactor(), 0);
  StepUntil([&] { return tower->GetTarget() != target; });
  EXPECT_EQ(tower->GetTarget(), other);
}

}  // namespace
}  // namespace Game::DeterministicBattle::Controller
