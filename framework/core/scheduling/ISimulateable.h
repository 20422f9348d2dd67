#pragma once

#include <cstdint>
#include <vector>

namespace Quarrow::Utils {

/// Something that moves on in time by itself, in steps worth stopping at.
struct ISimulateable {
  virtual ~ISimulateable() = default;
  virtual void Simulate(std::int64_t timestamp) = 0;
  /// When it next needs simulating; 0 for never.
  virtual std::int64_t GetKeyTimestamp() const = 0;
};

namespace SimulateableUtils {

/// The earliest time at which any of them needs simulating; 0 for never.
template <class T>
std::int64_t KeyTimestamp(const std::vector<T*>& sims) {
  std::int64_t earliest = 0;
  for (const T* sim : sims) {
    const std::int64_t key = sim->GetKeyTimestamp();
    if (key != 0 && (earliest == 0 || key < earliest)) earliest = key;
  }
  return earliest;
}

}  // namespace SimulateableUtils

}  // namespace Quarrow::Utils
