#pragma once

#include "framework/core/text/Sentence.h"
#include "game/utils/LocalizationUtils.h"
#include "game/utils/texts/LocalizationKeys.h"

namespace KT {

namespace Keys = LocalizationKeys;
using Quarrow::Locale::LocalizationUtils::LocalizeDecimals;

/// The player's text for a key, with values in the places of "{0}", "{1}" and so on:
///
///     _title->SetText(Localize(Keys::HUD_LEVEL_1ARG_KEY, level));
template <class... T>
std::string Localize(const std::string& key, const T&... values) {
  std::string text = Quarrow::Locale::LocalizationUtils::GetLocalizedString(key);
  if constexpr (sizeof...(T) > 0) return Quarrow::Utils::FormatSentence(text, values...);
  return text;
}

/// The same for a key that has a text to fall back on.
inline std::string LocalizeOr(const std::string& key, const std::string& defaultValue) {
  return Quarrow::Locale::LocalizationUtils::GetLocalizedString(key, defaultValue);
}

/// For a text from elsewhere, which may be a key: what is none is shown as it is.
inline std::string LocalizeIfKey(const std::string& text) {
  return Quarrow::Locale::LocalizationUtils::GetLocalizedString(text, text, true);
}

}  // namespace KT
