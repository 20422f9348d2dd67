#pragma once

#include <algorithm>
#include <functional>
#include <map>
#include <utility>

#include "server/base/Basics.h"

namespace Server {

/// How often each player may do something: so many times at once, and then once in each interval. It counts
/// each by themselves, so that nobody uses up what is another's. A rest makes up for what has been done. All
/// is forgotten when the backend ends, which nobody outside can bring about.
class Pace {
 public:
  Pace(int most, Seconds interval) : _interval(interval), _longest(most * interval) {}

  /// Whether there may be one more now. `where` tells apart what is counted by itself.
  bool Allows(Seconds now, Id player, Id where = 0) const {
    const auto found = _restedAt.find({player, where});
    return found == _restedAt.end() || IsRested(found->second, now) ||
           found->second + _interval <= now + _longest;
  }
  /// Gives what takes it back.
  std::function<void()> Count(Seconds now, Id player, Id where = 0) {
    if (_restedAt.size() >= _mostKept) Forget(now);
    Seconds& restedAt = _restedAt[{player, where}];
    const Seconds before = restedAt;
    restedAt = std::min((IsRested(restedAt, now) ? now : restedAt) + _interval, now + _longest);
    return [this, player, where, before] { _restedAt[{player, where}] = before; };
  }

 private:
  /// What lies too far ahead is from before the clock was put right.
  bool IsRested(Seconds restedAt, Seconds now) const { return restedAt <= now || restedAt > now + _longest; }

  void Forget(Seconds now) {
    std::erase_if(_restedAt, [&](const auto& entry) { return IsRested(entry.second, now); });
    _mostKept = 2 * _restedAt.size() + 1000;
  }

  Seconds _interval;
  /// For so long rests whoever has done the most.
  Seconds _longest;
  /// When each has made up for all that was counted.
  std::map<std::pair<Id, Id>, Seconds> _restedAt;
  std::size_t _mostKept = 1000;
};

}  // namespace Server
