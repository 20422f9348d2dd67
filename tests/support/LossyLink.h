#pragma once

#include <arpa/inet.h>
#include <sys/socket.h>
#include <unistd.h>

#include <map>
#include <random>
#include <string>

namespace Testing {

/// Stands between UDP clients and their server on this machine, and drops, delays, reorders and damages what
/// passes. Clients send to its port.
class LossyLink {
 public:
  explicit LossyLink(int serverPort) : _server(ToAddress(serverPort)) {}
  LossyLink(const LossyLink&) = delete;
  ~LossyLink() {
    close(_front);
    for (const auto& [port, back] : _backs) close(back);
  }

  /// Shares of the datagrams, from 0 to 1.
  double Loss = 0;
  double Damage = 0;
  /// Each datagram waits between no time and this many seconds.
  double Delay = 0;

  int GetPort() const {
    sockaddr_in address{};
    socklen_t size = sizeof address;
    getsockname(_front, reinterpret_cast<sockaddr*>(&address), &size);
    return ntohs(address.sin_port);
  }

  void Poll(double now) {
    sockaddr_in from{};
    for (std::string bytes; Receive(_front, bytes, from);) {
      const auto [back, isNew] = _backs.try_emplace(ntohs(from.sin_port));
      if (isNew) back->second = Open();
      Hold(now, {back->second, _server, bytes});
    }
    for (const auto& [port, back] : _backs) {
      for (std::string bytes; Receive(back, bytes, from);) Hold(now, {_front, ToAddress(port), bytes});
    }
    for (; !_held.empty() && _held.begin()->first <= now; _held.erase(_held.begin())) {
      const Datagram& due = _held.begin()->second;
      sendto(due.Socket, due.Bytes.data(), due.Bytes.size(), 0, reinterpret_cast<const sockaddr*>(&due.To),
             sizeof due.To);
    }
  }

 private:
  struct Datagram {
    int Socket;
    sockaddr_in To;
    std::string Bytes;
  };

  static sockaddr_in ToAddress(int port) {
    return {AF_INET, htons(static_cast<std::uint16_t>(port)), {htonl(INADDR_LOOPBACK)}};
  }
  static int Open() {
    const int opened = socket(AF_INET, SOCK_DGRAM | SOCK_NONBLOCK, 0);
    const sockaddr_in any = ToAddress(0);
    bind(opened, reinterpret_cast<const sockaddr*>(&any), sizeof any);
    return opened;
  }
  static bool Receive(int from, std::string& bytes, sockaddr_in& sender) {
    char buffer[4096];
    socklen_t size = sizeof sender;
    const ssize_t count =
        recvfrom(from, buffer, sizeof buffer, 0, reinterpret_cast<sockaddr*>(&sender), &size);
    if (count > 0) bytes.assign(buffer, static_cast<std::size_t>(count));
    return count > 0;
  }
  double Draw() { return std::uniform_real_distribution<>()(_random); }
  void Hold(double now, Datagram datagram) {
    if (Draw() < Damage) datagram.Bytes[_random() % datagram.Bytes.size()] = static_cast<char>(_random());
    if (Draw() >= Loss) _held.emplace(now + Draw() * Delay, std::move(datagram));
  }

  sockaddr_in _server;
  int _front = Open();
  /// By the client's port, so that the server tells the clients apart.
  std::map<int, int> _backs;
  std::multimap<double, Datagram> _held;
  std::mt19937 _random{1};
};

}  // namespace Testing
