/*
 * Lets an ordinary actor serve the match by claiming the room's server property. Once it has
 * joined, it announces the start and then the players already present, while later arrivals come
 * through callbacks. Pings are answered here, and other messages go to the delegates and then to
 * the receiver.
 */
#include "framework/realtime/rooms/PhotonNetworkServer.h"

#include "framework/realtime/rooms/RoomMessages.h"

namespace Quarrow::Network {

void PhotonNetworkServer::Fail(const Base::Error& error) {
  if (IsRunning()) RaiseText(PhotonMsgType::Fail, error.ToString());
}

void PhotonNetworkServer::OnNetworkError(const Base::Error& error) {
  _delegates.Call(&INetworkServerDelegate::OnNetworkError, error);
}

void PhotonNetworkServer::OnConnected() {
  Engine::RoomClient& service = GetService();
  // Checked before the claim below, so a second server leaves without replacing the first one's
  // actor number.
  if (service.GetRoomProperties().contains(Engine::kServerRoomProperty)) {
    ReportError(ErrorType::ConnectionError, "There is already a server in the room.");
    return DoDisconnect();
  }
  // From this property GetServerActor learns whom clients should address and whose events count as
  // the server's.
  service.SetRoomProperty(Engine::kServerRoomProperty, service.GetLocalActor());
  _delegates.Call(&INetworkServerDelegate::OnServerStarted);
  // Loops over a copy, so a delegate's call can't disturb the iteration if the list of actors
  // changes.
  for (const int actor : std::vector(service.GetOtherActors())) OnPlayerConnected(actor);
}

void PhotonNetworkServer::OnDisconnected() {
  PhotonNetworkBase::OnDisconnected();
  _delegates.Call(&INetworkServerDelegate::OnServerStopped);
}

void PhotonNetworkServer::OnPlayerConnected(int actor) {
  if (IsRunning())
    _delegates.Call(&INetworkServerDelegate::OnClientConnected, static_cast<std::uint8_t>(actor));
}

void PhotonNetworkServer::OnPlayerDisconnected(int actor) {
  if (IsRunning())
    _delegates.Call(&INetworkServerDelegate::OnClientDisconnected, static_cast<std::uint8_t>(actor));
}

void PhotonNetworkServer::OnMessageReceived(const NetworkMessageData& data, IReader& reader) {
  if (data.MessageType == PhotonMsgType::PingMessageType)
    return SendNetworkMessage({.MessageType = PhotonMsgType::PongMessageType, .ClientId = data.ClientId}, {});
  if (data.MessageType == PhotonMsgType::PongMessageType) return;
  _delegates.Call(&INetworkServerDelegate::OnMessageReceived, data);
  if (_receiver) _receiver->OnMessageReceived(data, reader);
}

}  // namespace Quarrow::Network
