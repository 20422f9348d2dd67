#include "framework/services/locale/LocalizationManager.h"

#include <boost/algorithm/string/predicate.hpp>
#include <boost/algorithm/string/replace.hpp>

#include "framework/attributes/AttrList.h"
#include "framework/attributes/MakeDic.h"
#include "framework/backend/http/IHttpClient.h"
#include "framework/core/platform/FileUtils.h"
#include "framework/core/platform/IDeviceInfo.h"
#include "framework/core/platform/PathsManager.h"
#include "framework/core/text/Utf8.h"
#include "framework/services/WholeJson.h"
#include "framework/services/appevents/IAppEvents.h"
#include "framework/services/locale/Languages.h"

namespace Quarrow::Locale {
namespace {

using Attributes::MakeDic;
using boost::algorithm::replace_all;
namespace FileUtils = Utils::FileUtils;
namespace PathsManager = Utils::PathsManager;

void AddTexts(Localization& table, const Attributes::Attr& texts) {
  for (const auto& [key, value] : texts.AsDic()->GetEntries()) {
    std::string text = value ? value->AsValue()->ToString() : std::string();
    replace_all(text, "\\n", "\n");
    replace_all(text, "\\t", "\t");
    table.Set(key, std::move(text));
  }
}

/// A file holds one object of texts, or a list of such. A cache file that is cut off must not pass: the
/// server would call it up to date for as long as its etag lasts.
void ReadTable(Localization& table, const std::vector<std::uint8_t>& bytes) {
  const auto document =
      Attributes::ParseWholeJson(Utils::Utf8::Repair(std::string(bytes.begin(), bytes.end())));
  if (document->IsDic()) return AddTexts(table, *document);
  for (const auto& texts : document->AsList()->GetElements()) {
    if (texts) AddTexts(table, *texts);
  }
}

}  // namespace

std::string LocalizationManager::LocationData::Format(std::string pattern, const std::string& language,
                                                      Base::EnvironmentType type) const {
  const bool isLive =
      type == Base::EnvironmentType::Production || type == Base::EnvironmentType::PreProduction;
  replace_all(pattern, "<PROJ>", ProjectId);
  replace_all(pattern, "<PLAT>", Platform);
  replace_all(pattern, "<ENV>", isLive ? "prod" : "dev");
  replace_all(pattern, "<KEY>", isLive ? SecretKeyProd : SecretKeyDev);
  replace_all(pattern, "<LANG>", language);
  return pattern;
}

LocalizationManager::LocalizationManager(CsvMode csvMode, CsvLoadedDelegate csvLoaded)
    : _csvMode(csvMode), _csvLoaded(std::move(csvLoaded)) {
  SetSupportedLanguages(Languages::DefaultSupportedLanguages());
  PathsManager::CallOnLoaded({this, [this] {
                                _cachePath =
                                    PathsManager::Combine(PathsManager::TemporaryDataPath(), "localization");
                                _assetsPath = PathsManager::StreamingAssetsPath();
                                FileUtils::CreateDirectory(_cachePath);
                              }});
}

void LocalizationManager::SetAppEvents(AppEvents::IAppEvents* appEvents) {
  const Action load{this, &LocalizationManager::Load};
  if (_appEvents) _appEvents->GetGameWasLoaded().Remove(load);
  _appEvents = appEvents;
  if (_appEvents) _appEvents->GetGameWasLoaded().Add(0, load);
}

void LocalizationManager::Load() {
  if (std::exchange(_running, true)) return;
  TrackStep(LocalizationEvents::start_load_local_localization);
  LoadCurrentLanguage(true);
  CopyAllFilesToBundleFolder = false;
  DownloadCurrentLanguage();
}

void LocalizationManager::Dispose() {
  if (_connection) std::exchange(_connection, nullptr)->Release();
  if (Scheduler) Scheduler->Remove(this);
  _running = false;
  SetAppEvents(nullptr);
}

// ---- choosing the language ----

void LocalizationManager::SetSupportedLanguages(std::vector<std::string> languages) {
  _supportedLanguages = std::move(languages);
  _supportedIds.clear();
  for (const std::string& language : _supportedLanguages) {
    std::string id = Languages::FixLanguage(language);
    if (std::ranges::count(_supportedIds, id) == 0) _supportedIds.push_back(std::move(id));
  }
}

std::string LocalizationManager::GetFallbackLanguage() const {
  return _fallbackLanguage.empty() ? Localization::EnglishIdentifier : _fallbackLanguage;
}

std::string LocalizationManager::GetSupportedLanguage(std::string language) {
  if (language.empty()) {
    if (!AppInfo) return {};
    language = AppInfo->GetLanguage();
    if (const std::string country = AppInfo->GetCountry(); !country.empty()) language += '-' + country;
  }
  _selectedLanguage = language;
  _selectedCultureInfo = Languages::GetCultureInfo(language);
  std::string chosen = Languages::Choose(language, _supportedIds);
  _currentCultureInfo = Languages::GetCultureInfo(chosen);
  return chosen;
}

void LocalizationManager::SetCurrentLanguage(const std::string& language) {
  const std::string chosen = GetSupportedLanguage(language);
  if (std::exchange(_currentLanguage, chosen) == chosen) return;
  if (_running) {
    DownloadCurrentLanguage();
  } else {
    LoadCurrentLanguage(true);
  }
}

void LocalizationManager::UpdateDefaultLanguage() {
  _currentLanguage = GetSupportedLanguage(_selectedLanguage);
  // A damaged download is gone after the first try, and labels shouldn't wait for the login to have texts.
  if (!LoadCurrentLanguage(true)) LoadCurrentLanguage(true);
}

// ---- loading tables ----

std::shared_ptr<Localization> LocalizationManager::MakeTable() {
  auto table = Engine::Make<Localization>();
  table->OnLocalizationError.Add({this, &LocalizationManager::TrackMissingKey});
  return table;
}

bool LocalizationManager::LoadCurrentLanguage(bool isLocal) {
  _localization->SetFallback(MakeTable());
  LoadLocalizationData(*_localization->GetFallback(), GetFallbackLanguage(), isLocal);
  if (!LoadLocalizationData(*_localization, _currentLanguage, isLocal)) return false;
  Localizations tables;
  tables.Add(_currentLanguage, _localization);
  OnLanguagesLoaded(std::move(tables), isLocal);
  return true;
}

bool LocalizationManager::LoadLocalizationData(Localization& table, const std::string& language,
                                               bool isLocal) {
  using enum LocalizationEvents;
  table.Clear();
  table.SetLanguage(language);
  const std::string cached = FindLocalizationFile(language);
  const std::string shipped =
      PathsManager::Combine(PathsManager::Combine(_assetsPath, BundleDir), language + JsonExtension);
  const std::string& file = cached.empty() ? shipped : cached;
  if (!FileUtils::ExistsFile(file)) {
    TrackStep(isLocal ? load_local_loalization_ko_not_exist_file
                      : load_downloaded_loalization_ko_not_exist_file);
    return false;
  }

  std::vector<std::uint8_t> bytes;
  try {
    // A download for another version of the game may lack texts that this one shows.
    if (!cached.empty() && FileUtils::ExistsFile(shipped)) ReadTable(table, FileUtils::ReadAllBytes(shipped));
    ReadTable(table, bytes = FileUtils::ReadAllBytes(file));
  } catch (const std::exception&) {
    LOG_E("Localization", "The table of \"" + language + "\" is damaged");
    if (!cached.empty()) FileUtils::DeleteFile(cached);
    return false;
  }
  if (CopyAllFilesToBundleFolder) FileUtils::WriteAllBytes(shipped, bytes);
  TrackStep(isLocal ? load_local_localization_ok : load_downloaded_localization_ok);
  return true;
}

std::string LocalizationManager::GetLocalizationPathPrefix(const std::string& language) const {
  return PathsManager::Combine(
      _cachePath, Location.Format("<PROJ>_localization_<PLAT>_<ENV>_<LANG>_", language, EnvironmentType));
}

std::string LocalizationManager::FindLocalizationFile(const std::string& language) const {
  const auto files = FileUtils::GetFilesInDirectory(_cachePath);
  if (!files) return {};
  const std::string prefix = GetLocalizationPathPrefix(language);
  for (const std::string& file : *files) {
    if (file.starts_with(prefix) && boost::algorithm::iends_with(file, JsonExtension)) return file;
  }
  return {};
}

void LocalizationManager::OnLanguagesLoaded(Localizations tables, bool isLocal) {
  if (_csvMode == CsvMode::WriteCsvWithAllSupportedLanguages) {
    for (const std::string& language : _supportedIds) {
      if (tables.ContainsKey(language)) continue;
      const std::shared_ptr<Localization> table = MakeTable();
      if (LoadLocalizationData(*table, language, isLocal)) tables.Add(language, table);
    }
  }
  if (_csvMode != CsvMode::NoCsv) _csvLoaded(LocalizationsToCsv(tables));
  Loaded(tables);
}

std::string LocalizationManager::LocalizationsToCsv(const Localizations& tables) {
  std::string csv = "KEY";
  for (const auto& [language, table] : tables) csv += ',' + language;
  csv += '\n';
  if (tables.IsEmpty()) return csv;

  const auto addLine = [&](const std::string& key) {
    csv += key;
    for (const auto& [language, table] : tables) {
      std::string text = table->Get(key);
      replace_all(text, "\n", "\\n");
      replace_all(text, "\t", "\\t");
      csv += ",\"" + text + '"';
    }
    csv += '\n';
  };
  const Localization& first = *tables.begin()->second;
  for (const auto& [key, text] : first.GetStrings()) addLine(key);
  if (const auto& fallback = first.GetFallback()) {
    for (const auto& [key, text] : fallback->GetStrings()) {
      if (!first.ContainsKey(key)) addLine(key);
    }
  }
  return csv;
}

// ---- analytics ----

void LocalizationManager::TrackStep(LocalizationEvents step) const {
  const auto data = MakeDic({{"id", static_cast<int>(step)}, {"name", Engine::GetEnumName(step)}});
  TrackEvent("localization.steps", MakeDic({{"step", data}}), {});
}

void LocalizationManager::TrackMissingKey(const std::string& key) const {
  TrackEvent("errors.localization", MakeDic({{"localization", MakeDic({{"key", key}})}}), {});
}

}  // namespace Quarrow::Locale
