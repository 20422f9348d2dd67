#include "tests/battles/GoldenBattle.h"

#include <gtest/gtest.h>

#include <atomic>
#include <set>
#include <thread>

#include "engine/core/Files.h"
#include "game/battle/units/CardTables.h"

namespace Game::DeterministicBattle::Scripted {
namespace {

class GoldenBattles : public testing::Test {
 protected:
  static void SetUpTestSuite() {
    s_document = Engine::ReadFile(GoldenBattle::GetConfigurationPath()).value();
    s_battles = GoldenBattle::ReadAll();
  }

  static std::unique_ptr<GameData> Load() {
    auto data = std::make_unique<GameData>();
    data->Load(s_document, "");
    return data;
  }

  /// Plays the battles that use one of the cards until one goes another way than it did.
  template <class Card>
  static bool DoesAnyDiffer(const GameData& data, const Card& card) {
    return std::any_of(s_battles.begin(), s_battles.end(), [&](const GoldenBattle& battle) {
      return std::any_of(battle.Sides.begin(), battle.Sides.end(),
                         [&](const Side& side) {
                           return std::count(side.Cards.begin(), side.Cards.end(), card.Type) +
                                      std::count(side.Towers.begin(), side.Towers.end(), card.Type) >
                                  0;
                         }) &&
             !battle.Compare(battle.Play(data)).empty();
    });
  }

  /// Takes an ability away from the cards that have it: the battles have to notice.
  template <class Cards>
  static void ExpectAct(const std::vector<std::string_view>& abilities, Cards& (GameData::*getCards)()) {
    for (const std::string_view ability : abilities) {
      const auto data = Load();
      bool acts = false;
      for (auto& card : (data.get()->*getCards)()) {
        if (card.BehaviorSet != ability) continue;
        card.BehaviorSet.clear();
        acts = acts || DoesAnyDiffer(*data, card);
      }
      // Enemies in other lanes are no valid targets, which leaves that one nothing but stones.
      EXPECT_EQ(acts, ability != "LaneFree") << "No golden battle shows what " << ability << " does";
    }
  }

  static inline std::string s_document;
  static inline std::vector<GoldenBattle> s_battles;
};

// When the rules were meant to change, `tools/battles record` writes the records anew.
TEST_F(GoldenBattles, GoAsRecorded) {
  const auto data = Load();
  EXPECT_GE(s_battles.size(), 12u);
  for (const GoldenBattle& battle : s_battles) {
    const std::string played = battle.Play(*data);
    const std::string difference = battle.Compare(played);
    EXPECT_EQ(difference, "") << battle.Describe(*data, static_cast<int>(played.size()));
  }
}

// Without them, `tools/battles freeze` couldn't take the cards as they are now.
TEST_F(GoldenBattles, HaveCardsThatAreStillThere) {
  GameData living;
  living.Load(Engine::ReadFile(Engine::Folders::Get().Assets / "practice/gamedata.json").value(), "");
  for (const GoldenBattle& battle : s_battles) {
    for (const Side& side : battle.Sides) {
      for (const auto* cards : {&side.Cards, &side.Towers}) {
        for (const std::string& card : *cards)
          EXPECT_TRUE(living.FindUnitByNameId(card)) << card << " in " << battle.Name;
      }
    }
  }
}

TEST_F(GoldenBattles, GoTheSameSideBySide) {
  const auto data = Load();
  std::atomic<int> differences = 0;
  {
    std::vector<std::jthread> threads;
    for (std::size_t i = 0; i < 8; ++i) {
      threads.emplace_back([&, i] {
        // Neighbours play the same battle at the same time.
        const GoldenBattle& battle = s_battles[i / 2 % s_battles.size()];
        differences += !battle.Compare(battle.Play(*data)).empty();
      });
    }
  }
  EXPECT_EQ(differences, 0);
}

TEST_F(GoldenBattles, ShowWhatEveryDragonDoes) {
  ExpectAct<KT::Model::Game::Dragons::DragonModelDictionary>(Controller::GetDragonAbilities(),
                                                             &GameData::GetDragons);
}

TEST_F(GoldenBattles, ShowWhatEveryTowerDoes) {
  ExpectAct<KT::Model::Game::BattleTowers::BattleTowerModelDictionary>(Controller::GetTowerKinds(),
                                                                       &GameData::GetBattleTowers);
}

TEST_F(GoldenBattles, ShowEverySpell) {
  const auto data = Load();
  std::set<std::string> thrown;
  for (const GoldenBattle& battle : s_battles) {
    for (const Side& side : battle.Sides) {
      for (const std::string& card : side.Cards) {
        if (const auto* spell = data->GetSpells().FindBySpellType(card)) thrown.insert(spell->BehaviorSet);
      }
    }
  }
  std::vector<std::string_view> effects = Controller::GetSpellEffects();
  effects.insert(effects.end(), {"Fireball", "Mirror"});
  for (const std::string_view effect : effects) EXPECT_TRUE(thrown.contains(std::string(effect))) << effect;
}

}  // namespace
}  // namespace Game::DeterministicBattle::Scripted
