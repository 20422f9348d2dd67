#include "tests/walks/runner/English.h"

#include <boost/algorithm/string/replace.hpp>
#include <regex>

#include "engine/core/Data.h"
#include "engine/resources/Assets.h"
#include "engine/ui/text/Localize.h"
#include "engine/ui/text/Text.h"
#include "framework/core/text/StringUtils.h"
#include "framework/services/locale/Localization.h"
#include "game/ui/helpers/UpperCase.h"

namespace Walks::English {
namespace {

struct Translation {
  /// Has a group for each place in the text.
  std::regex Shown;
  /// "{0}" and the like, in the order of these groups.
  std::vector<std::string> Places;
  std::string English;
};

/// As the screen shows a text on one line. Some screens write in capitals.
std::string Simplify(const std::string& text) {
  std::string line = Engine::WithoutTags(text);
  std::ranges::replace(line, '\n', ' ');
  return KT::ToUpper(line);
}

Translation MakeTranslation(const std::string& text, const std::string& english) {
  static const std::regex signs(R"([.*+?^$|()\[\]\\])"), places(R"(\{\d\})");
  Translation made{.English = Simplify(english)};
  const std::string pattern = std::regex_replace(Simplify(text), signs, R"(\$&)");
  for (std::sregex_iterator place(pattern.begin(), pattern.end(), places), end; place != end; ++place)
    made.Places.push_back(place->str());
  made.Shown = std::regex_replace(pattern, places, "(.*)");
  return made;
}

/// "13T 23h" and the like, from each unit to each smaller one.
void AddTimes(std::vector<Translation>& translations, const Engine::Data& english,
              const Engine::Data& texts) {
  constexpr const char* kUnits[] = {"HUD_TIME_DAY_KEY", "HUD_TIME_HOUR_KEY", "HUD_TIME_MINUTE_KEY",
                                    "HUD_TIME_SECOND_KEY"};
  for (auto first = std::begin(kUnits); first != std::end(kUnits); ++first) {
    Translation time;
    std::string shown;
    for (auto unit = first; unit != std::end(kUnits); ++unit) {
      const std::string place = "{" + std::to_string(time.Places.size()) + "}";
      shown += (unit == first ? "(\\d+)" : " ?(\\d+)") + Simplify(texts.Find(*unit).AsText());
      time.English += (unit == first ? "" : " ") + place + Simplify(english.Find(*unit).AsText());
      time.Places.push_back(place);
      time.Shown = shown;
      translations.push_back(time);
    }
  }
}

std::vector<Translation> ReadTranslations(const std::string& language) {
  if (language == Quarrow::Locale::Localization::EnglishIdentifier) return {};
  const auto read = [](const std::string& name) {
    const auto file = Engine::Assets::Get().LoadText("texts/" + name);
    return file ? Engine::Data::Parse(file->Text, name) : Engine::Data();
  };
  // What somebody says stands behind the name.
  std::vector<Translation> translations{MakeTranslation("{0}: {1}", "{0}: {1}")};
  const Engine::Data english = read("en"), texts = read(language);
  for (std::size_t i = 0; i < texts.GetCount(); i++) {
    static const std::regex joined(R"(\{\d\}[ ·/]*\{\d\})");
    const std::string text = texts[i].AsText(), meaning = english.Find(texts.GetName(i)).AsText();
    // What only joins values says nothing.
    if (text != meaning && !std::regex_match(text, joined))
      translations.push_back(MakeTranslation(text, meaning));
  }
  AddTimes(translations, english, texts);
  return translations;
}

std::vector<std::string> Translate(const std::string& text, const std::vector<Translation>& translations) {
  std::vector<std::string> meanings;
  for (const Translation& translation : translations) {
    std::smatch values;
    if (!std::regex_match(text, values, translation.Shown)) continue;
    std::vector<std::string> wordings{translation.English};
    for (std::size_t i = 0; i < translation.Places.size(); i++) {
      const std::string value = values[i + 1].str();
      // A text that is all value leads nowhere.
      std::vector<std::string> words =
          value == text ? std::vector<std::string>() : Translate(value, translations);
      words.push_back(value);
      std::vector<std::string> filled;
      for (const std::string& wording : wordings) {
        for (const std::string& word : words)
          filled.push_back(boost::replace_all_copy(wording, translation.Places[i], word));
      }
      wordings = std::move(filled);
    }
    meanings.insert(meanings.end(), wordings.begin(), wordings.end());
  }
  return meanings;
}

/// Empty while the game speaks English.
const std::vector<std::string>& FindMeanings(const std::string& shown) {
  static std::string language;
  static std::vector<Translation> translations;
  static std::map<std::string, std::vector<std::string>> known;
  const auto& languages = Engine::TextTable::GetLanguages();
  if (!languages.empty() && languages.front() != language) {
    language = languages.front();
    translations = ReadTranslations(language);
    known.clear();
  }
  const auto [place, isNew] = known.try_emplace(shown);
  if (isNew) place->second = Translate(Simplify(shown), translations);
  return place->second;
}

}  // namespace

bool Matches(const std::string& shown, const std::string& meant) {
  const auto fits = [&meant](const std::string& text) {
    return Quarrow::Utils::StringUtils::GlobMatch(meant, text);
  };
  return fits(shown) || std::ranges::any_of(FindMeanings(shown), fits);
}

}  // namespace Walks::English
