/*
 * Reports two kinds of trouble to the backend. Exceptions of this run come from the log or from a
 * caller, are saved as files, and leave in batches through `Update`. Crashes of earlier runs are
 * gathered by `ReadPendingCrashes`, announced through `TrackEvent`, saved as files and then
 * uploaded by `SendCrashes`, so the gathering has to come first. A readable file is removed once
 * the backend has answered without an error, which lets a later pass or run try again.
 * `CrashPreferences` carries the retry counts and the state of the last session from one run to
 * the next.
 */
#include "framework/services/crash/BaseCrashReporter.h"

#include "framework/attributes/AttrList.h"
#include "framework/attributes/JsonAttrSerializer.h"
#include "framework/attributes/MakeDic.h"
#include "framework/backend/http/BackendAnswer.h"
#include "framework/backend/http/IHttpClient.h"
#include "framework/backend/login/ILoginData.h"
#include "framework/core/Log.h"
#include "framework/core/TimeUtils.h"
#include "framework/core/math/RandomUtils.h"
#include "framework/core/platform/IDeviceInfo.h"
#include "framework/core/platform/PathsManager.h"
#include "framework/core/scheduling/StepCallback.h"
#include "framework/services/appevents/IAppEvents.h"
#include "framework/services/crash/CrashPreferences.h"

