#include "game/persistence/gamedata/GlobalsParser.h"

#include <gtest/gtest.h>

#include "framework/attributes/JsonStreamReader.h"

namespace KT::Model::Persistence::Parsers::GameDataParsers {
namespace {

Common::Services::GlobalsModel Read(const char* json) {
  Common::Services::GlobalsModel globals;
  Quarrow::Attributes::JsonStreamReader reader{std::string(json)};
  reader.Read();
  GlobalsParser::Parse(globals, reader, "1.4.2");
  return globals;
}

TEST(Globals, ConvertWhatIsThereAndDefaultWhatIsNot) {
  const auto globals = Read(R"({"any": [
    {"Key": "A", "Value": 12}, {"Key": "B", "Value": "12"}, {"Key": "C", "Value": "x"}, {"Key": "D", "Value": 1.9},
    {"Key": "E", "Value": [1, "2"]}, {"Key": "F", "Value": true}, {"Key": "N", "Value": null}]})");
  const std::pair<const char*, int> ints[] = {{"A", 12}, {"B", 12}, {"C", 0}, {"D", 1},
                                              {"E", 5},  {"a", 5},  {"N", 0}};
  for (const auto& [key, value] : ints) EXPECT_EQ(globals.GetInt(key, 5), value) << key;
  EXPECT_TRUE(globals.GetBool("A", false));
  EXPECT_TRUE(globals.GetBool("F", false));
  EXPECT_FALSE(globals.GetBool("B", true));
  EXPECT_EQ(globals.GetString("A", ""), "12");
  EXPECT_EQ(globals.GetFloat("D", 0), 1.9f);
  EXPECT_EQ(globals.GetIntList("E"), (std::vector{1, 2}));
  EXPECT_EQ(globals.GetStringList("E"), (std::vector<std::string>{"1", "2"}));
  EXPECT_EQ(globals.GetIntList("A", {7}), std::vector{7});
  EXPECT_TRUE(globals.GetAttr("E")->IsList());
  EXPECT_TRUE(Quarrow::Attributes::Attr::IsNullOrEmpty(globals.GetAttr("missing")));
}

TEST(Globals, KeepTheFirstRowOfAKey) {
  const auto globals = Read(R"({
    "first": [{"Value": 1, "Key": "A"}, 5, [{"Key": "X", "Value": 9}], {"Key": "X"}, {"Value": 3}],
    "note": {"Key": "X", "Value": 8},
    "second": [{"Key": "A", "Value": 2}, {"Key": "AppVersion", "Value": "9.9"}, {"MinV": "2.0", "Key": "X", "Value": 7},
               {"Key": "B", "Value": 4}]})");
  EXPECT_EQ(globals.GetInt("A", 0), 1);
  EXPECT_EQ(globals.GetInt("B", 0), 4);
  EXPECT_EQ(globals.GetInt("X", -1), -1);
  EXPECT_EQ(globals.GetString("AppVersion", "none"), "none");
}

}  // namespace
}  // namespace KT::Model::Persistence::Parsers::GameDataParsers
