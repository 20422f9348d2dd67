/*
 * Queues metrics, events and logs and posts each queue as one JSON body when the scheduler calls
 * Update. A post takes its whole queue and collects the items' callbacks in the same order, to be
 * called with the response's error. Logs differ in that only one batch is under way at a time;
 * lines added meanwhile wait for a later update, or for the reply if one of them was immediate.
 */
#include "framework/realtime/reporting/HttpServerEventTracker.h"

#include "framework/attributes/AttrList.h"
#include "framework/attributes/JsonAttrSerializer.h"
#include "framework/attributes/MakeDic.h"
#include "framework/backend/http/IHttpClient.h"
#include "framework/core/text/StringUtils.h"

namespace Quarrow::ServerEvents {

using Attributes::AttrList;
using Attributes::MakeDic;
using Engine::Make;

namespace {

constexpr char kEnvironmentKey[] = "config_environment";

}  // namespace

// The keys stand in the order of the MetricType values: 1 gives "gauges". A value past the list
// becomes its number as text, so 7 gives "7".
std::string MetricExtensions::ToApiKey(MetricType type) {
  constexpr std::array kKeys{"timings", "gauges", "counters", "sets", "histograms"};
  const auto index = static_cast<std::size_t>(type);
  return index < kKeys.size() ? kKeys[index] : std::to_string(static_cast<int>(type));
}

std::shared_ptr<AttrDic> ToAttr(const Metric& metric) {
  return MakeDic({{"stat", metric.Stat},
                  {"value", metric.Value},
                  {"timestamp", metric.Time},
                  {"tags", Make<AttrDic>(metric.Tags)}});
}

std::shared_ptr<AttrDic> ToAttr(const Log& log) {
  constexpr std::array kLevels{"debug", "info",     "notice", "warning",
                               "error", "critical", "alert",  "emergency"};
  // The context is cloned because PostLogs adds the environment to it, which would otherwise
  // change the caller's dictionary. A missing context becomes an empty one, so there is one to add
  // to.
  return MakeDic({{"level", Engine::At(kLevels, log.Level)},
                  {"message", log.Message},
                  {"context", log.Context ? log.Context->Clone() : MakeDic()}});
}

void HttpServerEventTracker::Start() {
  Utils::UpdateSchedulerExtension::AddFixed(_updateScheduler, this, SendInterval);
}

void HttpServerEventTracker::Update() {
  PostMetrics();
  PostEvents();
  PostLogs();
}

void HttpServerEventTracker::SendMetric(const Metric& metric) {
  _metrics.push_back(metric);
}

void HttpServerEventTracker::SendTrack(const std::string& eventName, const std::shared_ptr<AttrDic>& data,
                                       const ErrorDelegate& del) {
  SendTrack(Event(eventName, data, del));
}

void HttpServerEventTracker::SendLog(const Log& log, bool immediate) {
  _logs.push_back(log);
  if (!immediate) return;
  // If a batch is under way, PostLogs returns at once and this flag makes OnLogsPosted post the
  // line later. For example, B sent while A is on its way goes out when A's reply arrives, along
  // with the other lines gathered by then.
  _postsLogsAgain = _isPostingLogs;
  PostLogs();
}

// Groups the metrics by type: two counters and a gauge give a "counters" list of two and a
// "gauges" list of one.
void HttpServerEventTracker::PostMetrics() {
  if (_metrics.empty()) return;
  const auto body = MakeDic();
  std::vector<ErrorDelegate> listeners;
  // Empties the queue before the loop, so metrics sent later go into the next batch. The tag is
  // then added to the tracker's own copies.
  for (Metric& metric : std::exchange(_metrics, {})) {
    if (!Environment.empty()) metric.Tags[kEnvironmentKey] = Environment;
    const std::string key = MetricExtensions::ToApiKey(metric.Type);
    if (!body->ContainsKey(key)) body->Set(key, Make<AttrList>());
    body->Get(key)->AsList()->Add(ToAttr(metric));
    listeners.push_back(metric.ResponseDelegate);
  }
  Post("rtmp/metrics", *body, std::move(listeners));
}

void HttpServerEventTracker::PostEvents() {
  if (_events.empty()) return;
  const auto events = Make<AttrList>();
  std::vector<ErrorDelegate> listeners;
  for (const Event& event : std::exchange(_events, {})) {
    events->Add(event.ToAttr());
    listeners.push_back(event.ResponseDelegate);
  }
  const auto common = MakeDic();
  UpdateCommonTrackData(*common);
  // Set after the listeners have run, so it replaces a "plat" that one of them may have added.
  common->SetValue("plat", "PhotonPlugin");
  Post("rtmp/tracks", *MakeDic({{"common", common}, {"events", events}}), std::move(listeners));
}

void HttpServerEventTracker::PostLogs() {
  if (_logs.empty() || _isPostingLogs) return;
  const auto logs = Make<AttrList>();
  std::vector<ErrorDelegate> listeners;
  for (const Log& log : std::exchange(_logs, {})) {
    const auto line = ToAttr(log);
    if (!Environment.empty()) line->Get("context")->AsDic()->SetValue(kEnvironmentKey, Environment);
    logs->Add(line);
    listeners.push_back(log.ResponseDelegate);
  }
  // Added last, so the lines' own callbacks run before the next batch can be posted.
  listeners.emplace_back(this, &HttpServerEventTracker::OnLogsPosted);
  // Set before Post: if the reply came during the call, OnLogsPosted would clear the flag, and
  // setting it afterwards would block all later batches.
  _isPostingLogs = true;
  Post("rtmp/logs", *MakeDic({{"logs", logs}}), std::move(listeners));
}

// Runs after failures too, so an error doesn't hold up later lines. The flag has to be cleared
// first, or PostLogs would return without posting.
void HttpServerEventTracker::OnLogsPosted(const Base::Error&) {
  _isPostingLogs = false;
  if (std::exchange(_postsLogsAgain, false)) PostLogs();
}

// The body is serialized before sending, so it needn't outlive this call. The listeners move into
// the reply's callback and are called on success as well, with whatever GetError gives.
void HttpServerEventTracker::Post(const char* path, const AttrDic& body,
                                  std::vector<ErrorDelegate> listeners) {
  Network::HttpRequest request;
  request.SetUrl(Engine::Uri::TryParse(Utils::StringUtils::CombineUri(BaseUrl, path)));
  request.SetMethod(Network::HttpRequest::MethodType::POST);
  request.SetBody(Attributes::JsonAttrSerializer().SerializeString(body));
  _httpClient.Send(std::move(request),
                   {this, [listeners = std::move(listeners)](const Network::HttpResponse& response) {
                      for (const ErrorDelegate& listener : listeners) listener(response.GetError());
                    }});
}

}  // namespace Quarrow::ServerEvents
