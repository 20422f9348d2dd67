#include <gtest/gtest.h>
#include <rapidjson/document.h>
#include <rapidjson/stringbuffer.h>
#include <rapidjson/writer.h>

#include "engine/core/Console.h"
#include "engine/core/Files.h"
#include "game/model/GameData.h"
#include "game/model/dragons/DragonModel.h"
#include "tests/game/persistence/gamedata/CombatDocument.h"
#include "tests/game/persistence/gamedata/SheetsDocument.h"

namespace KT::Model::Persistence {
namespace {

using rapidjson::Document;
using rapidjson::Value;

/// The documents that are damaged: two small ones, and the one that people play.
std::vector<std::string> GetDocuments() {
  std::vector<std::string> documents{kCombatDocument, kSheetsDocument};
  if (auto practice = Engine::ReadFile(Engine::Folders::Get().Assets / "practice/gamedata.json")) {
    documents.push_back(std::move(*practice));
  }
  return documents;
}

/// Loads the document and uses what came out of it. True when there was no error.
bool TryLoad(const std::string& json) {
  try {
    Game::GameData data;
    data.Load(json, "1.0");
    for (const Game::Dragons::DragonModel& dragon : data.GetDragons()) {
      dragon.GetBaseStat(Game::Dragons::DragonStatPoints::EUnitStatType::Attack, 5);
      dragon.GetPositionOffsetList();
      dragon.GetNumberOfDragonsToInstantiate();
    }
    return true;
  } catch (const std::exception& error) {
    EXPECT_STRNE(error.what(), "");
    return false;
  }
}

/// Keeps one row of each table, so that thousands of variants can be read.
void Shorten(Value& value) {
  if (value.IsArray()) {
    while (value.Size() > 1 && value[0].IsObject()) value.PopBack();
    for (Value& element : value.GetArray()) Shorten(element);
  } else if (value.IsObject()) {
    for (auto& member : value.GetObject()) Shorten(member.value);
  }
}

Value Parse(const char* json, Document::AllocatorType& allocator) {
  Document document(&allocator);
  document.Parse(json);
  return std::move(static_cast<Value&>(document));
}

std::string Write(const Document& document) {
  rapidjson::StringBuffer text;
  rapidjson::Writer writer(text);
  document.Accept(writer);
  return text.GetString();
}

class HostileDocument : public testing::Test {
 protected:
  // Thousands of lines would bury everything else.
  void SetUp() override { Engine::Console::SetIsPrinting(false); }
  void TearDown() override { Engine::Console::SetIsPrinting(true); }

  /// Replaces the value, and all that it holds, by a value of each kind.
  void TryEachKind(Document& document, Value& value) {
    static const char* const kKinds[] = {"null",
                                         "true",
                                         "-7",
                                         "250.5",
                                         "3000000000",
                                         "\"x\"",
                                         "\"1,2\"",
                                         "[]",
                                         "{}",
                                         "[1,[{\"Id\":5}],\"b\"]",
                                         R"({"Id":5,"a":{"b":[{}]}})"};
    Value original;
    original.Swap(value);
    for (const char* kind : kKinds) {
      value = Parse(kind, document.GetAllocator());
      TryLoad(Write(document));
    }
    value.Swap(original);
    if (value.IsObject()) {
      for (auto& member : value.GetObject()) TryEachKind(document, member.value);
    } else if (value.IsArray()) {
      for (Value& element : value.GetArray()) TryEachKind(document, element);
    }
  }
};

TEST_F(HostileDocument, CutOffAnywhereIsAnError) {
  for (const std::string& document : GetDocuments()) {
    EXPECT_TRUE(TryLoad(document));
    const std::size_t step = document.size() > 100'000 ? 1000 : 7;
    for (std::size_t length = 0; length < document.size(); length += step) {
      EXPECT_FALSE(TryLoad(document.substr(0, length))) << "cut off at " << length;
    }
  }
}

TEST_F(HostileDocument, ValuesOfEveryKindInEveryPlaceDoNoHarm) {
  for (const std::string& text : GetDocuments()) {
    Document document;
    ASSERT_FALSE(document.Parse(text.c_str()).HasParseError());
    Shorten(document);
    for (auto& sheet : document.GetObject()) TryEachKind(document, sheet.value);
  }
}

TEST_F(HostileDocument, SaysWhatIsWrong) {
  const std::pair<const char*, const char*> cases[] = {
      {"[]", "The first JSON token in the gameData JSON string is not a JsonToken.ObjectStart"},
      {R"({"combat": 5})", "[ZIZCombat] couldn't be parsed"},
      {R"({"combat": {"CombatGlobals": []}})", "FireballPosition"},
      {R"({"combat": {"DragonsCombat": [{"Id": 7}, {"Id": 7}]}})", "7"},
      {R"({"combat": {"DragonBehaviourMatrix": [{"DPS": "1,x"}]}})", "combat: DragonBehaviourMatrix: 'x'"},
      {R"({"combat": {"DragonsCombat": [{"Id": 7, "DragonID": "a"}]}})", "no training league"},
      {R"({"combat": {})", "too early"},
      {R"({"combat": {"progression_stats": [{"Rarity": "Rare"}, {"Rarity": "Rare"}]}})",
       "combat: progression_stats: "},
      {R"({"chests_v2": {"gold": [{"league_id": "a"}, {"league_id": "a"}]}})", "chests_v2: gold: "},
      {R"({"tutorials": {"forced_deck": [{"deck_name": "a", "aideck": "x"}, {"deck_name": "a", "aideck": "y"}]}})",
       "tutorials: forced_deck: "},
      {R"({"dragons_v2": {"dragons": [{"AssetName": "x"}]}})", "dragons_v2: dragons: "},
  };
  for (const auto& [document, reason] : cases) {
    try {
      Game::GameData().Load(document, "");
      ADD_FAILURE() << document;
    } catch (const std::exception& error) {
      EXPECT_NE(std::string(error.what()).find(reason), std::string::npos) << error.what();
    }
  }
}

TEST_F(HostileDocument, RowsThatTheBattleCannotUseAreReported) {
  struct Listener : Engine::Watched {
    void Hear(const Engine::LogLine& line) { Lines += line.Text + "\n"; }
    std::string Lines;
  } listener;
  Engine::Console::OnLine().Add({&listener, &Listener::Hear});
  Game::GameData data;
  data.Load(R"({"leagues": {}, "combat": {
      "DragonsCombat": [{"Id": 1, "DragonID": "Lost", "Behavior": "Nowhere"}],
      "DragonBehaviourMatrix": [
        {"Behavior": "Boxer", "Time1": 0}, {"Behavior": "Liana", "Time3": 5},
        {"Behavior": "Archer", "ThrowProjectile": true, "ParabolicBehaviour": true, "FiringAngle": 90,
         "ProjectileSpeed": 5}]}})",
            "");
  EXPECT_NE(listener.Lines.find("the Time1 0 of the behaviour 'Boxer'"), std::string::npos) << listener.Lines;
  EXPECT_NE(listener.Lines.find("the FiringAngle 90 of the behaviour 'Archer'"), std::string::npos);
  EXPECT_NE(listener.Lines.find("'Lost' names a behaviour that doesn't exist: 'Nowhere'"), std::string::npos);
  EXPECT_EQ(std::count(listener.Lines.begin(), listener.Lines.end(), '\n'), 3) << listener.Lines;
  EXPECT_EQ(data.GetDragons()[1].GetDeployTime(), 0);
  EXPECT_EQ(data.GetDragons()[1].GetNumberOfDragonsToInstantiate(), 1);
}

}  // namespace
}  // namespace KT::Model::Persistence
