#include "engine/resources/Preferences.h"
#include "game/battle/ai/AIBattleTeamController.h"
#include "game/battle/ai/AISpellAim.h"
#include "game/battle/driver/BattleDecks.h"
#include "game/battle/driver/BoardGeometry.h"
#include "game/battle/net/BattleNetworkEvents.h"
#include "game/battle/sim/MapController.h"
#include "game/model/combat/CombatTables.h"
#include "tests/client/Fighter.h"
#include "tests/client/battle/RunningBattle.h"

namespace KT {
namespace {

using ::Game::Network::Events::DroppedCardReceivedEvent;
using ::Game::Network::Events::DroppedSpellCardReceivedEvent;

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
    GetBattle().GetMap()->DeployCard({.UnitModelID = id, .LaneID = lane, .Column = column, .UnitLevel = 1});
  }

  /// The computer holds the first card, and otherwise only the second one.
  static void GiveComputer(const std::string& first, const std::string& others) {
    std::vector<BattleCards::Card> deck(8, {BattleCards::FindModel(others)->Id, 1});
    deck.front().ID = BattleCards::FindModel(first)->Id;
    GetBattle().GetAITeam().GetTeamController().SetTrainingData(deck, {}, 3000, 10, 100);
    GetBattle().GetAITeam().RefreshHand();
  }
  static void PlaceForComputer(const std::string& type, int lane, int column) {
    GetBattle().GetMap()->DeployCard({.UnitModelID = BattleCards::FindModel(type)->Id,
                                      .LaneID = lane,
                                      .Column = column,
                                      .TeamIdx = 1,
                                      .UnitLevel = 1});
  }
  /// Where the computer throws the only spell that it has.
  ::Game::Network::Events::DroppedSpellCard AwaitSpell(const std::string& type) {
    GiveComputer(type, type);
    const auto& spells = Record<DroppedSpellCardReceivedEvent>();
    PlayUntil([&] { return !spells.empty(); }, 20);
    return spells.front().droppedCard;
  }
  /// How far from a crowd that has just come the second spell is aimed, when the first one kills another
  /// crowd.
  int MeasureSecondAim(const Model::Game::ZIZCombat::ZIZCombatAIModel& hand) {
    Meet(kStrongest);
    PlaceForPlayer("Cinderwisps", 1, 4);
    AwaitSpell("Thunderclap");
    GetBattle().GetEnemyDrops().InitAIModel(hand);
    const auto& spells = Record<DroppedSpellCardReceivedEvent>();
    PlaceForPlayer("Cinderwisps", 2, 0);
    PlayUntil([&] { return !spells.empty(); }, 20);
    const auto& crowd = GetBattle().GetMap()->GetLanes()[2]->GetDragons();
    return std::abs(int(Engine::At(crowd, 0)->GetPosition().x) - spells.front().droppedCard.PosX);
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

TEST_F(Opponent, HasTheCampsTowersAndMana) {
  GetPlayer().UseTournamentLevelCards = true;
  // Left over from a league battle.
  GetPlayer().CurrentAIMultiplier = 300;
  Meet(kStrongest);
  for (const BattleCards::Defense& tower : GetPlayer().Opponent.Defenses)
    EXPECT_EQ(tower.Level, BattleCards::GetTournamentLevel(*BattleCards::FindTower(tower.ID))) << tower.ID;
  EXPECT_EQ(GetBattle().GetAITeam().GetTeamController().GetModel()->GetManaGenerationMultiplier(), 100);
}

TEST_F(Opponent, ShowsItsHandToDevelopers) {
  Engine::Preferences::Get().SetInt("ShowIADeck", 1);
  Meet(kStrongest);
  const auto& drops = Record<DroppedCardReceivedEvent>();
  PlayUntil([&] { return drops.size() > 2; }, 60);
  for (const UnitCard& card : GetBattle().GetAITeam().BattleTeamController::GetCardsInHand())
    EXPECT_TRUE(GetHUD().GetHand(1)->GetDragonCardDeployedFromList(card->BaseModelRef->Id));
}

TEST_F(Opponent, MeetsAnAttackInItsLane) {
  Meet(kStrongest);
  PlaceForPlayer("Bramblehide", 2, 4);
  PlaceForPlayer("Quillers", 2, 3);
  const auto& drops = Record<DroppedCardReceivedEvent>();
  PlayUntil([&] { return !drops.empty(); });
  EXPECT_EQ(drops.front().droppedCard.LaneID, 2);
}

TEST_F(Opponent, PutsNobodyBehindAnAttackerWhoWalksOnMeanwhile) {
  static const Model::Game::ZIZCombat::ZIZCombatAIModel kSlowHand{.ActionDelayMin = 5000,
                                                                  .ActionDelayMax = 5000};
  Meet(kStrongest);
  GiveComputer("Marshguard", "Marshguard");
  const auto& drops = Record<DroppedCardReceivedEvent>();
  PlayUntil([&] { return !drops.empty(); }, 20);
  GetBattle().GetEnemyDrops().InitAIModel(kSlowHand);
  const int lane = (drops.front().droppedCard.LaneID + 2) % MapController::kNumLanes;
  for (const char* type : {"Bramblehide", "Quillers"}) PlaceForPlayer(type, lane, 6);
  const auto* attacker = Engine::At(GetBattle().GetMap()->GetLanes()[lane]->GetDragons(), 0);
  PlayUntil([&] { return drops.back().droppedCard.LaneID == lane; }, 20);
  EXPECT_GT(100 * (drops.back().droppedCard.Column + 1), int(attacker->GetPosition().x));
}

TEST_F(Opponent, SavesNothingForAnAttackThatIsFarAwayOnceItsBarIsFull) {
  Meet(kStrongest);
  GetBattle().GetMap()->ActivateDefense(1, 0);
  for (const char* type : {"Bramblehide", "Quillers"}) PlaceForPlayer(type, 2, 0);
  for (const auto* dragon : GetBattle().GetMap()->GetLanes()[2]->GetDragons())
    dragon->GetModel()->SetSpeed(0);
  GiveComputer("Marshguard", "Marshguard");
  const auto& drops = Record<DroppedCardReceivedEvent>();
  PlayUntil([&] { return !drops.empty(); }, 10);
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

TEST_F(Opponent, AimsOnlyAtThoseWhomTheSpellCanHit) {
  Fight(Kind::TrainingCamp);
  PlaceForPlayer("Skyfinches", 1, 4);
  Play(1.5);
  const auto aim = [](const char* type) {
    return AISpellAim::GetBestPositionForSpawnSpell(*GetBattle().GetMap(),
                                                    *BattleCards::AsSpell(BattleCards::FindModel(type)),
                                                    AISpellAim::StateSpells::Defending, "");
  };
  EXPECT_TRUE(aim("spell_02"));
  EXPECT_FALSE(aim("ThornHail")) << "thorns stay on the ground";
}

TEST_F(Opponent, AimsASpellOnlyOnceItsHandIsFreeToThrowIt) {
  static const Model::Game::ZIZCombat::ZIZCombatAIModel kSlowHand{.ActionDelayMin = 8000,
                                                                  .ActionDelayMax = 8000};
  EXPECT_LT(MeasureSecondAim(kSlowHand), 150);
}

TEST_F(Opponent, ThrowsNoSecondSpellAtThoseWhomTheFirstOneKills) {
  static const Model::Game::ZIZCombat::ZIZCombatAIModel kQuickHand;
  EXPECT_LT(MeasureSecondAim(kQuickHand), 150);
}

TEST_F(Opponent, ThrowsAnEggOntoAnEmptyBoard) {
  Meet(kStrongest);
  EXPECT_GT(AwaitSpell("SproutEgg").PosX, 0);
}

TEST_F(Opponent, DrumsForACrowdBeforeThePlayersCastle) {
  Meet(kStrongest);
  PlaceForComputer("Quillers", 2, 1);
  PlaceForComputer("Quillers", 2, 1);
  EXPECT_LT(AwaitSpell("WarDrums").PosX, 300);
}

TEST_F(Opponent, BarsAnOpenLaneWithARock) {
  Meet(kStrongest);
  PlaceForPlayer("Bramblehide", 2, 4);
  PlaceForPlayer("Quillers", 2, 3);
  EXPECT_GT(AwaitSpell("FallingMenhir").PosX, 800);
}

TEST_F(Opponent, SingsItsWoundedHome) {
  Meet(kStrongest);
  PlaceForComputer("Stonejaw", 1, 6);
  PlaceForComputer("Bramblehide", 1, 6);
  for (const auto* dragon : GetBattle().GetMap()->GetLanes()[1]->GetDragons())
    dragon->GetModel()->SetCurrentHealth(dragon->GetModel()->GetMaxHealth() / 5);
  EXPECT_EQ(AwaitSpell("HomewardSong").PosY / 100, 1);
}

TEST_F(Opponent, PlaysEverySpellInTheEndWhereThatDoesMost) {
  struct Case {
    const char* Spell;
    const char* Others;
  };
  Meet(kStrongest);
  PlaceForPlayer("Marshguard", 2, 4);
  const auto& spells = Record<DroppedSpellCardReceivedEvent>();
  // One dragon is worth none of them, and nobody is there to be healed.
  for (const auto& [first, others] : {Case{"StoneNeedles", "HomewardSong"}, Case{"EchoPool", "WarDrums"}}) {
    GiveComputer(first, others);
    const std::size_t before = spells.size();
    PlayUntil([&] { return spells.size() > before; }, 20);
  }
  EXPECT_EQ(spells.front().droppedCard.UnitModelID, BattleCards::FindModel("StoneNeedles")->Id);
  EXPECT_EQ(spells.back().droppedCard.UnitModelID, BattleCards::FindModel("WarDrums")->Id);
}

TEST_F(Opponent, StunsACrowd) {
  Meet(kStrongest);
  PlaceForPlayer("Cinderwisps", 2, 4);
  EXPECT_EQ(AwaitSpell("Thunderclap").PosY / 100, 2);
}

TEST_F(Opponent, PlaysItsLastDragonAgainWithAMirror) {
  Meet(kStrongest);
  GiveComputer("EchoPool", "Marshguard");
  const auto& drops = Record<DroppedCardReceivedEvent>();
  const int mirror = BattleCards::FindModel("EchoPool")->Id;
  PlayUntil([&] { return !drops.empty() && drops.back().droppedCard.MirrorModelID == mirror; }, 60);
  EXPECT_EQ(drops.back().droppedCard.UnitModelID, BattleCards::FindModel("Marshguard")->Id);
}

TEST_F(Opponent, AtItsBestBeatsAPlayerWithoutAPlan) {
  EXPECT_GE(CountWins(kStrongest, 5), 4);
}

TEST_F(Opponent, InTheFirstLeagueCanBeBeatenWithoutAPlan) {
  EXPECT_LE(CountWins(kWeakest, 8), 7);
}

}  // namespace
}  // namespace KT
