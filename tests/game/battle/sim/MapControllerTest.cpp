#include "game/battle/sim/MapController.h"

#include <future>

#include "game/battle/sim/DeterministicBattleDataHelper.h"
#include "game/battle/units/projectiles/ProjectileController.h"
#include "tests/game/battle/BattleFixture.h"

namespace Game::DeterministicBattle::Controller {
namespace {

using Battle = BattleFixture;

TEST_F(Battle, EndsByTimeOrInOvertimeWithTheFirstBanner) {
  Map().SetElapsedTime(179999 - kStep);
  Team(1).Hit(HitOf(460));
  Step();
  EXPECT_FALSE(Map().IsBattleEnded());
  Team(0).Hit(HitOf(460));
  Step();
  EXPECT_FALSE(Map().IsBattleEnded());
  BattleDragonController* winner = Place(0, 0, 500);
  BattleDragonController* loser = Place(1, 0, 500);
  Team(1).Hit(HitOf(600));
  Step();
  EXPECT_TRUE(Map().IsBattleEnded());
  EXPECT_TRUE(winner->HasWonBattle());
  EXPECT_FALSE(loser->HasWonBattle());
  EXPECT_EQ(Ended, 1);
  // Nothing moves any more.
  const int elapsed = Map().GetElapsedTime();
  Step();
  Map().FinishBattle();
  EXPECT_EQ(Map().GetElapsedTime(), elapsed);
  EXPECT_EQ(Ended, 1);
}

TEST_F(Battle, EndsInADrawWhenOvertimeIsOver) {
  Map().SetElapsedTime(240000 - kStep - 1);
  BattleDragonController* dragon = Place(0, 0, 500);
  Step();
  EXPECT_FALSE(Map().IsBattleEnded());
  Step();
  EXPECT_TRUE(Map().IsBattleEnded());
  EXPECT_FALSE(dragon->HasWonBattle());
  EXPECT_EQ(dragon->GetState(), DragonState::Dying);
}

TEST_F(Battle, PutsDragonsWhereTheirCardSays) {
  struct Case {
    int VerticalGroup;
    int Lane;
    std::vector<int> Lanes;
  };
  const std::vector<Case> cases{{1, 2, {2}}, {2, 3, {3, 2}}, {3, 3, {2, 1, 3}}, {4, 1, {0, 1, 2, 3}}};
  for (int i = 0; i < 4; ++i) {
    AddDragonCard(i + 1, "Set" + std::to_string(i),
                  [&](auto& row) { row.VerticalGroup = cases[i].VerticalGroup; });
  }
  AddDragonCard(9, "Three", [](auto& row) { row.Group = 3; });
  for (int i = 0; i < 4; ++i) {
    const auto models =
        DeterministicBattleDataHelper::GetDragonModelsForCard(Map(), i + 1, cases[i].Lane, 3, false, 0);
    std::vector<int> lanes;
    for (const BattleDragonModel* model : models) lanes.push_back(model->GetDeployLane());
    EXPECT_EQ(lanes, cases[i].Lanes);
    // Two levels of a tenth more, each a product of its own.
    EXPECT_EQ(models[0]->GetMaxHealth(), Fix64(1000) * (Fix64(110) / 100) * (Fix64(110) / 100));
  }
  Map().DeployCard({.UnitModelID = 9, .LaneID = 2, .Column = 4, .UnitLevel = 1});
  std::vector<Fix64Vector> places;
  for (const BattleDragonController* dragon : Lane(2).GetDragons()) places.push_back(dragon->GetPosition());
  EXPECT_EQ(places, (std::vector<Fix64Vector>{{380, 230, 0}, {420, 250, 0}, {380, 270, 0}}));
  EXPECT_EQ(Team(0).GetModel()->GetMana(), 2);
}

TEST_F(Battle, DeploysThePartyOfACard) {
  AddDragonCard(1, "A", [](auto&) {});
  AddDragonCard(2, "B", [](auto&) {});
  AddDragonCard(3, "Party", [](auto& row) {
    row.Group = 3;
    row.PartyBehavior = {"1", "2"};
    row.PartyGroup = {2, 1};
  });
  std::vector<int> ids;
  for (const auto* model : DeterministicBattleDataHelper::GetDragonModelsForCard(Map(), 3, 0, 1, false, 0)) {
    ids.push_back(model->GetUnitCardID());
  }
  EXPECT_EQ(ids, (std::vector{1, 1, 2}));
  EXPECT_TRUE(DeterministicBattleDataHelper::GetDragonModelsForCard(Map(), 4, 0, 1, false, 0).empty());
  EXPECT_THROW(DeterministicBattleDataHelper::GetDragonModelsForCard(Map(), 1, 0, 1, false, 21),
               std::exception);
}

TEST_F(Battle, CommandsFromOutsideDontLeaveTheBoard) {
  AddDragonCard(1, "A", [](auto&) {});
  AddSpellCard(2, "S", [](auto&, auto&) {});
  EXPECT_THROW(Map().DeployCard({.UnitModelID = 1, .LaneID = 4, .Column = 0, .UnitLevel = 1}),
               std::exception);
  EXPECT_THROW(Map().DeployCard({.UnitModelID = 1, .LaneID = -1, .Column = 0, .UnitLevel = 1}),
               std::exception);
  EXPECT_THROW(Map().DeployCard({.UnitModelID = 1, .LaneID = 0, .Column = 0, .TeamIdx = 2, .UnitLevel = 1}),
               std::exception);
  EXPECT_THROW(Map().DeploySpellCard({.UnitModelID = 2, .PosX = 100, .PosY = 900, .UnitLevel = 1}),
               std::exception);
  EXPECT_THROW(Map().SetDeck({}, -1), std::exception);
  // Through a mirror card it costs one more, also when the card is unknown.
  Map().DeployCard({.UnitModelID = 77, .LaneID = 0, .Column = 0, .UnitLevel = 1, .MirrorModelID = 5});
  EXPECT_EQ(Team(0).GetModel()->GetMana(), 4);
}

TEST_F(Battle, CastsSpellsIntoTheLowerLaneOfTwoAndOnCastles) {
  AddSpellCard(2, "S", [](auto&, auto&) {});
  Map().DeploySpellCard({.UnitModelID = 2, .PosX = 250, .PosY = 100, .UnitLevel = 1});
  Map().DeploySpellCard({.UnitModelID = 2, .PosX = 250, .PosY = 101, .TeamIdx = 1, .UnitLevel = 1});
  Map().DeploySpellCard({.UnitModelID = 2, .PosX = 250, .PosY = -999, .UnitLevel = 1});
  ASSERT_EQ(Lane(0).GetSpells().size(), 2);
  ASSERT_EQ(Lane(1).GetSpells().size(), 1);
  const BattleSpellModel& onCastle = *Lane(0).GetSpells()[1]->GetModel();
  EXPECT_TRUE(onCastle.IsTargetingCastle());
  EXPECT_EQ(onCastle.GetTargetPosition(), Fix64Vector(1100, 200, 225));
  // What no client sends stays near enough to be measured.
  Map().DeploySpellCard(
      {.UnitModelID = 2, .PosX = std::numeric_limits<int>::min(), .PosY = 50, .UnitLevel = 1});
  EXPECT_EQ(Lane(0).GetSpells().back()->GetModel()->GetTargetPosition().x, -10000);
}

TEST_F(Battle, FindsTheLaneOfAPoint) {
  const std::pair<Fix64, int> cases[] = {{100, 0}, {Fix64(201) / 2, 1}, {-1, 0}, {401, 0}, {400, 3}};
  for (const auto& [y, lane] : cases) EXPECT_EQ(Map().GetLaneIDFromPositionY(y), lane);
}

TEST(DeterministicRandom, IsSeededByATextOrByDefault) {
  DeterministicRandomController first;
  DeterministicRandomController second;
  first.Init("match");
  // The first four bytes of the text's digest, the lowest first.
  EXPECT_EQ(first.GetMatchSeed(), 0xc192cce3u);
  second.Init(first.GetMatchSeed());
  for (int i = 0; i < 5; ++i) EXPECT_EQ(first.GetInt(-10, 10), second.GetInt(-10, 10));
  first.Reset();
  EXPECT_EQ(first.GetMatchSeed(), 0u);
  second.Init(DeterministicRandomController::kDefaultSeed);
  EXPECT_EQ(first.GetInt(0, 1000), second.GetInt(0, 1000));
}

/// Two crowds that fight for a minute, and the state after each step.
std::vector<std::int32_t> Fight(const KT::Model::Game::GameData& data) {
  MapController map({&data, nullptr, nullptr, nullptr}, 180000, 60000, MapController::KAll, nullptr);
  map.SeedRandom("crowds");
  std::vector<std::int32_t> states;
  for (int step = 0; step < 1800; ++step) {
    if (step % 60 == 0) {
      for (const int team : {0, 1})
        map.DeployCard({.UnitModelID = 1 + step / 60 % 2,
                        .LaneID = step / 60 % 4,
                        .Column = 9 * team,
                        .TeamIdx = team,
                        .UnitLevel = 1});
    }
    map.Update(33);
    states.push_back(map.GetHashCode());
  }
  return states;
}

TEST_F(Battle, RepeatsItselfBitForBit) {
  AddDragonCard(1, "Crowd", [](auto& row) {
    row.Group = 5;
    row.Speed = 80;
  }).Radius = 1000;
  AddDragonCard(2, "Archers", [](auto& row) {
    row.Speed = 60;
    row.Range = 250;
  }).IsRanged = true;
  Map();
  // Also while others run beside it.
  std::vector<std::future<std::vector<std::int32_t>>> fights;
  for (int i = 0; i < 3; ++i) fights.push_back(std::async(std::launch::async, Fight, std::cref(Data)));
  const std::vector<std::int32_t> states = Fight(Data);
  for (auto& fight : fights) EXPECT_EQ(fight.get(), states);
}

TEST_F(Battle, AnnouncesEverythingAsWhatItIs) {
  BattleDragonController* dragon = Place(0, 0, 100);
  Map().Strike(dragon, Place(1, 0, 200), HitOf(1));
  Map().Launch<ProjectileController>(dragon, Lane(0).GetDragons()[1], HitOf(1), 100, false, nullptr, false);
  dragon->Freeze({"", 10, 10, 100});
  EXPECT_EQ(Views.Announced,
            (std::vector<std::string>{"BattleDragonController", "BattleDragonController",
                                      "MeleeProjectileController", "ProjectileController",
                                      "DragonBehaviourController", "SlowMovementBehaviourController"}));
}

TEST_F(Battle, TellsWhatHappenedOnce) {
  Place(0, 1, 500)->Hit(HitOf(1));
  EXPECT_NE(Map().ToString().find("Dragon 0 has been hit for 1.0000000000 damage"), std::string::npos);
  EXPECT_EQ(Map().ToString().find("Game events"), std::string::npos);
}

}  // namespace
}  // namespace Game::DeterministicBattle::Controller
