#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "engine/core/Event.h"
#include "framework/core/Error.h"
#include "framework/core/collections/OrderedMap.h"
#include "framework/core/text/Sentence.h"

namespace Quarrow::Locale {

/// The texts of one language, by key. A lookup never fails.
class Localization final : public Engine::Watched {
 public:
  static constexpr const char* EnglishIdentifier = "en";
  static constexpr const char* SpanishIdentifier = "es";
  static constexpr const char* GermanIdentifier = "de";
  static constexpr const char* FrenchIdentifier = "fr";
  static constexpr const char* TurkishIdentifier = "tr";
  static constexpr const char* ItalianIdentifier = "it";
  static constexpr const char* PortugueseIdentifier = "pt";
  static constexpr const char* RussianIdentifier = "ru";
  static constexpr const char* JapaneseIdentifier = "ja";
  static constexpr const char* KoreanIdentifier = "ko";
  static constexpr const char* BrasilianIdentifier = "br";
  static constexpr const char* GalicianIdentifier = "gl";
  static constexpr const char* BasqueIdentifier = "eu";
  static constexpr const char* CatalanIdentifier = "ca";
  static constexpr const char* SimplifiedChineseIdentifier = "zh-Hans";
  static constexpr const char* TraditionalChineseIdentifier = "zh-Hant";
  static constexpr const char* TraditionalHongKongChineseIdentifier = "zh";
  static constexpr const char* SimplifiedChineseIdentifierCountry = "zh-CN";
  static constexpr const char* TraditionalChineseIdentifierCountry = "zh-TW";
  static constexpr const char* TraditionalHongKongChineseIdentifierCountry = "zh-HK";

  using Texts = Utils::OrderedMap<std::string, std::string>;

  Localization();
  /// An empty table, for code that was given none.
  static Localization& GetDefault();

  /// The text of this table, else that of its fallback. A missing key gives the default text or, without one,
  /// the key. While debugging it gives `en<KEY>` instead, also where there is a default text.
  std::string Get(std::string_view key, std::string_view defaultString = {},
                  bool forceNotDebug = false) const;
  /// What to tell the player of an error: the text of its key, else the backend's message.
  std::string Get(const Base::Error& error, std::string_view defaultString = {}) const;
  /// Fills "{0}", "{1}" and so on.
  template <class... T>
  std::string GetWithParams(std::string_view key, const T&... values) const {
    return Utils::FormatSentence(Get(key), values...);
  }

  /// Doesn't ask the fallback.
  bool ContainsKey(std::string_view key) const { return _strings.ContainsKey(key); }
  const Texts& GetStrings() const { return _strings; }
  void Set(std::string_view key, std::string value) { _strings[key] = std::move(value); }
  /// Copies the other table's own entries over those here.
  void Add(const Localization& other);
  /// The language and the fallback stay.
  void Clear() { _strings.Clear(); }

  const std::string& GetLanguage() const { return _language; }
  void SetLanguage(std::string language) { _language = std::move(language); }
  const std::shared_ptr<Localization>& GetFallback() const { return _fallback; }
  void SetFallback(std::shared_ptr<Localization> fallback) { _fallback = std::move(fallback); }
  /// At first, whether this is a build for development.
  bool IsDebug() const { return _debug; }
  void SetIsDebug(bool debug) { _debug = debug; }

  std::string ToString() const;

  /// Raised with a missing key, unless a default text took its place.
  Engine::Event<const std::string&> OnLocalizationError;

 private:
  std::string GetMissing(const std::string& key, std::string_view defaultString, bool forceNotDebug) const;

  Texts _strings;
  std::shared_ptr<Localization> _fallback;
  std::string _language;
  bool _debug;
};

}  // namespace Quarrow::Locale
