#include "game/utils/LocalizationUtils.h"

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

}  // namespace Quarrow::Locale::LocalizationUtils
