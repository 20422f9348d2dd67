#include "tests/support/Line.h"

#include <arpa/inet.h>
#include <netinet/tcp.h>
#include <sys/socket.h>
#include <unistd.h>

#include <algorithm>
#include <stdexcept>
#include <string_view>

namespace Testing {
namespace {

constexpr int kMostAddresses = 250;
/// What belongs to a connection travels in packets of this size.
constexpr std::size_t kPacket = 1400;
/// A sender waits while what the line carries in a second is under way, or one of these.
constexpr std::size_t kSmallestWindow = 16 << 10;
constexpr std::size_t kLargestWindow = 1 << 20;
/// In seconds. The wait doubles after each loss.
constexpr double kFirstRepetition = 0.3;
constexpr int kMostLosses = 6;
/// For how long a server keeps a connection of which it hears nothing, in seconds.
constexpr double kServerPatience = 60;
/// So that a flood doesn't keep the walk from going on.
constexpr int kMostRounds = 64;

sockaddr_in ToAddress(const char* host, int port) {
  sockaddr_in address{};
  address.sin_family = AF_INET;
  address.sin_port = htons(static_cast<std::uint16_t>(port));
  inet_pton(AF_INET, host, &address.sin_addr);
  return address;
}

/// The length of the request that the text begins with; 0 while it isn't complete.
std::size_t MeasureRequest(std::string_view text) {
  const std::size_t end = text.find("\r\n\r\n");
  if (end == text.npos) return 0;
  constexpr std::string_view kLength = "\r\nContent-Length: ";
  const std::size_t header = text.substr(0, end).find(kLength);
  const std::size_t body =
      header == text.npos ? 0 : std::stoul(std::string(text.substr(header + kLength.size(), 10)));
  return text.size() >= end + 4 + body ? end + 4 + body : 0;
}

std::string MakePage(int status, const std::string& text) {
  const std::string page =
      !text.empty() ? text
                    : "<!DOCTYPE html><html><body><h1>Welcome to the hotel</h1><a href=\"/sign-in\">Sign "
                      "in</a></body></html>";
  return "HTTP/1.1 " + std::to_string(status) +
         " Whatever\r\nContent-Type: text/html\r\nConnection: close\r\nContent-Length: " +
         std::to_string(page.size()) + "\r\n\r\n" + page;
}

}  // namespace

class Line::Socket {
 public:
  explicit Socket(int kind) : _id(socket(AF_INET, kind | SOCK_NONBLOCK | SOCK_CLOEXEC, 0)) {}
  explicit Socket(int id, std::nullptr_t) : _id(id) {}
  Socket(const Socket&) = delete;
  Socket& operator=(const Socket&) = delete;
  ~Socket() { close(_id); }

  int Get() const { return _id; }
  bool Bind(const char* host, int port) const {
    const sockaddr_in address = ToAddress(host, port);
    return bind(_id, reinterpret_cast<const sockaddr*>(&address), sizeof address) == 0;
  }
  /// Connections that have ended a moment ago don't keep the port.
  bool Listen(const char* host, int port, bool isOpen) const {
    const int on = 1;
    setsockopt(_id, SOL_SOCKET, SO_REUSEADDR, &on, sizeof on);
    return Bind(host, port) && (!isOpen || listen(_id, SOMAXCONN) == 0);
  }
  void SendAtOnce() const {
    const int on = 1;
    setsockopt(_id, IPPROTO_TCP, TCP_NODELAY, &on, sizeof on);
  }
  /// The other side reads a reset in place of an end.
  void Abort() const {
    const linger now{1, 0};
    setsockopt(_id, SOL_SOCKET, SO_LINGER, &now, sizeof now);
  }

 private:
  int _id;
};

/// A TCP connection through the line, in two halves: from the phone to the line, and from there to the
/// server.
class Line::Connection {
 public:
  Connection(Line& line, int phone) : _line(line), _phone(phone, nullptr), _server(SOCK_STREAM) {
    _phone.SendAtOnce();
    _server.SendAtOnce();
    _pageStatus = line.PageStatus;
    if (_pageStatus == 0) {
      const sockaddr_in address = ToAddress("127.0.0.1", line._webPort);
      _hasEnded = connect(_server.Get(), reinterpret_cast<const sockaddr*>(&address), sizeof address) != 0 &&
                  errno != EINPROGRESS;
      if (_hasEnded) _phone.Abort();
    }
    // The phone's first packet waits for the server's greeting.
    _up.Latest = line.ScheduleSurely(Way::Up, 0) + line.ScheduleSurely(Way::Down, 0) - line._now;
  }

  bool HasEnded() const { return _hasEnded || _line._now >= _forgottenAt; }

  /// From now on nothing gets through, and neither side hears of it.
  void Lose() { _forgottenAt = std::min(_forgottenAt, _line._now + kServerPatience); }

