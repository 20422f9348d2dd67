#pragma once

#include <gtest/gtest.h>

#include "framework/attributes/JsonStreamReader.h"
#include "game/model/GameData.h"
#include "game/persistence/gamedata/BaseGameDataParser.h"

namespace KT::Model::Persistence::Parsers::GameDataParsers {

/// Reads single sheets for the client 1.4.2.
struct SheetTest : testing::Test {
  using Reader = Quarrow::Attributes::IStreamReader;

  /// Calls `parse(target, reader, version)`.
  template <class Target, class Parse>
  static void ReadInto(Target& target, Parse&& parse, const std::string& json) {
    // A sheet is followed by the next one, which its reader must not touch.
    Quarrow::Attributes::JsonStreamReader reader("[" + json + ", \"next\"]");
    reader.Read();
    reader.Read();
    parse(target, reader, "1.4.2");
    ASSERT_TRUE(reader.Read());
    EXPECT_EQ(reader.GetValue().GetText(), "next") << json;
  }
  template <class Parse>
  void Read(Parse&& parse, const std::string& json) {
    ReadInto(Data, parse, json);
  }

  Game::GameData Data;
};

}  // namespace KT::Model::Persistence::Parsers::GameDataParsers
