#pragma once

#include <algorithm>
#include <cstdint>

namespace Quarrow::Network {

/// What is told of a series of measurements, however long it gets. Everything is -1 without any.
class Samples {
 public:
  void Add(int value) {
    _lowest = _count == 0 ? value : std::min(_lowest, value);
    _highest = _count == 0 ? value : std::max(_highest, value);
    _sum += value;
    ++_count;
  }

  int GetLowest() const { return _lowest; }
  int GetHighest() const { return _highest; }
  /// Without its fraction.
  int GetAverage() const { return _count == 0 ? -1 : static_cast<int>(_sum / _count); }

 private:
  int _lowest = -1;
  int _highest = -1;
  std::int64_t _sum = 0;
  std::int64_t _count = 0;
};

}  // namespace Quarrow::Network