namespace Quarrow::Crash {

using Attributes::MakeDic;
using Network::HttpRequest;
using Network::HttpResponse;

// Subscribes in its own name, not the reporter's, so `SetAppEvents` lets go of earlier events by
// replacing this object. The lambdas hold the reporter by reference, so it has to outlive the
// listener.
class BaseCrashReporter::AppListener final : public Engine::Watched {
 public:
  AppListener(BaseCrashReporter& reporter, AppEvents::IAppEvents& events) {
    events.ReceivedMemoryWarning.Add({this, [&reporter] { reporter.OnMemoryWarning(); }});
    // Outlasts the process: if the app dies in the background, the next run sees the flag and
    // doesn't take the end for a lack of memory.
    events.GetWillGoBackground().Add(0, {this, [] { CrashPreferences::SetWasOnBackground(true); }});
    events.GetWasOnBackground().Add(0, {this, [&reporter] {
                                          CrashPreferences::SetWasOnBackground(false);
                                          reporter.Update();
                                        }});
    // An exception that was already reported may be reported again in the new level.
    events.LevelWasLoaded.Add({this, [&reporter](int) { reporter.ClearUniqueExceptions(); }});
    events.ApplicationQuit.Add({this, [&reporter] { reporter._breadcrumbManager->RemoveData(); }});
    events.GetGameWasLoaded().Add(0, {this, [&reporter] { reporter.OnGameWasLoaded(); }});
  }
};

static std::string GetReportFolder(const char* name) {
  return Utils::PathsManager::Combine(Utils::PathsManager::AppPersistentDataPath(), name);
}

// `_wasActiveInLastSession` has to be read here, before `Enable` and the background listeners
// overwrite the same preferences for this run. `_breadcrumbManager` falls back to a member and is
// never null.
BaseCrashReporter::BaseCrashReporter(Utils::IUpdateScheduler* updateScheduler,
                                     Network::IHttpClient* httpClient,
                                     const Hardware::IDeviceInfo& deviceInfo,
                                     IBreadcrumbManager* breadcrumbManager, Alert::IAlertView* alertView)
    : _updateScheduler(updateScheduler),
      _httpClient(httpClient),
      _deviceInfo(deviceInfo),
      _breadcrumbManager(breadcrumbManager ? breadcrumbManager : &_noBreadcrumbs),
      _alertViewPrototype(alertView),
      _exceptionStorage(GetReportFolder("logs/exceptions")),
      _crashStorage(GetReportFolder("logs/crashes")),
      _wasActiveInLastSession(!CrashPreferences::WasOnBackground() && CrashPreferences::WasEnabled()) {
  CheckAppVersion();
}

std::string BaseCrashReporter::GetAppVersion() const {
  return Engine::Require(_deviceInfo.GetAppInfo())->GetVersion();
}

// With "1.2" stored and "1.3" running, the app was updated; with nothing stored it is a first run
// and was not. The new version is stored last, after the comparison.
void BaseCrashReporter::CheckAppVersion() {
  const std::string last = CrashPreferences::GetLastAppVersion();
  const std::string current = GetAppVersion();
  _appWasUpdated = !last.empty() && last != current;
  _breadcrumbManager->Log("App Version: " + current);
  if (_appWasUpdated) _breadcrumbManager->Log("App Was Updated. Last Version: " + last);
  CrashPreferences::SetLastAppVersion(current);
}

void BaseCrashReporter::SetAppEvents(AppEvents::IAppEvents* appEvents) {
  _appListener = appEvents ? Engine::Make<AppListener>(*this, *appEvents) : nullptr;
}

// Runs after a restart too. `Enable` then returns at once if the reporter is running, but the
// crashes get another attempt.
void BaseCrashReporter::OnGameWasLoaded() {
  Enable();
  SendCrashesAfterLogin();
}

// Prepares for a kill that would leave no time to write: the timestamp is there for the next run's
// out-of-memory report, and the breadcrumbs go to disk now. The flag keeps `SendCrashes` from
// resetting the timestamp.
void BaseCrashReporter::OnMemoryWarning() {
  CrashPreferences::SetLastMemoryWarningTimestamp(Utils::TimeUtils::GetTimestamp());
  _memoryWarningReceivedThisSession = true;
  _breadcrumbManager->Log("Memory Warning");
  _breadcrumbManager->DumpToFile();
}

bool BaseCrashReporter::WasEnabled() const {
  return CrashPreferences::WasEnabled();
}

void BaseCrashReporter::Enable() {
  if (_running) return;
  CrashPreferences::SetWasEnabled(true);
  // Without a scheduler it never counts as enabled, and may come here again.
  Utils::LogCallbackHandler::UnregisterLogCallback({this, &BaseCrashReporter::HandleLog});
  Utils::LogCallbackHandler::RegisterLogCallback({this, &BaseCrashReporter::HandleLog});
  if (_updateScheduler) {
    _updateScheduler->Add(this, Utils::UpdateableTimeMode::GameTimeUnscaled, SendInterval);
    _running = true;
  }
  OnEnable();
}

// The preference is stored, so unless the reporter is enabled again, the next run won't infer an
// out-of-memory end from this one.
void BaseCrashReporter::Disable() {
  CrashPreferences::SetWasEnabled(false);
  Utils::LogCallbackHandler::UnregisterLogCallback({this, &BaseCrashReporter::HandleLog});
  if (_updateScheduler) _updateScheduler->Remove(this);
  _running = false;
  OnDisable();
}

// `OnDisable` and `OnDestroy` are called even if the reporter was never enabled.
void BaseCrashReporter::Dispose() {
  Disable();
  SetAppEvents(nullptr);
  OnDestroy();
}

// An id of 0 counts as unknown. The last known id is kept, so reports still carry it when the
// login data is gone.
std::uint64_t BaseCrashReporter::GetUserId() {
  if (const std::uint64_t userId = LoginData ? LoginData->GetUserId() : 0) _storedUserId = userId;
  return _storedUserId;
}

// Needs `LoginData`, which both callers check. If `SetupHttpRequest` throws, the request goes on
// as far as it was set up, which is why `UploadCrash` looks for a URL before adding a parameter.
HttpRequest BaseCrashReporter::MakeUpload(std::string_view path, const Attributes::Attr& body) const {
  HttpRequest request;
  Engine::Guarded("a report's request", [&] { LoginData->SetupHttpRequest(request, path); });
  request.AddHeader(HttpRequest::ContentTypeHeader, HttpRequest::ContentTypeJson);
  request.SetBody(Attributes::JsonAttrSerializer().SerializeString(body));
  request.SetCompressBody(true);
  return request;
}

// Gives null for a report that is absent, damaged or no dictionary. `SendExceptions` leaves such a
// report out, and `UploadCrash` deletes it.
std::shared_ptr<Attributes::Attr> BaseCrashReporter::LoadReport(Attributes::FileAttrStorage& storage,
                                                                const std::string& key) {
  try {
    const auto report = storage.Load(key);
    if (!report || !report->IsDic()) throw Engine::FormatError("it is no JSON object");
    return report;
  } catch (const std::exception& damage) {
    LOG_E("CrashReporter", "The report '" + key + "' can't be read: " + damage.what());
    return nullptr;
  }
}

// ---- exceptions of this run ----

void BaseCrashReporter::HandleLog(const std::string& text, const std::string& stackTrace,
                                  Engine::LogKind kind) {
  // Each of the two kinds has its own switch; other kinds of log entry are passed over.
  if ((kind == Engine::LogKind::Error && _errorLogActive) ||
      (kind == Engine::LogKind::Exception && _exceptionLogActive)) {
    ReportException(text, stackTrace, false);
  }
}

void BaseCrashReporter::ReportHandledException(const std::exception& exception) {
  // A caught exception no longer knows its stack.
  ReportException(Engine::Readable(typeid(exception).name()) + ": " + exception.what(), {}, true);
}

void BaseCrashReporter::ReportException(const std::string& text, const std::string& stackTrace,
                                        bool isHandled) {
  // Text and stack together identify an exception. One that is thrown in each frame gives one file
  // and one event until the next level load clears the set.
  if (!_uniqueExceptions.insert(text + stackTrace).second) return;
  const LoggedException exception{Utils::RandomUtils::GetUuid(), text, stackTrace, isHandled};
  // When the storage is full, the new exception is the one that isn't saved, but its event is
  // still tracked. The same uuid names the file and goes into the event.
  if (std::ssize(_exceptionStorage.GetStoredKeys()) < MaxStoredExceptions) {
    Engine::Guarded("storing an exception", [&] {
      _exceptionStorage.Save(exception.Uuid, *MakeExceptionLog(exception, _deviceInfo, GetUserId()));
    });
  }
  const auto data = MakeDic({{"uuid", exception.Uuid}, {"message", text}, {"type", isHandled ? 1 : 0}});
  TrackEvent("errors.engine_exception", MakeDic({{"error", MakeDic({{"engine_exception", data}})}}), {});
}

// Called by the scheduler and on each return from the background. With a batch size of 5 and 12
// stored keys, 5 go now, and the others follow once those are removed. A negative size is treated
// as 0 and sends nothing.
void BaseCrashReporter::Update() {
  std::vector<std::string> keys = _exceptionStorage.GetStoredKeys();
  if (std::ssize(keys) > ExceptionsBatchSize) keys.resize(std::max(0, ExceptionsBatchSize));
  if (!keys.empty()) SendExceptions(keys);
  ReportBreadcrumbException();
}

void BaseCrashReporter::ReportBreadcrumbException() {
  const std::exception_ptr left = _breadcrumbManager->GetLogException();
  if (!left) return;
  // Cleared before the report, so that the same failure isn't reported again at the next update.
  _breadcrumbManager->SetLogException(nullptr);
  try {
    std::rethrow_exception(left);
  } catch (const std::exception& exception) {
    ReportHandledException(exception);
  }
}

// Tells whether a request went out. One batch travels at a time: keys are removed only on the
// answer, so a second batch would contain the same reports.
bool BaseCrashReporter::SendExceptions(const std::vector<std::string>& keys) {
  if (_sending || !LoginData || !_httpClient) return false;
  Attributes::AttrList batch;
  for (const std::string& key : keys) {
    if (const auto report = LoadReport(_exceptionStorage, key)) batch.Add(report);
  }
  const auto onAnswer = [this, keys](const HttpResponse& response) {
    _sending = false;
    // The files stay, and a later update sends them again.
    if (Network::FromBackend(response).HasError()) return;
    // Covers the unreadable reports too, which were left out of the batch and would otherwise keep
    // their places in the storage.
    for (const std::string& key : keys) _exceptionStorage.Remove(key);
  };
  HttpRequest request = MakeUpload("exceptions", batch);
  // Set after the request is built, so a failure there can't block later batches, and before the
  // send, whose answer may arrive inside the call.
  _sending = true;
  _httpClient->Send(std::move(request), {this, onAnswer});
  return true;
}

// ---- crashes of earlier runs ----

void BaseCrashReporter::ReadPendingCrashes() {
  _pendingReports = GetPendingCrashes();
  // A clean end removes the breadcrumbs, and an update ends the app as abruptly as a kill.
  if (_pendingReports.empty() && !_appWasUpdated && _wasActiveInLastSession &&
      _breadcrumbManager->HasOldBreadcrumb()) {
    // Nothing reported this end; it is inferred from the conditions above. The current version is
    // also that of the run that died, because updates are excluded.
    _pendingReports.push_back(std::make_shared<OutOfMemoryReport>(
        CrashPreferences::GetLastMemoryWarningTimestamp(), GetAppVersion()));
  }
  // Counted before anything is sent, so a run that dies before an answer leaves its count behind.
  for (const auto& report : _pendingReports) CrashPreferences::AddRetry(report->Uuid);
  for (const std::string& uuid : _crashStorage.GetStoredKeys()) CrashPreferences::AddRetry(uuid);
}

// If each start adds one and the limit is 3, a crash waits for the login in the first two runs and
// goes out before it in the third. That way a game that keeps failing before login can still
// deliver its reports.
BaseCrashReporter::ReportSendType BaseCrashReporter::GetReportSendType(const std::string& uuid) const {
  const bool isUrgent = EnableSendingCrashesBeforeLogin &&
                        CrashPreferences::GetRetries(uuid) >= NumRetriesBeforeSendingCrashBeforeLogin;
  return isUrgent ? ReportSendType::BeforeLogin : ReportSendType::AfterLogin;
}

void BaseCrashReporter::SendCrashes(ReportSendType type, Action callback) {
  // Both lists are copied, since a send may end inside its call.
  Utils::StepCallbackBuilder steps(std::move(callback));
  // Stored crashes go first. A pending one is stored and uploaded by `TrackCrash` itself, so in
  // the reverse order this loop could upload it a second time.
  for (const std::string& uuid : std::vector(_crashStorage.GetStoredKeys())) {
    if (GetReportSendType(uuid) == type) UploadCrash(uuid, steps.Add());
  }
  for (const auto& report : Reports(_pendingReports)) {
    if (GetReportSendType(report->Uuid) == type) TrackCrash(report, steps.Add());
  }
  // The last session has been dealt with, so its traces are reset. A memory warning from this run
  // is kept, since the next run may need it.
  if (type == ReportSendType::AfterLogin) {
    if (!_memoryWarningReceivedThisSession) CrashPreferences::SetLastMemoryWarningTimestamp(0);
    CrashPreferences::SetWasOnBackground(false);
  }
  steps.Ready();
}

// Announces the crash first and stores and uploads it only when that succeeds. Each path here and
// in `UploadCrash` ends in `done`, because the callback of `SendCrashes` waits for its steps.
void BaseCrashReporter::TrackCrash(const std::shared_ptr<Report>& report, Action done) {
  if (!TrackEvent) return done();
  const auto onTracked = [this, report, done](const Base::Error& error) {
    if (error.HasError()) {
      // The report stays pending, and the failed attempt doesn't bring it closer to being sent
      // before login.
      CrashPreferences::SubtractRetry(report->Uuid);
    } else if (StoreCrash(report)) {
      return UploadCrash(report->Uuid, done);
    }
    done();
  };
  const auto data = MakeDic({{"uuid", report->Uuid},
                             {"crash_timestamp", report->Timestamp},
                             {"type", report->IsOutOfMemory() ? 1 : 0},
                             {"crash_build_id", report->CrashVersion}});
  TrackEvent("errors.mobile_crash_triggered", MakeDic({{"error", MakeDic({{"mobile", data}})}}),
             {this, onTracked});
}

bool BaseCrashReporter::StoreCrash(const std::shared_ptr<Report>& report) {
  // Another pass may have stored it meanwhile, and its own files are gone then.
  if (std::ranges::count(_pendingReports, report) == 0) return false;
  // The original files are removed only after the save has succeeded, so a failed save loses
  // nothing.
  try {
    _crashStorage.Save(report->Uuid, *MakeCrashLog(*report, _deviceInfo, GetUserId(),
                                                   _breadcrumbManager->GetOldBreadcrumb()));
  } catch (const std::exception& failure) {
    LOG_X(failure);
    return false;
  }
  // The caller holds its own pointer, so the report outlives its place in the list and can still
  // remove its files.
  std::erase(_pendingReports, report);
  report->Remove();
  return true;
}

void BaseCrashReporter::UploadCrash(const std::string& uuid, Action done) {
  // The stored file stays for a later pass.
  if (!LoginData || !_httpClient) return done();
  const auto report = LoadReport(_crashStorage, uuid);
  if (!report) {
    // A damaged file would fail in each run, so it is given up.
    ForgetCrash(uuid);
    return done();
  }
  HttpRequest request = MakeUpload("crash", *report);
  if (request.GetUrl()) request.AddQueryParam("platform", _deviceInfo.GetPlatform());
  // An error takes back the retry that this run added and keeps the file; a success removes both.
  _httpClient->Send(std::move(request), {this, [this, uuid, done](const HttpResponse& response) {
                                           Network::FromBackend(response).HasError()
                                               ? CrashPreferences::SubtractRetry(uuid)
                                               : ForgetCrash(uuid);
                                           done();
                                         }});
}

void BaseCrashReporter::ForgetCrash(const std::string& uuid) {
  // Guarded, so that the retry count is erased even if the file can't be removed.
  Engine::Guarded("removing a crash report", [&] { _crashStorage.Remove(uuid); });
  CrashPreferences::EraseRetryKey(uuid);
}

}  // namespace Quarrow::Crash
