#pragma once

#include <chrono>
#include <cstdint>

namespace Quarrow::Utils {

/// A duration in steps of 100 nanoseconds.
using TimeSpan = std::chrono::duration<std::int64_t, std::ratio<1, 10'000'000>>;
/// A moment, read from a clock that shows UTC.
using DateTime = std::chrono::sys_time<TimeSpan>;
/// A moment, read from a clock that shows the device's local time.
using LocalDateTime = std::chrono::local_time<TimeSpan>;

/// Both of them, where only the reading counts.
template <class Clock>
using AnyDateTime = std::chrono::time_point<Clock, TimeSpan>;

}  // namespace Quarrow::Utils
