#include "engine/core/Files.h"
#include "framework/backend/http/BackendAnswer.h"
#include "framework/backend/http/IHttpClient.h"
#include "framework/backend/http/Secrets.h"
#include "framework/core/platform/FileUtils.h"
#include "framework/core/text/StringUtils.h"
#include "framework/services/locale/LocalizationManager.h"

/// The half of the localization manager that talks to the translation server.
namespace Quarrow::Locale {

using Network::HttpResponse;
using enum LocalizationEvents;

/// Without its quotes, and without the mark of a weak one, which a server that packs its answers adds: to
/// "If-None-Match" the two kinds are equal. It becomes part of a file's name, so one that no name may hold
/// counts as none.
static std::string ReadEtag(const HttpResponse& response) {
  constexpr std::size_t kLongest = 160;
  std::string etag = response.GetHeader("Etag");
  if (etag.starts_with("W/")) etag.erase(0, 2);
  std::erase(etag, '"');
  const auto isForbidden = [](unsigned char sign) { return sign < ' ' || std::strchr("/\\:*?<>|", sign); };
  return etag.size() > kLongest || std::ranges::any_of(etag, isForbidden) ? std::string() : etag;
}

/// What files a server lacks, or keeps to itself, it says with a page of any kind. Behind HTTP's own refusals
/// lie the client's, which say nothing of the file.
static bool IsRefused(const HttpResponse& response) {
  const int status = response.GetStatusCode();
  return status >= static_cast<int>(HttpResponse::StatusCodeType::BadRequestError) &&
         status < static_cast<int>(HttpResponse::StatusCodeType::UnknownError) &&
         !response.HasRecoverableError();
}

std::string LocalizationManager::LocationData::GetUrl(const std::string& language,
                                                      Base::EnvironmentType type) const {
  return Format("/deploy/<PROJ>/<PLAT>/<ENV>/<PROJ>_<PLAT>_<LANG>_<ENV>_<KEY>.json", language, type);
}

std::string LocalizationManager::FindLanguageEtag(const std::string& language) const {
  const std::string file = FindLocalizationFile(language);
  if (file.empty()) return {};
  const std::size_t begin = file.rfind('_') + 1;
  return file.substr(begin, file.rfind('.') - begin);
}

void LocalizationManager::DownloadLocalization(const std::string& language, Action finish) {
  TrackStep(start_download_localization);
  const auto url = Engine::Uri::TryParse(
      Utils::StringUtils::CombineUri(Location.ServerUrl, Location.GetUrl(language, EnvironmentType)));
  if (language.empty() || !url || !HttpClient) {
    TrackStep(language.empty() ? language_not_exist : response_download_localization_time_out);
    return finish();
  }

  Network::Secrets::AddKey(Location.Format("<KEY>", language, EnvironmentType));
  Network::HttpRequest request(*url);
  if (const std::string etag = FindLanguageEtag(language); !etag.empty())
    request.AddHeader("If-None-Match", '"' + etag + '"');
  request.SetAcceptCompressed(true);
  request.SetTimeout(Timeout);
  TrackStep(send_download_petition_localization);
  const auto onResponse = [this, language, finish](const HttpResponse& received) {
    const HttpResponse& response = IsRefused(received) ? received : Network::FromBackend(received);
    _connection = nullptr;
    OnLocalizationDownload(response, language);
    if (response.HasRecoverableError() && _running && Scheduler)
      Scheduler->Add(this, Utils::UpdateableTimeMode::RealTime, RetryInterval);
    finish();
  };
  _connection = HttpClient->Send(std::move(request), {this, onResponse});
}

void LocalizationManager::Update() {
  Scheduler->Remove(this);
  const std::string before = FindLanguageEtag(_currentLanguage);
  // Loading a table takes a while, and a battle may be running.
  const auto loadWhatIsNew = [this, before] {
    if (FindLanguageEtag(_currentLanguage) != before) LoadCurrentLanguage(false);
  };
  DownloadLocalization(_currentLanguage, {this, loadWhatIsNew});
}

void LocalizationManager::OnLocalizationDownload(const HttpResponse& response, const std::string& language) {
  if (response.HasStatus(HttpResponse::StatusCodeType::NotModified))
    return TrackStep(response_download_localization_not_updated);
  if (response.HasError()) return TrackStep(response_download_localization_time_out);
  try {
    if (response.GetBody().empty()) return TrackStep(response_download_localization_empty_json);
  } catch (const Engine::FormatError& damage) {
    LOG_X(damage);
    return TrackStep(response_download_localization_time_out);
  }
  const std::string etag = ReadEtag(response);
  if (etag.empty()) return TrackStep(response_download_localization_etag_empty);
  StoreDownload(language, etag, response.GetBody());
}

void LocalizationManager::StoreDownload(const std::string& language, const std::string& etag,
                                        const std::string& body) {
  const std::string oldFile = FindLocalizationFile(language);
  const std::string file = GetLocalizationPathPrefix(language) + etag + JsonExtension;
  if (!Engine::WriteFile(file, body))
    return LOG_E("Localization", "The table of \"" + language + "\" can't be stored");
  TrackStep(response_download_localization_updated_file);
  if (oldFile.empty() || oldFile == file) return;
  TrackStep(response_download_localization_remove_old_localization);
  Utils::FileUtils::DeleteFile(oldFile);
}

void LocalizationManager::DownloadCurrentLanguage() {
  const auto loadOrFetchFallback = [this] {
    if (LoadCurrentLanguage(false)) return;
    DownloadLocalization(GetFallbackLanguage(), {this, [this] { LoadCurrentLanguage(false); }});
  };
  DownloadLocalization(_currentLanguage, {this, loadOrFetchFallback});
}

void LocalizationManager::DownloadSupportedLanguages(Action finish) {
  DownloadFrom(0, {}, std::move(finish));
}

void LocalizationManager::DownloadFrom(std::size_t next, Localizations tables, Action finish) {
  if (!_running || next >= _supportedIds.size()) {
    OnLanguagesLoaded(std::move(tables), false);
    return finish();
  }
  const std::string language = _supportedIds[next];
  DownloadLocalization(language, {this, [=, this]() mutable {
                                    tables[language] = MakeTable();
                                    LoadLocalizationData(*tables[language], language, false);
                                    DownloadFrom(next + 1, std::move(tables), finish);
                                  }});
}

}  // namespace Quarrow::Locale
