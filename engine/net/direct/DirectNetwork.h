#pragma once

#include <map>

#include "engine/core/Callback.h"
#include "engine/net/udp/UdpHost.h"
#include "engine/net/udp/Wire.h"

/// Direct connections between clients and one server, without a service between them. A message has a type,
/// for which the receiver has a handler, and travels on one of the channels of `UdpHost`.
namespace Engine {

/// The types below `FirstFree` are the engine's own, and no peer can send these three.
namespace DirectMessageType {
inline constexpr int Connect = 32;
inline constexpr int Disconnect = 33;
/// Holds a `DirectError`. `Disconnect` follows.
inline constexpr int Error = 34;
inline constexpr int FirstFree = 48;
}  // namespace DirectMessageType

enum class DirectError : std::uint8_t { Unreachable = 1, Timeout = 2 };
const char* ToString(DirectError error);

struct DirectTopology {
  /// Connections have the ids from 1 to this, which is at most 255.
  int MaxConnections = 255;
  /// In bytes; 0 for the usual one.
  int MaximumTransferUnit = 0;
};

/// Begins a message; its values are written behind that.
WireWriter StartDirectMessage(int type);

class DirectEndpoint : public Watched {
 public:
  /// With the type, the connection's id and the values.
  using Handler = Callback<void(int, int, WireReader&)>;

  /// Counts from the next connection or `Listen`.
  void Configure(const DirectTopology& topology) { _topology = topology; }
  /// In place of the type's last one. What it throws is logged.
  void RegisterHandler(int type, Handler handler) { _handlers[type] = std::move(handler); }
  void UnregisterHandler(int type) { _handlers.erase(type); }
  /// The world's clock, in milliseconds that wrap around.
  static int GetNetworkTimestamp();

 protected:
  /// Handles what has arrived.
  void Poll();
  void SendOn(int connection, int channel, const WireWriter& message);
  void Notify(int type, int connection, std::span<const std::uint8_t> values = {});
  /// Tells of the error, where the end has one, and then of the end.
  void NotifyEnd(int connection, std::optional<DirectError> error);

  virtual void OnConnected(int connection) = 0;
  virtual void OnDisconnected(int connection, bool wasAnnounced) = 0;
  virtual void OnGreeting(int connection, WireReader& reader) = 0;
  virtual void OnMessage(int type, int connection, std::span<const std::uint8_t> values) = 0;

  UdpHost _udp;
  DirectTopology _topology;

 private:
  void Receive(int connection, std::span<const std::uint8_t> message);

  std::map<int, Handler> _handlers;
};

/// Polled when a frame begins.
class DirectClient final : public DirectEndpoint {
 public:
  DirectClient();
  ~DirectClient() override;

  /// Does nothing while there is a connection or an attempt.
  void Connect(const std::string& address, int port);
  void Disconnect();
  void Send(int channel, const WireWriter& message);
  bool IsConnected() const { return _connectionId != 0; }
  /// By which the server knows this client; 0 unless it is connected.
  int GetConnectionId() const { return _connectionId; }
  /// Milliseconds since the server's clock showed this.
  int GetRemoteDelay(int serverTimestamp) const;

 private:
  void Update();
  void OnConnected(int connection) override;
  void OnDisconnected(int connection, bool wasAnnounced) override;
  void OnGreeting(int connection, WireReader& reader) override;
  void OnMessage(int type, int connection, std::span<const std::uint8_t> values) override;

  int _link = 0;
  int _connectionId = 0;
  std::uint32_t _clockOffset = 0;
  /// An attempt couldn't even begin, which the next frame tells.
  bool _hasFailed = false;
};

/// Does nothing between two calls of `Update`.
class DirectServer final : public DirectEndpoint {
 public:
  ~DirectServer() override { Stop(); }

  /// On all of the machine's addresses. Port 0 takes a free one.
  bool Listen(int port);
  void Stop();
  void Update() { Poll(); }
  /// A message for an unknown connection is dropped.
  void Send(int connection, int channel, const WireWriter& message);
  /// The port, which tells the servers of a machine apart; -1 unless it listens.
  int GetHostId() const { return _udp.IsOpen() ? _udp.GetPort() : -1; }
  const std::vector<int>& GetConnections() const { return _connections; }
  bool HasConnection(int connection) const { return std::ranges::count(_connections, connection) > 0; }

 private:
  void OnConnected(int) override {}
  void OnDisconnected(int connection, bool wasAnnounced) override;
  void OnGreeting(int connection, WireReader& reader) override;
  void OnMessage(int type, int connection, std::span<const std::uint8_t> values) override;

  /// Those that have greeted.
  std::vector<int> _connections;
};

}  // namespace Engine
