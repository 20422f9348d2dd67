#include <gtest/gtest.h>

#include "engine/core/Errors.h"
#include "framework/attributes/AttrList.h"
#include "framework/attributes/AttrUtils.h"
#include "framework/attributes/FamilyParser.h"
#include "framework/attributes/JsonAttrParser.h"
#include "framework/attributes/JsonAttrSerializer.h"
#include "framework/attributes/LitJsonAttrParser.h"
#include "framework/attributes/LitJsonStreamReader.h"

namespace Quarrow::Attributes {
namespace {

std::shared_ptr<Attr> Parsed(std::string text) {
  return JsonAttrParser().ParseString(std::move(text));
}

/// The node's kind and text, or the error.
std::string Outcome(const IAttrParser& parser, std::string text) {
  try {
    const auto node = parser.ParseString(std::move(text));
    if (!node->IsValue()) return node->ToString();
    return std::to_string(static_cast<int>(node->AsValue()->GetAttrValueType())) + node->ToString();
  } catch (const Engine::FormatError& error) {
    return error.what();
  }
}

TEST(JsonAttrParser, ReadsOneElement) {
  const std::string failure = "Error reading data";
  const std::pair<std::string, std::string> cases[] = {
      {"", "0"},
      {" \r\n\t", "0"},
      {":", "0"},
      {"5", "35"},
      {"5000000000", "45000000000"},
      {"5.0", "65"},
      {"True", "2True"},
      {"null", "0"},
      {"\"x\"", "1x"},
      {"{},", "{}"},
      {"[1]:", "[1]"},
      {R"({"a":1)", "{a = 1}"},
      {"{} {}", failure},
      {"{1:2}", failure},
      {"[1e999]", failure},
      {"[10e9223372036854775807]", failure},
      {"[0.01e-9223372036854775807]", "[0]"},
      {"\"abc", failure},
      {"]", failure},
      {std::string(100000, '['), failure},
      {std::string(100000, '[').replace(1, 1, "{\"a\":"), failure},
  };
  for (const auto& [text, outcome] : cases) EXPECT_EQ(Outcome(JsonAttrParser(), text), outcome) << text;
}

TEST(JsonAttrParser, EndsQuietlyOrWithItsErrorWhereverATextIsCut) {
  const std::string text = R"({"a":[1,-2.5e3,"\u00e9\"",{"b":true}],"c":null,"a":"x"})";
  for (std::size_t length = 0; length < text.size(); length++) {
    const std::string outcome = Outcome(JsonAttrParser(), text.substr(0, length));
    EXPECT_TRUE(outcome == "Error reading data" || outcome == "0" || outcome.starts_with("{")) << outcome;
  }
}

TEST(JsonAttrSerializer, WritesWhatTheBackendExpects) {
  const std::pair<const char*, const char*> cases[] = {
      {R"({"x":3.0, "y" : 3, "z":[], "e":{}})", R"({"x":3.0,"y":3,"z":[],"e":{}})"},
      {R"([1e20,0.1,2.5,-1e-7,5000000000,true,null])", R"([1E+20,0.1,2.5,-1E-07,5000000000,true,null])"},
      {"[\"\u00E9\U0001F409\\t\\\\\\\"/\\u0001\x7F\"]", R"(["\u00E9\uD83D\uDC09\t\\\"/\u0001\u007F"])"},
      {"{\"\u00E9\":\"\"}", R"({"\u00E9":""})"},
      {"true", "True"},
      {"null", "null"},
      {"0.5", "0.5"},
      {R"("a\"b\\c\né")", "\"a\\\"b\\\\c\n\u00E9\""},
  };
  for (const auto& [text, written] : cases) {
    const auto tree = Parsed(text);
    const std::string again = JsonAttrSerializer().SerializeString(tree);
    EXPECT_EQ(again, written);
    EXPECT_TRUE(Attr::Equals(Parsed(again), tree)) << text;
  }
  AttrList list;
  list.AddValue(0.1f);
  list.AddValue(std::numeric_limits<double>::quiet_NaN());
  list.Add(nullptr);
  list.AddValue("\xFF");
  EXPECT_EQ(JsonAttrSerializer().SerializeString(list), R"([0.100000001490116,null,null,"\uFFFD"])");
  EXPECT_THROW(JsonAttrSerializer().SerializeString(nullptr), Engine::NullReferenceError);
}

TEST(JsonAttrSerializer, IndentsForPeople) {
  LitJsonAttrSerializer serializer;
  serializer.SetPrettyPrint(true);
  EXPECT_EQ(serializer.SerializeString(Parsed(R"({"a":[1,{}],"b":"x"})")), R"({
  "a": [
    1,
    {}
  ],
  "b": "x"
})");
}

