#pragma once

#include <chrono>

namespace Walks {

/// For how long this thread has waited for sockets since the last call.
std::chrono::nanoseconds TakeWaits();

}  // namespace Walks
