#pragma once

#include <map>
#include <memory>
#include <string>

#include "framework/core/TimeUtils.h"
#include "framework/tracking/IEventTracker.h"

/// What the host of a match reports of itself, to whoever runs it.
namespace Quarrow::ServerEvents {

enum class MetricType : int { Timing = 0, Gauge = 1, Counter = 2, Set = 3, Histogram = 4 };

struct Metric {
  MetricType Type = MetricType::Timing;
  std::string Stat;
  std::int32_t Value = 0;
  std::map<std::string, std::string> Tags{};
  ErrorDelegate ResponseDelegate{};
  /// In seconds.
  std::int64_t Time = Utils::TimeUtils::GetTimestamp();
};

enum class LogLevel : int {
  Debug = 0,
  Info = 1,
  Notice = 2,
  Warning = 3,
  Error = 4,
  Critical = 5,
  Alert = 6,
  Emergency = 7
};

struct Log {
  LogLevel Level = LogLevel::Debug;
  std::string Message;
  std::shared_ptr<AttrDic> Context{};
  ErrorDelegate ResponseDelegate{};
};

using SendMetricDelegate = Engine::Callback<void(const Metric&)>;
/// True asks for the line to be sent at once.
using SendLogDelegate = Engine::Callback<void(const Log&, bool)>;

/// A host that reports through the callbacks that it is given, such as those of an `HttpServerEventTracker`.
class IServerEventTracker {
 public:
  virtual ~IServerEventTracker() = default;
  virtual const SendMetricDelegate& GetSendMetric() const = 0;
  virtual void SetSendMetric(SendMetricDelegate value) = 0;
  virtual const SendLogDelegate& GetSendLog() const = 0;
  virtual void SetSendLog(SendLogDelegate value) = 0;
  virtual const TrackEventDelegate& GetSendTrack() const = 0;
  virtual void SetSendTrack(TrackEventDelegate value) = 0;
};

}  // namespace Quarrow::ServerEvents
