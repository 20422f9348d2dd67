#pragma once

#include "engine/core/Event.h"
#include "framework/core/scheduling/IUpdateScheduler.h"
#include "framework/realtime/lockstep/ServerMetrics.h"
#include "framework/tracking/Event.h"

namespace Quarrow::Network {
class IHttpClient;
}

namespace Quarrow::ServerEvents {

/// Gathers the metrics, analytics events and log lines of a match's host, and posts each kind in batches. A
/// batch that fails isn't sent again: each item's callback hears the error.
class HttpServerEventTracker final : public Utils::IUpdateable, public Engine::Watched {
 public:
  static constexpr int DefaultSendInterval = 10;

  /// Both stay the caller's.
  HttpServerEventTracker(Utils::IUpdateScheduler& updateScheduler, Network::IHttpClient& httpClient)
      : _updateScheduler(updateScheduler), _httpClient(httpClient) {}

  std::string BaseUrl;
  /// Goes along with metrics and log lines, unless it is empty.
  std::string Environment;
  /// In seconds; counts from `Start`.
  int SendInterval = DefaultSendInterval;
  /// Listeners add to what the events of a batch have in common.
  Engine::Event<AttrDic&> UpdateCommonTrackData;

  void Start();
  /// Posts what has gathered.
  void Update() override;

  void SendMetric(const Metric& metric);
  void SendTrack(const std::string& eventName, const std::shared_ptr<AttrDic>& data = {},
                 const ErrorDelegate& del = {});
  void SendTrack(Event event) { _events.push_back(std::move(event)); }
  /// An immediate line is posted at once, or as soon as the lines before it are through.
  void SendLog(const Log& log, bool immediate = false);

 private:
  void PostMetrics();
  void PostEvents();
  void PostLogs();
  void OnLogsPosted(const Base::Error&);
  /// The listeners hear the outcome, in their order.
  void Post(const char* path, const AttrDic& body, std::vector<ErrorDelegate> listeners);

  Utils::IUpdateScheduler& _updateScheduler;
  Network::IHttpClient& _httpClient;
  std::vector<Metric> _metrics;
  std::vector<Event> _events;
  std::vector<Log> _logs;
  bool _isPostingLogs = false;
  bool _postsLogsAgain = false;
};

namespace MetricExtensions {
/// Under which a batch lists the metrics of this type.
std::string ToApiKey(MetricType type);
}  // namespace MetricExtensions

std::shared_ptr<AttrDic> ToAttr(const Metric& metric);
std::shared_ptr<AttrDic> ToAttr(const Log& log);

}  // namespace Quarrow::ServerEvents
