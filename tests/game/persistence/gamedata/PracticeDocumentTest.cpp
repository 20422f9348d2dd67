#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <map>
#include <numeric>
#include <regex>
#include <set>

#include "engine/core/Console.h"
#include "engine/core/Files.h"
#include "game/battle/sim/BattleUtils.h"
#include "game/battle/sim/MapController.h"
#include "game/battle/units/CardTables.h"
#include "game/model/GameData.h"
#include "game/model/alliances/AllianceGameData.h"
#include "game/model/buildings/BuildingModel.h"
#include "game/model/cards/UnitUtils.h"
#include "game/model/chests/ChestModelList.h"
#include "game/model/combat/ZIZCombatModel.h"
#include "game/model/dragons/DragonModel.h"
#include "game/model/leagues/LeagueModelList.h"
#include "game/model/levels/XPModel.h"
#include "game/model/missions/MissionsModel.h"
#include "game/model/season/SeasonModel.h"
#include "game/model/shop/ShopJsonsData.h"
#include "game/model/spells/SpellModel.h"
#include "game/model/towers/BattleTowerModel.h"
#include "game/utils/EnumParser.h"

namespace KT::Model::Persistence {
namespace {

namespace Battle = ::Game::DeterministicBattle;
using Battle::Controller::MapController;

/// The configuration that people play. Whatever the readers have to say about it is a fault.
class PracticeDocument : public testing::Test {
 protected:
  static void SetUpTestSuite() {
    auto watch = Engine::Make<Engine::Watched>();
    Engine::Callback<void(const Engine::LogLine&)> listen{
        watch.get(), [](const Engine::LogLine& line) { ADD_FAILURE() << line.Text; }};
    Engine::Console::OnLine().Add(listen);
    s_data = std::make_unique<Game::GameData>();
    s_data->Load(Read("gamedata.json"), "1.0.0");
    Engine::Console::OnLine().Remove(listen);
  }
  static void TearDownTestSuite() { s_data.reset(); }

  static std::string Read(const std::string& name) {
    return Engine::ReadFile(Engine::Folders::Get().Assets / "practice" / name).value();
  }
  static const Game::GameData& Data() { return *s_data; }

  static std::unique_ptr<MapController> MakeBattle() {
    Battle::BattleContext context{&Data()};
    auto map = std::make_unique<MapController>(context, 120000, 0, MapController::KAll, nullptr);
    map->SeedRandom("practice");
    for (int team : {0, 1}) Battle::DeterministicBattleUtils::SetPlayerHealth(*map, team, 1);
    return map;
  }

  /// What two small armies go through in a minute near the left castle, whose side plays something into it.
  template <class Play>
  static std::vector<Fix64> Fight(Play play) {
    const auto map = MakeBattle();
    const int fighter = Engine::Require(Data().GetDragons().FindByCreatureType("Bramblehide"))->Id;
    for (int lane = 0; lane < MapController::kNumLanes; lane++) {
      for (int team : {0, 1})
        map->DeployCard({.UnitModelID = fighter,
                         .LaneID = lane,
                         .Column = team == 0 ? 0 : 3 + lane,
                         .TeamIdx = team,
                         .UnitLevel = 1 + team});
    }
    std::vector<Fix64> course;
    for (int time = 0; time < 60000; time += 33) {
      if (time == 33 * 150) {
        // Nothing is left to pay with, so that the price makes no difference.
        map->GetTeams()[0]->SpendMana(100);
        play(*map);
      }
      map->Update(33);
      for (const auto* team : map->GetTeams()) {
        course.push_back(team->GetModel()->GetCurrentHealth());
        course.push_back(team->GetModel()->GetMana());
      }
      for (auto* lane : map->GetLanes()) {
        for (const auto* dragon : lane->GetDragons()) {
          course.push_back(dragon->GetModel()->GetCurrentHealth());
          course.push_back(dragon->GetPosition().x);
        }
      }
    }
    return course;
  }

