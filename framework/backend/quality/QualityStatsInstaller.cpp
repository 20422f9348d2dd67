#include "framework/backend/quality/QualityStatsInstaller.h"

#include "framework/backend/http/HttpClientInstaller.h"
#include "framework/backend/quality/QuarrowQualityStats.h"
#include "framework/core/dependency/DependencyContainer.h"
#include "framework/core/platform/IDeviceInfo.h"
#include "framework/services/appevents/IAppEvents.h"

namespace Quarrow::QualityStats {

using namespace Dependency;
using Network::IHttpClient;
using ServerEvents::IEventTracker;

ENGINE_REGISTER([] {
  Engine::Register<QualityStatsInstaller>("Quarrow.QualityStats.QualityStatsInstaller");
});

void QualityStatsInstaller::InstallBindings() {
  if (Settings.UseEmpty) return;
  auto& container = GetContainer();
  Rebind<QualityStatsHttpClient>(container).ToMethod({this, &QualityStatsInstaller::CreateHttpClient});
  Bind<IDisposable>(container).ToLookup<QualityStatsHttpClient>();
  Rebind<IHttpClient>(container).ToLookup<QualityStatsHttpClient>();

  Rebind<QuarrowQualityStats>(container).ToMethod<QuarrowQualityStats>(
      {this, &QualityStatsInstaller::CreateQualityStats}, {this, &QualityStatsInstaller::SetupQualityStats});
  Bind<IDisposable>(container).ToLookup<QuarrowQualityStats>();
  Bind<IInitializable>(container).ToInstance(this);
}

void QualityStatsInstaller::Initialize() {
  // The time to the first loaded game counts from here.
  Resolve<QuarrowQualityStats>(GetContainer());
}

Provided<QualityStatsHttpClient> QualityStatsInstaller::CreateHttpClient() {
  return Engine::Make<QualityStatsHttpClient>(
      Resolve<IHttpClient>(GetContainer(), Network::HttpClientInstaller::InternalTag));
}

Provided<QuarrowQualityStats> QualityStatsInstaller::CreateQualityStats() {
  auto& container = GetContainer();
  return Engine::Make<QuarrowQualityStats>(Resolve<Hardware::IDeviceInfo>(container),
                                           Resolve<AppEvents::IAppEvents>(container),
                                           Resolve<Utils::IUpdateScheduler>(container));
}

void QualityStatsInstaller::SetupQualityStats(QuarrowQualityStats& stats) {
  stats.AddQualityStatsHttpClient(*Engine::Require(Resolve<QualityStatsHttpClient>(GetContainer())));
  if (auto* tracker = Resolve<IEventTracker>(GetContainer()))
    stats.SetTrackEvent({tracker, &IEventTracker::TrackSystemEvent});
}

}  // namespace Quarrow::QualityStats
