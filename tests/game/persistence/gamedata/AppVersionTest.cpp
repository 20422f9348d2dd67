#include "game/persistence/gamedata/AppVersion.h"

#include <gtest/gtest.h>

#include "framework/attributes/JsonStreamReader.h"
#include "game/persistence/gamedata/GameDataParser.h"

namespace KT {
namespace {

TEST(AppVersion, ReadsTwoToFourNumbers) {
  const std::pair<const char*, const char*> cases[] = {
      {"1.4", "1.4.0"},          {"1.4.2", "1.4.2"}, {" 1.+4.2.7", "1.4.2.7"}, {"1", "0.0.0"},
      {"1.4.2-rc1", "0.0.0"},    {"", "0.0.0"},      {"1.-4", "0.0.0"},        {"1.2.3.4.5", "0.0.0"},
      {"1.4294967296", "0.0.0"}, {"1..2", "0.0.0"}};
  for (const auto& [text, version] : cases) EXPECT_EQ(AppVersion(text).ToString(), version) << text;
  EXPECT_EQ(AppVersion(1, 4, -3), AppVersion("1.4"));
  EXPECT_LT(AppVersion("1.4.2"), AppVersion("1.4.2.0"));
  EXPECT_LT(AppVersion("1.9"), AppVersion("1.10"));
}

TEST(AppVersion, DecidesWhichRowsAClientTakes) {
  struct Case {
    const char* Key;
    const char* Bound;
    const char* Client;
    bool IsTaken;
  };
  const Case cases[] = {
      {"MinV", R"("1.4.2")", "1.4.2", true},   {"MinV", R"("1.4.3")", "1.4.2", false},
      {"MaxV", R"("1.4.2")", "1.4.2", true},   {"MaxV", R"("1.4")", "1.4.2", false},
      {"MaxV", R"("1.4.2.0")", "1.4.2", true}, {"MaxV", R"("1.4.2")", "1.4.2.1", false},
      {"MinV", "null", "1.4.2", true},         {"MaxV", "null", "1.4.2", true},
      {"MinV", R"("soon")", "1.4.2", true},    {"MaxV", R"("soon")", "1.4.2", false},
      {"MaxV", "1.5", "1.4.2", true},          {"MaxV", "[]", "1.4.2", false},
      {"MinV", R"("9.0")", "", true},          {"minv", R"("9.0")", "1.4.2", true},
  };
  for (const Case& one : cases) {
    Quarrow::Attributes::JsonStreamReader reader{std::string(one.Bound)};
    reader.Read();
    EXPECT_EQ(Utils::Extensions::VersioningParserExtensions::CheckVersion(reader, one.Key, one.Client),
              one.IsTaken)
        << one.Key << " " << one.Bound << " for " << one.Client;
  }
}

TEST(AppVersion, FiltersTreesOfSheets) {
  Quarrow::Attributes::JsonStreamReader reader{std::string(
      R"({"sheet": {"table": [{"a": 1}, {"MinV": "1.5"}, {"MaxV": "1.4.2", "b": 2}, 7], "other": 5}, "note": [{"MinV": "9.0"}]})")};
  reader.Read();
  const auto sheets = ParseObject(reader);
  using namespace Model::Persistence::Parsers::GameDataParsers::GameDataParser;
  FilterGameDataAttrByVersion("", *sheets);
  EXPECT_NE(sheets->ToJsonString().find("1.5"), std::string::npos);
  FilterGameDataAttrByVersion("1.4.2-rc1", *sheets);
  EXPECT_EQ(sheets->ToJsonString().find("1.5"), std::string::npos);
  EXPECT_EQ(sheets->Get("sheet")->AsDic()->Get("table")->AsList()->GetCount(), 3);
}

}  // namespace
}  // namespace KT
