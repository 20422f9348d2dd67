#pragma once

#include <unordered_set>

#include "engine/core/Console.h"
#include "engine/core/Ref.h"
#include "framework/attributes/storage/AttrStorages.h"
#include "framework/core/scheduling/IUpdateScheduler.h"
#include "framework/services/crash/IBreadcrumbManager.h"
#include "framework/services/crash/ICrashReporter.h"
#include "framework/services/crash/Reports.h"
#include "framework/tracking/IEventTracker.h"

namespace Quarrow::Alert {
class IAlertView;
}
namespace Quarrow::AppEvents {
class IAppEvents;
}
namespace Quarrow::Login {
class ILoginData;
}
namespace Quarrow::Network {
class HttpRequest;
class IHttpClient;
}  // namespace Quarrow::Network

namespace Quarrow::Crash {

/// Whatever it reports becomes a file first, and stays one until the backend has it.
///
/// Errors and exceptions of this run go out in batches, on a timer. Crashes of earlier runs go out once the
/// game has loaded; one that seems to keep the game from loading may go before the login. A subclass finds
/// the crashes that its platform has caught. A kill for lack of memory is inferred here.
class BaseCrashReporter : public ICrashReporter, public Utils::IUpdateable, public Engine::Watched {
 public:
  static constexpr float DefaultSendInterval = 20;
  static constexpr int DefaultNumRetriesBeforeSendingCrashBeforeLogin = 3;

  enum class ReportSendType : int { BeforeLogin = 0, AfterLogin = 1 };
  using Action = Engine::Callback<void()>;

  /// The breadcrumb manager was made before, so that it has set the last run's file aside.
  BaseCrashReporter(Utils::IUpdateScheduler* updateScheduler, Network::IHttpClient* httpClient,
                    const Hardware::IDeviceInfo& deviceInfo, IBreadcrumbManager* breadcrumbManager = nullptr,
                    Alert::IAlertView* alertView = nullptr);

  // What the installer sets.
  /// Without it no crash of an earlier run is stored or sent.
  ServerEvents::TrackEventDelegate TrackEvent;
  /// Without it nothing is uploaded.
  const Login::ILoginData* LoginData = nullptr;
  /// In seconds; counts from the next `Enable` on.
  float SendInterval = DefaultSendInterval;
  bool EnableSendingCrashesBeforeLogin = false;
  int NumRetriesBeforeSendingCrashBeforeLogin = DefaultNumRetriesBeforeSendingCrashBeforeLogin;
  int ExceptionsBatchSize = 50;
  int MaxStoredExceptions = 200;
  /// The reporter enables itself when these say that the game has loaded.
  void SetAppEvents(AppEvents::IAppEvents* appEvents);

  void ForceCrash() override { throw Engine::NullReferenceError("A crash that was asked for"); }
  bool IsErrorLogActive() const override { return _errorLogActive; }
  void SetIsErrorLogActive(bool isActive) override { _errorLogActive = isActive; }
  bool IsExceptionLogActive() const override { return _exceptionLogActive; }
  void SetIsExceptionLogActive(bool isActive) override { _exceptionLogActive = isActive; }
  bool WasEnabled() const override;
  bool IsEnabled() const override { return _running; }
  void Enable() override;
  void Disable() override;
  void Dispose() override;
  /// The last one other than 0 that the login had.
  std::uint64_t GetUserId();

  void ReportHandledException(const std::exception& exception) override;
  void ClearUniqueExceptions() override { _uniqueExceptions.clear(); }
  /// The timer's tick.
  void Update() override;
  /// Whether the upload has begun: only one is under way at a time.
  bool SendExceptions(const std::vector<std::string>& keys);
  bool HasExceptionLogs() { return !_exceptionStorage.GetStoredKeys().empty(); }
  bool HasBreadcrumbException() const { return _breadcrumbManager->GetLogException() != nullptr; }

  void SendCrashesBeforeLogin(Action callback = {}) override {
    SendCrashes(ReportSendType::BeforeLogin, std::move(callback));
  }
  void SendCrashesAfterLogin(Action callback = {}) {
    SendCrashes(ReportSendType::AfterLogin, std::move(callback));
  }
  ReportSendType GetReportSendType(const std::string& uuid) const;
  bool HasCrashLogs() { return !_crashStorage.GetStoredKeys().empty(); }

 protected:
  using Reports = std::vector<std::shared_ptr<Report>>;

  virtual void OnEnable() {}
  virtual void OnDisable() {}
  virtual void OnDestroy() {}
  virtual Reports GetPendingCrashes() { return {}; }
  /// For a subclass to call once, when it can list its crashes.
  void ReadPendingCrashes();
  IBreadcrumbManager& GetBreadcrumbManager() const { return *_breadcrumbManager; }
  /// For subclasses that ask the player before they send.
  Alert::IAlertView* GetAlertViewPrototype() const { return _alertViewPrototype; }
  std::string GetAppVersion() const;

 private:
  /// Listens to the app's events for as long as it lives.
  class AppListener;

  void CheckAppVersion();
  void OnMemoryWarning();
  void OnGameWasLoaded();
  Network::HttpRequest MakeUpload(std::string_view path, const Attributes::Attr& body) const;
  /// Null, and a line in the log, for a file that is damaged.
  static std::shared_ptr<Attributes::Attr> LoadReport(Attributes::FileAttrStorage& storage,
                                                      const std::string& key);

  void HandleLog(const std::string& text, const std::string& stackTrace, Engine::LogKind kind);
  void ReportException(const std::string& text, const std::string& stackTrace, bool isHandled);
  void ReportBreadcrumbException();

  void SendCrashes(ReportSendType type, Action callback);
  void TrackCrash(const std::shared_ptr<Report>& report, Action done);
  bool StoreCrash(const std::shared_ptr<Report>& report);
  void UploadCrash(const std::string& uuid, Action done);
  void ForgetCrash(const std::string& uuid);

  Engine::Ref<Utils::IUpdateScheduler> _updateScheduler;
  Network::IHttpClient* _httpClient;
  const Hardware::IDeviceInfo& _deviceInfo;
  EmptyBreadcrumbManager _noBreadcrumbs;
  IBreadcrumbManager* _breadcrumbManager;
  Alert::IAlertView* _alertViewPrototype;
  std::shared_ptr<AppListener> _appListener;
  std::uint64_t _storedUserId = 0;
  bool _running = false;

  Attributes::FileAttrStorage _exceptionStorage;
  /// Text and stack of what has been reported since the last scene load.
  std::unordered_set<std::string> _uniqueExceptions;
  bool _errorLogActive = true;
  bool _exceptionLogActive = true;
  bool _sending = false;

  Attributes::FileAttrStorage _crashStorage;
  Reports _pendingReports;
  /// The run before ended in the foreground, with the reporter enabled.
  bool _wasActiveInLastSession;
  bool _appWasUpdated = false;
  bool _memoryWarningReceivedThisSession = false;
};

}  // namespace Quarrow::Crash
