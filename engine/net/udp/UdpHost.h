#pragma once

#include <cmath>
#include <cstdint>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <vector>

namespace Engine {

/// One UDP socket with its connections, over which messages travel whole: on channel 0 reliably and in order,
/// on channel 1 at most once. Connections have ids from 1 up, which are used again after they have ended.
///
/// Nothing happens between calls. Repetitions and time-outs go by the time that `Poll` is told, be that
/// faster or slower than the system's.
class UdpHost {
 public:
  static constexpr int kReliable = 0;
  static constexpr int kUnreliable = 1;
  static constexpr std::size_t kLargestMessage = 256 << 10;
  /// A connection ends when its other side hasn't answered for this long.
  static constexpr int kTimeoutMillis = 8000;

  /// Whoever polls stops after this many, so that a flood doesn't keep the frame from going on.
  static constexpr int kMostIncidentsInTurn = 4096;

  struct Incident {
    enum class Kind : int { Connected, Received, Disconnected, SocketFailed };
    Kind What;
    int Connection = 0;
    std::vector<std::uint8_t> Message;
    /// What the other side gave to `Disconnect`; 0 after a time-out.
    std::uint32_t Cause = 0;
  };

  UdpHost();
  ~UdpHost();

  /// Opens the socket for others to connect to. An empty address stands for all of the machine's, and port 0
  /// for any free one.
  bool Listen(const std::string& address, int port, int maxConnections);
  /// Opens the socket and begins its one connection. Gives that connection's id, or 0. A name is looked up
  /// meanwhile; the address to which it led last time is tried at once.
  int Connect(const std::string& address, int port, int maximumTransferUnit = 0);
  /// Ends all connections and closes the socket.
  void Close(std::uint32_t cause = 0);
  bool IsOpen() const { return _socket != nullptr; }
  int GetPort() const;

  /// The next thing that has happened; call it until there is none. `now` is in seconds.
  std::optional<Incident> Poll(double now);
  /// Queues a message until the next `Poll` or `Flush`. One for an unknown connection is dropped.
  bool Send(int connection, int channel, std::span<const std::uint8_t> message);
  void Flush();
  /// Sends what is queued and then the cause. No incident follows on this side.
  void Disconnect(int connection, std::uint32_t cause);
  /// The other side's, in digits.
  std::string GetAddress(int connection) const;
  /// Of messages that the other side hasn't confirmed yet, and of those that have yet to become complete.
  std::size_t CountWaitingBytes(int connection) const;
  /// After how many repetitions of a message a connection may be given up ahead of the time-out.
  void SetResendAllowance(int count);

 private:
  struct Socket;
  struct Lookup;

  /// The end of an attempt whose name leads nowhere.
  std::optional<Incident> FollowLookup(double now);

  std::unique_ptr<Socket> _socket;
  std::unique_ptr<Lookup> _lookup;
  /// Whom the latest connection was for, and the address in digits to which the name led.
  std::string _remoteName;
  std::string _remoteAddress;
};

/// Seconds as milliseconds that wrap around.
inline std::uint32_t ToNetworkTime(double seconds) {
  return static_cast<std::uint32_t>(std::llround(seconds * 1000));
}

}  // namespace Engine