  /// A card without an ability has its own type in place of one. All numbers of a card stand under that name.
  template <class Cards>
  static void ExpectBehaviors(const Cards& cards, const std::vector<std::string_view>& behaviors) {
    std::set<std::string_view> unused(behaviors.begin(), behaviors.end());
    std::map<std::string_view, std::string_view> owners;
    for (const auto& card : cards) {
      unused.erase(card.BehaviorSet);
      if (card.BehaviorSet != card.Type && !std::ranges::count(behaviors, card.BehaviorSet))
        ADD_FAILURE() << card.Type << " has the unknown ability " << card.BehaviorSet;
      const auto [owner, isFirst] = owners.emplace(card.BehaviorSet, card.Type);
      EXPECT_TRUE(isFirst) << card.Type << " has the numbers of " << owner->second
                           << ", since both have the ability " << card.BehaviorSet;
    }
    EXPECT_THAT(unused, testing::IsEmpty());
  }

 private:
  static inline std::unique_ptr<Game::GameData> s_data;
};

TEST_F(PracticeDocument, HasACardForEveryAbilityAndKnowsThemAll) {
  ExpectBehaviors(Data().GetDragons(), Battle::Controller::GetDragonAbilities());
  std::vector<std::string_view> effects = Battle::Controller::GetSpellEffects();
  // One only hits, and the other plays the card before it again.
  effects.insert(effects.end(), {"Fireball", "Mirror"});
  ExpectBehaviors(Data().GetSpells(), effects);
  ExpectBehaviors(Data().GetBattleTowers(), Battle::Controller::GetTowerKinds());
}

TEST_F(PracticeDocument, HasEveryDragonThatIsNamed) {
  const auto expect = [](const std::string& type, const std::string& by) {
    EXPECT_TRUE(type.empty() || Data().GetDragons().FindByCreatureType(type)) << type << " of " << by;
  };
  for (const auto& row : Data().GetZIZCombat().ZIZBehaviorSet) {
    expect(row.DragonSpawned, row.BehaviorSet);
    for (const std::string& type : row.PartyBehavior) expect(type, row.BehaviorSet);
    for (const std::string& type : row.FxLoadDragons) expect(type, row.BehaviorSet);
    if (row.PartyGroup.empty()) continue;
    EXPECT_EQ(std::accumulate(row.PartyGroup.begin(), row.PartyGroup.end(), 0), row.Group * row.VerticalGroup)
        << row.BehaviorSet;
  }
  for (const auto& row : Data().GetSpells().SpellBehaviorSet) expect(row.DragonSpawned, row.BehaviorSet);
  for (const auto& row : Data().GetBattleTowers().ZIZBehaviorSet) expect(row.DragonSpawned, row.BehaviorSet);
}

TEST_F(PracticeDocument, HasTheEffectsThatViewsTakeByPosition) {
  const auto& dragons = Data().GetZIZCombat().ZIZBehaviorSet;
  EXPECT_EQ(dragons.FindByBehaviorSet("Helishark")->FXSpecials.size(), 3u);
  EXPECT_EQ(dragons.FindByBehaviorSet("Shroomy")->FXSpecials.size(), 2u);
  EXPECT_EQ(dragons.FindByBehaviorSet("Shroomy")->FXSpecialImpacts.size(), 2u);
  EXPECT_EQ(dragons.FindByBehaviorSet("SpecialDeathAnimation")->FXSpecialImpacts.size(), 1u);
  EXPECT_GT(dragons.FindByBehaviorSet("Colossus")->SpecialMeshes.size(), 0u);
  EXPECT_EQ(static_cast<int>(dragons.FindByBehaviorSet("HitBlock")->FXSpecials.size()),
            dragons.FindByBehaviorSet("HitBlock")->Amount);
  for (const auto& spell : Data().GetSpells().SpellBehaviorSet)
    EXPECT_EQ(spell.FXAttack.size(), spell.BehaviorSet == "Tornado" ? 2u : 1u) << spell.BehaviorSet;
}

TEST_F(PracticeDocument, HasCardsThatCanBePlayedAtEachLevel) {
  for (const auto& dragon : Data().GetDragons()) {
    EXPECT_TRUE(dragon.ManaCost >= 1 && dragon.ManaCost <= 8) << dragon.Type;
    // The clocks of an attack, and what the computer opponent divides by.
    EXPECT_GE(dragon.GetBehaviorSetModel().AttackSpeed, std::max(dragon.FirstAttackSpeed, 1000))
        << dragon.Type;
    EXPECT_GT(dragon.GetBehaviorSetModel().HP, 0) << dragon.Type;
  }
  for (const auto& spell : Data().GetSpells()) {
    for (int level = 1; level <= spell.GetMaxLevel(); level++)
      EXPECT_TRUE(Data().GetSpells().SpellLevels.FindByBehaviorLevel(spell.BehaviorSet, level)) << spell.Type;
  }
  for (const auto& tower : Data().GetBattleTowers()) {
    for (int level = 1; level <= tower.GetMaxLevel(); level++)
      EXPECT_TRUE(Data().GetBattleTowers().BattleTowerSpecialDefenses.FindByBehaviorLevel(tower.Type, level))
          << tower.Type;
  }
  for (const auto& [name, cards] : Data().GetZIZCombat().ForcedDecks) {
    EXPECT_EQ(cards.size(), 8u) << name;
    for (const std::string& card : cards)
      EXPECT_TRUE(Data().FindUnitByNameId(card)) << card << " of " << name;
  }
}

TEST_F(PracticeDocument, LetsTheComputerPlayEachCardButNoneAllTheTime) {
  const auto& combat = Data().GetZIZCombat();
  for (const auto& island : Data().GetLeagues().GetLeaguesDataList()) {
    int decks = 0;
    std::map<std::string, int> decksWith;
    for (const auto& deck : combat.ZIZDecks) {
      if (deck.SceneName != island.BattleSceneBundle) continue;
      decks++;
      for (const std::string& card : *combat.ForcedDecks.Find(deck.DeckName)) decksWith[card]++;
    }
    EXPECT_GE(decks, 5) << island.LeagueID;
    const auto check = [&](const auto& cards) {
      for (const auto& card : cards) {
        if (card.ShowUnit && card.LeagueIndex == island.LeagueIndex) {
          EXPECT_TRUE(decksWith.contains(card.Type)) << island.LeagueID << " has no deck with " << card.Type;
        }
      }
    };
    check(Data().GetDragons());
    check(Data().GetSpells());
    // The first island has few cards.
    if (island.LeagueIndex == 1) continue;
    for (const auto& [card, count] : decksWith)
      EXPECT_LE(3 * count, decks) << card << " is in too many decks of " << island.LeagueID;
  }
}

TEST_F(PracticeDocument, HasStatsToShowForEachCard) {
  const auto& combat = Data().GetZIZCombat();
  std::set<std::string> captions;
  for (const auto& icon : combat.ZIZDetailStatsIcons) captions.insert(icon.BehaviourKey);
  for (const auto& view : combat.ZIZDetailView) {
    const auto& card = *Engine::Require(Data().FindUnitByNameId(view.UnitType));
    for (const std::string& name : view.StatsShown) {
      const auto stat = Utils::EnumUtils::ToEnum<Game::User::UnitUtils::EUnitStatType>(name);
      EXPECT_TRUE(captions.contains(name)) << name;
      // The rows of a party take their values from its members.
      if (name.starts_with("Party")) continue;
      const std::string text = Game::User::UnitUtils::GetStatStr(stat, card, 1);
      EXPECT_FALSE(text.empty() || text == "0" || text == "-1") << view.UnitType << ' ' << name;
      // An ability's own factor of growth must not reach a number that is shown.
      const std::string last = Game::User::UnitUtils::GetStatStr(stat, card, card.GetMaxLevel());
      EXPECT_FALSE(std::regex_search(last, std::regex("[0-9][0-9,]{5}"))) << view.UnitType << ' ' << last;
    }
  }
  for (const auto& party : combat.ZIZBehaviorSet) {
    // A member's page is opened from the party's, which has its own number of them.
    for (const std::string& type : party.PartyBehavior)
      EXPECT_EQ(std::ranges::count(combat.ZIZDetailView.FindByType(type)->StatsShown, "Group"), 0) << type;
  }
}

TEST_F(PracticeDocument, HasCardsThatActInBattle) {
  for (const auto& dragon : Data().GetDragons()) {
    const auto map = MakeBattle();
    map->DeployCard({.UnitModelID = dragon.Id, .LaneID = 1, .Column = 0, .UnitLevel = 1});
    for (int time = 0; time < 60000; time += 33) map->Update(33);
    const auto& castle = *map->GetTeams()[1]->GetModel();
    // One waits for enemies, and one only heals.
    const bool isPeaceful = dragon.BehaviorSet == "Ninja" || dragon.BehaviorSet == "Healer";
    EXPECT_EQ(castle.GetCurrentHealth() == castle.GetMaxHealth(), isPeaceful) << dragon.Type;
  }
  const std::vector<Fix64> undisturbed = Fight([](MapController&) {});
  for (const auto& spell : Data().GetSpells()) {
    // This one plays the card before it again.
    if (spell.BehaviorSet == "Mirror") continue;
    const auto course = Fight([&](MapController& battle) {
      battle.DeploySpellCard({.UnitModelID = spell.Id, .PosX = 250, .PosY = 150, .UnitLevel = 1});
    });
    EXPECT_TRUE(course != undisturbed) << spell.Type;
  }
  for (const auto& tower : Data().GetBattleTowers()) {
    const auto course = Fight([&](MapController& battle) {
      battle.SetDefenses({{tower.Type, 1}}, 0);
      battle.ActivateDefense(0, 0);
    });
    EXPECT_TRUE(course != undisturbed) << tower.Type;
  }
}

TEST_F(PracticeDocument, HasATextForEachKey) {
  const std::string document = Read("gamedata.json");
  const std::string texts = Read("../texts/en.json");
  const std::regex key(R"("[A-Z0-9_]+_KEY")");
  int count = 0;
  for (std::sregex_iterator found(document.begin(), document.end(), key), end; found != end; ++found, ++count)
    EXPECT_NE(texts.find(found->str() + ": \""), std::string::npos) << found->str();
  EXPECT_GT(count, 0);
}

TEST_F(PracticeDocument, HasAPlaceForEachCard) {
  std::set<int> homes;
  const auto expect = [&homes](const auto& card) {
    if (!card.ShowUnit) return;
    EXPECT_TRUE(homes.insert(card.BuildingId).second) << card.Type;
    EXPECT_TRUE(Data().GetBuildings().FindById(card.BuildingModelId)) << card.Type;
  };
  for (const auto& card : Data().GetDragons()) expect(card);
  for (const auto& card : Data().GetSpells()) expect(card);
  for (const auto& card : Data().GetBattleTowers()) expect(card);
  EXPECT_GE(homes.size(), 40u);
}

TEST_F(PracticeDocument, HasWhatEachLeagueNeeds) {
  const auto& leagues = Data().GetLeagues();
  std::vector<const Game::Leagues::LeagueModel*> all{leagues.GetTrainingLeagueModel()};
  for (const auto& league : leagues.GetLeaguesDataList()) {
    all.push_back(&league);
    // The map takes the cloud by the league's place.
    EXPECT_EQ(leagues.LeagueCloudsDataList.at(static_cast<std::size_t>(league.LeagueIndex - 1)).LeagueId,
              league.Id);
    EXPECT_TRUE(leagues.GetMatchMakingCoundown(league.Id)) << league.LeagueID;
    EXPECT_EQ(leagues.GetLeagueForTrophies(league.PromotionTrophies, false), &league);
    EXPECT_TRUE(Data().GetShopData().GetPoolCardByRarity(league.LeagueID, Shop::Rarity::Common))
        << league.LeagueID;
  }
  for (const auto* league : all) {
    ASSERT_TRUE(league);
    EXPECT_TRUE(Data().GetAllianceGameData().FindByLeagueId(league->LeagueID)) << league->LeagueID;
    // Scenes are arenas by their names.
    EXPECT_NE(league->BattleSceneBundle.find("Arena"), std::string::npos) << league->LeagueID;
    for (const auto& chest : Data().GetChests()) {
      if (chest.TypeProgression != Chests::TypeProgression::LEAGUE) continue;
      EXPECT_TRUE(chest.ProgressionInfo.Find(league->LeagueID)) << chest.NameId << " in " << league->LeagueID;
    }
  }
  for (int trophies = 0; trophies < 10000; trophies += 50)
    EXPECT_TRUE(Data().GetZIZCombat().PVZAI.FindByNumTrophies(trophies)) << trophies;
}

TEST_F(PracticeDocument, HasEveryChestThatIsNamed) {
  const auto expect = [](const std::string& chest) {
    EXPECT_TRUE(Data().GetChests().FindByNameId(chest)) << chest;
  };
  for (const auto& step : Data().GetLeagues().GetLeaguesRankingDataList()) {
    if (step.RewardName.empty()) continue;
    expect(step.RewardName);
    EXPECT_TRUE(step.IsChestReward()) << "nobody would get the " << step.RewardName;
  }
  for (const auto& milestone : Data().GetSeasons().Milestones) {
    EXPECT_EQ(milestone.Rewards.size(), static_cast<std::size_t>(milestone.NumRewards)) << milestone.Trophies;
  }
  for (const auto& item : Data().GetShopData().ShopItemsData) {
    if (item.ItemType == Shop::EShopItemType::Chest) expect(item.EntityId);
  }
  for (const char* global : {"BeginnerCardReward"}) expect(Data().GetTutorialGlobals().GetString(global, ""));
  // The client asks for these by name.
  for (const char* chest : {"alliance_chest", "chest_mystery", "defenses_treasure_chest"}) expect(chest);
  for (const auto& [tier, score] : Data().GetAllianceGameData().LevelAlliances) {
    const auto& chest = Data().GetChests().GetByNameId("defenses_treasure_chest");
    EXPECT_GT(chest.CommonCardsAmount(std::to_string(tier)), 0) << tier;
  }
}

TEST_F(PracticeDocument, HasTheLessonsOfTheTutorial) {
  const auto& battles = Data().GetLeagues().GetTrainingLeagueModel()->Battles;
  ASSERT_EQ(battles.size(), 3u);
  for (const auto& battle : battles) {
    // The last lesson fills the empty place.
    EXPECT_EQ(battle.PlayerOrderedDeck.size(), 7u) << battle.Id;
    EXPECT_EQ(battle.OpponentDeck.size(), 8u) << battle.Id;
    EXPECT_TRUE(Data().GetChests().FindByNameId(battle.ChestType)) << battle.Id;
    for (const auto* deck : {&battle.PlayerOrderedDeck, &battle.OpponentDeck}) {
      for (const std::string& card : *deck) EXPECT_TRUE(Data().FindUnitByNameId(card)) << card;
    }
    for (const auto& drop : battle.AIDrops)
      EXPECT_TRUE(Data().GetDragons().FindByCreatureType(drop.Type)) << drop.Type;
  }
  // The third one waits until the spell 2002 has been thrown, which is the only card that it lets through.
  const auto places = Data().GetTutorialGlobals().GetIntList("deploy_cards_deck_order_2");
  ASSERT_FALSE(places.empty());
  EXPECT_EQ(battles[2].PlayerOrderedDeck.at(static_cast<std::size_t>(places[0])), "spell_02");
  EXPECT_EQ(Data().GetSpells().FindBySpellType("spell_02")->Id, 2002);
  EXPECT_EQ(battles[0].ForceRewards.at(1).EntityId, "fire_01");
  for (const char* home : {"habitat_dragon_upgrade_uid_1", "habitat_dragon_upgrade_uid_2"})
    EXPECT_TRUE(Data().GetDragons().FindByBuildingId(Data().GetTutorialGlobals().GetInt(home, 0))) << home;
  for (int type = 0; type < 4; type++)
    EXPECT_TRUE(Data().GetMissions().FindStarterMissionByActionType(
        static_cast<Game::Missions::StarterMissionActionTypes>(type)));
}

}  // namespace
}  // namespace KT::Model::Persistence
