#include "tests/walks/runner/Waits.h"

#include <dlfcn.h>
#include <poll.h>
#include <sys/epoll.h>

#include <utility>

namespace Walks {
namespace {

using Clock = std::chrono::steady_clock;

thread_local std::chrono::nanoseconds t_waits{0};

template <class Call>
int Measure(Call call) {
  const auto start = Clock::now();
  const int result = call();
  t_waits += Clock::now() - start;
  return result;
}

}  // namespace

std::chrono::nanoseconds TakeWaits() {
  return std::exchange(t_waits, {});
}

}  // namespace Walks

// These take the place of the C library's, for all libraries of the process.

// Only the linker knows this one by its name: in a hardened build, the C library's header defines it as well.
extern "C" int MeasuredPoll(pollfd* sockets, nfds_t count, int timeout) __asm__("poll");
int MeasuredPoll(pollfd* sockets, nfds_t count, int timeout) {
  static const auto original = reinterpret_cast<decltype(&poll)>(dlsym(RTLD_NEXT, "poll"));
  if (timeout == 0) return original(sockets, count, timeout);
  return Walks::Measure([&] { return original(sockets, count, timeout); });
}

extern "C" int epoll_wait(int set, epoll_event* events, int count, int timeout) {
  static const auto original = reinterpret_cast<decltype(&epoll_wait)>(dlsym(RTLD_NEXT, "epoll_wait"));
  if (timeout == 0) return original(set, events, count, timeout);
  return Walks::Measure([&] { return original(set, events, count, timeout); });
}
