#include "framework/core/TimeUtils.h"

#include <atomic>
#include <cmath>
#include <ctime>

#include "engine/core/Errors.h"
#include "framework/core/text/Format.h"

namespace Quarrow::Utils::TimeUtils {
namespace {

DateTime ReadDeviceClock() {
  return std::chrono::floor<TimeSpan>(std::chrono::system_clock::now());
}

TimeSpan ReadUptime() {
#ifdef CLOCK_BOOTTIME
  // The steady clock stands still while a phone sleeps.
  std::timespec time{};
  clock_gettime(CLOCK_BOOTTIME, &time);
  const auto uptime = std::chrono::seconds(time.tv_sec) + std::chrono::nanoseconds(time.tv_nsec);
#else
  const auto uptime = std::chrono::steady_clock::now().time_since_epoch();
#endif
  return std::chrono::floor<TimeSpan>(uptime);
}

/// Tells the time by the uptime, from what the device's clock showed at first.
struct DeviceTime {
  DateTime Get() const { return Uptime ? Start + Uptime() : Clock(); }

  DateTime (*Clock)() = &ReadDeviceClock;
  /// Null for a clock that nobody sets.
  TimeSpan (*Uptime)() = &ReadUptime;
  DateTime Start = Uptime ? Clock() - Uptime() : Epoch;
};

DeviceTime& GetDeviceTime() {
  static DeviceTime time;
  return time;
}

// A backend inside the program reads the clock on its own thread.
std::atomic<TimeSpan> presentOffset{TimeSpan(0)};

}  // namespace

TimeSpan GetOffset() {
  return presentOffset;
}

void SetOffset(TimeSpan offset) {
  const TimeSpan change = offset - GetOffset();
  if (change == TimeSpan(0)) return;
  presentOffset = offset;
  OffsetChanged(change);
}

std::int64_t GetSecondsOffset() {
  return GetTimestamp(GetOffset());
}

void SetDeviceClock(DateTime (*clock)(), TimeSpan (*uptime)()) {
  GetDeviceTime() = clock ? DeviceTime{clock, uptime} : DeviceTime();
}

DateTime GetDeviceNow() {
  return GetDeviceTime().Get();
}
DateTime GetNow() {
  return GetDeviceNow() + GetOffset();
}
std::int64_t GetTimestamp() {
  return GetTimestamp(GetNow());
}
double GetTimestampDouble() {
  return GetTimestampDouble(GetNow());
}
std::int64_t GetTimestampMilliseconds() {
  return GetTimestampMilliseconds(GetNow());
}

DateTime GetDateTime(std::int64_t timestamp) {
  using std::chrono::sys_days;
  constexpr std::int64_t kFirst =
      std::chrono::sys_seconds(sys_days(std::chrono::January / 1 / 1)).time_since_epoch().count();
  constexpr std::int64_t kEnd =
      std::chrono::sys_seconds(sys_days(std::chrono::January / 1 / 10000)).time_since_epoch().count();
  if (timestamp < kFirst || timestamp >= kEnd) {
    throw std::out_of_range(Format("No date has the timestamp {0}", timestamp));
  }
  return Epoch + std::chrono::seconds(timestamp);
}

DateTime ToUtcDateTime(std::int64_t timestamp) {
  return GetDateTime(timestamp);
}
LocalDateTime ToDateTime(std::int64_t timestamp) {
  return ToLocal(GetDateTime(timestamp));
}

LocalDateTime GetTime(double timestamp) {
  const TimeSpan span = FromSeconds(timestamp);
  return ToLocal(GetDateTime(GetTimestamp(span)) + span % std::chrono::seconds(1));
}

LocalDateTime ToLocal(DateTime date) {
  const auto seconds = std::chrono::floor<std::chrono::seconds>(date);
  const std::time_t time = seconds.time_since_epoch().count();
  std::tm parts{};
  localtime_r(&time, &parts);
  return LocalDateTime(date.time_since_epoch() + std::chrono::seconds(parts.tm_gmtoff));
}

TimeSpan FromSeconds(double seconds) {
  constexpr double kMost =
      static_cast<double>(std::chrono::duration_cast<std::chrono::milliseconds>(TimeSpan::max()).count());
  const double milliseconds = std::round(seconds * 1000);
  if (!(std::abs(milliseconds) < kMost)) throw std::out_of_range("No duration has that many seconds");
  return std::chrono::milliseconds(static_cast<std::int64_t>(milliseconds));
}

TimeParts GetParts(TimeSpan span) {
  const std::int64_t seconds = GetTimestamp(span);
  return {static_cast<int>(seconds / 86400), static_cast<int>(seconds / 3600 % 24),
          static_cast<int>(seconds / 60 % 60), static_cast<int>(seconds % 60)};
}

std::string FormatTime(float seconds) {
  const TimeSpan span = FromSeconds(seconds);
  const TimeParts parts = GetParts(span);
  if (parts.Days >= 1) return FormatTime(span, parts.Hours >= 1 ? "{0}d {1}h" : "{0}d");
  if (parts.Hours >= 1) return FormatTime(span, parts.Minutes >= 1 ? "{1}h {2}m" : "{1}h");
  if (parts.Minutes >= 1) return FormatTime(span, parts.Seconds >= 1 ? "{2}m {3}s" : "{2}m ");
  return FormatTime(span, "{3}s");
}

std::string FormatTime(TimeSpan span, std::string_view format) {
  const TimeParts parts = GetParts(span);
  return Format(format, parts.Days, parts.Hours, parts.Minutes, parts.Seconds);
}

Engine::Routine WaitForRealSeconds(float seconds) {
  const double end = GetTimestampDouble() + seconds;
  while (GetTimestampDouble() < end) co_yield Engine::NextFrame{};
}

}  // namespace Quarrow::Utils::TimeUtils
