#include "game/battle/units/spells/SpellAreas.h"

#include "game/battle/units/dragons/HinderingBehaviours.h"
#include "tests/game/battle/BattleFixture.h"

namespace Game::DeterministicBattle::Controller {
namespace {

class SpellAreas : public BattleFixture {
 protected:
  static constexpr int kOwnCastle = DeterministicBattleUtils::kLeftCastleIdx;
  static constexpr int kEnemyCastle = DeterministicBattleUtils::kRightCastleIdx;

  /// Spells of all kinds, 990 ms long and 100 units wide; their ids are those of `Spell`.
  SpellAreas() {
    int id = kRage;
    for (const char* name : {"Rage", "Venom", "Tornado", "Zap", "Rejuvenation"}) {
      AddSpellCard(id++, name, [](auto& row, auto& level) {
        row.HitSegment = 100;
        row.BoostFactor = 30;
        row.Time1 = 330;
        row.ExitTime = 330;
        row.Distance = 99;
        level.SpellAttack = 10;
        level.SpellAttackCastle = 20;
        level.SpellDuration = level.SpellDurationCastle = 990;
        level.HP = 20;
      });
    }
    Data.GetZIZCombat().ZIZConstants.TornadoInitialSpeed = 100;
  }
  enum Spell { kRage = 1, kVenom, kTornado, kZap, kRejuvenation };

