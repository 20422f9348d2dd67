#include "game/utils/EnumParser.h"

#include <gtest/gtest.h>

namespace KT::Utils {
namespace {

enum class Element : int { None = -1, Resource = 0, Update = 1 };
BOOST_DESCRIBE_ENUM(Element, None, Resource, Update)

TEST(EnumParser, ReadsNamesInAnyCaseAndNothingElse) {
  struct {
    const char* Text;
    Element Value;
    bool IsName;
  } const cases[] = {
      {"Update", Element::Update, true},   {"UPDATE", Element::Update, true},
      {"none", Element::None, true},       {"", Element::Resource, false},
      {"1", Element::Resource, false},     {" Update", Element::Resource, false},
      {"Updat", Element::Resource, false},
  };
  const EnumParser<Element>& parser = EnumParserProvider().GetParser<Element>();
  for (const auto& [text, value, isName] : cases) {
    Element parsed = Element::Update;
    EXPECT_EQ(parser.TryParse(text, parsed), isName) << text;
    EXPECT_EQ(parsed, value) << text;
    EXPECT_EQ(parser.Parse(text), value) << text;
  }
  EXPECT_EQ(EnumUtils::ToAlias<Element>("uPDATE"), "Update");
  EXPECT_EQ(EnumUtils::ToAlias<Element>("nobody"), "Resource");
}

}  // namespace
}  // namespace KT::Utils
