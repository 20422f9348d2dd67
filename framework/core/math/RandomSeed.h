#pragma once

#include <cstdint>

namespace Quarrow::Utils::RandomUtils {

/// Makes the numbers foreseeable after all, for tests, which must go alike each time.
void SetSeed(std::uint32_t seed);

}  // namespace Quarrow::Utils::RandomUtils
