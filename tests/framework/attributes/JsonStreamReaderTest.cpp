#include "framework/attributes/JsonStreamReader.h"

#include <gtest/gtest.h>

#include "engine/core/Errors.h"
#include "framework/attributes/StreamReaderExtensions.h"

namespace Quarrow::Attributes {
namespace {

/// The document's tokens, each as a letter with its value, and the error that ended them.
std::string TokensOf(std::string text) {
  std::string tokens;
  JsonStreamReader reader(std::move(text));
  try {
    while (reader.Read()) {
      tokens += "-{n}[]ilds?0"[static_cast<int>(reader.GetToken())];
      tokens += reader.GetValue().ToString();
    }
    EXPECT_FALSE(reader.Read());
    EXPECT_EQ(reader.GetToken(), StreamToken::None);
  } catch (const Engine::FormatError& error) {
    tokens += std::string("!") + error.what();
  }
  return tokens;
}

TEST(JsonStreamReader, GivesTokensAndValues) {
  const std::pair<const char*, const char*> cases[] = {
      {R"({"a":[1,"x",{"b":null}],"c":"d"})", "{na[i1sx{nb0}]ncsd}"},
      {R"(["a","b"])", "[sasb]"},
      {"[2147483647,2147483648,-2147483648,-2147483649,3.0,1e3,.5]",
       "[i2147483647l2147483648i-2147483648l-2147483649d3d1000d0.5]"},
      {"[true,True,false,False]", "[?True?True?False?False]"},
      {" \n\t\r ", ""},
      {"", ""},
      {R"({"a":1)", "{nai1"},
      {R"({"a" 1 "b" : , : 2})", "{nai1sbi2}"},
      {"[18446744073709551617,1-2,-]", "[i1i-12i0]"},
      {"TRUE", "!Could not find token at index 0"},
      {"[\"\u00E9\U0001F409\", Null]", "[s\u00E9\U0001F409!Could not find token at index 8"},
      {"[1}", "[i1}"},
      {"1]", "i1!Could not find token at index 1"},
      {",\"a\"", "!Could not find token at index 1"},
      {"[1.2.3]", "[!'1.2.3' is no number"},
      {"1e999999999999", "!'1e999999999999' is no number"},
      {"[1e-999999999999,-0.0]", "[d0d0]"},
      {"e5", "!Could not find token at index 0"},
      {R"(["abc)", "[!Unexpectedly reached end of string"},
      {R"(["abc\)", "[!Unexpectedly reached end of string"},
      {R"(["abc\")", "[!Unexpectedly reached end of string"},
  };
  for (const auto& [text, tokens] : cases) EXPECT_EQ(TokensOf(text), tokens) << text;
  EXPECT_EQ(TokensOf(std::string("\0[\"a\0b\\n\"]\0", 11)), std::string("[sa\0b\n]", 7));
}

TEST(JsonStreamReader, DecodesEscapes) {
  const std::pair<const char*, const char*> cases[] = {
      {R"(\"\\\/\b\f\n\r\t)", "\"\\/\b\f\n\r\t"},
      {R"(a\u00e9\u20ACz)", "a\u00E9\u20ACz"},
      {R"(\uD83D\uDC09)", "\U0001F409"},
      {R"(\uD83D)", "\uFFFD"},
      {R"(\uDC09\uD83D)", "\uFFFD\uFFFD"},
      {R"(\uD83D\u0041)", "\uFFFDA"},
      {R"(\uD83D\uD83D\uDC09)", "\uFFFD\U0001F409"},
      {R"(a\xb\u12)", "ab12"},
      {"a\\\u00E9b", "ab"},
  };
  for (const auto& [text, decoded] : cases) {
    EXPECT_EQ(TokensOf('"' + std::string(text) + '"'), "s" + std::string(decoded)) << text;
  }
}

TEST(JsonStreamReader, RepairsBytesThatAreNoUtf8) {
  const std::uint8_t bytes[] = {'"', 0xC3, 0xA9, 0xFF, 0xE2, 0x82, 'a', 0xED, 0xA0, 0x80, '"'};
  JsonStreamReader reader{std::span(bytes)};
  reader.Read();
  EXPECT_EQ(GetStringValue(reader), "\u00E9\uFFFD\uFFFD\uFFFDa\uFFFD\uFFFD\uFFFD");
}

TEST(StreamReaderExtensions, ReadsValuesOrTheirDefaults) {
  const struct {
    const char* Text;
    std::string String;
    std::int32_t Int;
    std::int64_t Long;
    float Float;
    double Double;
    bool Bool;
  } cases[] = {
      {"7", "7", 7, 7, 7, 7, false},
      {"2.0", "2", 2, 2, 2, 2, false},
      {"2.5", "2.5", -1, -1, 2.5f, 2.5, false},
      {"3000000000", "3000000000", -1, 3000000000, 3e9f, 3e9, false},
      {"\" 42 \"", " 42 ", 42, 42, 42, 42, false},
      {"\"true\"", "true", -1, -1, -1, -1, false},
      {"true", "True", -1, -1, -1, -1, true},
      {"null", "", -1, -1, -1, -1, false},
      {"", "", -1, -1, -1, -1, false},
  };
  for (const auto& [text, asString, asInt, asLong, asFloat, asDouble, asBool] : cases) {
    SCOPED_TRACE(text);
    JsonStreamReader reader((std::string(text)));
    reader.Read();
    EXPECT_EQ(GetStringValue(reader), asString);
    EXPECT_EQ(GetIntValue(reader, -1), asInt);
    EXPECT_EQ(GetLongValue(reader, -1), asLong);
    EXPECT_EQ(GetFloatValue(reader, -1), asFloat);
    EXPECT_EQ(GetDoubleValue(reader, -1), asDouble);
    EXPECT_EQ(GetBoolValue(reader), asBool);
  }
  EmptyStreamReader nothing;
  EXPECT_FALSE(nothing.Read());
  EXPECT_EQ(GetIntValue(nothing, 5), 5);
}

TEST(StreamReaderExtensions, SkipsWhatIsUnknown) {
  JsonStreamReader reader(R"({"a":[[1],[2]],"b":{"c":{}},"d":3})");
  reader.Read();
  std::string seen;
  while (reader.Read() && reader.GetToken() != StreamToken::ObjectEnd) {
    seen += GetStringValue(reader);
    reader.Read();
    SkipElement(reader);
    seen += std::to_string(static_cast<int>(reader.GetToken()));
  }
  EXPECT_EQ(seen, "a5b3d6");

  JsonStreamReader inside(R"([{"a":{"x":[{}]},"b":1},2])");
  for (int i = 0; i < 3; i++) inside.Read();
  SkipToObjectEnd(inside);
  inside.Read();
  EXPECT_EQ(GetIntValue(inside), 2);
}

std::string TreeOf(std::string text) {
  JsonStreamReader reader(std::move(text));
  reader.Read();
  try {
    const auto tree = ParseElement(reader);
    return tree ? tree->ToString() : "none";
  } catch (const Engine::FormatError& error) {
    return error.what();
  }
}

TEST(StreamReaderExtensions, BuildsTrees) {
  const std::pair<const char*, const char*> cases[] = {
      {R"({"a":{"a":1,"b":[]},"b":[{"a":2},null]})", "{a = {a = 1, b = []}, b = [{a = 2},]}"},
      {R"({"a":1,"b":2,"a":3,"c":4,"b":5})", "{a = 3, b = 5, c = 4}"},
      {R"({"a\n":1})", "{a\n = 1}"},
      {R"({"a":[1,{"b")", "{a = [1,{b = }]}"},
      {"", "none"},
      {"{1:2}", "Trying to parse object without property name."},
      {R"({"a"})", "Unsupported attr value."},
      {"[}", "Unsupported attr value."},
  };
  for (const auto& [text, tree] : cases) EXPECT_EQ(TreeOf(text), tree) << text;
}

TEST(StreamReaderExtensions, SharesKeysButNothingElse) {
  JsonStreamReader reader(R"([{"a":1,"b":2},{"a":3,"b":4}])");
  reader.Read();
  const auto rows = ParseArray(reader);
  rows->Get(0)->AsDic()->Remove("a");
  rows->Get(0)->AsDic()->SetValue("c", 5);
  EXPECT_EQ(rows->ToString(), "[{c = 5, b = 2},{a = 3, b = 4}]");
}

TEST(StreamReaderExtensions, SurvivesDeepNesting) {
  const std::string open(1'000'000, '[');
  JsonStreamReader reader(open);
  reader.Read();
  SkipElement(reader);
  EXPECT_EQ(reader.GetToken(), StreamToken::None);
  EXPECT_EQ(TreeOf(open), "The document is nested too deeply");
  const auto depth = static_cast<std::size_t>(Attr::kMaxDepth);
  EXPECT_EQ(TreeOf(std::string(depth, '[')), std::string(depth, '[') + std::string(depth, ']'));
}

}  // namespace
}  // namespace Quarrow::Attributes
