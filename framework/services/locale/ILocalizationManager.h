#pragma once

#include <vector>

#include "framework/core/IDisposable.h"
#include "framework/services/locale/Localization.h"

namespace Quarrow::Locale {

/// Tables by their language, the current one first.
using Localizations = Utils::OrderedMap<std::string, std::shared_ptr<Localization>>;

/// Chooses the player's language and keeps its texts loaded. Disposed, it keeps its texts and can be used on.
class ILocalizationManager : public virtual IDisposable {
 public:
  virtual const std::vector<std::string>& GetSupportedLanguages() const = 0;
  /// Doesn't choose the language again.
  virtual void SetSupportedLanguages(std::vector<std::string> languages) = 0;
  /// The language of the loaded table: "br".
  virtual const std::string& GetCurrentLanguage() const = 0;
  /// Chooses the supported language that comes nearest, and loads it. An empty text means the device's.
  virtual void SetCurrentLanguage(const std::string& language) = 0;
  /// The language as it was asked for: "pt-BR".
  virtual const std::string& GetSelectedLanguage() const = 0;
  /// Always the same table; every load refills it.
  virtual Localization& GetLocalization() const = 0;
  /// Loads what the device has, then asks the translation server for newer texts. Runs once.
  virtual void Load() = 0;

  Engine::Event<const Localizations&> Loaded;
};

}  // namespace Quarrow::Locale