  void Cast(Spell spell, int x, int y) {
    Map().DeploySpellCard({.UnitModelID = spell, .PosX = x, .PosY = y, .UnitLevel = 1});
  }
  /// Plain towers for the enemy.
  void BuildTowers(int count) {
    Map().SetDefenses({{"a", 1}, {"b", 1}, {"c", 1}}, 1);
    for (int slot = 0; slot < count; ++slot) Map().ActivateDefense(1, slot);
  }
};

TEST_F(SpellAreas, ReachTheDragonsOfOneSideUpToTheirEdge) {
  struct Case {
    Spell Which;
    int Team;
    bool ReachesItsEdge;
  };
  const Case cases[] = {{kRage, 0, true}, {kVenom, 1, true}, {kTornado, 1, false}, {kZap, 1, false}};
  for (const Case& expected : cases) {
    const BattleDragonController* caught = Place(expected.Team, 0, 599, {.Range = 1});
    const BattleDragonController* atEdge = Place(expected.Team, 0, 400, {.Range = 1});
    const BattleDragonController* otherSide = Place(1 - expected.Team, 0, 520, {.Range = 1});
    Cast(expected.Which, 500, 50);
    Step(3);
    EXPECT_FALSE(caught->GetModel()->GetBehaviours().empty()) << expected.Which;
    EXPECT_EQ(!atEdge->GetModel()->GetBehaviours().empty(), expected.ReachesItsEdge) << expected.Which;
    EXPECT_TRUE(otherSide->GetModel()->GetBehaviours().empty()) << expected.Which;
    Step(30);
    EXPECT_TRUE(Lane(0).GetSpells().empty());
    for (BattleDragonController* dragon : Lane(0).GetDragons()) dragon->Kill(false);
    Step();
  }
  // Once when it is cast and once when there is something to see.
  EXPECT_EQ(std::count(Views.Announced.begin(), Views.Announced.end(), "ZapSpellBehaviourController"), 2);
}

TEST_F(SpellAreas, RageLastsForAWhileOutside) {
  BattleDragonController* stays = Place(0, 0, 500, {.Range = 1});
  BattleDragonController* leaves = Place(0, 0, 510, {.Range = 1});
  BattleDragonController* stunned = Place(0, 0, 520, {.Range = 1});
  Step();
  Attach<StunBehaviourController>(stunned, "", StunBehaviourController::kEndless, false);
  Cast(kRage, 500, 50);
  Step(3);
  for (const BattleDragonController* dragon : {stays, leaves}) {
    EXPECT_EQ(dragon->GetModel()->GetAttackSpeedRageFactor(), 30);
    EXPECT_EQ(dragon->GetModel()->GetMovementSpeedRageFactor(), 30);
  }
  EXPECT_EQ(stunned->GetModel()->GetAttackSpeedRageFactor(), 0);
  leaves->GetModel()->SetPosition({700, 50, 0});
  const auto isCalm = [](const BattleDragonController* dragon) {
    return dragon->GetModel()->GetAttackSpeedRageFactor() == 0;
  };
  EXPECT_EQ(StepUntil([&] { return isCalm(leaves); }), 11);
  EXPECT_EQ(StepUntil([&] { return isCalm(stays); }), 27);
}

TEST_F(SpellAreas, VenomPoisonsOnceAndLastsForAWhileOutside) {
  BattleDragonController* stays = Place(1, 0, 500, {.Range = 1});
  BattleDragonController* leaves = Place(1, 0, 510, {.Range = 1});
  Cast(kVenom, 500, 50);
  Step(3);
  EXPECT_EQ(stays->GetModel()->GetBehaviours().size(), 1);
  leaves->GetModel()->SetPosition({700, 50, 0});
  Step(15);
  EXPECT_EQ(stays->GetModel()->GetBehaviours().size(), 1);
  EXPECT_TRUE(leaves->GetModel()->GetBehaviours().empty());
  Step(30);
  EXPECT_EQ(Health(stays), 980);
  EXPECT_EQ(Health(leaves), 990);
}

TEST_F(SpellAreas, VenomOnACastleGoesThroughItsFirstTower) {
  BuildTowers(2);
  Cast(kVenom, 0, kEnemyCastle);
  Step(3);
  const auto& towers = Team(1).GetDefenses();
  EXPECT_EQ(towers[0]->GetModel()->GetBehaviours().size(), 1);
  EXPECT_TRUE(towers[1]->GetModel()->GetBehaviours().empty());
}

TEST_F(SpellAreas, VenomOnACastleWithoutTowersHitsItAtOnce) {
  Cast(kVenom, 0, kEnemyCastle);
  Step();
  EXPECT_EQ(Health(&Team(1)), 1500);
  Step();
  EXPECT_EQ(Health(&Team(1)), 1480);
  Step(60);
  EXPECT_EQ(Health(&Team(1)), 1440);
}

TEST_F(SpellAreas, RageAndZapOnACastleReachAllItsTowers) {
  BuildTowers(3);
  Map().SetDefenses({{"a", 1}}, 0);
  Map().ActivateDefense(0, 0);
  Cast(kZap, 0, kEnemyCastle);
  Cast(kRage, 0, kOwnCastle);
  Step(3);
  EXPECT_EQ(Health(&Team(1)), 1480);
  for (const DefenseController* tower : Team(1).GetDefenses()) {
    EXPECT_EQ(tower->GetModel()->GetAttackSpeedSlowFactor(), kStunFactor);
    EXPECT_EQ(tower->GetModel()->GetAttackSpeedRageFactor(), 0);
  }
  EXPECT_EQ(Team(0).GetDefenses()[0]->GetModel()->GetAttackSpeedRageFactor(), 30);
}

TEST_F(SpellAreas, ZapStrikesOnceAfterItsDelay) {
  Data.GetZIZCombat().ZIZConstants.ZapDelayTime = 330;
  const BattleDragonController* enemy = Place(1, 0, 500, {.Range = 1});
  Cast(kZap, 500, 50);
  EXPECT_EQ(StepUntil([&] { return Health(enemy) < 1000; }), 11);
  EXPECT_TRUE(enemy->IsStunOrFrozen());
  // The stun is longer than the area.
  EXPECT_EQ(StepUntil([&] { return Lane(0).GetSpells().empty(); }), 15);
  EXPECT_EQ(StepUntil([&] { return !enemy->IsStunOrFrozen(); }), 15);
  EXPECT_EQ(Health(enemy), 990);
}

TEST_F(SpellAreas, RejuvenationSendsBothSidesBack) {
  BattleDragonController* own = Place(0, 1, 400, {.Range = 1, .Speed = 50});
  BattleDragonController* enemy = Place(1, 1, 700, {.Range = 1, .Speed = 50});
  StoneController* stone = PlaceStone(1, 1, 550);
  Step();
  for (BattleEntityController* wounded : std::initializer_list<BattleEntityController*>{own, enemy, stone})
    wounded->GetModel()->SetCurrentHealth(500);
  Cast(kRejuvenation, 550, 150);
  Step(20);
  EXPECT_LT(own->GetPosition().x, 360);
  EXPECT_GT(enemy->GetPosition().x, 740);
  EXPECT_GT(Health(own), 508);
  EXPECT_GT(Health(enemy), 508);
  // It crumbles meanwhile.
  EXPECT_GT(Health(stone), 500);
  Step(20);
  EXPECT_EQ(own->GetState(), DragonState::Moving);
  EXPECT_EQ(own->GetModel()->GetSpeed(), 50);
}

TEST_F(SpellAreas, ARejuvenationHasNoPlaceInItsLane) {
  Cast(kRejuvenation, 550, 150);
  ASSERT_NE(StepUntil([&] { return !Lane(1).GetObstacles().empty(); }), -1);
  EXPECT_EQ(Lane(1).GetObstacles().back()->GetModel()->GetPosition(), Fix64Vector::zero);
}

// ---- earth spikes ----

TEST_F(SpellAreas, SpikesThrowTheStrongestEnemiesOneAfterAnother) {
  auto& constants = Data.GetZIZCombat().ZIZConstants;
  constants.EarthSpikesTimeUp = constants.EarthSpikesTimeDown = 330;
  AddSpellCard(9, "EarthSpikes", [](auto& row, auto& level) {
    row.HitSegment = 100;
    row.Group = 3;
    row.Time1 = 400;
    row.BoostFactor = 40;
    level.SpellAttack = 10;
  });
  BattleDragonController* weak = Place(1, 0, 500, {.Health = 400, .Range = 1});
  BattleDragonController* strong = Place(1, 3, 599, {.Health = 500, .Range = 1});
  const BattleDragonController* outside = Place(1, 3, 600, {.Range = 1});
  Map().DeploySpellCard({.UnitModelID = 9, .PosX = 500, .PosY = 50, .UnitLevel = 1});
  std::vector<int> thrown;
  std::vector<int> hits;
  for (int step = 1; !Lane(0).GetSpells().empty(); ++step) {
    ASSERT_LT(step, 100);
    const Fix64 before = Health(weak) + Health(strong);
    const auto spikes = [&] {
      return std::count(Views.Announced.begin(), Views.Announced.end(), "EarthSpikesController");
    };
    const auto spikesBefore = spikes();
    Step();
    if (spikes() > spikesBefore) thrown.push_back(step);
    if (Health(weak) + Health(strong) < before) hits.push_back(step);
    if (step == 17) {
      EXPECT_TRUE(strong->IsStunOrFrozen());
      EXPECT_FALSE(weak->IsStunOrFrozen());
      EXPECT_GT(weak->GetModel()->GetMovementSpeedSlowFactor(), 0);
    }
  }
  // The spell is deployed in the first step. The third spike finds nobody.
  EXPECT_EQ(thrown, (std::vector{17, 29}));
  EXPECT_EQ(hits, (std::vector{36, 48}));
  EXPECT_EQ(Health(outside), 1000);
}

}  // namespace
}  // namespace Game::DeterministicBattle::Controller
