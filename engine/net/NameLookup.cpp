#include "engine/net/NameLookup.h"

#include <netdb.h>

#include <atomic>
#include <thread>

namespace Engine {

struct NameLookup::Answer {
  std::vector<std::string> Addresses;
  /// Set when the addresses are complete, after which nobody changes them.
  std::atomic<bool> IsDone = false;
};

namespace {

std::vector<std::string> LookUp(const std::string& host) {
  addrinfo hints{};
  hints.ai_socktype = SOCK_STREAM;
  addrinfo* found = nullptr;
  if (getaddrinfo(host.c_str(), nullptr, &hints, &found) != 0) return {};
  std::vector<std::string> addresses;
  for (const addrinfo* entry = found; entry; entry = entry->ai_next) {
    char digits[NI_MAXHOST];
    if (getnameinfo(entry->ai_addr, entry->ai_addrlen, digits, sizeof digits, nullptr, 0, NI_NUMERICHOST) ==
        0)
      addresses.emplace_back(digits);
  }
  freeaddrinfo(found);
  return addresses;
}

}  // namespace

NameLookup::NameLookup(std::string host) : _answer(std::make_shared<Answer>()) {
  std::thread([answer = _answer, host = std::move(host)] {
    answer->Addresses = LookUp(host);
    answer->IsDone = true;
  }).detach();
}

bool NameLookup::IsDone() const {
  return _answer->IsDone;
}

std::vector<std::string> NameLookup::GetAddresses() const {
  return IsDone() ? _answer->Addresses : std::vector<std::string>();
}

}  // namespace Engine
