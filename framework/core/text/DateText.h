#pragma once

#include <ctime>
#include <string>

#include "framework/core/DateTime.h"

namespace Quarrow::Utils {

/// The date's own reading, in a pattern of `strftime` that holds numbers only: "%Y/%m/%d".
template <class Clock, class Duration>
std::string FormatDate(std::chrono::time_point<Clock, Duration> date, const char* pattern) {
  const std::time_t seconds = std::chrono::floor<std::chrono::seconds>(date).time_since_epoch().count();
  std::tm parts{};
  char text[64];
  return {text, gmtime_r(&seconds, &parts) ? std::strftime(text, sizeof text, pattern, &parts) : 0};
}

}  // namespace Quarrow::Utils
