#include <gtest/gtest.h>

#include "engine/core/Errors.h"
#include "framework/attributes/JsonAttrParser.h"
#include "framework/attributes/UrlQueryAttrParser.h"
#include "framework/attributes/UrlQueryAttrSerializer.h"

namespace Quarrow::Attributes {
namespace {

std::string Written(const char* json) {
  return UrlQueryAttrSerializer().SerializeString(JsonAttrParser().ParseString(json));
}
std::string Read(std::string query) {
  return UrlQueryAttrParser().ParseString(std::move(query))->ToString();
}

TEST(UrlQueryAttrSerializer, NamesTheWayToEachValue) {
  const std::pair<const char*, const char*> cases[] = {
      {R"({"a":1,"b":{"c":"x y"},"d":[1,2]})", "a=1&b[c]=x%20y&d[]=1&d[]=2"},
      {R"({"k":[{"n":1},{"n":2}]})", "k[][n]=1&k[][n]=2"},
      {R"(["x","y"])", "x&y"},
      {R"({"a":1,"e":{},"b":2})", "a=1&&b=2"},
      {R"({"k":true,"n":null,"f":2.5})", "k=True&n=&f=2.5"},
      {R"({"a&b":{"c[d]":"=\u00e9!*'()~"}})", "a%26b[c%5Bd%5D]=%3D%C3%A9!*'()~"},
      {"null", ""},
  };
  for (const auto& [json, query] : cases) EXPECT_EQ(Written(json), query);
  EXPECT_EQ(UrlQueryAttrSerializer().Convert(nullptr, "a"), "a=");
}

TEST(UrlQueryAttrParser, BuildsWhatTheNamesSay) {
  const std::pair<const char*, const char*> cases[] = {
      {"?a=1&b=2", "{a = 1, b = 2}"},
      {"a[]=1&a[]=2", "{a = [1,2]}"},
      {"a[0]=x&a[2]=y", "{a = [x,,y]}"},
      {"a[1]=x&a[0]=y", "{a = [y,x]}"},
      {"a[b][c]=1&a[b][d]=2", "{a = {b = {c = 1, d = 2}}}"},
      {"a[][n]=1&a[][n]=2&a[0][m]=3", "{a = [{n = 1, m = 3},{n = 2}]}"},
      {"a[2][n]=1", "{a = [,,{n = 1}]}"},
      {"a=1&a[b]=2", "{a = {b = 2}}"},
      {"a[]=1&a[x]=2", "{a = {0 = 1, x = 2}}"},
      {"a[][]=1&a[0][x]=2", "{a = [{0 = 1, x = 2}]}"},
      {"a[]=1&a[0][b]=2", "{a = [{b = 2}]}"},
      {"flag&a=1&x", "{ = [flag,x], a = 1}"},
      {"a=b=c&d=", "{a = b, d = }"},
      {" a=1 & &&", "{a = 1}"},
      {"a%20b=%C3%A9+%2&c=%FF", "{a b = \u00E9+%2, c = \uFFFD}"},
      {"", "{}"},
  };
  for (const auto& [query, tree] : cases) EXPECT_EQ(Read(query), tree) << query;
}

TEST(UrlQueryAttrParser, TrustsNoNumberOrDepth) {
  EXPECT_THROW(Read("a[-1]=x"), std::out_of_range);
  EXPECT_THROW(Read("a[2000000000]=x"), Engine::FormatError);
  std::string deep = "a";
  for (int i = 0; i < 100000; i++) deep += "[b]";
  EXPECT_THROW(Read(deep + "=1"), Engine::FormatError);
}

}  // namespace
}  // namespace Quarrow::Attributes
