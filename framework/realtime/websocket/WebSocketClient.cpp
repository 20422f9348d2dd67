/*
 * Runs one `WebSocket` at a time on behalf of the scheduler and passes its events on as those of
 * the client. `_isPolled` spans the time from `Connect` to `Disconnect` and gates both the polling
 * and the news of the state. `SetUrls` swaps the socket and hooks up the new one.
 */
#include "framework/realtime/websocket/WebSocketClient.h"

#include "framework/realtime/websocket/WebSocket.h"

namespace Quarrow::WebSockets {

WebSocketClient::WebSocketClient(std::vector<std::string> urls, std::vector<std::string> protocols,
                                 Utils::IUpdateScheduler* scheduler)
    : _scheduler(scheduler) {
  // Must come before `SetUrls`, which builds the socket with them.
  _protocols = std::move(protocols);
  SetUrls(std::move(urls));
}

void WebSocketClient::SetUrls(std::vector<std::string> urls) {
  // A text that is no address leaves the client as it was.
  auto socket = std::make_shared<WebSocket>(urls, _protocols);
  DestroySocket();
  _urls = std::move(urls);
  _socket = std::move(socket);
  _socket->ConnectionStateChanged.Add({this, &WebSocketClient::OnSocketStateChanged});
  _socket->ConnectionError.Add({this, &WebSocketClient::OnSocketError});
  _socket->MessageReceived.Add({this, &WebSocketClient::OnSocketMessage});
  // The proxy is shared by all sockets, so another client may have changed it since.
  if (!_proxy.empty()) WebSocket::SetProxy(_proxy);
}

std::shared_ptr<WebSocket> WebSocketClient::GetSocket() const {
  return Engine::Require(_socket);
}

void WebSocketClient::DestroySocket() {
  // `_socket` is null before the old socket is disposed, so the client never holds a disposed one.
  if (const auto socket = std::exchange(_socket, nullptr)) socket->Dispose();
}

void WebSocketClient::SetProxy(std::string proxy) {
  // Parsed first: a text that is no address throws here and leaves `_proxy` as it was.
  WebSocket::SetProxy(proxy);
  _proxy = std::move(proxy);
}

void WebSocketClient::Connect() {
  // If this throws, the client is neither marked as polled nor added to the scheduler.
  GetSocket()->Connect();
  _isPolled = true;
  if (_scheduler)
    _scheduler->Add(this, Utils::UpdateableTimeMode::GameTimeUnscaled, Utils::IUpdateScheduler::EveryPass);
}

void WebSocketClient::Disconnect() {
  if (_socket) _socket->Disconnect();
  _isPolled = false;
  if (_scheduler) _scheduler->Remove(this);
}

void WebSocketClient::Dispose() {
  Disconnect();
  DestroySocket();
}

void WebSocketClient::Update(float elapsed) {
  // The scheduler's pass may still tick a client that has left it.
  if (_isPolled) GetSocket()->Update(elapsed);
}

void WebSocketClient::OnSocketStateChanged(bool connected) {
  // The flag matters outside `Update` too: the background calls also check the state, and would
  // otherwise announce a disconnection that was asked for.
  if (_isPolled) connected ? ClientConnected() : ClientDisconnected();
}

bool WebSocketClient::IsConnected() const {
  return _socket && _socket->IsConnected();
}

bool WebSocketClient::IsConnecting() const {
  return _socket && _socket->IsConnecting();
}

bool WebSocketClient::IsInStandby() const {
  return _socket && _socket->IsInStandby();
}

std::string WebSocketClient::GetConnectedUrl() const {
  return GetSocket()->GetConnectedUrl();
}

void WebSocketClient::SendNetworkMessage(const Network::NetworkMessageData&, std::string text) {
  // `IsConnected` also covers a missing socket, so sending after `Dispose` does nothing.
  if (IsConnected()) _socket->Send(std::move(text));
}

void WebSocketClient::Ping() {
  GetSocket()->Ping();
}

void WebSocketClient::OnWillGoBackground() {
  GetSocket()->OnWillGoBackground();
}

void WebSocketClient::OnWasOnBackground() {
  GetSocket()->OnWasOnBackground();
}

}  // namespace Quarrow::WebSockets
