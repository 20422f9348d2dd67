#include "engine/platform/Memory.h"

#include <malloc.h>

#include <string>
#include <vector>

namespace Engine {
namespace {

/// Blocks of this size and more go back to the system at once.
constexpr int kLargeBlock = 1 << 17;
constexpr int kPrepared = 1 << 23;

}  // namespace

void SetUpMemory() {
  // Pictures and files are large. Left to itself, the allocator comes to keep them, and the holes that they
  // leave.
  mallopt(M_MMAP_THRESHOLD, kLargeBlock);
  // Of what small blocks free, twice as much stays here as is prepared, so that it lasts until it is used.
  mallopt(M_TRIM_THRESHOLD, 2 * kPrepared);
}

void PrepareMemory() {
  constexpr int kBlock = kLargeBlock / 2;
  const std::vector<std::string> blocks(kPrepared / kBlock, std::string(kBlock, '\0'));
}

}  // namespace Engine
