#include "game/battle/units/projectiles/ProjectileController.h"
#include "game/battle/units/spells/BattleSpellController.h"
#include "tests/game/battle/BattleFixture.h"

namespace Game::DeterministicBattle::Controller {
namespace {

class ThrownSpells : public BattleFixture {
 protected:
  static constexpr int kCastle = DeterministicBattleUtils::kRightCastleIdx;

  /// A spell whose projectiles need a step or two.
  template <class Set>
  void AddSpell(int id, const std::string& behaviorSet, Set set) {
    AddSpellCard(id, behaviorSet, [&](auto& row, auto& level) {
      row.LinearBehaviour = true;
      row.ProjectileSpeed = 30000;
      row.HitSegment = 100;
      level.SpellAttack = 100;
      level.SpellAttackCastle = 50;
      set(row, level);
    });
  }
  BattleSpellController* Cast(int id, int x, int y) {
    Map().DeploySpellCard({.UnitModelID = id, .PosX = x, .PosY = y, .UnitLevel = 1});
    for (BattleLaneController* lane : Map().GetLanes()) {
      if (!lane->GetSpells().empty()) return lane->GetSpells().back();
    }
    return nullptr;
  }
};

TEST_F(ThrownSpells, CoverTheLanesAroundTheirAim) {
  struct Case {
    int RangeY;
    int Lane;
    std::vector<int> Hit;
  };
  const Case cases[] = {{0, 1, {1}},         {50, 1, {1}},     {100, 2, {2, 3}},    {100, 3, {3}},
                        {150, 0, {0, 1, 2}}, {150, 3, {2, 3}}, {200, 2, {1, 2, 3}}, {200, 0, {0, 1, 2, 3}}};
  // No other spell has such a name: it is a fireball.
  int id = 0;
  for (const Case& expected : cases) {
    ++id;
    AddSpell(id, "Comet" + std::to_string(id), [&](auto& row, auto&) { row.HitSegmentY = expected.RangeY; });
  }
  std::vector<BattleDragonController*> enemies;
  for (int lane = 0; lane < 4; ++lane) {
    enemies.push_back(Place(1, lane, 599, {.Range = 1}));
    Place(0, lane, 520, {.Range = 1});
    Place(1, lane, 600, {.Range = 1});
  }
  id = 0;
  for (const Case& expected : cases) {
    const BattleSpellController* spell = Cast(++id, 500, expected.Lane * 100 + 50);
    Step(3);
    EXPECT_FALSE(spell->IsAlive());
    std::vector<int> hit;
    for (int lane = 0; lane < 4; ++lane) {
      const auto& dragons = Lane(lane).GetDragons();
      if (Health(enemies[lane]) == 900) hit.push_back(lane);
      // Neither the own side nor who stands exactly at the range.
      EXPECT_EQ(Health(dragons[1]), 1000);
      EXPECT_EQ(Health(dragons[2]), 1000);
      enemies[lane]->GetModel()->SetCurrentHealth(1000);
    }
    EXPECT_EQ(hit, expected.Hit) << expected.RangeY << " in lane " << expected.Lane;
  }
}

TEST_F(ThrownSpells, HitOnlyTheCastleWhenAimedAtIt) {
  AddSpell(1, "Fireball", [](auto& row, auto&) { row.HitSegmentY = 200; });
  const BattleDragonController* bystander = Place(1, 0, 990, {.Range = 1});
  const BattleSpellController* spell = Cast(1, 0, kCastle);
  Step(4);
  EXPECT_FALSE(spell->IsAlive());
  EXPECT_EQ(Health(&Team(1)), 1450);
  EXPECT_EQ(Health(bystander), 1000);
}

TEST_F(ThrownSpells, ScatterAVolleyOverTheTiles) {
  Data.GetZIZCombat().ZIZConstants.ArrowsAndSpikesPerTile = 3;
  AddSpell(1, "Arrows", [](auto& row, auto& level) {
    row.HitSegmentY = 100;
    row.ProjectileSpeed = 100;
    level.SpellAttack = Fix64(129) / 10;
  });
  const BattleDragonController* enemy = Place(1, 1, 350, {.Range = 1});
  const BattleSpellController* spell = Cast(1, 300, 150);
  Step();
  ASSERT_EQ(Map().GetProjectiles().size(), 12);
  std::vector<std::pair<int, int>> aims;
  for (const ProjectileController* arrow : Map().GetProjectiles()) {
    const Fix64Vector& aim = arrow->GetTarget()->GetPosition();
    aims.emplace_back(int(aim.x) - 300, int(aim.y) - 150);
  }
  // The second column lies half a tile before the aim, since the aim stands between two; the second row a
  // whole one below it.
  EXPECT_EQ(aims, (std::vector<std::pair<int, int>>{{-40, -25},
                                                    {-35, 20},
                                                    {-30, 15},
                                                    {-50 - 20, -10},
                                                    {-50 + 10, 40},
                                                    {-50 + 5, -35},
                                                    {25, -100 - 15},
                                                    {-35, -100 - 40},
                                                    {-25, -100 - 35},
                                                    {-50 + 20, -100 - 30},
                                                    {-50 + 15, -100 - 20},
                                                    {-50 - 10, -100 + 10}}));
  EXPECT_GT(StepUntil([&] { return !spell->IsAlive(); }), 100);
  EXPECT_EQ(Health(enemy), 988);
}

TEST_F(ThrownSpells, EndAVolleyOneArrowEarly) {
  Data.GetZIZCombat().ZIZConstants.ArrowsAndSpikesPerTile = 1;
  Data.GetZIZCombat().ZIZConstants.ArrowsAndSpikesNumber = 4;
  AddSpell(1, "Arrows", [](auto& row, auto&) {
    row.HitSegment = 150;
    row.HitSegmentY = 50;
  });
  AddSpell(2, "EarthSpikesArrows", [](auto& row, auto&) { row.HitSegment = row.HitSegmentY = 50; });
  // Each column flies 30 ms later than the one before.
  const BattleSpellController* spell = Cast(1, 350, 50);
  StepUntil([&] { return !spell->IsAlive(); });
  EXPECT_EQ(Map().GetProjectiles().size(), 1);
  Step(3);
  // A single arrow never ends its spell.
  spell = Cast(2, 350, 50);
  Step(20);
  EXPECT_TRUE(Map().GetProjectiles().empty());
  EXPECT_TRUE(spell->IsAlive());
}

TEST_F(ThrownSpells, BringDragons) {
  AddDragonCard(7, "Knight", [](auto&) {});
  AddSpell(1, "FreeSpawn", [](auto& row, auto& level) {
    row.DragonSpawned = "7";
    level.StartLevel = 3;
  });
  const BattleDragonController* enemy = Place(1, 2, 450, {.Range = 1});
  Cast(1, 450, 250);
  Step(3);
  ASSERT_EQ(Lane(2).GetDragons().size(), 2);
  const BattleDragonController& spawned = *Lane(2).GetDragons()[1];
  EXPECT_EQ(spawned.GetPosition().x, 400);
  EXPECT_EQ(spawned.GetModel()->GetLevel(), 3);
  EXPECT_EQ(spawned.GetTeamModel(), Team(0).GetModel());
  EXPECT_EQ(Health(enemy), 1000);
}

class StoneSpells : public ThrownSpells {
 protected:
  StoneSpells() {
    AddSpell(1, "Stone", [](auto& row, auto& level) {
      row.HitSegment = row.HitSegmentY = 100;
      row.ProjectileSpeed = 250;
      row.Time1 = 400;
      row.Distance = 80;
      level.HP = 500;
      level.SpellDuration = 5000;
    });
  }
};

TEST_F(StoneSpells, LeaveAWallAcrossTwoLanes) {
  const std::vector<std::vector<int>> walls = {{0, 1}, {1, 2}, {2, 3}, {3}};
  for (int lane = 0; lane < 4; ++lane) {
    const BattleSpellController* spell = Cast(1, 550, lane * 100 + 50);
    const auto findWall = [&] {
      std::vector<int> lanes;
      for (BattleLaneController* each : Map().GetLanes()) {
        for (const ObstacleController* obstacle : each->GetObstacles()) {
          if (obstacle->Is(EntityKind::Stone)) lanes.push_back(each->GetID());
        }
      }
      return lanes;
    };
    // 500 units at 250 in a second.
    EXPECT_NEAR(StepUntil([&] { return !findWall().empty(); }), 61, 1);
    EXPECT_EQ(findWall(), walls[lane]);
    EXPECT_TRUE(spell->IsAlive());
    StepUntil([&] { return findWall().empty(); });
    Step();
    EXPECT_FALSE(spell->IsAlive());
  }
}

TEST_F(StoneSpells, PushDragonsAwayFromTheWall) {
  struct Case {
    int Stone;
    int Team;
    int X;
    int Pushed;
  };
  const Case cases[] = {
      {550, 1, 520, -1},
      {550, 0, 520, -1},
      {550, 1, 580, 1},
      {550, 0, 580, 1},
      // Before the caster's castle there is no room: enemies are driven back through the stone.
      {150, 1, 120, 1},
      {150, 0, 180, 1},
  };
  for (const Case& expected : cases) {
    BattleDragonController* dragon = Place(expected.Team, 0, expected.X, {.Range = 1});
    const BattleSpellController* spell = Cast(1, expected.Stone, 50);
    StepUntil([&] { return dragon->GetState() == DragonState::PushBack; });
    StepUntil([&] { return dragon->GetState() != DragonState::PushBack; });
    const Fix64 way = dragon->GetPosition().x - expected.X;
    EXPECT_EQ(Fix64::Sign(way), expected.Pushed) << expected.Team << " at " << expected.X;
    dragon->Kill(false);
    StepUntil([&] { return !spell->IsAlive(); });
  }
}

}  // namespace
}  // namespace Game::DeterministicBattle::Controller
