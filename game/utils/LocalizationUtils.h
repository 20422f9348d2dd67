#pragma once

#include <string>
#include <vector>

#include "engine/core/Callback.h"

/// Texts of the player's language, by key.
namespace Quarrow::Locale::LocalizationUtils {

/// Finds the text of a key, or gives the fallback. `forceNotDebug` keeps a debug build from showing the
/// language and the key where the text is missing.
using Lookup =
    Engine::Callback<std::string(const std::string& key, const std::string& fallback, bool forceNotDebug)>;

/// Set by whoever loads the texts. Without one, or once it is gone, every text is its fallback.
void SetLookup(Lookup lookup);

/// A key without a text gives the default, or the key itself where the default is empty.
std::string GetLocalizedString(const std::string& key, const std::string& defaultValue = {},
                               bool forceNotDebug = false);

/// The text of the key with the values in the places of "{0}", "{1}" and so on. Throws `FormatError` where
/// the text asks for more values.
std::string GetLocalizationWithParams(const std::string& key, const std::vector<std::string>& values);

/// "1.5" as the player's language writes it, such as "1,5".
std::string LocalizeDecimals(std::string number);

/// The form of a word for so many things. The text holds one for a single thing and one for more, "gem|gems",
/// and in Slavic languages one for 2 to 4 between them.
std::string ChooseForm(std::string_view forms, std::int64_t count);

}  // namespace Quarrow::Locale::LocalizationUtils
