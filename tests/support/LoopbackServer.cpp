#include "tests/support/LoopbackServer.h"

#include <arpa/inet.h>
#include <netinet/tcp.h>
#include <sys/socket.h>
#include <unistd.h>

#include <condition_variable>
#include <mutex>
#include <optional>
#include <system_error>
#include <thread>

namespace Testing {
namespace {

constexpr std::string_view kLineEnd = "\r\n";

class Socket {
 public:
  explicit Socket(int descriptor) : _descriptor(descriptor) {}
  Socket(const Socket&) = delete;
  Socket& operator=(const Socket&) = delete;
  ~Socket() { close(_descriptor); }

  int Get() const { return _descriptor; }
  /// Also wakes the thread that waits on it.
  void Shut() const { shutdown(_descriptor, SHUT_RDWR); }

  void Write(std::string_view bytes) const {
    while (!bytes.empty()) {
      const ssize_t sent = send(_descriptor, bytes.data(), bytes.size(), MSG_NOSIGNAL);
      if (sent <= 0) return;
      bytes.remove_prefix(static_cast<std::size_t>(sent));
    }
  }

  // These give nothing once the other side has gone.
  std::optional<std::string> Read(std::size_t count) {
    while (_received.size() < count) {
      if (!Receive()) return {};
    }
    std::string bytes = _received.substr(0, count);
    _received.erase(0, count);
    return bytes;
  }
  std::optional<std::string> ReadThrough(std::string_view end) {
    while (_received.find(end) == _received.npos) {
      if (!Receive()) return {};
    }
    return Read(_received.find(end) + end.size());
  }

 private:
  bool Receive() {
    char piece[16384];
    const ssize_t count = recv(_descriptor, piece, sizeof piece, 0);
    if (count > 0) _received.append(piece, static_cast<std::size_t>(count));
    return count > 0;
  }

  int _descriptor;
  std::string _received;
};

}  // namespace

class LoopbackServer::Listener {
 public:
  explicit Listener(Handler handler) : _handler(std::move(handler)) {
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    socklen_t size = sizeof address;
    auto* general = reinterpret_cast<sockaddr*>(&address);
    if (bind(_socket.Get(), general, size) != 0 || listen(_socket.Get(), SOMAXCONN) != 0 ||
        getsockname(_socket.Get(), general, &size) != 0)
      throw std::system_error(errno, std::generic_category(), "The test server can't listen");
    _port = ntohs(address.sin_port);
    _acceptor = std::jthread([this] { Accept(); });
  }

  ~Listener() {
    _socket.Shut();
    _acceptor.join();
    for (const auto& peer : _peers) peer->Shut();
  }

  int GetPort() const { return _port; }
  std::vector<Request> GetRequests() const {
    const std::lock_guard lock(_mutex);
    return _requests;
  }
  int CountConnections() const {
    const std::lock_guard lock(_mutex);
    return static_cast<int>(_peers.size());
  }

 private:
  void Accept() {
    for (int descriptor; (descriptor = accept4(_socket.Get(), nullptr, nullptr, SOCK_CLOEXEC)) >= 0;) {
      const int on = 1;
      setsockopt(descriptor, IPPROTO_TCP, TCP_NODELAY, &on, sizeof on);
      const std::lock_guard lock(_mutex);
      Socket& peer = *_peers.emplace_back(std::make_unique<Socket>(descriptor));
      _threads.emplace_back([this, &peer](std::stop_token stop) {
        while (Serve(peer, stop)) {
        }
        peer.Shut();
      });
    }
  }

  /// Whether the connection goes on after this request.
  bool Serve(Socket& peer, std::stop_token stop) {
    const auto head = peer.ReadThrough("\r\n\r\n");
    if (!head) return false;
    const std::size_t target = head->find(' ') + 1;
    Request request{
        head->substr(0, target - 1), head->substr(target, head->find(' ', target) - target), *head, {}};
    const auto body = peer.Read(std::stoul("0" + request.GetHeader("Content-Length")));
    if (!body) return false;
    request.Body = *body;
    if (!Respond(peer, request, stop)) return false;

    while (request.GetHeader("Transfer-Encoding") == "chunked") {
      const auto sizeLine = peer.ReadThrough(kLineEnd);
      const std::size_t size = sizeLine ? std::stoul(*sizeLine, nullptr, 16) : 0;
      const auto chunk = peer.Read(size + kLineEnd.size());
      if (!chunk || size == 0) return chunk.has_value();
      request.Body = chunk->substr(0, size);
      if (!Respond(peer, request, stop)) return false;
    }
    return true;
  }

  bool Respond(Socket& peer, const Request& request, std::stop_token stop) {
    std::unique_lock lock(_mutex);
    _requests.push_back(request);
    _changed.notify_all();
    const Reply reply = _handler(request);
    if (reply.Delay.count() > 0) _changed.wait_for(lock, stop, reply.Delay, [] { return false; });
    const auto isNextThere = [this, known = _requests.size()] { return _requests.size() > known; };
    if (reply.IsLate) _changed.wait(lock, stop, isNextThere);
    lock.unlock();
    peer.Write(reply.Bytes);
    return !reply.Closes;
  }

  Handler _handler;
  Socket _socket{socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0)};
  int _port = 0;
  mutable std::mutex _mutex;
  std::condition_variable_any _changed;
  std::vector<Request> _requests;
  std::vector<std::unique_ptr<Socket>> _peers;
  /// Last, so that they end before what they use.
  std::vector<std::jthread> _threads;
  std::jthread _acceptor;
};

std::string LoopbackServer::Request::GetHeader(std::string_view name) const {
  const std::string start = std::string(kLineEnd).append(name).append(": ");
  const std::size_t line = Head.find(start);
  if (line == Head.npos) return {};
  const std::size_t value = line + start.size();
  return Head.substr(value, Head.find(kLineEnd, value) - value);
}

LoopbackServer::Reply LoopbackServer::Answer(int status, std::string_view body, std::string_view headers) {
  std::string bytes =
      "HTTP/1.1 " + std::to_string(status) + " Status\r\nContent-Length: " + std::to_string(body.size());
  return {bytes.append(kLineEnd).append(headers).append(kLineEnd).append(body)};
}

LoopbackServer::LoopbackServer(Handler handler) : _listener(std::make_unique<Listener>(std::move(handler))) {}

LoopbackServer::LoopbackServer(Reply reply) : LoopbackServer([reply](const Request&) { return reply; }) {}

LoopbackServer::~LoopbackServer() = default;

std::string LoopbackServer::GetUrl(std::string_view path) const {
  return ("http://127.0.0.1:" + std::to_string(_listener->GetPort()) + "/").append(path);
}

std::vector<LoopbackServer::Request> LoopbackServer::GetRequests() const {
  return _listener->GetRequests();
}

int LoopbackServer::CountConnections() const {
  return _listener->CountConnections();
}

bool PollUntil(const std::function<void()>& frame, const std::function<bool()>& isDone) {
  using namespace std::chrono;
  const auto deadline = steady_clock::now() + 30s;
  for (frame(); !isDone(); frame()) {
    if (steady_clock::now() > deadline) return false;
    std::this_thread::sleep_for(200us);
  }
  return true;
}

}  // namespace Testing
