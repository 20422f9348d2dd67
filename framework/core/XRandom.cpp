#include "framework/core/XRandom.h"

#include <random>

namespace Quarrow::Utils {

std::uint32_t XRandom::GenerateSeed() {
  return std::random_device()() & 0x7FFFFFFF;
}

}  // namespace Quarrow::Utils
