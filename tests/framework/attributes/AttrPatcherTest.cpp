#include "framework/attributes/AttrPatcher.h"

#include <gtest/gtest.h>

#include "engine/core/Errors.h"
#include "framework/attributes/JsonAttrParser.h"
#include "framework/attributes/JsonAttrSerializer.h"

namespace Quarrow::Attributes {
namespace {

std::shared_ptr<Attr> Parsed(const char* json) {
  return JsonAttrParser().ParseString(json);
}

TEST(AttrPatcher, DiffTurnsOneTreeIntoTheOther) {
  const std::tuple<const char*, const char*, const char*> cases[] = {
      {R"({"a":1,"b":[1,2,3]})", R"({"a":2,"b":[1],"c":"x"})",
       R"([{"op":"replace","path":"/a","value":2},{"op":"remove","path":"/b/2"},)"
       R"({"op":"remove","path":"/b/1"},{"op":"add","path":"/c","value":"x"}])"},
      {"{}", R"({"d":{"e":1}})", R"([{"op":"add","path":"/d","value":{"e":1}}])"},
      {R"({"a/b~c":1,"d":[1]})", R"({"a/b~c":{},"d":[2,3]})",
       R"([{"op":"replace","path":"/a~b~0c","value":{}},{"op":"replace","path":"/d/0","value":2},)"
       R"({"op":"add","path":"/d/1","value":3}])"},
      {R"({"a":1})", R"({"a":1})", "[]"},
  };
  const AttrPatcher patcher;
  for (const auto& [from, to, expected] : cases) {
    const auto data = Parsed(from);
    const auto patch = patcher.Diff(data, Parsed(to));
    EXPECT_EQ(JsonAttrSerializer().SerializeString(patch), expected);
    EXPECT_TRUE(patcher.Patch(*patch, data));
    EXPECT_TRUE(Attr::Equals(data, Parsed(to)));
  }
}

TEST(AttrPatcher, AppliesOperationsUntilOneFails) {
  const std::tuple<const char*, bool, const char*> cases[] = {
      {R"([{"op":"move","from":"/list/0","path":"/x"}])", true, "{n = 1, list = [b,c], x = a}"},
      {R"([{"op":"move","from":"/list/0","path":"/n/y"}])", false, "{n = 1, list = [a,b,c]}"},
      {R"([{"op":"move","from":"/list/0","path":"/list/9"}])", false, "{n = 1, list = [a,b,c]}"},
      {R"([{"op":"move","from":"/n","path":"/list/2"}])", true, "{list = [a,b,1,c]}"},
      {R"([{"op":"copy","from":"/list","path":"/list/1"}])", true, "{n = 1, list = [a,[a,b,c],b,c]}"},
      {R"([{"op":"remove","path":"/n"},{"op":"grow"},{"op":"remove","path":"/list"}])", false,
       "{list = [a,b,c]}"},
      {R"([{"op":"test","path":"/list/1","value":"b"},{"op":"test","path":"/n/m"}])", true,
       "{n = 1, list = [a,b,c]}"},
      {R"([{"op":"replace","path":"","value":2}])", true, "{n = 1, list = [a,b,c],  = 2}"},
  };
  for (const auto& [patch, result, tree] : cases) {
    const auto data = Parsed(R"({"n":1,"list":["a","b","c"]})");
    EXPECT_EQ(AttrPatcher().Patch(*Parsed(patch)->AsList(), data), result) << patch;
    EXPECT_EQ(data->ToString(), tree) << patch;
  }
}

TEST(AttrPatcher, KeepsTheNodeWhenItsNewPlaceIsNonsense) {
  const auto data = Parsed(R"({"n":1,"list":[]})");
  EXPECT_THROW(AttrPatcher().Move("/n", "/list/x", data), Engine::FormatError);
  EXPECT_EQ(data->ToString(), "{n = 1, list = []}");
}

TEST(AttrPatcher, ReadsPaths) {
  const AttrPatcher patcher;
  EXPECT_EQ(patcher.SplitPath("//a~b~0c/:token:/"), (std::vector<std::string>{"a/b~c", "~", ""}));
  EXPECT_EQ(patcher.SplitPath(""), std::vector<std::string>{""});
  EXPECT_EQ(patcher.AddPath("/x", 3), "/x/3");
}

}  // namespace
}  // namespace Quarrow::Attributes
