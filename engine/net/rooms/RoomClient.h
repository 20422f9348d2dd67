#pragma once

#include <boost/describe.hpp>
#include <optional>

#include "engine/core/Event.h"
#include "engine/core/Ref.h"
#include "engine/net/rooms/RoomTypes.h"
#include "engine/net/udp/UdpHost.h"

namespace Engine {

class WireReader;
class World;
namespace RoomProtocol {
enum class JoinWay : std::uint8_t;
}

enum class RoomRegion : int { eu, us, asia, jp, none, au, usw, sa, cae, kr, in };
BOOST_DESCRIBE_ENUM(RoomRegion, eu, us, asia, jp, none, au, usw, sa, cae, kr, in)

/// A wish only: the service is always reached over UDP.
enum class RoomTransport : int { Udp, Tcp, WebSocket, WebSocketSecure };

enum class DisconnectCause : int {
  ExceptionOnConnect,
  InternalReceiveException,
  DisconnectByClientTimeout,
  DisconnectByServerTimeout,
  DisconnectByServerLogic
};
BOOST_DESCRIBE_ENUM(DisconnectCause, ExceptionOnConnect, InternalReceiveException, DisconnectByClientTimeout,
                    DisconnectByServerTimeout, DisconnectByServerLogic)

/// Hears how the way into a room goes, and how it ends. Implementers are `Watched`.
class IRoomListener {
 public:
  virtual ~IRoomListener() = default;
  virtual void OnConnectedToMaster() {}
  virtual void OnJoinedLobby() {}
  virtual void OnJoinedRoom() {}
  virtual void OnLeftRoom() {}
  virtual void OnPlayerConnected([[maybe_unused]] int actor) {}
  virtual void OnPlayerDisconnected([[maybe_unused]] int actor) {}

  // With one of `RoomErrorCode` and its text. The client is still connected.
  virtual void OnRandomJoinFailed(int, const std::string&) {}
  virtual void OnJoinRoomFailed(int, const std::string&) {}
  virtual void OnCreateRoomFailed(int, const std::string&) {}

  // The client is disconnected, and `OnDisconnectedFromService` follows.
  /// Before a room was entered.
  virtual void OnFailedToConnect(DisconnectCause) {}
  virtual void OnConnectionFailed(DisconnectCause) {}
  virtual void OnCustomAuthenticationFailed(const std::string&) {}

  /// After every end of a connection or of an attempt, also one that was asked for.
  virtual void OnDisconnectedFromService() {}
};

/// A player's end of the room service. It is polled when a frame begins, and only then calls its listeners.
class RoomClient final : public Watched {
 public:
  enum class State : int { Disconnected, Connecting, Connected, Disconnecting };

  struct Server {
    std::string Address = "127.0.0.1";
    int Port = kDefaultRoomPort;
  };
  struct ApplicationSettings {
    std::string AppId;
    Server Default;
    /// A region that isn't listed is served by the default server.
    std::map<RoomRegion, Server> Regions;
    bool AutoJoinLobby = false;
    RoomTransport Transport = RoomTransport::Udp;
  };
  struct SendTuning {
    /// Milliseconds for which events are gathered before they leave; 0 sends each at once.
    int SendInterval = 0;
    /// In bytes; counts from the next connection.
    int MaximumTransferUnit = 1200;
    /// How often a message is repeated before the connection counts as lost.
    int SentCountAllowance = 10;
    // Kept for those who tune them. Our service keeps no objects alike, and times repetitions by the link.
    int SendIntervalOnSerialize = 100;
    int QuickResendAttempts = 0;
    friend bool operator==(const SendTuning&, const SendTuning&) = default;
  };

  /// The one that the game uses. A test may make more.
  static RoomClient& Get();
  explicit RoomClient(World& world);

  ApplicationSettings Settings;
  Event<const RoomEvent&> OnEvent;

  /// A listener that is added twice hears once.
  void AddListener(IRoomListener* listener);
  void RemoveListener(IRoomListener* listener);

  // These do nothing unless the client is disconnected.
  void ConnectUsingSettings(const std::string& gameVersion) {
    ConnectToRegion(RoomRegion::none, gameVersion);
  }
  void ConnectToRegion(RoomRegion region, const std::string& gameVersion);
  void ConnectToMaster(const Server& server, const std::string& appId, const std::string& gameVersion);
  /// Leaves at once; the listeners hear of it in the next frame.
  void Disconnect();

  // These do nothing unless it is connected.
  void JoinLobby();
  void JoinRandomRoom();
  void JoinRoom(const std::string& name);
  /// The service names a room that has no name.
  void CreateRoom(const std::string& name, const RoomOptions& options);
  void JoinOrCreateRoom(const std::string& name, const RoomOptions& options);

  // And these nothing outside a room.
  void LeaveRoom();
  void RaiseEvent(std::uint8_t code, const RoomEventContent& content, const RoomEventOptions& options = {});
  void SetRoomProperty(const std::string& key, const RoomProperty& value);
  /// Sends the events that were gathered, without waiting for the send interval.
  void SendOutgoingCommands();

  State GetState() const { return _state; }
  RoomRegion GetRegion() const { return _region; }
  bool IsInRoom() const { return _room.LocalActor != 0; }
  // Empty or 0 outside a room.
  const std::string& GetRoomName() const { return _room.Name; }
  const RoomProperties& GetRoomProperties() const { return _room.Properties; }
  int GetLocalActor() const { return _room.LocalActor; }
  const std::vector<int>& GetOtherActors() const { return _room.OtherActors; }
  /// The service's clock, in milliseconds that wrap around.
  int GetServerTimestamp() const { return static_cast<int>(GetLocalTime() + _timeOffset); }
  /// In milliseconds; 0 before the first connection.
  int GetRoundTripTime() const { return _roundTripTime; }
  const SendTuning& GetTuning() const { return _tuning; }
  void SetTuning(const SendTuning& tuning);

 private:
  struct JoinedRoom {
    std::string Name;
    int LocalActor = 0;
    std::vector<int> OtherActors;
    RoomProperties Properties;
  };
  struct Outgoing {
    int Channel;
    std::vector<std::uint8_t> Message;
  };

  void Poll();
  void Handle(const UdpHost::Incident& incident);
  void Receive(WireReader& reader);
  void ReceiveTime(WireReader& reader);
  void ReceiveJoined(WireReader& reader);
  void ReceiveRefusal(WireReader& reader);
  void Join(RoomProtocol::JoinWay way, const std::string& name, const RoomOptions& options);
  /// Behind the events that were gathered.
  void Send(const std::vector<std::uint8_t>& message);
  void Fail(DisconnectCause cause);
  void Reset(State state);
  double GetNow() const;
  std::uint32_t GetLocalTime() const { return ToNetworkTime(GetNow()); }
  template <class Method, class... Arguments>
  void Tell(Method method, const Arguments&... arguments);

  World& _world;
  UdpHost _udp;
  std::vector<Ref<IRoomListener>> _listeners;
  State _state = State::Disconnected;
  int _connection = 0;
  std::string _appId;
  std::string _gameVersion;
  RoomRegion _region = RoomRegion::none;
  JoinedRoom _room;
  SendTuning _tuning;
  std::vector<Outgoing> _outgoing;
  double _lastPoll = 0;
  double _lastSend = 0;
  double _lastTimeRequest = 0;
  std::uint32_t _timeOffset = 0;
  int _roundTripTime = 0;
};

}  // namespace Engine
