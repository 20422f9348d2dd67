#include "framework/core/math/XRandom.h"

#include <random>

namespace Quarrow::Utils {

std::uint32_t XRandom::GenerateSeed() {
  // Opening the device takes longer than reading from it.
  static std::random_device device;
  return device() & 0x7FFFFFFF;
}

}  // namespace Quarrow::Utils