  bool Poll() {
    if (_forgottenAt < std::numeric_limits<double>::infinity()) return false;
    bool hasMoved = Take(_up, _phone);
    if (_pageStatus != 0) {
      AnswerWithPage();
    } else {
      hasMoved |= Take(_down, _server);
      hasMoved |= Deliver(_up, _server);
    }
    hasMoved |= Deliver(_down, _phone);
    _hasEnded |= _up.IsClosed && _down.IsClosed;
    return hasMoved;
  }

 private:
  struct Piece {
    double Due;
    /// Empty for the end.
    std::string Bytes;
  };
  struct Half {
    Way Is;
    std::deque<Piece> Pieces{};
    std::size_t Size = 0;
    /// Bytes arrive in their order.
    double Latest = 0;
    bool HasEnd = false;
    bool IsClosed = false;
  };

  void Put(Half& half, std::string bytes) {
    half.Latest = std::max(half.Latest, _line.ScheduleSurely(half.Is, bytes.size()));
    half.Size += bytes.size();
    half.Pieces.push_back({half.Latest, std::move(bytes)});
  }

  bool Take(Half& half, const Socket& from) {
    bool hasTaken = false;
    const double bandwidth = _line.GetBandwidth(half.Is);
    const auto window = bandwidth > 0
                            ? std::clamp(static_cast<std::size_t>(bandwidth), kSmallestWindow, kLargestWindow)
                            : kLargestWindow;
    while (!half.HasEnd && half.Size < window) {
      char bytes[kPacket];
      const ssize_t count = recv(from.Get(), bytes, sizeof bytes, 0);
      if (count < 0 && (errno == EAGAIN || errno == EWOULDBLOCK || errno == ENOTCONN)) break;
      hasTaken = true;
      if (count > 0) {
        Count(half.Is, {bytes, static_cast<std::size_t>(count)});
        Put(half, {bytes, static_cast<std::size_t>(count)});
        continue;
      }
      half.HasEnd = true;
      if (count < 0) {
        // A reset travels as one, and what was held back isn't sent again.
        _wasAborted = true;
        std::erase_if(half.Pieces, [this](const Piece& piece) { return piece.Due <= _line._now; });
      }
      Put(half, {});
    }
    return hasTaken;
  }

  bool Deliver(Half& half, const Socket& to) {
    if (_line._now < _line._deadUntil) return false;
    bool hasMoved = false;
    while (!half.Pieces.empty() && half.Pieces.front().Due <= _line._now) {
      std::string& bytes = half.Pieces.front().Bytes;
      if (bytes.empty()) {
        half.IsClosed = true;
        if (_wasAborted) {
          to.Abort();
          _hasEnded = true;
        }
        shutdown(to.Get(), SHUT_WR);
      } else {
        const ssize_t sent = send(to.Get(), bytes.data(), bytes.size(), MSG_NOSIGNAL);
        if (sent < 0 && (errno == EAGAIN || errno == EWOULDBLOCK || errno == ENOTCONN)) return hasMoved;
        if (sent < 0) return _hasEnded = true;
        half.Size -= static_cast<std::size_t>(sent);
        bytes.erase(0, static_cast<std::size_t>(sent));
        if (!bytes.empty()) return true;
      }
      hasMoved = true;
      half.Pieces.pop_front();
    }
    return hasMoved;
  }

  void Count(Way way, std::string_view bytes) {
    Traffic& traffic = _line._traffic;
    (way == Way::Up ? traffic.Up : traffic.Down) += bytes.size();
    if (way == Way::Up && (bytes.starts_with("GET /") || bytes.starts_with("POST /"))) traffic.Requests++;
  }

  void AnswerWithPage() {
    while (!_up.Pieces.empty() && _up.Pieces.front().Due <= _line._now) {
      _hasEnded |= _up.Pieces.front().Bytes.empty();
      _asked += _up.Pieces.front().Bytes;
      _up.Pieces.pop_front();
    }
    if (_down.HasEnd || MeasureRequest(_asked) == 0) return;
    Put(_down, MakePage(_pageStatus, _line.PageText));
    Put(_down, {});
    _down.HasEnd = true;
    _up.IsClosed = true;
  }

