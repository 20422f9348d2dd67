#include "engine/net/rooms/RoomClient.h"

#include "engine/core/Console.h"
#include "engine/net/rooms/RoomProtocol.h"
#include "engine/scene/World.h"

namespace Engine {

using namespace RoomProtocol;

namespace {

/// Seconds between two measurements of the round trip.
constexpr double kTimeRequestInterval = 1;

}  // namespace

RoomClient& RoomClient::Get() {
  return World::Get().GetPart<RoomClient>();
}

RoomClient::RoomClient(World& world) : _world(world) {
  world.OnMessages.Add({this, &RoomClient::Poll});
}

double RoomClient::GetNow() const {
  return _world.GetTime().GetRealNow();
}

void RoomClient::AddListener(IRoomListener* listener) {
  RemoveListener(listener);
  _listeners.emplace_back(listener);
}

void RoomClient::RemoveListener(IRoomListener* listener) {
  std::erase_if(_listeners,
                [listener](const auto& present) { return !present || present.Get() == listener; });
}

template <class Method, class... Arguments>
void RoomClient::Tell(Method method, const Arguments&... arguments) {
  for (const auto& listener : std::vector(_listeners)) {
    if (listener) Guarded("A room's listener", [&] { (listener.Get()->*method)(arguments...); });
  }
}

// ---- the connection ----

void RoomClient::ConnectToRegion(RoomRegion region, const std::string& gameVersion) {
  if (_state != State::Disconnected) return;
  const auto listed = Settings.Regions.find(region);
  ConnectToMaster(listed == Settings.Regions.end() ? Settings.Default : listed->second, Settings.AppId,
                  gameVersion);
  _region = region;
}

void RoomClient::ConnectToMaster(const Server& server, const std::string& appId,
                                 const std::string& gameVersion) {
  if (_state != State::Disconnected) return;
  _state = State::Connecting;
  _region = RoomRegion::none;
  _appId = appId;
  _gameVersion = gameVersion;
  _connection = _udp.Connect(server.Address, server.Port, _tuning.MaximumTransferUnit);
  _udp.Flush();
}

void RoomClient::Disconnect() {
  if (_state == State::Disconnected) return;
  SendOutgoingCommands();
  Reset(State::Disconnecting);
}

void RoomClient::Reset(State state) {
  _udp.Close();
  _state = state;
  _room = {};
  _outgoing.clear();
}

void RoomClient::Fail(DisconnectCause cause) {
  const bool wasInRoom = IsInRoom();
  // Until the listeners have heard all of it, none of them can begin a connection that would seem to end.
  Reset(State::Disconnecting);
  Tell(wasInRoom ? &IRoomListener::OnConnectionFailed : &IRoomListener::OnFailedToConnect, cause);
}

void RoomClient::SetTuning(const SendTuning& tuning) {
  _tuning = tuning;
  if (_state == State::Connected) _udp.SetResendAllowance(_tuning.SentCountAllowance);
}

void RoomClient::Poll() {
  if (_state == State::Disconnected) return;
  const double now = GetNow();
  const double away = now - std::exchange(_lastPoll, now);
  if (_state == State::Connecting && !_udp.IsOpen()) Fail(DisconnectCause::ExceptionOnConnect);
  // The service has given up whoever was in the background for so long, and says nothing more.
  if (_state == State::Connected && away * 1000 >= UdpHost::kTimeoutMillis)
    Fail(DisconnectCause::DisconnectByClientTimeout);
  if (_state == State::Connected && now - _lastTimeRequest >= kTimeRequestInterval) {
    _lastTimeRequest = now;
    _udp.Send(_connection, UdpHost::kUnreliable, Begin(Request::Time).Write(GetLocalTime()).GetBytes());
  }
  if (!_outgoing.empty() && (now - _lastSend) * 1000 >= _tuning.SendInterval) SendOutgoingCommands();

  for (int i = 0; i < UdpHost::kMostIncidentsInTurn; ++i) {
    const auto incident = _udp.Poll(now);
    if (!incident) break;
    if (incident->What == UdpHost::Incident::Kind::SocketFailed) {
      // A connection may outlast a moment without a network. If it doesn't, it times out.
      if (_state == State::Connecting) Fail(DisconnectCause::InternalReceiveException);
      break;
    }
    Handle(*incident);
  }

  if (_state != State::Disconnecting) return;
  _state = State::Disconnected;
  Tell(&IRoomListener::OnDisconnectedFromService);
}

void RoomClient::Handle(const UdpHost::Incident& incident) {
  using Kind = UdpHost::Incident::Kind;
  if (incident.What == Kind::Connected) {
    Send(Begin(Request::Greet).WriteText(_appId).WriteText(_gameVersion).Write(GetLocalTime()).GetBytes());
  } else if (incident.What == Kind::Received) {
    try {
      WireReader reader(incident.Message);
      Receive(reader);
    } catch (const FormatError&) {
      Fail(DisconnectCause::InternalReceiveException);
    }
  } else if (_state == State::Connecting) {
    Fail(DisconnectCause::ExceptionOnConnect);
  } else if (incident.Cause == kDismissed && IsInRoom()) {
    Fail(DisconnectCause::DisconnectByServerLogic);
  } else {
    // Before a room was entered, a dismissal ends only this connection. The next one may enter.
    Fail(incident.Cause == 0 ? DisconnectCause::DisconnectByClientTimeout
                             : DisconnectCause::DisconnectByServerTimeout);
  }
}

// ---- what the service says ----

void RoomClient::Receive(WireReader& reader) {
  const auto notice = reader.Read<Notice>();
  switch (notice) {
    case Notice::Welcome:
      _roundTripTime = 0;
      ReceiveTime(reader);
      _state = State::Connected;
      SetTuning(_tuning);
      if (Settings.AutoJoinLobby) JoinLobby();
      return Tell(&IRoomListener::OnConnectedToMaster);
    case Notice::Time:
      return ReceiveTime(reader);
    case Notice::AuthenticationFailed: {
      const std::string text = reader.ReadText();
      Reset(State::Disconnecting);
      return Tell(&IRoomListener::OnCustomAuthenticationFailed, text);
    }
    case Notice::JoinedLobby:
      return Tell(&IRoomListener::OnJoinedLobby);
    case Notice::Joined:
      return ReceiveJoined(reader);
    case Notice::Refused:
      return ReceiveRefusal(reader);
    case Notice::Left:
      _room = {};
      return Tell(&IRoomListener::OnLeftRoom);
    case Notice::ActorJoined: {
      const int actor = reader.Read<std::uint8_t>();
      std::erase(_room.OtherActors, actor);
      _room.OtherActors.push_back(actor);
      return Tell(&IRoomListener::OnPlayerConnected, actor);
    }
    case Notice::ActorLeft: {
      const int actor = reader.Read<std::uint8_t>();
      std::erase(_room.OtherActors, actor);
      return Tell(&IRoomListener::OnPlayerDisconnected, actor);
    }
    case Notice::Event: {
      const int sender = reader.Read<std::uint8_t>();
      const RoomEvent event = ReadEvent(reader, sender);
      if (IsInRoom()) Guarded("A room's event", [&] { OnEvent(event); });
      return;
    }
    case Notice::Property: {
      auto [key, value] = ReadProperty(reader);
      _room.Properties[key] = std::move(value);
      return;
    }
  }
  throw FormatError("Unknown notice");
}

void RoomClient::ReceiveTime(WireReader& reader) {
  const auto asked = reader.Read<std::uint32_t>();
  const auto serverTime = reader.Read<std::uint32_t>();
  const std::uint32_t now = GetLocalTime();
  const auto sample = static_cast<int>(std::min<std::uint32_t>(now - asked, UdpHost::kTimeoutMillis));
  const bool isFirst = _roundTripTime == 0;
  // The quicker an answer, the less its way there and its way back can differ.
  if (isFirst || sample <= _roundTripTime)
    _timeOffset = serverTime + static_cast<std::uint32_t>(sample / 2) - now;
  _roundTripTime = isFirst ? sample : (3 * _roundTripTime + sample + 2) / 4;
}

void RoomClient::ReceiveJoined(WireReader& reader) {
  JoinedRoom room{reader.ReadText(), reader.Read<std::uint8_t>(), ReadActors(reader)};
  for (int left = reader.Read<std::uint8_t>(); left > 0; --left) room.Properties.insert(ReadProperty(reader));
  _room = std::move(room);
  Tell(&IRoomListener::OnJoinedRoom);
}

void RoomClient::ReceiveRefusal(WireReader& reader) {
  const auto way = reader.Read<JoinWay>();
  const int code = reader.Read<std::int32_t>();
  const std::string text = reader.ReadText();
  _room = {};
  if (way == JoinWay::Random) return Tell(&IRoomListener::OnRandomJoinFailed, code, text);
  Tell(way == JoinWay::Create ? &IRoomListener::OnCreateRoomFailed : &IRoomListener::OnJoinRoomFailed, code,
       text);
}

// ---- what the player asks ----

void RoomClient::JoinLobby() {
  if (_state == State::Connected) Send(Begin(Request::JoinLobby).GetBytes());
}

void RoomClient::JoinRandomRoom() {
  Join(JoinWay::Random, {}, {});
}

void RoomClient::JoinRoom(const std::string& name) {
  Join(JoinWay::Existing, name, {});
}

void RoomClient::CreateRoom(const std::string& name, const RoomOptions& options) {
  Join(JoinWay::Create, name, options);
}

void RoomClient::JoinOrCreateRoom(const std::string& name, const RoomOptions& options) {
  Join(JoinWay::ExistingOrCreate, name, options);
}

void RoomClient::Join(JoinWay way, const std::string& name, const RoomOptions& options) {
  if (_state != State::Connected) return;
  WireWriter message = Begin(Request::Join);
  WriteOptions(message.Write(way).WriteText(name), options);
  Send(message.GetBytes());
}

void RoomClient::LeaveRoom() {
  if (IsInRoom()) Send(Begin(Request::Leave).GetBytes());
}

void RoomClient::RaiseEvent(std::uint8_t code, const RoomEventContent& content,
                            const RoomEventOptions& options) {
  if (!IsInRoom()) return;
  WireWriter message = Begin(Request::Raise);
  WriteActors(message.WriteFlag(options.IsReliable), options.TargetActors);
  WriteEvent(message, code, content);
  _outgoing.push_back({options.IsReliable ? UdpHost::kReliable : UdpHost::kUnreliable, message.GetBytes()});
  if (_tuning.SendInterval <= 0) SendOutgoingCommands();
}

void RoomClient::SetRoomProperty(const std::string& key, const RoomProperty& value) {
  if (!IsInRoom()) return;
  _room.Properties[key] = value;
  WireWriter message = Begin(Request::SetProperty);
  WriteProperty(message, key, value);
  Send(message.GetBytes());
}

void RoomClient::Send(const std::vector<std::uint8_t>& message) {
  _outgoing.push_back({UdpHost::kReliable, message});
  SendOutgoingCommands();
}

void RoomClient::SendOutgoingCommands() {
  for (const Outgoing& outgoing : _outgoing) _udp.Send(_connection, outgoing.Channel, outgoing.Message);
  _outgoing.clear();
  _lastSend = GetNow();
  _udp.Flush();
}

}  // namespace Engine
