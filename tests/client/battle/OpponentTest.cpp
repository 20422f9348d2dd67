#include "engine/resources/Preferences.h"
#include "game/battle/ai/AIBattleTeamController.h"
#include "game/battle/ai/AISpellAim.h"
#include "game/battle/driver/BattleDecks.h"
#include "game/battle/driver/BoardGeometry.h"
#include "game/battle/net/BattleNetworkEvents.h"
#include "game/battle/sim/MapController.h"
#include "tests/client/Fighter.h"
#include "tests/client/battle/RunningBattle.h"

namespace KT {
namespace {

using ::Game::Network::Events::DroppedCardReceivedEvent;

/// The computer has the player's cards and towers, and gets its mana as fast.
class Opponent : public RunningBattle {
 protected:
  // The trophies that choose its tuning.
  static constexpr int kWeakest = 0;
  static constexpr int kStrongest = 3600;

  Opponent() {
    Start(Server::Progress::Trained);
    Engine::Preferences::Get().SetInt("ForcedAIDeckState",
                                      static_cast<int>(BattleDecks::AIDeckState::Mirror));
    Engine::Preferences::Get().SetInt("ForcedAIDefensesState",
                                      static_cast<int>(BattleDecks::AIDefensesState::Mirror));
  }

  void Meet(int tuning) {
    LeagueUtils::TrainingCampMatchmaking();
    PlayUntil([] { return BattleController::GetInstance() != nullptr; });
    GetPlayer().SetTrophies(tuning);
    PlayUntil(Testing::Fighter::CanFight);
  }

  /// Of so many whole battles against a finger without a plan.
  int CountWins(int tuning, int battles) {
    int wins = 0;
    for (int i = 0; i < battles; i++) {
      Meet(tuning);
      Testing::Fighter fighter([this] { RunFrame(); }, static_cast<unsigned>(i + 1));
      while (Testing::Fighter::CanFight()) fighter.Move();
      wins += GetBattle().GetAITeam().GetBannersEarned() > GetBattle().GetPlayerTeam().GetBannersEarned();
      Press("BattleResult/OK");
      PlayUntil([] { return ServiceLocator::GetBuildMapController() && !BattleController::GetInstance(); });
      Play(3);
    }
    return wins;
  }

  /// Past the hand and the mana.
  static void PlaceForPlayer(const std::string& type, int lane, int column) {
    const int id = BattleCards::FindModel(type)->Id;
    auto& team = GetBattle().GetPlayerTeam().GetTeamController();
    team.SetTrainingData(std::vector<BattleCards::Card>(8, {id, 1}), {}, 3000, 10, 100);
    GetBattle().GetMap()->DeployCard(id, lane, column, 0, 1, -1);
  }
};

TEST_F(Opponent, AttacksAPlayerWhoDoesNothingAndDoesNotSitOnItsMana) {
  Meet(kStrongest);
  const auto& model = *GetBattle().GetAITeam().GetTeamController().GetModel();
  double full = 0, longest = 0;
  PlayUntil(
      [&] {
        full = model.GetMana() == model.GetMaxMana() ? full + kFrame : 0;
        longest = std::max(longest, full);
        return GetBattle().GetAITeam().GetBannersEarned() > 0;
      },
      90);
  EXPECT_LT(longest, 4);
}

TEST_F(Opponent, MeetsAnAttackInItsLane) {
  Meet(kStrongest);
  PlaceForPlayer("Bramblehide", 2, 4);
  PlaceForPlayer("Quillers", 2, 3);
  const auto& drops = Record<DroppedCardReceivedEvent>();
  PlayUntil([&] { return !drops.empty(); });
  EXPECT_EQ(drops.front().droppedCard.LaneID, 2);
}

TEST_F(Opponent, AimsASpellAtTheThickestCrowd) {
  Fight(Kind::TrainingCamp);
  const SpellModel& spell = *BattleCards::AsSpell(BattleCards::FindModel("spell_02"));
  const auto aim = [&](AISpellAim::StateSpells side) {
    return AISpellAim::GetBestPositionForSpawnSpell(*GetBattle().GetMap(), spell, side, "");
  };
  PlaceForPlayer("Marshguard", 0, 0);
  Play(1.5);
  EXPECT_FALSE(aim(AISpellAim::StateSpells::Defending)) << "one dragon isn't worth it";
  PlaceForPlayer("Cinderwisps", 3, 4);
  PlaceForPlayer("Cinderwisps", 3, 4);
  Play(1.5);
  const auto point = aim(AISpellAim::StateSpells::Defending);
  ASSERT_TRUE(point);
  EXPECT_NEAR(point->X, 0, 2 * BoardGeometry::kCellSizeX);
  EXPECT_GT(point->Z, 0);
  EXPECT_FALSE(aim(AISpellAim::StateSpells::Attacking));
}

// These two take ten seconds each. Run them after a change of the opponent or its tuning:
// tests_client --gtest_also_run_disabled_tests --gtest_filter='Opponent.*'

TEST_F(Opponent, DISABLED_AtItsBestBeatsAPlayerWithoutAPlan) {
  EXPECT_GE(CountWins(kStrongest, 10), 8);
}

TEST_F(Opponent, DISABLED_InTheFirstLeagueCanBeBeatenWithoutAPlan) {
  EXPECT_LE(CountWins(kWeakest, 10), 8);
}

}  // namespace
}  // namespace KT
