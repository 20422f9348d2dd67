#include <gtest/gtest.h>

#include <regex>

#include "engine/core/Data.h"
#include "engine/core/Files.h"
#include "engine/resources/Assets.h"
#include "framework/services/locale/Languages.h"

namespace Engine {
namespace {

namespace Languages = Quarrow::Locale::Languages;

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
    if (std::ranges::count(Languages::DefaultSupportedLanguages(), path.substr(6), Languages::FixLanguage) ==
        0)
      ADD_FAILURE() << path << ": Languages.cpp doesn't list this language";
    const Data texts = ReadTexts(path);
    for (std::size_t i = 0; i < texts.GetCount(); i++) {
      if (!english.Find(texts.GetName(i)))
        ADD_FAILURE() << path << ": no text has the key " << texts.GetName(i);
    }
    for (std::size_t i = 0; i < english.GetCount(); i++) {
      const std::string key = english.GetName(i);
      if (const Data text = texts.Find(key)) {
        EXPECT_EQ(FindMarks(text.AsText()), FindMarks(english[i].AsText())) << path << ": " << key;
      } else {
        ADD_FAILURE() << path << " lacks " << key;
      }
    }
  }
}

// Where one is missing, the player reads its key, and walks read only the texts along their way.
TEST(Translations, HaveTheTextsThatTheCodeNames) {
  constexpr std::string_view kEnding = "_KEY", kSigns = "ABCDEFGHIJKLMNOPQRSTUVWXYZ0123456789_";
  const Data english = ReadTexts("texts/en");
  const auto game = std::filesystem::canonical(Folders::Get().Assets / "../tests").parent_path() / "game";
  // Some constants stand for another key than their name.
  const std::string constants = ReadFile(game / "utils/texts/LocalizationKeys.h").value();
  for (const auto& file : std::filesystem::recursive_directory_iterator(game)) {
    if (file.path().extension() != ".cpp") continue;
    const std::string source = ReadFile(file.path()).value();
    for (auto ending = source.find(kEnding); ending != source.npos;
         ending = source.find(kEnding, ending + 1)) {
      const std::size_t begin = source.find_last_not_of(kSigns, ending) + 1;
      const std::string key = source.substr(begin, source.find_first_not_of(kSigns, ending) - begin);
      const bool isPutTogether = key.starts_with('_');
      if (!isPutTogether && constants.find(" " + key + "[]") == constants.npos) {
        EXPECT_TRUE(english.Find(key)) << file.path() << " names " << key;
      }
    }
  }
}

}  // namespace
}  // namespace Engine
