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
  using Clients = Network::HttpClientInstaller;
  BindHttpClient({}, Clients::InternalTag);
  BindHttpClient(Clients::UnawaitedTag, Clients::InternalUnawaitedTag);

  Rebind<QuarrowQualityStats>(container).ToMethod<QuarrowQualityStats>(
      {this, &QualityStatsInstaller::CreateQualityStats}, {this, &QualityStatsInstaller::SetupQualityStats});
  Bind<IDisposable>(container).ToLookup<QuarrowQualityStats>();
  Bind<IInitializable>(container).ToInstance(this);
}

void QualityStatsInstaller::Initialize() {
  // The time to the first loaded game counts from here.
  Resolve<QuarrowQualityStats>(GetContainer());
}

void QualityStatsInstaller::BindHttpClient(const std::optional<std::string>& tag,
                                           const std::string& measuredTag) {
  auto& container = GetContainer();
  const auto create = [this, measuredTag] {
    return Provided<QualityStatsHttpClient>(
        Engine::Make<QualityStatsHttpClient>(Resolve<IHttpClient>(GetContainer(), measuredTag)));
  };
  Rebind<QualityStatsHttpClient>(container, tag).ToMethod({this, create});
  Bind<IDisposable>(container).ToLookup<QualityStatsHttpClient>(tag);
  Rebind<IHttpClient>(container, tag).ToLookup<QualityStatsHttpClient>(tag);
}

Provided<QuarrowQualityStats> QualityStatsInstaller::CreateQualityStats() {
  auto& container = GetContainer();
  return Engine::Make<QuarrowQualityStats>(Resolve<Hardware::IDeviceInfo>(container),
                                           Resolve<AppEvents::IAppEvents>(container),
                                           Resolve<Utils::IUpdateScheduler>(container));
}

void QualityStatsInstaller::SetupQualityStats(QuarrowQualityStats& stats) {
  auto& container = GetContainer();
  stats.AddQualityStatsHttpClient(*Engine::Require(Resolve<QualityStatsHttpClient>(container)));
  if (auto* unawaited =
          Resolve<QualityStatsHttpClient>(container, Network::HttpClientInstaller::UnawaitedTag))
    stats.AddQualityStatsHttpClient(*unawaited);
  if (auto* tracker = Resolve<IEventTracker>(container))
    stats.SetTrackEvent({tracker, &IEventTracker::TrackSystemEvent});
}

}  // namespace Quarrow::QualityStats
