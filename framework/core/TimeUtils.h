#pragma once

#include <string>
#include <string_view>

#include "engine/core/Event.h"
#include "engine/core/Routine.h"
#include "framework/core/DateTime.h"

/// The client's one clock: the device's time put right by what the server said at login. A device whose clock
/// is set while the program runs changes nothing here.
///
/// A timestamp is the time since 1970, in whole seconds unless its name says otherwise, cut off towards zero.
/// It is taken from a date's own reading, without a change of the time zone.
namespace Quarrow::Utils::TimeUtils {

inline constexpr DateTime Epoch;
inline constexpr int kSecondsPerDay = 86400;

/// Server time minus device time.
TimeSpan GetOffset();
void SetOffset(TimeSpan offset);
std::int64_t GetSecondsOffset();
/// Raised with the change whenever the offset moves.
inline Engine::Event<TimeSpan> OffsetChanged;

/// The device's time, which no login changes: for measuring how long something takes.
DateTime GetDeviceNow();
DateTime GetNow();
std::int64_t GetTimestamp();
double GetTimestampDouble();
std::int64_t GetTimestampMilliseconds();

constexpr std::int64_t GetTimestamp(TimeSpan span) {
  return std::chrono::duration_cast<std::chrono::seconds>(span).count();
}
template <class Clock>
constexpr std::int64_t GetTimestamp(AnyDateTime<Clock> date) {
  return GetTimestamp(date.time_since_epoch());
}
template <class Clock>
constexpr double GetTimestampDouble(AnyDateTime<Clock> date) {
  return static_cast<double>(date.time_since_epoch().count()) / TimeSpan::period::den;
}
template <class Clock>
constexpr std::int64_t GetTimestampMilliseconds(AnyDateTime<Clock> date) {
  return std::chrono::duration_cast<std::chrono::milliseconds>(date.time_since_epoch()).count();
}

// These throw `std::out_of_range` for a date outside the years 1 to 9999.
DateTime GetDateTime(std::int64_t timestamp);
DateTime ToUtcDateTime(std::int64_t timestamp);
LocalDateTime ToDateTime(std::int64_t timestamp);
LocalDateTime GetTime(double timestamp);
LocalDateTime ToLocal(DateTime date);

/// To the nearest millisecond.
TimeSpan FromSeconds(double seconds);

/// A duration in whole units; all of them are negative in a negative one.
struct TimeParts {
  int Days;
  int Hours;
  int Minutes;
  int Seconds;
};
TimeParts GetParts(TimeSpan span);

/// The two largest units: "1d 1h", "1m 1s". A whole minute gives "1m " with its blank.
std::string FormatTime(float seconds);
/// {0} stands for the days, {1} for the hours, {2} for the minutes and {3} for the seconds.
std::string FormatTime(TimeSpan span, std::string_view format);

/// Goes by this clock, whatever the game's time scale.
Engine::Routine WaitForRealSeconds(float seconds);

/// Replaces the device's clock, for a game that runs faster than the world; null brings it back. One that may
/// be set needs an uptime, which runs on whatever the clock shows.
void SetDeviceClock(DateTime (*clock)(), TimeSpan (*uptime)() = nullptr);

}  // namespace Quarrow::Utils::TimeUtils
