#include "engine/net/direct/DirectNetwork.h"

#include "engine/core/Console.h"
#include "engine/scene/World.h"

namespace Engine {
namespace {

/// The client sends its time; the server answers with that, its own time and the connection's id.
constexpr int kGreeting = 1;
/// The cause of an end that a side has chosen.
constexpr std::uint32_t kAnnounced = 1;

double GetNow() {
  return World::Get().GetTime().GetRealNow();
}

}  // namespace

const char* ToString(DirectError error) {
  return error == DirectError::Timeout ? "Timeout" : "Unreachable";
}

WireWriter StartDirectMessage(int type) {
  WireWriter writer;
  writer.Write(static_cast<std::uint16_t>(type));
  return writer;
}

// ---- both ends ----

int DirectEndpoint::GetNetworkTimestamp() {
  return static_cast<int>(ToNetworkTime(GetNow()));
}

void DirectEndpoint::Poll() {
  using Kind = UdpHost::Incident::Kind;
  for (int i = 0; i < UdpHost::kMostIncidentsInTurn; ++i) {
    const auto incident = _udp.Poll(GetNow());
    if (!incident || incident->What == Kind::SocketFailed) return;
    if (incident->What == Kind::Connected) OnConnected(incident->Connection);
    if (incident->What == Kind::Disconnected)
      OnDisconnected(incident->Connection, incident->Cause == kAnnounced);
    if (incident->What == Kind::Received) Receive(incident->Connection, incident->Message);
  }
}

void DirectEndpoint::Receive(int connection, std::span<const std::uint8_t> message) {
  try {
    WireReader reader(message);
    const auto type = reader.Read<std::uint16_t>();
    if (type == kGreeting) OnGreeting(connection, reader);
    if (type >= DirectMessageType::FirstFree) OnMessage(type, connection, message.subspan(sizeof type));
  } catch (const FormatError&) {
    // Too short to be a message.
  }
}

void DirectEndpoint::SendOn(int connection, int channel, const WireWriter& message) {
  _udp.Send(connection, channel, message.GetBytes());
  _udp.Flush();
}

void DirectEndpoint::Notify(int type, int connection, std::span<const std::uint8_t> values) {
  const auto found = _handlers.find(type);
  if (found == _handlers.end()) return;
  WireReader reader(values);
  Guarded("A network message's handler", [&, handler = found->second] { handler(type, connection, reader); });
}

void DirectEndpoint::NotifyEnd(int connection, std::optional<DirectError> error) {
  if (error) Notify(DirectMessageType::Error, connection, WireWriter().Write(*error).GetBytes());
  Notify(DirectMessageType::Disconnect, connection);
}

// ---- the client ----

DirectClient::DirectClient() {
  World::Get().OnMessages.Add({this, &DirectClient::Update});
}

DirectClient::~DirectClient() {
  _udp.Close(kAnnounced);
}

void DirectClient::Connect(const std::string& address, int port) {
  if (_udp.IsOpen()) return;
  _link = _udp.Connect(address, port, _topology.MaximumTransferUnit);
  _hasFailed = _link == 0;
}

void DirectClient::Disconnect() {
  _udp.Close(kAnnounced);
  if (IsConnected()) NotifyEnd(std::exchange(_connectionId, 0), {});
}

void DirectClient::Send(int channel, const WireWriter& message) {
  if (IsConnected()) SendOn(_link, channel, message);
}

int DirectClient::GetRemoteDelay(int serverTimestamp) const {
  return static_cast<int>(ToNetworkTime(GetNow()) + _clockOffset -
                          static_cast<std::uint32_t>(serverTimestamp));
}

void DirectClient::Update() {
  if (std::exchange(_hasFailed, false)) NotifyEnd(0, DirectError::Unreachable);
  Poll();
}

void DirectClient::OnConnected(int connection) {
  SendOn(connection, UdpHost::kReliable, StartDirectMessage(kGreeting).Write(GetNetworkTimestamp()));
}

void DirectClient::OnGreeting(int, WireReader& reader) {
  const auto asked = reader.Read<std::uint32_t>();
  const auto serverTime = reader.Read<std::uint32_t>();
  const int id = reader.Read<std::uint8_t>();
  if (IsConnected() || id == 0) return;
  const std::uint32_t now = ToNetworkTime(GetNow());
  _clockOffset = serverTime + (now - asked) / 2 - now;
  _connectionId = id;
  Notify(DirectMessageType::Connect, id);
}

void DirectClient::OnMessage(int type, int, std::span<const std::uint8_t> values) {
  if (IsConnected()) Notify(type, _connectionId, values);
}

void DirectClient::OnDisconnected(int, bool wasAnnounced) {
  std::optional<DirectError> error;
  if (!wasAnnounced) error = IsConnected() ? DirectError::Timeout : DirectError::Unreachable;
  _udp.Close();
  NotifyEnd(std::exchange(_connectionId, 0), error);
}

// ---- the server ----

bool DirectServer::Listen(int port) {
  Stop();
  return _udp.Listen({}, port, std::clamp(_topology.MaxConnections, 1, 255));
}

void DirectServer::Stop() {
  _udp.Close(kAnnounced);
  _connections.clear();
}

void DirectServer::Send(int connection, int channel, const WireWriter& message) {
  if (HasConnection(connection)) SendOn(connection, channel, message);
}

void DirectServer::OnGreeting(int connection, WireReader& reader) {
  const auto asked = reader.Read<std::uint32_t>();
  if (HasConnection(connection)) return;
  _connections.push_back(connection);
  Send(connection, UdpHost::kReliable,
       StartDirectMessage(kGreeting)
           .Write(asked)
           .Write(GetNetworkTimestamp())
           .Write(static_cast<std::uint8_t>(connection)));
  Notify(DirectMessageType::Connect, connection);
}

void DirectServer::OnMessage(int type, int connection, std::span<const std::uint8_t> values) {
  if (HasConnection(connection)) Notify(type, connection, values);
}

void DirectServer::OnDisconnected(int connection, bool wasAnnounced) {
  if (std::erase(_connections, connection) > 0)
    NotifyEnd(connection, wasAnnounced ? std::nullopt : std::optional(DirectError::Timeout));
}

}  // namespace Engine
