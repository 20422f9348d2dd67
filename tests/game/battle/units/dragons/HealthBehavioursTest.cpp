#include "game/battle/units/dragons/HealthBehaviours.h"

#include "tests/game/battle/BattleFixture.h"

namespace Game::DeterministicBattle::Controller {
namespace {

using HealthAbilities = BattleFixture;

TEST_F(HealthAbilities, ArmoursAndShieldsTakeHitsInTheirOwnWay) {
  struct Case {
    const char* Name;
    void (*Add)(BattleDragonController* dragon);
    /// After each of five hits of 30.
    std::vector<int> Lost;
    /// How many hits the dragon's listeners hear of.
    int Received;
  };
  const Case cases[] = {
      {"armour", [](auto* d) { Attach<ArmourHealthBehaviourController>(d, "", 100); }, {0, 0, 0, 0, 30}, 1},
      {"knight", [](auto* d) { Attach<KnightBehaviourController>(d, "", 3); }, {0, 0, 0, 30, 60}, 3},
      {"no hits", [](auto* d) { Attach<KnightBehaviourController>(d, "", 0); }, {0, 30, 60, 90, 120}, 5},
      {"force shield",
       [](auto* d) { Attach<ForceShieldBehaviourController>(d, "", 20, 4); },
       {20, 40, 60, 80, 100},
       5},
      {"soft hits",
       [](auto* d) { Attach<ForceShieldBehaviourController>(d, "", 40, 4); },
       {30, 60, 90, 120, 150},
       5},
  };
  for (const Case& expected : cases) {
    SCOPED_TRACE(expected.Name);
    BattleDragonController* dragon = Place(0, 0, 300, {.Range = 1});
    expected.Add(dragon);
    int received = 0;
    dragon->OnReceiveDamage.Add({&Guard, [&received](const HitInfo&) { ++received; }});
    Step();
    std::vector<int> lost;
    for (int i = 0; i < 5; ++i) {
      dragon->Hit(HitOf(30));
      lost.push_back(Lost(dragon));
    }
    EXPECT_EQ(lost, expected.Lost);
    EXPECT_EQ(received, expected.Received);
  }
  BattleDragonController* dragon = Place(0, 0, 300, {.Health = 15, .Range = 1});
  Attach<ForceShieldBehaviourController>(dragon, "", 20, 4);
  Step();
  dragon->Hit(HitOf(30));
  EXPECT_EQ(dragon->GetState(), DragonState::Dying);
}

TEST_F(HealthAbilities, AHealNeitherGrowsAnArmourNorWearsAShieldDown) {
  BattleDragonController* armoured = Place(0, 0, 300, {.Range = 1});
  Attach<ArmourHealthBehaviourController>(armoured, "", 100);
  BattleDragonController* shielded = Place(0, 1, 300, {.Range = 1});
  Attach<KnightBehaviourController>(shielded, "", 2);
  Step();
  for (BattleDragonController* dragon : {armoured, shielded}) {
    for (const int damage : {60, -200, -200, 100, 30}) dragon->Hit(HitOf(damage));
    EXPECT_EQ(Lost(dragon), 30);
  }
}

TEST_F(HealthAbilities, AGolemHealsAfterARest) {
  BattleDragonController* golem = Place(0, 0, 300, {.Range = 1});
  Attach<GolemBehaviourController>(golem, "", 2000, 10);
  Step();
  golem->Hit(HitOf(100));
  const auto heals = [&] {
    const int before = Lost(golem);
    return StepUntil([&] { return Lost(golem) < before; });
  };
  EXPECT_EQ(heals(), 61);
  EXPECT_EQ(heals(), 31);
  golem->Hit(HitOf(10));
  EXPECT_EQ(heals(), 61);
  EXPECT_EQ(Lost(golem), 80);
}

TEST_F(HealthAbilities, AHealerTendsTheWoundedInWholePoints) {
  BattleDragonController* healer = Place(0, 1, 300, {.Damage = 10, .Speed = 100});
  Attach<HealerBehaviourController>(healer, "", 50, false);
  BattleDragonController* wounded = Place(0, 1, 500, {.Range = 1});
  BattleDragonController* beside = Place(0, 1, 549, {.Range = 1});
  BattleDragonController* away = Place(0, 1, 550, {.Range = 1});
  BattleDragonController* enemy = Place(1, 1, 530, {.Range = 1});
  for (BattleDragonController* dragon : {wounded, beside, away, enemy})
    dragon->Hit(HitOf(dragon == wounded ? 3 : 100));
  StepUntil([&] { return healer->GetState() == DragonState::Attacking; });
  EXPECT_NEAR(int(healer->GetPosition().x), 400, 1);
  Step(3);
  EXPECT_EQ(Lost(wounded), 3);
  Step();
  EXPECT_EQ(Lost(wounded), 2);
  EXPECT_EQ(Lost(beside), 99);
  EXPECT_EQ(Lost(away), 100);
  EXPECT_EQ(Lost(enemy), 100);
}

TEST_F(HealthAbilities, AHealerHealsAWalkingFriendAsFastAsAStandingOne) {
  for (const int friendsSpeed : {0, 45, 59}) {
    SCOPED_TRACE(friendsSpeed);
    BattleDragonController* healer = Place(0, 1, 100, {.Damage = 72, .Range = 200, .Speed = 60});
    Attach<HealerBehaviourController>(healer, "", 120, false);
    BattleDragonController* wounded = Place(0, 1, 300, {.Range = 1, .Speed = friendsSpeed});
    wounded->Hit(HitOf(200));
    Step(100);
    EXPECT_LT(Lost(wounded), 10);
    for (BattleDragonController* dragon : {healer, wounded}) dragon->Kill(false);
  }
}

TEST_F(HealthAbilities, AHealerTurnsFromThoseWhomItCannotHeal) {
  BattleDragonController* healer = Place(0, 1, 300, {.Damage = 30, .Speed = 60});
  Attach<HealerBehaviourController>(healer, "", 50, false);
  BattleDragonController* behind = Place(0, 1, 290, {.Range = 1});
  BattleDragonController* ahead = Place(0, 1, 380, {.Range = 1});
  for (BattleDragonController* dragon : {behind, ahead}) dragon->Hit(HitOf(100));
  Step(60);
  EXPECT_LT(Lost(ahead), 60);
  // A whirlwind may carry it off.
  BattleDragonController* next = Place(0, 1, 400, {.Range = 1});
  next->Hit(HitOf(100));
  ahead->GetModel()->SetPosition({380, 250, 0});
  Lane(1).MoveDragonToLane(ahead, 2);
  Step(60);
  EXPECT_LT(Lost(next), 60);
}

TEST_F(HealthAbilities, AHealerLeavesWhoIsWellForTheWounded) {
  BattleDragonController* healer = Place(0, 1, 300, {.Damage = 100, .Speed = 60});
  Attach<HealerBehaviourController>(healer, "", 50, false);
  BattleDragonController* closer = Place(0, 1, 380, {.Range = 1});
  BattleDragonController* wounded = Place(0, 1, 600, {.Range = 1});
  wounded->Hit(HitOf(100));
  // But not while others still strike at the closer one.
  for (int i = 0; i < 5; ++i) {
    closer->Hit(HitOf(10));
    Step(45);
    EXPECT_EQ(Lost(closer), 0);
  }
  EXPECT_NE(StepUntil([&] { return Lost(wounded) == 0; }), -1);
}

TEST_F(HealthAbilities, AHealerWalksOnUntilItReachesALargeFriend) {
  BattleDragonController* healer = Place(0, 1, 300, {.Damage = 10, .Speed = 100, .Radius = 30});
  Attach<HealerBehaviourController>(healer, "", 50, false);
  BattleDragonController* wounded = Place(0, 1, 600, {.Range = 1, .Radius = 40});
  wounded->Hit(HitOf(100));
  EXPECT_NE(StepUntil([&] { return Lost(wounded) < 100; }), -1);
}

TEST_F(HealthAbilities, AGrowingDragonSkipsAStageAndKeepsItsWounds) {
  for (const int id : {1, 2, 3}) {
    AddDragonCard(id, "Enrage" + std::string(static_cast<std::size_t>(id - 1), '+'), [id](auto& row) {
      row.FxLoadDragons = {"1", "2", "3"};
      row.Time1 = 990;
      row.HP = 1000 * id;
      row.Range = id;
    });
  }
  BattleDragonController* dragon = Deploy(1, 0, 0, 3);
  Step();
  dragon->Hit(HitOf(30));
  Step(29);
  EXPECT_EQ(dragon->GetModel()->GetUnitCardID(), 1);
  Step();
  EXPECT_EQ(dragon->GetModel()->GetUnitCardID(), 3);
  EXPECT_EQ(dragon->GetModel()->GetRange(), 3);
  EXPECT_EQ(dragon->GetModel()->GetMaxHealth(), 3000);
  EXPECT_EQ(Lost(dragon), 30);
  Step(32);
  EXPECT_TRUE(dragon->GetModel()->GetBehaviours().empty());
}

TEST_F(HealthAbilities, AStageWithLessHealthThanIsLostKills) {
  for (const int id : {1, 2, 3}) {
    AddDragonCard(id, id == 1 ? "Enrage" : "Later", [id](auto& row) {
      row.FxLoadDragons = {"1", "2", "3"};
      row.HP = id == 1 ? 1000 : 400;
      row.Range = 1;
    });
  }
  BattleDragonController* dragon = Deploy(1, 0, 0, 3);
  dragon->Hit(HitOf(500));
  Step();
  EXPECT_EQ(dragon->GetState(), DragonState::Dying);
}

}  // namespace
}  // namespace Game::DeterministicBattle::Controller