  Line& _line;
  Socket _phone;
  Socket _server;
  Half _up{Way::Up};
  Half _down{Way::Down};
  bool _hasEnded = false;
  bool _wasAborted = false;
  /// Nothing gets through once it is set.
  double _forgottenAt = std::numeric_limits<double>::infinity();
  int _pageStatus = 0;
  std::string _asked;
};

Line::Line(int webPort, int datagramPort) : _webPort(webPort), _datagramPort(datagramPort) {
  for (int i = 2; i < kMostAddresses; i++) {
    _host = "127.0.0." + std::to_string(i);
    _datagrams = std::make_shared<Socket>(SOCK_DGRAM);
    if (_datagrams->Bind(_host.c_str(), datagramPort) && (webPort == 0 || Listen())) return;
  }
  throw std::runtime_error("There is no address left for a line");
}

Line::~Line() = default;

bool Line::Listen() {
  _listener = std::make_unique<Socket>(SOCK_STREAM);
  return _listener->Listen(_host.c_str(), _webPort, _isOpen);
}

void Line::SetIsOpen(bool isOpen) {
  if (isOpen == std::exchange(_isOpen, isOpen)) return;
  // A socket that is bound but doesn't listen keeps the port, and refuses whoever comes.
  _listener.reset();
  if (!Listen()) throw std::runtime_error("The line has lost its port");
}

void Line::SetIsDeadUntil(double time) {
  _deadUntil = time;
  // What is sent meanwhile leaves at once where the dead time ends early.
  for (double& freeAt : _freeAt) freeAt = _now;
}

void Line::Move() {
  for (const auto& connection : _connections) connection->Lose();
  _backs.clear();
  _held.clear();
}

bool Line::Poll(double now) {
  _now = now;
  bool hasMoved = false;
  for (int round = 0; round < kMostRounds; round++) {
    if (_listener) Accept();
    bool hasMovedNow = PollDatagrams();
    for (const auto& connection : _connections) hasMovedNow |= connection->Poll();
    std::erase_if(_connections, [](const auto& connection) { return connection->HasEnded(); });
    if (!hasMovedNow) break;
    hasMoved = true;
  }
  return hasMoved;
}

void Line::Accept() {
  for (int phone; (phone = accept4(_listener->Get(), nullptr, nullptr, SOCK_NONBLOCK | SOCK_CLOEXEC)) >= 0;) {
    _connections.push_back(std::make_unique<Connection>(*this, phone));
    _traffic.Connections++;
  }
}

double Line::Schedule(Way way, std::size_t bytes) {
  const double bandwidth = GetBandwidth(way);
  double& freeAt = _freeAt[static_cast<int>(way)];
  freeAt = std::max(freeAt, _now) + (bandwidth > 0 ? static_cast<double>(bytes) / bandwidth : 0);
  return freeAt + Is.Delay + Draw() * Is.Jitter;
}

double Line::ScheduleSurely(Way way, std::size_t bytes) {
  double arrival = Schedule(way, bytes);
  double wait = kFirstRepetition + 2 * Is.Delay;
  for (int losses = 0; losses < kMostLosses && Draw() < Is.Loss; losses++)
    arrival += std::exchange(wait, 2 * wait);
  return arrival;
}

bool Line::PollDatagrams() {
  bool hasMoved = false;
  char buffer[4096];
  sockaddr_in from{};
  const auto receive = [&](const Socket& socket) {
    socklen_t size = sizeof from;
    const ssize_t count =
        recvfrom(socket.Get(), buffer, sizeof buffer, 0, reinterpret_cast<sockaddr*>(&from), &size);
    hasMoved |= count >= 0;
    return count > 0 ? std::string(buffer, static_cast<std::size_t>(count)) : std::string();
  };
  for (std::string bytes; !(bytes = receive(*_datagrams)).empty();) {
    std::shared_ptr<Socket>& back = _backs[ntohs(from.sin_port)];
    if (!back) {
      back = std::make_shared<Socket>(SOCK_DGRAM);
      back->Bind("127.0.0.1", 0);
    }
    Hold(Way::Up, {back, ToAddress("127.0.0.1", _datagramPort), std::move(bytes)});
  }
  for (const auto& [port, back] : _backs) {
    for (std::string bytes; !(bytes = receive(*back)).empty();)
      Hold(Way::Down, {_datagrams, ToAddress("127.0.0.1", port), std::move(bytes)});
  }
  for (; !_held.empty() && _held.begin()->first <= _now; _held.erase(_held.begin())) {
    const Datagram& due = _held.begin()->second;
    sendto(due.From->Get(), due.Bytes.data(), due.Bytes.size(), 0, reinterpret_cast<const sockaddr*>(&due.To),
           sizeof due.To);
  }
  return hasMoved;
}

void Line::Hold(Way way, Datagram datagram) {
  if (!Is.CarriesDatagrams) return;
  _traffic.Datagrams++;
  (way == Way::Down ? _traffic.Down : _traffic.Up) += datagram.Bytes.size();
  if (Draw() < Is.Damage) datagram.Bytes[_random() % datagram.Bytes.size()] = static_cast<char>(_random());
  if (Draw() < Is.Loss || _now < _deadUntil || PageStatus != 0) return;
  _held.emplace(Schedule(way, datagram.Bytes.size()), std::move(datagram));
}

}  // namespace Testing
