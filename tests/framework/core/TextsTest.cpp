#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <cstdlib>

#include "engine/core/Errors.h"
#include "framework/core/math/CryptographyUtils.h"
#include "framework/core/math/Fix64.h"
#include "framework/core/text/StringUtils.h"
#include "framework/core/text/Utf8.h"

namespace Quarrow::Utils {
namespace {

using testing::ElementsAre;
using testing::Pair;

TEST(Format, PutsValuesInTheirPlaces) {
  EXPECT_EQ(Format("{1} of {0}, {{0}}", 7, "two"), "two of 7, {0}");
  EXPECT_EQ(Format("{0:00}:{1:00}:{2:F2}", 5, 123, 2.0f), "05:123:2.00");
  EXPECT_EQ(Format("{0} {1} {2}", true, 0.1f, KT::Fix64(1)), "True 0.1 1.0000000000");
  EXPECT_EQ(Format("{1}{0}", std::vector<std::string>{"b", "a"}), "ab");
  for (const char* pattern : {"{", "}", "{0", "{x}", "{}", "{1}", "{0:Q}", "{-1}"}) {
    EXPECT_THROW(Format(pattern, 1), Engine::FormatError) << pattern;
  }
}

TEST(Format, WritesNumbers) {
  const std::tuple<double, const char*, const char*> texts[] = {{12.345, "0.00", "12.35"},
                                                                {0.5, "#.#", ".5"},
                                                                {0, "#.#", ""},
                                                                {12.34, "#.#", "12.3"},
                                                                {2, "0.0#", "2.0"},
                                                                {-0.04, "0.#", "0"},
                                                                {9.96, "0.#", "10"},
                                                                {1234567.5, "N1", "1,234,567.5"},
                                                                {1234, "#,##0", "1,234"},
                                                                {999.5, "0", "1000"},
                                                                {0.0004, "F2", "0.00"},
                                                                {-1.005, "F2", "-1.01"},
                                                                {7, "D3", "007"},
                                                                {1e20, "", "1E+20"},
                                                                {0.05, "0", "0"},
                                                                {0.5, "0", "1"}};
  for (const auto& [value, format, text] : texts)
    EXPECT_EQ(ToText(value, format), text) << value << ' ' << format;
  EXPECT_EQ(ToText(std::numeric_limits<std::int64_t>::min(), "N0"), "-9,223,372,036,854,775,808");
  for (const char* format : {"x", "Fx", "F100", "0.x", "0 "})
    EXPECT_THROW(ToText(1, format), Engine::FormatError) << format;
}

TEST(StringUtils, ReadsAndWritesQueries) {
  const StringUtils::Dictionary query = StringUtils::QueryToDictionary("a=1&b&a=2&&c=x%20y=z&d%2=+%ff");
  const std::vector<std::pair<std::string, std::string>> read(query.begin(), query.end());
  EXPECT_THAT(read, ElementsAre(Pair("a", "2"), Pair("b", ""), Pair("c", "x y"), Pair("d%2", "+\uFFFD")));
  EXPECT_EQ(StringUtils::DictionaryToQuery(StringUtils::QueryToDictionary("a=1&b=%26")), "a=1&b=&");
  const std::pair<std::string, std::string> pairs[] = {{"a", "x y"}, {"b", "\u00e9~"}};
  EXPECT_EQ(StringUtils::GetJoinedUrlParams(pairs), "&a=x%20y&b=%C3%A9~");
}

TEST(StringUtils, JoinsUris) {
  EXPECT_EQ(StringUtils::CombineUri("h/api", "//p/x"), "h/api/p/x");
  EXPECT_EQ(StringUtils::CombineUri("h/api/", "p"), "h/api/p");
  EXPECT_EQ(StringUtils::CombineUri("", "/p"), "p");

  std::string address;
  int port = -1;
  for (const auto& [text, host, number] :
       {std::tuple("host:8080", "host", 8080), std::tuple("host", "host", 0),
        std::tuple("host:abc", "host", 0), std::tuple("", "", 0)}) {
    StringUtils::ParseServer(text, address, port);
    EXPECT_EQ(std::pair(address, port), std::pair(std::string(host), number)) << text;
  }
}

TEST(StringUtils, MatchesPatterns) {
  const std::tuple<const char*, const char*, bool> cases[] = {{"a/*/c", "a/b/c", true},
                                                              {"a/*/c", "A/B/C", true},
                                                              {"a/*/c", "a/b/x/c", false},
                                                              {"a/**/c", "a/b/x/c", true},
                                                              {"?b", "ab", true},
                                                              {"?b", "éb", true},
                                                              {"É*", "école", true},
                                                              {"i*", "İstanbul", true},
                                                              {"?b", "b", false},
                                                              {"*", "x/y", false},
                                                              {"**", "x/y", true},
                                                              {"errors.*", "errors.net.lost", true},
                                                              {"*a*b", "xaxaxb", true},
                                                              {"*a*b", "xaxaxbc", false},
                                                              {"a*", "a", true},
                                                              {"", "", true},
                                                              {"a?", "a", false},
                                                              {"**/x/*", "a/b/x/c", true},
                                                              {"**/x/*", "a/b/x/c/d", false}};
  for (const auto& [pattern, value, matches] : cases) {
    EXPECT_EQ(StringUtils::GlobMatch(pattern, value), matches) << pattern << ' ' << value;
  }
  // A pattern from outside must not take for ever.
  EXPECT_FALSE(StringUtils::GlobMatch("*a*a*a*a*a*a*a*a*a*a*a*a*b", std::string(5000, 'a')));
}

TEST(Utf8, TrimsWhatNobodySees) {
  const std::pair<std::string_view, std::string_view> cases[] = {{" Night Owls ", "Night Owls"},
                                                                 {"\u3000\u00A0\u200B", ""},
                                                                 {"\u3000小明\u3000", "小明"},
                                                                 {"\uFFA0\uFFA0\u115F\u1160", ""},
                                                                 {"\uFE0F\uFE0F", ""},
                                                                 {"Zoe \u2764\uFE0F ", "Zoe \u2764\uFE0F"},
                                                                 {"é", "é"},
                                                                 {"", ""}};
  for (const auto& [text, trimmed] : cases) EXPECT_EQ(Utf8::Trim(text), trimmed);
}

TEST(StringUtils, ComparesEndsBothWays) {
  EXPECT_TRUE(StringUtils::StartsWith("abc", "ab") && StringUtils::StartsWith("ab", "abc"));
  EXPECT_TRUE(StringUtils::EndsWith("abc", "bc") && StringUtils::EndsWith("bc", "abc"));
  EXPECT_FALSE(StringUtils::StartsWith("abc", "abd"));
}

TEST(StringUtils, JoinsWhatIsThere) {
  const int one = 1, three = 3;
  EXPECT_EQ(StringUtils::Join(std::vector<const int*>{&one, nullptr, &three}), "1, 3");
  EXPECT_EQ(StringUtils::Join(std::vector<const char*>{"ab", nullptr, "cd"}), "ab, cd");
  EXPECT_EQ(StringUtils::Join(std::vector<int>{}, "-"), "");
  EXPECT_EQ(StringUtils::DictToString(std::vector<std::pair<std::string, int>>{{"a", 1}, {"b", 2}}),
            "a='1' b='2' ");
}

TEST(StringUtils, WritesDates) {
  EXPECT_EQ(StringUtils::GetIsoTimeStr("20240229"), "20240229T000000Z");
  EXPECT_EQ(StringUtils::GetIsoTimeStr(DateTime(std::chrono::seconds(-1))), "19691231T235959Z");
  for (const char* text : {"20230229", "2024022", "2024-2-9", ""}) {
    EXPECT_THROW(StringUtils::GetIsoTimeStr(text), Engine::FormatError) << text;
  }
}

TEST(StringUtils, GivesTextsAsUnitsOf16Bits) {
  const std::vector<std::uint8_t> bytes = StringUtils::GetBytes("a\u20ac\U0001F600");
  EXPECT_THAT(bytes, ElementsAre('a', 0, 0xAC, 0x20, 0x3D, 0xD8, 0x00, 0xDE));
  EXPECT_EQ(StringUtils::GetString(bytes), "a\u20ac\U0001F600");
  EXPECT_THROW(StringUtils::GetString(std::span(bytes).first(3)), Engine::ArgumentError);
  EXPECT_EQ(CryptographyUtils::GetHashSha256(""),
            "e3b0c442-98fc1c14-9afbf4c8-996fb924-27ae41e4-649b934c-a495991b-7852b855");
}

TEST(Formatters, ShortensAmounts) {
  setenv("LC_ALL", "C", 1);
  EXPECT_EQ(Formatters::ResourceAmount(9999), "9999");
  EXPECT_EQ(Formatters::ResourceAmount(12345), "12.35K");
  EXPECT_EQ(Formatters::ResourceAmount(25000000), "25.00M");
}

}  // namespace
}  // namespace Quarrow::Utils