TEST(LitJsonAttrParser, ReadsBareValuesToo) {
  const std::pair<const char*, const char*> cases[] = {
      {R"( "a\"b\\" )", "1a\"b\\"},
      {R"("a"b")", "Invalid string value."},
      {"NULL", "0"},
      {"", "0"},
      {"True", "2True"},
      {"{\"a\":[1,2.5]} x", "{a = [1,2.5]}"},
      {"1,000.5", "31"},
      {"(0.5)", "6-0.5"},
      {"7", "37"},
      {"3000000000", "43000000000"},
  };
  for (const auto& [text, outcome] : cases) EXPECT_EQ(Outcome(LitJsonAttrParser(), text), outcome) << text;
  for (const char* text : {"abc", "{\"a\":1", "[01]", "{1:2}", "[\"\xF0"}) {
    EXPECT_TRUE(Outcome(LitJsonAttrParser(), text).starts_with("Error reading data: ")) << text;
  }
}

TEST(LitJsonStreamReader, GivesTheTokensBeforeAMistake) {
  LitJsonStreamReader reader(R"({"a":[4000000000,"x"]} tru)");
  std::string tokens;
  EXPECT_EQ(reader.GetToken(), StreamToken::None);
  for (int i = 0; i < 7; i++) {
    ASSERT_TRUE(reader.Read());
    tokens += "-{n}[]ilds?0"[static_cast<int>(reader.GetToken())] + reader.GetValue().ToString();
  }
  EXPECT_EQ(tokens, "{na[l4000000000sx]}");
  EXPECT_THROW(reader.Read(), Engine::FormatError);
}

TEST(LitJsonStreamReader, RefusesExtremeNumbersAndStrayMarks) {
  for (const char* text : {"[1.00000000000000000001e-330]", "[10e308]", "[1]] garbage", "1,", "}"}) {
    LitJsonStreamReader reader(text);
    EXPECT_THROW(while (reader.Read()){}, Engine::FormatError) << text;
  }
}

TEST(FamilyParser, HandsTheValueToTheChildOfItsType) {
  struct Child final : IChildParser<int> {
    Child(std::string name, int factor) : Name(std::move(name)), Factor(factor) {}
    std::string GetName() const override { return Name; }
    void SetParent(FamilyParser<int>* parent) override { Parent = parent; }
    int Parse(const std::shared_ptr<Attr>& data) override {
      return Factor * (data->IsValue() ? data->AsValue()->ToInt() : Parent->Parse(data));
    }
    std::string Name;
    int Factor;
    FamilyParser<int>* Parent = nullptr;
  };
  FamilyParser<int> family({std::make_shared<Child>("twice", 2), std::make_shared<Child>("minus", -1)});
  EXPECT_EQ(family.Parse(Parsed(R"({"type":"minus","value":{"type":"twice","value":4}})")), -8);
  EXPECT_EQ(family.Parse(Attr::Invalid()), 0);
  EXPECT_EQ(family.Parse(nullptr), 0);
  EXPECT_THROW(family.Parse(Parsed(R"({"type":"other"})")), Engine::InvalidOperationError);
}

TEST(AttrUtils, FindsTheErrorInAReply) {
  for (const char* text : {"", "[1]", "{}", "{\"message\":\"x\"}", "{\"error\":null}"}) {
    EXPECT_FALSE(AttrUtils::GetError(Parsed(text))) << text;
  }
  EXPECT_FALSE(AttrUtils::GetError(nullptr));
  const std::pair<const char*, Base::Error> cases[] = {
      {R"({"error":{}})", {}},
      {R"({"error":"x"})", {}},
      {R"({"error":{"code":"403","message":5}})", {403, "5"}},
      {R"({"error":{"code":12.9,"message":{}}})", {12, ""}},
      {R"({"error":{"line":12,"file":"a.php"}})", {0, "", "\na.php\n12"}},
      {R"({"error":{"context":{"table":"users"}}})", {0, "", "\n{table = users}"}},
  };
  for (const auto& [text, expected] : cases) EXPECT_EQ(AttrUtils::GetError(Parsed(text)), expected) << text;
  const auto forPlayer =
      AttrUtils::GetError(Parsed(R"({"error":{"client_message":"a","client_localize":"B"}})"));
  EXPECT_EQ(forPlayer->ClientMsg + forPlayer->ClientLocalize, "aB");
}

}  // namespace
}  // namespace Quarrow::Attributes
