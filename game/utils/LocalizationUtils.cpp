#include "game/utils/LocalizationUtils.h"

#include <boost/algorithm/string/replace.hpp>

#include "engine/core/Text.h"
#include "framework/core/text/Format.h"

namespace Quarrow::Locale::LocalizationUtils {

static Lookup& Present() {
  static Lookup lookup;
  return lookup;
}

void SetLookup(Lookup lookup) {
  Present() = std::move(lookup);
}

std::string GetLocalizedString(const std::string& key, const std::string& defaultValue, bool forceNotDebug) {
  const std::string& fallback = defaultValue.empty() ? key : defaultValue;
  return Present() ? Present()(key, fallback, forceNotDebug) : fallback;
}

std::string GetLocalizationWithParams(const std::string& key, const std::vector<std::string>& values) {
  return Quarrow::Utils::Format(GetLocalizedString(key), values);
}

std::string LocalizeDecimals(std::string number) {
  boost::replace_all(number, ".", GetLocalizedString("HUD_DECIMAL_SIGN_KEY", "."));
  return number;
}

std::string ChooseForm(std::string_view forms, std::int64_t count) {
  const std::vector<std::string> all = Engine::Split(forms, '|');
  if (all.size() < 3) return count == 1 ? all.front() : all.back();
  const std::int64_t last = count / 10 % 10 == 1 ? 0 : count % 10;
  return all[last == 1 ? 0 : last >= 2 && last <= 4 ? 1 : 2];
}

}  // namespace Quarrow::Locale::LocalizationUtils
