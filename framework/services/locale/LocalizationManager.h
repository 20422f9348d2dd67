#pragma once

#include "engine/core/Ref.h"
#include "framework/core/platform/BackendEnvironment.h"
#include "framework/core/scheduling/IUpdateScheduler.h"
#include "framework/services/locale/ILocalizationManager.h"
#include "framework/tracking/IEventTracker.h"

namespace Quarrow::AppEvents {
class IAppEvents;
}
namespace Quarrow::Hardware {
struct IAppInfo;
}
namespace Quarrow::Network {
class HttpResponse;
class IHttpClient;
class IHttpConnection;
}  // namespace Quarrow::Network

namespace Quarrow::Locale {

/// The steps of loading that analytics is told of, under these names.
enum class LocalizationEvents : int {
  start_load_local_localization = 1000,
  load_local_localization_ok = 1001,
  load_local_loalization_ko_not_exist_file = 1002,
  start_download_localization = 2010,
  language_not_exist = 2011,
  send_download_petition_localization = 2012,
  response_download_localization_not_updated = 2013,
  response_download_localization_time_out = 2014,
  response_download_localization_empty_json = 2015,
  response_download_localization_etag_empty = 2016,
  response_download_localization_updated_file = 2017,
  response_download_localization_remove_old_localization = 2018,
  load_downloaded_localization_ok = 2020,
  load_downloaded_loalization_ko_not_exist_file = 2021
};
BOOST_DESCRIBE_ENUM(LocalizationEvents, start_load_local_localization, load_local_localization_ok,
                    load_local_loalization_ko_not_exist_file, start_download_localization, language_not_exist,
                    send_download_petition_localization, response_download_localization_not_updated,
                    response_download_localization_time_out, response_download_localization_empty_json,
                    response_download_localization_etag_empty, response_download_localization_updated_file,
                    response_download_localization_remove_old_localization, load_downloaded_localization_ok,
                    load_downloaded_loalization_ko_not_exist_file)

/// Takes each table from the download cache or, where that has none, from the copy that ships with the app.
/// Once the game has loaded it asks the translation server for a newer one. A cache file carries the server's
/// etag in its name, so that the server can answer "not modified". A download that fails is repeated.
class LocalizationManager final : public ILocalizationManager,
                                  public Utils::IUpdateable,
                                  public Engine::Watched {
 public:
  static constexpr float DefaultTimeout = 20;
  /// In seconds.
  static constexpr float RetryInterval = 30;
  static constexpr const char* DefaultBundleDir = "localization";
  static constexpr const char* JsonExtension = ".json";

  /// Which tables are exported for the labels of the interface after each load.
  enum class CsvMode : int { WriteCsv = 0, WriteCsvWithAllSupportedLanguages = 1, NoCsv = 2 };
  BOOST_DESCRIBE_NESTED_ENUM(CsvMode, WriteCsv, WriteCsvWithAllSupportedLanguages, NoCsv)
  using CsvLoadedDelegate = Engine::Callback<void(const std::string& csv)>;
  using Action = Engine::Callback<void()>;

  /// Where the translation project keeps its tables.
  struct LocationData {
    static constexpr const char* DefaultProjectId = "ebl";

    /// Scheme and host. Without them every download fails.
    std::string ServerUrl;
    std::string ProjectId = DefaultProjectId;
    /// The project has one set of tables for all platforms, under this name.
    std::string Platform = "ios";
    /// These two are part of each address, which therefore is never logged or tracked.
    std::string SecretKeyDev;
    std::string SecretKeyProd;
    /// As the settings name them. Addresses go by the type of the backend instead.
    std::string EnvironmentId = "dev";
    std::string SecretKey;

    /// Fills in "<PROJ>", "<PLAT>", "<ENV>", "<KEY>" and "<LANG>".
    std::string Format(std::string pattern, const std::string& language, Base::EnvironmentType type) const;
    /// The path on the server.
    std::string GetUrl(const std::string& language, Base::EnvironmentType type) const;
  };

  explicit LocalizationManager(CsvMode csvMode = CsvMode::NoCsv, CsvLoadedDelegate csvLoaded = {});

  // What the installer sets.
  Network::IHttpClient* HttpClient = nullptr;
  const Hardware::IAppInfo* AppInfo = nullptr;
  /// Without one, no download is repeated.
  Utils::IUpdateScheduler* Scheduler = nullptr;
  ServerEvents::TrackEventDelegate TrackEvent;
  Base::EnvironmentType EnvironmentType = Base::EnvironmentType::Production;
  LocationData Location;
  /// The directory of the shipped tables, within the assets.
  std::string BundleDir = DefaultBundleDir;
  /// Of a download, in seconds.
  float Timeout = DefaultTimeout;
  /// For tools: every table that loads is written over the shipped one, until `Load` has run.
  bool CopyAllFilesToBundleFolder = false;
  /// The manager loads when these say that the game has.
  void SetAppEvents(AppEvents::IAppEvents* appEvents);

  const std::vector<std::string>& GetSupportedLanguages() const override { return _supportedLanguages; }
  void SetSupportedLanguages(std::vector<std::string> languages) override;
  const std::string& GetCurrentLanguage() const override { return _currentLanguage; }
  void SetCurrentLanguage(const std::string& language) override;
  const std::string& GetSelectedLanguage() const override { return _selectedLanguage; }
  Localization& GetLocalization() const override { return *_localization; }
  void Load() override;
  void Dispose() override;

  /// English, unless another one is set.
  std::string GetFallbackLanguage() const;
  void SetFallbackLanguage(std::string language) { _fallbackLanguage = std::move(language); }
  // Names of cultures: "pt-BR".
  const std::string& GetCurrentCultureInfo() const { return _currentCultureInfo; }
  const std::string& GetSelectedCultureInfo() const { return _selectedCultureInfo; }

  /// Chooses again from the selected language, or from the app's, and loads what the device has.
  void UpdateDefaultLanguage();
  /// Selects the language, an empty text being the app's, and gives the supported one that comes nearest.
  std::string GetSupportedLanguage(std::string language);

  /// `isLocal` tells analytics that no download went before.
  bool LoadCurrentLanguage(bool isLocal);
  /// A damaged cache file is deleted, so that the next load takes the shipped table.
  bool LoadLocalizationData(Localization& table, const std::string& language, bool isLocal);
  /// The cache file; empty without one.
  std::string FindLocalizationFile(const std::string& language) const;
  std::string GetLocalizationPathPrefix(const std::string& language) const;
  /// A column for each table, and a line for each key of the first table and of its fallback.
  static std::string LocalizationsToCsv(const Localizations& tables);

  /// `finish` runs whatever comes of it.
  void DownloadLocalization(const std::string& language, Action finish);
  void DownloadCurrentLanguage();
  /// One after another; `Loaded` is then raised with all of them.
  void DownloadSupportedLanguages(Action finish = {});
  std::string FindLanguageEtag(const std::string& language) const;
  /// Repeats the download.
  void Update() override;

 private:
  void TrackStep(LocalizationEvents step) const;
  void TrackMissingKey(const std::string& key) const;

  std::shared_ptr<Localization> MakeTable();
  void OnLanguagesLoaded(Localizations tables, bool isLocal);
  void OnLocalizationDownload(const Network::HttpResponse& response, const std::string& language);
  void StoreDownload(const std::string& language, const std::string& etag, const std::string& body);
  void DownloadFrom(std::size_t next, Localizations tables, Action finish);

  CsvMode _csvMode;
  CsvLoadedDelegate _csvLoaded;
  std::shared_ptr<Localization> _localization = MakeTable();
  std::vector<std::string> _supportedLanguages;
  /// The project's ids for them, each once.
  std::vector<std::string> _supportedIds;
  std::string _currentLanguage, _selectedLanguage, _fallbackLanguage;
  std::string _currentCultureInfo, _selectedCultureInfo;
  std::string _cachePath, _assetsPath;
  Engine::Ref<AppEvents::IAppEvents> _appEvents;
  std::shared_ptr<Network::IHttpConnection> _connection;
  bool _running = false;
};

}  // namespace Quarrow::Locale
