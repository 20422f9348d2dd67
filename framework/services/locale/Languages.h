#pragma once

#include <string>
#include <vector>

/// How the languages of phones map to those of the translation project.
namespace Quarrow::Locale::Languages {

// The project's own ids of its two Chinese tables.
inline constexpr const char* SimplifiedChineseServerIdentifier = "zh";
inline constexpr const char* TraditionalChineseServerIdentifier = "tw";

const std::vector<std::string>& DefaultSupportedLanguages();

/// The project's id for a phone's language. Never apply it twice: "zh-Hans" gives "zh", and "zh" gives "tw".
std::string FixLanguage(const std::string& language);
/// The name of the culture in which numbers are written, "en-US"; that of the system for an unknown language.
std::string GetCultureInfo(const std::string& language);
/// What the world calls the language of a table: "zh-Hant" for "tw".
std::string GetCode(const std::string& id);
/// The id among `supported` that comes nearest to a language with or without its country; else English.
std::string Choose(const std::string& language, const std::vector<std::string>& supported);

}  // namespace Quarrow::Locale::Languages
