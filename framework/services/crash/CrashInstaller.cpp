#include "framework/services/crash/CrashInstaller.h"

#include "framework/backend/http/HttpClientInstaller.h"
#include "framework/backend/http/IHttpClient.h"
#include "framework/backend/login/ILoginData.h"
#include "framework/core/platform/IDeviceInfo.h"
#include "framework/core/platform/NativeCallsHandler.h"
#include "framework/services/alert/IAlertView.h"
#include "framework/services/appevents/IAppEvents.h"
#include "framework/services/crash/BreadcrumbManager.h"
#include "framework/services/crash/DeviceCrashReporter.h"

namespace Quarrow::Crash {

void CrashInstaller::InstallBindings() {
  auto& container = GetContainer();
  if (Settings.UseEmpty) {
    Bind<IBreadcrumbManager>(container).ToSingle<EmptyBreadcrumbManager>();
    Bind<ICrashReporter>(container).ToSingle<EmptyCrashReporter>();
  } else {
    Rebind<IBreadcrumbManager>(container).ToMethod({this, &CrashInstaller::CreateBreadcrumbManager});
    Rebind<ICrashReporter>(container).ToMethod<QuarrowCrashReporter>(
        {this, &CrashInstaller::CreateCrashReporter}, {this, &CrashInstaller::SetupCrashReporter});
  }
  Bind<IDisposable>(container).ToLookup<ICrashReporter>();
}

Dependency::Provided<IBreadcrumbManager> CrashInstaller::CreateBreadcrumbManager() {
  const auto manager = Engine::Make<BreadcrumbManager>();
  Base::Log::SetBreadcrumbLogger(manager.get());
  return manager;
}

Dependency::Provided<QuarrowCrashReporter> CrashInstaller::CreateCrashReporter() {
  auto& container = GetContainer();
  auto* scheduler = Resolve<Utils::IUpdateScheduler>(container);
  auto* httpClient = Resolve<Network::IHttpClient>(container, Network::HttpClientInstaller::UnawaitedTag);
  auto* device = Resolve<Hardware::IDeviceInfo>(container);
  auto* breadcrumbs = Resolve<IBreadcrumbManager>(container);
  return Engine::Make<QuarrowCrashReporter>(scheduler, httpClient, *Engine::Require(device), breadcrumbs,
                                            Resolve<Alert::IAlertView>(container));
}

void CrashInstaller::SetupCrashReporter(QuarrowCrashReporter& reporter) {
  auto& container = GetContainer();
  reporter.LoginData = Resolve<Login::ILoginData>(container);
  reporter.TrackEvent = {Resolve<ServerEvents::IEventTracker>(container),
                         &ServerEvents::IEventTracker::TrackUrgentSystemEvent};
  reporter.SetAppEvents(Resolve<AppEvents::IAppEvents>(container));
  reporter.SendInterval = Settings.SendInterval;
  reporter.SetIsErrorLogActive(Settings.ErrorLogActive);
  reporter.SetIsExceptionLogActive(Settings.ExceptionLogActive);
  reporter.EnableSendingCrashesBeforeLogin = Settings.EnableSendingCrashesBeforeLogin;
  reporter.NumRetriesBeforeSendingCrashBeforeLogin = Settings.NumRetriesBeforeSendingCrashBeforeLogin;
  reporter.NativeHandler = Resolve<Utils::NativeCallsHandler>(container);
}

}  // namespace Quarrow::Crash
