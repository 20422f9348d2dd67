#include <gtest/gtest.h>

#include <regex>

#include "engine/core/Data.h"
#include "engine/resources/Assets.h"

namespace Engine {
namespace {

Data ReadTexts(const std::string& path) {
  const auto texts = Assets::Get().LoadText(path);
  return texts ? Data::Parse(texts->Text, path) : Data();
}

/// The places for values, and the tags.
std::multiset<std::string> FindMarks(const std::string& text) {
  static const std::regex marks(R"(\{\d.*?\}|\[[0-9A-Fa-f]{6,8}\]|\[-\])");
  return {std::sregex_token_iterator(text.begin(), text.end(), marks), {}};
}

TEST(Translations, FitTheEnglishTexts) {
  const Data english = ReadTexts("texts/en");
  for (const std::string& path : Assets::Get().GetPaths()) {
    if (!path.starts_with("texts/")) continue;
    const Data texts = ReadTexts(path);
    EXPECT_EQ(texts.GetCount(), english.GetCount()) << path;
    for (std::size_t i = 0; i < english.GetCount(); i++) {
      const std::string key = english.GetName(i);
      const Data text = texts.Find(key);
      ASSERT_TRUE(text) << path << " lacks " << key;
      EXPECT_EQ(FindMarks(text.AsText()), FindMarks(english[i].AsText())) << path << ": " << key;
    }
  }
}

}  // namespace
}  // namespace Engine
