#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace Engine {

/// A client's WebSocket, plain ("ws") or with a verified certificate ("wss"). It does nothing between calls:
/// its owner calls `Update` and then asks what has happened.
///
/// Since the owner sees only the states that it asks for, the first `Update` after `Connect` never shows
/// `Open`, and a connection that has ended shows `Closed`, and its error, only after its last message was
/// taken.
class WebSocket {
 public:
  enum class State : int { Closed = 0, Closing = 1, Connecting = 2, Open = 3 };
  enum class ErrorCode : int { None = 0, WriteError = 1, StreamError = 2, ConnectionError = 3, MaxPings = 4 };

  struct Error {
    ErrorCode Code = ErrorCode::None;
    std::string Text;
    /// What the system or the protocol's library said; may be empty.
    std::string Cause;
  };
  struct Address {
    std::string Scheme;
    std::string Host;
    std::string PathAndQuery;
    int Port = 0;
  };
  /// An HTTP proxy, which is asked for a tunnel. There is none without a host.
  struct Proxy {
    std::string Host;
    int Port = 0;
  };

  /// A larger message ends the connection.
  static constexpr std::size_t kLargestMessage = 4 << 20;
  static constexpr int kMostUnansweredPings = 3;
  /// For each address.
  static constexpr double kConnectSeconds = 10;

  WebSocket();
  ~WebSocket();

  // These count from the next `Connect`. Addresses are tried in their order.
  void AddUrl(Address address);
  void AddProtocol(std::string protocol);
  void SetProxy(Proxy proxy);
  /// Logs the attempts of all sockets, but never a message.
  static void SetVerbose(bool value);

  /// Does nothing unless the socket is closed.
  void Connect();
  /// Closes at once, and forgets the messages that weren't taken.
  void Disconnect();
  /// Does what is due, without waiting. `elapsed` is the seconds since the last call.
  void Update(double elapsed);

  // These do nothing unless the socket is open.
  void Send(std::string message, bool isBinary = false);
  void Ping();

  State GetState() const;
  /// -1 unless the socket is open.
  int GetConnectedUrlIndex() const;
  std::optional<std::string> TakeMessage();
  /// Why the last connection or attempt ended, until it is taken.
  const Error& GetError() const;
  Error TakeError();

 private:
  struct Parts;
  std::unique_ptr<Parts> _parts;
};

}  // namespace Engine
