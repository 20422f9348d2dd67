#include "tests/walks/runner/Names.h"

#include <arpa/inet.h>
#include <dlfcn.h>
#include <netdb.h>
#include <unistd.h>

#include <chrono>
#include <condition_variable>
#include <mutex>

#include "engine/core/Console.h"

namespace Walks::Names {
namespace {

/// How long a lookup waits for a silent service, by the walk's clock.
constexpr double kPatience = 20;
/// The same by the system's, for a client whose frames wait for the lookup.
constexpr std::chrono::seconds kRealPatience{10};

struct Service {
  std::mutex Guard;
  std::condition_variable Changed;
  std::string Address;
  bool IsSilent = false;
  double Now = 0;
};

Service& GetService() {
  // Lookups may outlast the end of `main`.
  static auto* service = new Service;
  return *service;
}

bool IsNumber(const char* name) {
  in6_addr ignored;
  return inet_pton(AF_INET, name, &ignored) == 1 || inet_pton(AF_INET6, name, &ignored) == 1;
}

/// Empty when the service doesn't answer.
std::string LookUp(const std::string& name) {
  Service& service = GetService();
  const bool isMainThread = gettid() == getpid();
  if (isMainThread)
    Engine::Console::Write(Engine::LogKind::Error, "The frame waits for the address of " + name);
  std::unique_lock lock(service.Guard);
  const double end = service.Now + kPatience;
  service.Changed.wait_for(lock, isMainThread ? std::chrono::seconds(0) : kRealPatience,
                           [&] { return !service.IsSilent || service.Now >= end; });
  return service.IsSilent ? std::string() : service.Address;
}

}  // namespace

void SetAddress(const std::string& address) {
  const std::lock_guard lock(GetService().Guard);
  GetService().Address = address;
}

void SetAreSilent(bool areSilent) {
  const std::lock_guard lock(GetService().Guard);
  GetService().IsSilent = areSilent;
  GetService().Changed.notify_all();
}

void SetTime(double now) {
  const std::lock_guard lock(GetService().Guard);
  GetService().Now = now;
  if (GetService().IsSilent) GetService().Changed.notify_all();
}

}  // namespace Walks::Names

/// Takes the place of the C library's, for all libraries of the process.
extern "C" int getaddrinfo(const char* name, const char* service, const addrinfo* hints, addrinfo** result) {
  using Function = int (*)(const char*, const char*, const addrinfo*, addrinfo**);
  static const auto original = reinterpret_cast<Function>(dlsym(RTLD_NEXT, "getaddrinfo"));
  if (!name || Walks::Names::IsNumber(name)) return original(name, service, hints, result);
  const std::string address = Walks::Names::LookUp(name);
  if (address.empty()) return EAI_AGAIN;
  if (hints && hints->ai_family == AF_INET6) return EAI_NONAME;
  return original(address.c_str(), service, hints, result);
}
