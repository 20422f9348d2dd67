/*
 * Adds a player's side to the room connection: it watches the server with pings and hands other
 * messages to the delegates and then to the receiver. Pings run from OnConnected until a
 * disconnect, and _pendingPings counts those sent since the last pong.
 */
#include "framework/realtime/rooms/PhotonNetworkClient.h"

#include "framework/realtime/rooms/RoomMessages.h"

namespace Quarrow::Network {

void PhotonNetworkClient::SetScheduler(Utils::IUpdateScheduler* scheduler) {
  _scheduler = scheduler;
  // Covers a scheduler that is set after the room was joined; otherwise OnConnected starts the
  // pings.
  if (IsConnected()) StartPings();
}

void PhotonNetworkClient::Disconnect() {
  StopPings();
  DoDisconnect();
}

int PhotonNetworkClient::GetDelay(int networkTimestamp) const {
  // Unsigned subtraction stays correct when the timestamp wraps: from 2147483646 to -2147483646
  // gives 4.
  return static_cast<int>(static_cast<std::uint32_t>(GetService().GetServerTimestamp()) -
                          static_cast<std::uint32_t>(networkTimestamp));
}

void PhotonNetworkClient::StartPings() {
  StopPings();
  _pendingPings = 0;
  if (!_scheduler) return;
  _pingAction = Engine::Make<Utils::ScheduledAction>(
      _scheduler.Get(), Engine::Callback<void()>(this, &PhotonNetworkClient::OnPingDue));
  _pingAction->Start(static_cast<float>(Config.PingConfig.PingInterval));
}

void PhotonNetworkClient::StopPings() {
  if (_pingAction) _pingAction->Dispose();
}

void PhotonNetworkClient::OnPingDue() {
  // With a limit of 3, three unanswered pings go out and the next call reports an error instead.
  // Later calls report again until a pong resets the count.
  if (_pendingPings >= Config.PingConfig.MaxLostPings) {
    ReportError(ErrorType::UnresponsiveServerError, "Server is unresponsive");
  } else {
    Ping();
  }
}

void PhotonNetworkClient::Ping() {
  ++_pendingPings;
  SendNetworkMessage({.MessageType = PhotonMsgType::PingMessageType}, {0});
}

void PhotonNetworkClient::OnNetworkError(const Base::Error& error) {
  _delegates.Call(&INetworkClientDelegate::OnNetworkError, error);
}

void PhotonNetworkClient::OnConnected() {
  StartPings();
  // Sent before the delegates are told, so it precedes any message that they send from that call.
  if (!_backendEnv.empty()) RaiseText(PhotonMsgType::BackendEnv, _backendEnv);
  _delegates.Call(&INetworkClientDelegate::OnClientConnected);
}

void PhotonNetworkClient::OnDisconnected() {
  PhotonNetworkBase::OnDisconnected();
  StopPings();
  _delegates.Call(&INetworkClientDelegate::OnClientDisconnected);
}

void PhotonNetworkClient::OnMessageReceived(const NetworkMessageData& data, IReader& reader) {
  if (data.MessageType == PhotonMsgType::PingMessageType) return;
  if (data.MessageType == PhotonMsgType::PongMessageType) {
    _pendingPings = 0;
    return;
  }
  _delegates.Call(&INetworkClientDelegate::OnMessageReceived, data);
  if (_receiver) _receiver->OnMessageReceived(data, reader);
}

}  // namespace Quarrow::Network
