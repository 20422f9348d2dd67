#pragma once

#include <chrono>
#include <cstddef>
#include <functional>
#include <memory>
#include <string>

#include "engine/net/PeerAccounts.h"

namespace Server {

struct WebRequest {
  std::string Method;
  /// Both as they came, still escaped.
  std::string Path;
  std::string Query;
  /// The peer's address.
  std::string From;
  /// The name under which the client reached this machine, without the port.
  std::string Host;
  std::string ContentEncoding;
  std::string IfNoneMatch;
  std::string AcceptEncoding;
  std::string Range;
  std::string IfRange;
  std::string Body;
};

struct WebResponse {
  int Status = 200;
  std::string Body;
  std::string ContentType = "application/json";
  std::string Etag;
  std::string ContentEncoding{};
  std::string ContentRange{};
  /// Whoever asked has shown to be a player.
  bool IsForPlayer = false;
};

/// Hears of the WebSocket connections, each of which has a number that is never used again.
class ISocketListener {
 public:
  virtual ~ISocketListener() = default;
  virtual void OnMessage(int socket, std::string text) = 0;
  virtual void OnClosed(int socket) = 0;
};

/// HTTP and WebSocket on one port. Its listeners are called from `Poll` and `Wait` only.
class WebServer {
 public:
  static constexpr std::size_t kLargestBody = 2 << 20;
  static constexpr std::size_t kLargestMessage = 32 << 10;

  /// Listens at once, or throws. Port 0 takes a free one. A WebSocket is cut that its listener hasn't said it
  /// keeps within the greeting's time.
  WebServer(const std::string& host, int port, std::chrono::milliseconds greetingTime,
            std::shared_ptr<Engine::PeerAccounts> accounts);
  ~WebServer();

  /// Both have to be set before the first poll. The listener stays the caller's.
  void SetHandler(std::function<WebResponse(const WebRequest&)> handler);
  void SetSocketListener(ISocketListener& listener, std::string subprotocol);

  /// The address in digits.
  std::string GetAddress() const;
  int GetPort() const;

  void Poll();
  /// Sleeps until something has been handled, but no longer than this.
  void Wait(std::chrono::milliseconds longest);
  /// False cuts all connections and refuses new ones.
  void SetIsReachable(bool isReachable);

  // These ignore a socket that is gone.
  void SetIsKept(int socket, bool isKept);
  void Send(int socket, std::string text);
  /// What was sent before still arrives.
  void Close(int socket);

 private:
  class Listener;
  std::unique_ptr<Listener> _listener;
};

}  // namespace Server
