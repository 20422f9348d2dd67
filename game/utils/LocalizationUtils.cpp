#include "game/utils/LocalizationUtils.h"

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

}  // namespace Quarrow::Locale::LocalizationUtils
