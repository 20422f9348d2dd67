#pragma once

#include <algorithm>

#include "server/base/Basics.h"

namespace Server {

/// How often something may happen: so many times within so long a time.
struct Pace {
  std::ptrdiff_t Most = 0;
  Seconds Time = 0;

  /// Whether there may be one more now. `getTime` says when each of the earlier ones happened, and 0 for
  /// those that don't count.
  template <class Items, class GetTime>
  bool Allows(const Items& earlier, GetTime getTime, Seconds now) const {
    return std::ranges::count_if(
               earlier, [&](const auto& item) { return Seconds{getTime(item)} > now - Time; }) < Most;
  }
};

}  // namespace Server
