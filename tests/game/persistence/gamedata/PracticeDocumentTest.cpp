#include <gtest/gtest.h>

#include <numeric>
#include <set>

#include "engine/core/Console.h"
#include "engine/resources/Files.h"
#include "game/model/GameData.h"
#include "game/model/combat/ZIZCombatModel.h"
#include "game/model/dragons/DragonModel.h"
#include "game/model/spells/SpellModel.h"
#include "game/model/towers/BattleTowerModel.h"

namespace KT::Model::Persistence {
namespace {

/// The configuration that people play. Whatever the readers have to say about it is a fault.
class PracticeDocument : public testing::Test {
 protected:
  static void SetUpTestSuite() {
    auto watch = Engine::Make<Engine::Watched>();
    Engine::Callback<void(const Engine::LogLine&)> listen{
        watch.get(), [](const Engine::LogLine& line) { ADD_FAILURE() << line.Text; }};
    Engine::Console::OnLine().Add(listen);
    const auto text = Engine::ReadFile(Engine::Folders::Get().Assets / "practice/gamedata.json");
    ASSERT_TRUE(text);
    s_data = std::make_unique<Game::GameData>();
    s_data->Load(*text, "1.0.0");
    Engine::Console::OnLine().Remove(listen);
  }
  static void TearDownTestSuite() { s_data.reset(); }

  static const Game::GameData& Data() { return *s_data; }

  template <class Cards>
  static void ExpectBehaviors(const Cards& cards, std::initializer_list<std::string_view> behaviors) {
    std::set<std::string_view> used;
    for (const auto& card : cards) used.insert(card.BehaviorSet);
    for (const std::string_view behavior : behaviors) EXPECT_TRUE(used.contains(behavior)) << behavior;
  }

 private:
  static inline std::unique_ptr<Game::GameData> s_data;
};

TEST_F(PracticeDocument, IsWhatItsTablesGive) {
  const auto tool = Engine::Folders::Get().Assets.parent_path() / "tools/gamedata";
  EXPECT_EQ(std::system(("python3 '" + tool.string() + "' --check").c_str()), 0);
}

TEST_F(PracticeDocument, HasACardForEveryAbility) {
  ExpectBehaviors(Data().GetDragons(), {"Frosty",        "LaBomba",        "Missile",
                                        "Waterlings",    "WaterlingSwarm", "Iceling",
                                        "FireSpirit",    "Helishark",      "Shroomy",
                                        "Pyro",          "Dracannon",      "Bubble",
                                        "Slug",          "Knights",        "Spike",
                                        "T-34",          "Bomber",         "Snowball",
                                        "Bulldozer",     "Ocean",          "UFO",
                                        "Beehive",       "Boxer",          "IceTea",
                                        "Colossus",      "Liana",          "Valkyrie",
                                        "Hydra",         "FirstHitMP",     "Freeze",
                                        "LaneFree",      "HitBlock",       "ElectricChain",
                                        "Electrode",     "Enrage",         "Healer",
                                        "MeltOverTime",  "GroundBurn",     "Ninja",
                                        "Reaper",        "OldSpike",       "Stalker",
                                        "Vampire",       "Turtle",         "Retarget",
                                        "NotLockCastle", "Tesla",          "Coral",
                                        "Wave",          "Fugu",           "SpecialDeathAnimation"});
  ExpectBehaviors(Data().GetSpells(),
                  {"Fireball", "Arrows", "EarthSpikesArrows", "EarthSpikes", "Venom", "Rage", "Zap",
                   "FreeSpawn", "Stone", "Tornado", "Rejuvenation", "Mirror"});
  ExpectBehaviors(
      Data().GetBattleTowers(),
      {"Archer", "Cannon", "Catapult", "Mojito", "Cauldron", "Inferno", "Shield", "Worker", "Mana", "Healer",
       "Tesla", "MachineGun", "TripleArcher", "RangedSpawner", "MeleeSpawner", "Bowler", "Sniper"});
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

}  // namespace
}  // namespace KT::Model::Persistence
