#include "game/battle/sim/TeamController.h"

#include "tests/game/battle/BattleFixture.h"

namespace Game::DeterministicBattle::Controller {
namespace {

using Side = BattleFixture;

TEST_F(Side, LosesBannersAsTheCastleFalls) {
  struct Case {
    std::vector<int> Hits;
    int Lost;
    int Health;
    int Ended;
  };
  // 1500 points: the banners fall below 1050, below 525 and at 0.
  const std::vector<Case> cases{{{400}, 0, 1100, 0},
                                {{460}, 1, 1040, 0},
                                {{1100}, 2, 400, 0},
                                {{460, 560}, 2, 480, 0},
                                {{1500}, 3, 0, 1}};
  for (const Case& expected : cases) {
    const int ended = Ended;
    Team(1).SetHealth(1500);
    Team(1).GetModel()->SetBannersLost(0);
    Team(0).GetModel()->SetBannersEarned(0);
    // In the castle's lane, as a dragon does it.
    for (const int damage : expected.Hits) Team(1).GetAttackPoints()[2]->Hit(HitOf(damage));
    EXPECT_EQ(Team(1).GetLostBanners(), expected.Lost);
    EXPECT_EQ(Team(0).GetObtainedBanners(), expected.Lost);
    EXPECT_EQ(Health(&Team(1)), expected.Health);
    EXPECT_EQ(Ended - ended, expected.Ended);
  }
}

TEST_F(Side, KeepsAnInvincibleOrInvulnerableCastle) {
  Team(0).GetModel()->SetIsInvincible(true);
  Team(0).Hit(HitOf(9000));
  EXPECT_EQ(Health(&Team(0)), 1);
  EXPECT_EQ(Team(0).GetLostBanners(), 2);
  Team(1).SetIsInvulnerable(true);
  Team(1).Hit(HitOf(9000));
  EXPECT_EQ(Health(&Team(1)), 1500);
}

TEST_F(Side, ALostBannerHurtsEnemiesNearTheCastle) {
  SetGlobal("DefenseExplosionDamage", 50);
  BattleDragonController* near = Place(0, 3, 701);
  BattleDragonController* far = Place(0, 0, 700);
  BattleDragonController* own = Place(1, 3, 900);
  Team(1).Hit(HitOf(500));
  EXPECT_EQ(Health(near), 950);
  EXPECT_EQ(Health(far), 1000);
  EXPECT_EQ(Health(own), 1000);
}

TEST_F(Side, ManaFlowsAndFlowsFasterTowardsTheEnd) {
  SetGlobal("NormalGameTime", 10000);
  SetGlobal("ActivateManaMPTime", 2800);
  const TeamModel& model = *Team(0).GetModel();
  const auto pass = [&](int millis) { Map().Update(millis); };
  for (int i = 0; i < 27; ++i) pass(100);
  EXPECT_EQ(model.GetMana(), 5);
  pass(100);
  EXPECT_EQ(model.GetMana(), 6);
  for (int i = 0; i < 28; ++i) pass(100);
  EXPECT_EQ(model.GetMana(), 7);
  // From 7200 on it takes half the time.
  for (int i = 0; i < 22; ++i) pass(100);
  EXPECT_EQ(model.GetMana(), 8);
  Team(0).SpendMana(100);
  EXPECT_EQ(model.GetMana(), 0);
  for (int i = 0; i < 1200; ++i) pass(100);
  EXPECT_EQ(model.GetMana(), 10) << "the point that the last minute brings doesn't go beyond the most";
}

TEST_F(Side, DealsByLotAndRotatesItsCards) {
  const TeamController::Cards deck{{1, 1}, {2, 1}, {3, 0}, {4, 1}, {5, 1}, {6, 1}, {7, 1}, {8, 1}};
  Team(0).SetDeck(deck);
  ASSERT_EQ(Team(0).GetHand().size(), 4);
  ASSERT_EQ(Team(0).GetRotation().size(), 3);
  const TeamController::Cards rotation = Team(0).GetRotation();
  EXPECT_TRUE(std::is_sorted(rotation.begin(), rotation.end(), [](auto& a, auto& b) { return a.ID < b.ID; }));

  const Info::Card played = Team(0).GetHand()[1];
  const Info::Card next = Team(0).GetNextCard();
  Team(0).DeployCard(played.ID, 2);
  EXPECT_EQ(Team(0).GetHand()[1], next);
  EXPECT_EQ(Team(0).GetRotation().back(), played);
  EXPECT_EQ(Team(0).GetModel()->GetMana(), 3);
  // One that isn't in the hand costs, and changes nothing else.
  const TeamController::Cards hand = Team(0).GetHand();
  Team(0).DeployCard(played.ID, 2);
  EXPECT_EQ(Team(0).GetHand(), hand);
  EXPECT_EQ(Team(0).GetModel()->GetMana(), 1);

  Team(1).SetTrainingData(deck, {}, 500, 9, 300);
  EXPECT_EQ(Team(1).GetHand(), TeamController::Cards(deck.begin(), deck.begin() + 4));
  EXPECT_EQ(Team(1).GetNextCard(), deck[4]);
}

TEST_F(Side, HasATowerMoreForEachBannerLost) {
  AddTowerCard(7, "Cannon", [](auto& row, auto&) { row.AttackSpeed = 500; }).ManaCost = 2;
  EXPECT_FALSE(Team(0).IsDefenseAvailable());
  Map().SetDefenses({{"7", 1}, {"unknown", 1}}, 0);
  EXPECT_TRUE(Team(0).IsDefenseAvailable());
  EXPECT_FALSE(Team(0).IsDefenseAvailableAfterPressDefense());
  Map().ActivateDefense(0, 0);
  EXPECT_FALSE(Team(0).IsDefenseAvailable());
  EXPECT_EQ(Team(0).GetModel()->GetMana(), 3);
  EXPECT_EQ(Team(0).GetRemainingDefenses(), (std::vector<Info::Defense>{{"unknown", 1}}));
  Team(0).Hit(HitOf(500));
  EXPECT_TRUE(Team(0).IsDefenseAvailable());
  EXPECT_THROW(Map().ActivateDefense(0, 2), std::exception);
  EXPECT_THROW(Map().ActivateDefense(2, 0), std::exception);
}

}  // namespace
}  // namespace Game::DeterministicBattle::Controller
