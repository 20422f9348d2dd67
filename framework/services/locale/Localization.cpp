#include "framework/services/locale/Localization.h"

#include "framework/core/Log.h"

namespace Quarrow::Locale {

Localization::Localization() : _debug(Base::DebugUtils::IsDebugBuild()) {}

Localization& Localization::GetDefault() {
  static Localization empty;
  // Nothing ever fills it, so a missing key is no fault to be marked.
  empty.SetIsDebug(false);
  return empty;
}

std::string Localization::Get(std::string_view key, std::string_view defaultString,
                              bool forceNotDebug) const {
  const std::string* text = _strings.Find(key);
  if (!text && _fallback) text = _fallback->_strings.Find(key);
  return text ? *text : GetMissing(std::string(key), defaultString, forceNotDebug);
}

std::string Localization::Get(const Base::Error& error, std::string_view defaultString) const {
  if (!error.ClientLocalize.empty() && ContainsKey(error.ClientLocalize)) return Get(error.ClientLocalize);
  if (!_debug && !error.ClientMsg.empty()) return error.ClientMsg;
  return GetMissing(error.ClientLocalize, defaultString, false);
}

std::string Localization::GetMissing(const std::string& key, std::string_view defaultString,
                                     bool forceNotDebug) const {
  const bool isMarked = _debug && !forceNotDebug && !key.empty();
  if (!isMarked && !defaultString.empty()) return std::string(defaultString);
  OnLocalizationError(key);
  return isMarked ? _language + '<' + key + '>' : key;
}

void Localization::Add(const Localization& other) {
  for (const auto& [key, text] : other._strings) Set(key, text);
}

std::string Localization::ToString() const {
  return Utils::Format("Quarrow.Locale.Localization ({0} elements)", _strings.GetCount());
}

}  // namespace Quarrow::Locale
