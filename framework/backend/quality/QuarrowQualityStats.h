#pragma once

#include <vector>

#include "engine/core/Ref.h"
#include "framework/backend/quality/QualityStatsHttpClient.h"
#include "framework/core/TimeUtils.h"
#include "framework/core/scheduling/IUpdateScheduler.h"
#include "framework/tracking/IEventTracker.h"

namespace Quarrow::AppEvents {
class IAppEvents;
}
namespace Quarrow::Hardware {
struct IDeviceInfo;
}

namespace Quarrow::QualityStats {

/// Reports how the client performs, each time the app goes to the background: the requests since the last
/// report, the frame times since the launch, how long the first load took, and the device.
class QuarrowQualityStats final : public Utils::IUpdateable,
                                  public virtual IDisposable,
                                  public Engine::Watched {
 public:
  using TrackEventDelegate = ServerEvents::TrackEventDelegate;
  static constexpr const char* kClientPerformanceStats = "client_performance.stats";
  static constexpr const char* kClientPerformanceHttpRequest = "client_performance.http_request";

  /// Throws without a device or without app events.
  QuarrowQualityStats(const Hardware::IDeviceInfo* deviceInfo, AppEvents::IAppEvents* appEvents,
                      Utils::IUpdateScheduler* scheduler);

  void SetAppEvents(AppEvents::IAppEvents* appEvents);
  void SetScheduler(Utils::IUpdateScheduler* scheduler);
  void AddQualityStatsHttpClient(QualityStatsHttpClient& client) {
    _qualityStatsHttpClients.push_back(&client);
  }
  const TrackEventDelegate& GetTrackEvent() const { return _trackEvent; }
  void SetTrackEvent(TrackEventDelegate trackEvent) { _trackEvent = std::move(trackEvent); }

  float GetAverageFrameTime() const { return _frameTimeSum / static_cast<float>(_numSessionSamples); }
  float GetVarianceFrameTime() const {
    return _frameTimeVarianceSum / static_cast<float>(_numSessionSamples);
  }
  void SendClientPerformance(const std::shared_ptr<Attributes::AttrDic>& data,
                             const std::string& eventName) const;

  void Update() override;
  void Dispose() override;

 private:
  void DisconnectAppEvents();
  void OnGameLoaded();
  void OnAppWillGoBackground();
  /// Empties the clients.
  QualityStatsHttpClient::MStats GetClientStats();
  std::shared_ptr<Attributes::AttrDic> TakePerformance(float totalDataDownloaded);

  const Hardware::IDeviceInfo* _deviceInfo;
  std::vector<QualityStatsHttpClient*> _qualityStatsHttpClients;
  Utils::DateTime _loadingStarted = Utils::TimeUtils::GetDeviceNow();
  /// In seconds; 0 until it is measured, and again once it has been reported.
  double _timeToMap = 0;
  float _frameTimeSum = 0;
  float _frameTimeVarianceSum = 0;
  int _numSessionSamples = 1;
  TrackEventDelegate _trackEvent;
  Engine::Ref<AppEvents::IAppEvents> _appEvents;
  Engine::Ref<Utils::IUpdateScheduler> _scheduler;
};

}  // namespace Quarrow::QualityStats
