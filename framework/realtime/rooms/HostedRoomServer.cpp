/*
 * Connects one room to the server interface: joins and departures become delegate calls, and an
 * event with a byte body goes first to the delegates and then to the receiver. Replies leave
 * through Send, which is also the endpoint of the messages that CreateMessage makes. Start and
 * Stop switch the running flag, without which incoming events are ignored.
 */
#include "framework/realtime/rooms/HostedRoomServer.h"

#include "framework/core/io/SystemBinaryReader.h"
#include "framework/realtime/rooms/RoomMessages.h"

namespace Quarrow::Network {

HostedRoomServer::HostedRoomServer(Engine::Room& room) : _room(&room), _id(room.GetName()) {
  room.SetHost(this);
}

HostedRoomServer::~HostedRoomServer() {
  if (_room) _room->Close();
}

void HostedRoomServer::Start() {
  if (_running || !_room) return;
  // Set before the loop below, because OnActorJoined ignores actors while the flag is false.
  _running = true;
  _delegates.Call(&INetworkServerDelegate::OnServerStarted);
  for (const int actor : _room->GetActors()) OnActorJoined(actor);
}

void HostedRoomServer::Stop() {
  // The flag is cleared before the room is closed, so a call back through OnRoomClosed returns
  // here and the delegates hear OnServerStopped once.
  if (!std::exchange(_running, false)) return;
  if (_room) _room->Close();
  _delegates.Call(&INetworkServerDelegate::OnServerStopped);
}

void HostedRoomServer::Fail(const Base::Error& error) {
  if (_running && _room) _room->RaiseEvent(PhotonMsgType::Fail, error.ToString());
}

int HostedRoomServer::GetTimestamp() const {
  return _room ? _room->GetTimestamp() : 0;
}

std::unique_ptr<INetworkMessage> HostedRoomServer::CreateMessage(const NetworkMessageData& data) {
  return std::make_unique<PhotonNetworkMessage>(
      data, PhotonNetworkMessage::Endpoint(this, &HostedRoomServer::Send));
}

void HostedRoomServer::Send(const NetworkMessageData& data, const std::vector<std::uint8_t>& body) {
  if (_room) _room->RaiseEvent(data.MessageType, body, AddressToClients(data));
}

void HostedRoomServer::OnActorJoined(int actor) {
  if (_running) _delegates.Call(&INetworkServerDelegate::OnClientConnected, static_cast<std::uint8_t>(actor));
}

void HostedRoomServer::OnActorLeft(int actor) {
  if (_running)
    _delegates.Call(&INetworkServerDelegate::OnClientDisconnected, static_cast<std::uint8_t>(actor));
}

void HostedRoomServer::OnEvent(const Engine::RoomEvent& event) {
  const auto* body = std::get_if<std::vector<std::uint8_t>>(&event.Content);
  if (!_running || !body) return;
  const auto sender = static_cast<std::uint8_t>(event.Sender);
  // The sender becomes the only target: a ping from actor 3 gives a pong with ClientId 3. The ping
  // itself then ends at the next check, as do all codes from 196 up.
  if (event.Code == PhotonMsgType::PingMessageType)
    Send({.MessageType = PhotonMsgType::PongMessageType, .ClientId = sender}, {});
  if (event.Code >= PhotonMsgType::Lowest) return;

  const NetworkMessageData data{.MessageType = event.Code,
                                .ClientId = sender,
                                .MessageLength = static_cast<std::int32_t>(body->size())};
  _delegates.Call(&INetworkServerDelegate::OnMessageReceived, data);
  IO::SystemBinaryReader reader(*body);
  if (_receiver) _receiver->OnMessageReceived(data, reader);
}

}  // namespace Quarrow::Network
