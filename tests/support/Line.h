#pragma once

#include <netinet/in.h>

#include <map>
#include <memory>
#include <random>
#include <string>
#include <utility>
#include <vector>

namespace Testing {

/// A phone's line to servers on this machine, as good or as bad as a test wants. It has an address of its
/// own, on which the servers' ports lead to them, for HTTP, WebSockets and datagrams alike.
///
/// It has no thread, and goes by the time that `Poll` is told.
class Line {
 public:
  struct Quality {
    /// In seconds, for one way. Each packet takes up to `Jitter` longer; a datagram may overtake others.
    double Delay = 0;
    double Jitter = 0;
    /// In bytes per second, to the phone and from it; 0 for no limit.
    double Down = 0;
    double Up = 0;
    /// Shares of the packets, from 0 to 1. What belongs to a connection is sent again until it arrives.
    double Loss = 0;
    /// Of the datagrams.
    double Damage = 0;
    bool CarriesDatagrams = true;
  };
  /// What has passed, in both directions.
  struct Traffic {
    std::size_t Down = 0;
    std::size_t Up = 0;
    int Connections = 0;
    int Requests = 0;
    int Datagrams = 0;
  };

  /// Either port may be 0, for no such server.
  Line(int webPort, int datagramPort);
  ~Line();

  /// Such as "127.0.0.2".
  const std::string& GetHost() const { return _host; }

  Quality Is;
  /// While it is set, a page of this status answers in place of the server: a sign-in page, or this text.
  int PageStatus = 0;
  std::string PageText;

  /// Nothing arrives before that time. What was under way is sent again then.
  void SetIsDeadUntil(double time);
  /// The phone gets a new address: what was open is lost without a word, and new connections work.
  void Move();
  /// False refuses new connections, as a server that doesn't run.
  void SetIsOpen(bool isOpen);

  /// Takes what has come, and delivers what is due. Whether any of it moved.
  bool Poll(double now);

  /// Since the last call.
  Traffic TakeTraffic() { return std::exchange(_traffic, {}); }

 private:
  enum class Way : int { Down, Up };
  class Socket;
  class Connection;
  struct Datagram {
    std::shared_ptr<Socket> From;
    sockaddr_in To;
    std::string Bytes;
  };

  double GetBandwidth(Way way) const { return way == Way::Down ? Is.Down : Is.Up; }
  double Draw() { return std::uniform_real_distribution<>()(_random); }
  /// When so many bytes that leave now arrive, if they aren't lost.
  double Schedule(Way way, std::size_t bytes);
  /// The same for a piece of a connection, which is sent until it isn't lost.
  double ScheduleSurely(Way way, std::size_t bytes);
  bool Listen();
  void Accept();
  bool PollDatagrams();
  void Hold(Way way, Datagram datagram);

  std::string _host;
  int _webPort;
  int _datagramPort;
  std::unique_ptr<Socket> _listener;
  std::shared_ptr<Socket> _datagrams;
  /// By the phone's port, so that the server tells its sockets apart.
  std::map<int, std::shared_ptr<Socket>> _backs;
  std::multimap<double, Datagram> _held;
  std::vector<std::unique_ptr<Connection>> _connections;

  bool _isOpen = true;
  double _now = 0;
  double _deadUntil = 0;
  /// When the line has carried all that was given to it, for each way.
  double _freeAt[2] = {};
  Traffic _traffic;
  std::mt19937 _random{1};
};

}  // namespace Testing
